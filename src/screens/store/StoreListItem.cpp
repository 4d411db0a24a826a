/*
 * Converts the offers of a store tab into the data that the store's cards, columns and groups
 * display. GenerateStoreTabOfferData goes through the tab's groups: ConvertFromOffer turns each
 * offer into an item, the items are sorted, LayoutStoreListItems packs them into columns, and
 * GenerateOfferCardGroupData adds the heading, times and item list. Texts, icons and heroes come
 * from presentables, with those of the offer itself preferred to those of its items. The order of
 * steps matters in ConvertFromOffer, where later ones fill gaps or override earlier values.
 */
#include "screens/store/StoreListItem.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentation.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharacterUtils.h"
#include "heroes/roster/CharactersManager.h"
#include "monetization/assets/offers/client/offers.pb.h"
#include "platform/assets/StandardPresentables.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

using namespace trov::assets::trovpresentables::client;
using namespace zek::assets::presentables::common::presentables;
using economy::OfferInstance, economy::OfferInstancePtr;
using monetization::assets::offers::client::OfferGroupItemListPresentable;

// These accessors dereference Template or CosmeticPresentable without a check, so both must be
// set. The strings are returned by reference and belong to those messages.
const std::string& OfferCharacterData::CharacterTemplateID() const { return Template->i_d(); }
const std::string& OfferCharacterData::CharacterClass() const { return Template->class_(); }
const std::string& OfferCharacterData::Logo() const { return Template->presentable().logo(); }
const std::string& OfferCharacterData::Pose() const { return CosmeticPresentable->pose(); }
bool OfferCharacterData::ShowRole() const { return CosmeticPresentable->is_template_cosmetic(); }

namespace {

// Returns the asset of the first override of this type, or an empty string if there is none. It is
// a template because the two public overloads pass unrelated container types.
template <class Container>
std::string OverrideIn(const Container& presentables, AssetOverrideType type) {
    using zek::assets::presentables::common::TryGetPresentables;
    for (const auto& each : TryGetPresentables<AssetOverridePresentable>(presentables)) {
        if (each.asset_type() == type) return each.asset_id();
    }
    return {};
}

/// Returns the offer's own presentable or, if it has none, that of its items.
template <class T>
std::optional<T> Find(const OfferInstance& offer) {
    if (auto own = offer.TryGetPresentable<T>()) return own;
    const auto& items = offer.ItemsPresentationEntryList;
    // The list of items may be null, which counts as finding nothing.
    return items ? economy::TryGetPresentable<T>(*items) : std::nullopt;
}

// Finds the hero that the offer shows, if any. A cosmetic is looked for first, so an offer with
// both a cosmetic and a character template shows the hero for the cosmetic. Without a manager or a
// matching presentable the offer is treated as an ordinary item.
std::optional<OfferCharacterData> HeroOf(const OfferInstance& offer) {
    const auto* const heroes = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    if (!heroes) return {};
    heroes::ICharacterPtr hero;
    if (const auto cosmetic =
            Find<trov::assets::cosmetics::common::presentables::CosmeticPresentable>(offer)) {
        hero = heroes->CreateCharacterProxyFromCosmetic(cosmetic->i_d());
    } else if (const auto config = Find<CharacterTemplatePresentable>(offer)) {
        hero = heroes->CreateCharacterProxy(config->character_template_id(), "", {1, 0, 0});
    }
    if (!hero) return {};
    return OfferCharacterData(*hero);
}

// Maps the protobuf size to the card size by its distance from CARD_SIZE_TYPE_LARGE, which itself
// becomes 0. This needs OfferCardSize to list its values in the same order as the protobuf enum. A
// missing size or one outside the range gives Medium, so an unknown value isn't cast.
OfferCardSize SizeOf(const OfferInstance& offer) {
    const auto size = offer.TryGetPresentable<CardSizePresentable>();
    const bool isKnown =
        size && size->size() >= CARD_SIZE_TYPE_LARGE && size->size() <= CARD_SIZE_TYPE_XSMALL;
    return isKnown ? static_cast<OfferCardSize>(size->size() - CARD_SIZE_TYPE_LARGE)
                   : OfferCardSize::Medium;
}

OfferSubtitleType SubtitleTypeOf(const OfferInstance& offer) {
    const auto category = offer.TryGetPresentable<CategoryPresentable>();
    // Offers without a category, or with one not handled below, count as featured.
    if (!category) return OfferSubtitleType::Featured;
    return category->category() == CATEGORY_TYPE_SPECIAL   ? OfferSubtitleType::Special
           : category->category() == CATEGORY_TYPE_COSTUME ? OfferSubtitleType::Costume
                                                           : OfferSubtitleType::Featured;
}

/// Adds the first two prices to `item`, and notes whether the offer can be had for free.
void AddPrices(const OfferInstance& offer, StoreListItemData& item) {
    // Free pricings take up neither of the two places. Pricings of free, 100, 200 and 300 set
    // IsFree, make 100 the primary and 200 the secondary price, and drop 300.
    for (const auto& pricing : offer.Pricings) {
        auto cost = StoreListItemFactory::CreateCostData(*pricing, 1);
        OfferCostData& costs = item.OfferCostData;
        if (!cost) {
            item.OfferCardData.IsFree = true;
        } else if (!costs.PrimaryCost) {
            costs.PrimaryCost = std::move(cost);
        } else if (!costs.SecondaryCost) {
            costs.SecondaryCost = std::move(cost);
        }
    }
}

/// Fills in the texts, quantity and icon that the offer itself doesn't define, from its first item.
void ShowFirstItem(const economy::PresentationEntries& items, StoreListItemData& item) {
    const auto& hero = item.OfferCharacterData;
    // The list must not be empty, which the caller checks.
    const auto& first = *items.front();
    // Heroes are identified by their picture and logo, but their costumes need a title.
    if (item.OfferCardData.Title.empty() && !(hero && hero->ShowRole())) {
        // The description comes along with the title, so the two describe the same thing. It
        // replaces any description the offer had without a title.
        item.OfferCardData.Title = first.Title;
        item.Description = first.Description;
    }
    // Heroes are shown by their picture, so they get neither a quantity nor an icon from the item.
    if (hero) return;
    // A bundle has no single quantity to show, and a quantity of 0 is treated as none.
    if (items.size() == 1 && first.Quantity != 0) item.Quantity = first.Quantity;
    if (item.Icon.empty()) item.Icon = first.Icon;
}

std::string GetGroupName(const economy::OfferGroup::Message& group) {
    const auto shown =
        zek::assets::presentables::common::TryGetPresentable<NameDescriptionIconPresentable>(
            group.presentables());
    if (shown) return Name(*shown);
    const std::string_view id = group.id();
    // Makes a missing name visible in the store instead of leaving the heading blank. The id
    // "daily/abc" gives "MISSING_GROUP_NDI_DAILY"; an id without a slash is used whole.
    return "MISSING_GROUP_NDI_" + StringUtils::ToUpper(id.substr(0, id.find('/')));
}

/// Returns what the group's offers are drawn from. Players who haven't passed the age gate get a
/// different list.
economy::BrokerageListPtr GetGroupItemList(const economy::OfferGroup& group) {
    const bool isRestricted = !GameUIManager::Instance().Store.State()->AgeGatePassed;
    const auto lists =
        zek::assets::presentables::common::TryGetPresentables<OfferGroupItemListPresentable>(
            group.Asset->presentables());
    // Takes the first list whose flag equals isRestricted. There is no fallback to the other list:
    // without a match the result is null, and OfferCardGroup hides its info button.
    const auto own =
        std::ranges::find(lists, isRestricted, &OfferGroupItemListPresentable::age_restricted);
    if (own == lists.end()) return nullptr;
    // Copies the message, so the result doesn't depend on the local lists.
    return std::make_shared<const economy::BrokerageListAsset>(
        std::make_shared<const economy::BrokerageListAsset::Message>(own->items()));
}

OfferCardGroupData GenerateOfferCardGroupData(const economy::OfferGroup& group,
                                              std::vector<StoreListColumnData> columns) {
    const auto& asset = *group.Asset;
    OfferCardGroupData data{.SortOrder = asset.sort_order(),
                            .CategoryHeading = GetGroupName(asset),
                            .GroupItems = GetGroupItemList(group),
                            .Columns = std::move(columns)};
    // Protobuf returns a default message for an unset field, so without the checks a missing time
    // would look like a real one.
    if (asset.has_end_time()) data.GroupExpiration = base::ToUtcTime(asset.end_time());
    if (asset.has_refresh_time()) data.GroupRefresh = base::ToUtcTime(asset.refresh_time());
    return data;
}

}  // namespace

std::string StoreUtils::GetAssetOverride(const platform::WithPresentablesContainer& presentables,
                                         AssetOverrideType type) {
    return OverrideIn(presentables, type);
}

std::string StoreUtils::GetAssetOverride(
    const zek::assets::presentables::common::PresentablesContainer& presentables,
    AssetOverrideType type) {
    return OverrideIn(presentables, type);
}

// Accepts characters themselves and also items whose id begins with the cosmetic category.
bool StoreUtils::IsCharacterReward(const economy::IBrokerageEntry& reward) {
    return reward.Type() == heroes::CharactersManager::CharacterBrokerType ||
           (reward.Type() == "itm" &&
            reward.ID().starts_with(heroes::CharacterUtils::CosmeticItemCategory));
}

// Builds the display data of one offer. Exceptions are left to GenerateStoreListItemData, which
// skips the offer.
StoreListItemData StoreListItemFactory::ConvertFromOffer(const OfferInstancePtr& offer) {
    const auto& asset = offer->Asset();
    StoreListItemData item{.SortOrder = asset.sort_order(), .OfferInstance = offer};
    OfferCardData& card = item.OfferCardData;

    AddPrices(*offer, item);
    card.Size = SizeOf(*offer);
    if (const auto lock = offer->TryGetPresentable<LockTextPresentable>()) {
        card.LockedMessage = LockText(*lock);
    }
    // Locked is tested first, so an offer that has a lock text and none available shows as locked,
    // not as sold out.
    card.State = !asset.has_offer() || !card.LockedMessage.empty() ? OfferCardState::Locked
                 : asset.num_available() == 0                      ? OfferCardState::SoldOut
                                                                   : OfferCardState::Available;

    // Has to come before ShowFirstItem, which decides by the hero what to take from the item.
    item.OfferCharacterData = HeroOf(*offer);
    // These values go in first, so that ShowFirstItem sees which ones are still empty.
    if (const auto shown = Find<NameDescriptionIconPresentable>(*offer)) {
        card.Title = Name(*shown);
        item.Description = Description(*shown);
        item.Icon = shown->icon();
    }
    const auto& items = offer->ItemsPresentationEntryList;
    if (items && !items->empty()) ShowFirstItem(*items, item);
    // Comes after the other icon sources because an override replaces whatever they chose. The
    // flag tells the card that this happened.
    if (const auto icon = StoreUtils::GetAssetOverride(*offer, ASSET_OVERRIDE_TYPE_ICON);
        !icon.empty()) {
        item.Icon = icon;
        card.HasIconOverride = true;
    }

    if (const auto subtitle = offer->TryGetPresentable<SubtitlePresentable>()) {
        card.Subtitle = SubTitle(*subtitle);
    }
    card.SubtitleType = SubtitleTypeOf(*offer);
    if (const auto discount = offer->TryGetPresentable<DiscountPresentable>()) {
        item.DiscountData = MarketingLabelData::FromDiscount(*discount);
    }
    if (const auto marketing = offer->TryGetPresentable<MarketingDataPresentable>()) {
        item.MarketingLabelData = MarketingLabelData::FromPresentable(*marketing);
    }
    if (const auto rarity = Find<RarityPresentable>(*offer)) {
        card.Rarity = static_cast<Rarity>(rarity->rarity());
    }
    // One color meant for the border is enough to mark the offer as featured. Colors for other
    // uses are ignored.
    card.IsFeatured = std::ranges::any_of(
        offer->TryGetPresentables<ColorPresentable>(),
        [](const auto& color) { return color.application() == COLOR_APPLICATION_BORDER; });

    // The number available is passed on only for offers without a hero and with at most one entry.
    // Others keep the default of AvailableCount.
    if (!item.OfferCharacterData && asset.items().entries_size() <= 1) {
        card.AvailableCount = asset.num_available();
    }
    card.Saved = asset.is_saved();
    card.Pinnable = asset.can_be_saved();
    // The aliasing constructor of shared_ptr points to the items but shares ownership of the
    // offer. The message isn't copied, and the offer lives at least as long as its rewards.
    card.OfferRewards = std::make_shared<const economy::BrokerageListAsset>(
        std::shared_ptr<const economy::BrokerageListAsset::Message>(offer, &asset.items()));
    if (asset.has_end_time()) {
        item.ExpiryData = TimerLabelData{.Expiry = base::ToUtcTime(asset.end_time()),
                                         .CompletedText = CommonStrings::Expired};
    }
    return item;
}

StoreListItems StoreListItemFactory::GenerateStoreListItemData(
    const std::vector<OfferInstancePtr>& offers) {
    StoreListItems items;
    for (const OfferInstancePtr& offer : offers) {
        // An offer that can't be converted is logged and left out, so that the rest of the store
        // still appears.
        try {
            items.push_back(ConvertFromOffer(offer));
        } catch (const std::exception&) {
            engine::Log::Exception(std::current_exception(),
                                   "Showing offer " + offer->Asset().offer_instance_id());
        }
    }
    // Offers with equal sort orders keep their incoming order. The sort has to precede the layout,
    // which only puts neighbors into the same column.
    std::ranges::stable_sort(items, {}, &StoreListItemData::SortOrder);
    return items;
}

std::vector<OfferCardGroupData> StoreListItemFactory::GenerateStoreTabOfferData(
    const economy::StoreTabInstance& tab) {
    std::vector<OfferCardGroupData> groups;
    for (const economy::OfferGroup& group : tab.OfferGroups) {
        // A group stays in the result even if none of its offers could be converted; it then has
        // no columns.
        groups.push_back(GenerateOfferCardGroupData(
            group,
            StoreListItemLayout::LayoutStoreListItems(GenerateStoreListItemData(group.Offers))));
    }
    std::ranges::stable_sort(groups, {}, &OfferCardGroupData::SortOrder);
    return groups;
}

// Returns nothing for a free pricing, which AddPrices takes as the sign that the offer is free.
// Otherwise there is a result even without a price entry, and its text is then empty.
std::optional<CostDataForOffers> StoreListItemFactory::CreateCostData(
    const economy::Pricing& pricing, int32_t quantity) {
    if (pricing.IsFree()) return {};
    // Multiplies in 64 bits, since the total can exceed an int32_t: 100 pieces at 30,000,000 make
    // 3,000,000,000, above the limit of 2,147,483,647.
    const auto total = [quantity](int32_t price) { return int64_t{quantity} * price; };
    CostDataForOffers cost;
    if (const auto& price = pricing.PricePresentationEntry) {
        // An override is shown as it is, without being multiplied by the quantity.
        cost.Cost.Cost = price->QuantityStringOverride.empty()
                             ? StringUtils::FormatNumber(total(price->Quantity))
                             : price->QuantityStringOverride;
        cost.Cost.Icon = price->Icon;
    }
    const auto struck = pricing.TryGetPresentable<StrikethroughPresentable>();
    // The pricing's own previous price takes precedence. The strikethrough presentable is used
    // only without one, and with neither the text stays empty.
    if (const auto& earlier = pricing.PrevPricePresentationEntry) {
        cost.StrikethroughPrice = earlier->QuantityStringOverride.empty()
                                      ? StringUtils::FormatNumber(total(earlier->Quantity))
                                      : earlier->QuantityStringOverride;
    } else if (struck && struck->has_prev_price()) {
        // Wraps the raw message so that its quantity can be read in the same way as that of other
        // entries.
        const economy::BrokerageEntryAsset price(
            std::make_shared<const economy::BrokerageEntryAsset::Message>(struck->prev_price()));
        cost.StrikethroughPrice =
            StringUtils::FormatNumber(total(economy::WholeQuantity(price.Q())));
    }
    return cost;
}

// Packs the items into columns in their given order. Small and XSmall cards go two to a column,
// others stand alone, and sizes aren't mixed. Small, Small, Small, Large, XSmall gives four
// columns: two Small, one Small, one Large, one XSmall. A half-filled column isn't revisited once
// another has been started.
std::vector<StoreListColumnData> StoreListItemLayout::LayoutStoreListItems(StoreListItems items) {
    std::vector<StoreListColumnData> columns;
    for (StoreListItemData& item : items) {
        const OfferCardSize size = item.OfferCardData.Size;
        const size_t fits = size == OfferCardSize::Small || size == OfferCardSize::XSmall ? 2 : 1;
        // The test for no columns must come first, because back() needs an element. The later
        // back().back() is valid because each new column receives an item right away.
        if (columns.empty() || columns.back().size() == fits ||
            columns.back().back().OfferCardData.Size != size) {
            columns.emplace_back();
        }
        columns.back().push_back(std::move(item));
    }
    return columns;
}

}  // namespace ui
