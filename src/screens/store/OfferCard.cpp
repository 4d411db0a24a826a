/*
 * Turns the data of a store offer into a card, mostly by switching style classes and filling the
 * parts that the document has. `AddOfferCard` picks the kind of card and calls the virtual
 * `SetData`, where the hero and item cards add their own pictures to what the base class shows.
 * Rewards are converted to item cards through `BrokerageCardDataManager`, and the results arrive
 * in callbacks bound to a `LatestRequest`. A card can be given new data, so requests for the
 * previous offer are dropped before new ones start. The size has to be set first, because the
 * title and the reward list depend on it.
 */
#include "screens/store/OfferCard.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/items/HeroClassElement.h"
#include "ui/widgets/texts/TimerLabel.h"

namespace ui {

namespace {

/// The number of rewards that fit on a card.
constexpr size_t MostRewards = 4;

// An empty key leaves the current picture in place, and a document without the image is accepted.
void ShowPicture(toolkit::Element& card, const char* part, const std::string& key) {
    auto* const image = card.Q<TrovImage>(part);
    if (image && !key.empty()) image->SetImage(key);
}

}  // namespace

void OfferCard::Bind() {
    AnimatedButtonBase::Bind();
    // These texts don't depend on the offer, so they are written once, whether or not the labels
    // are visible.
    for (const auto& [label, text] : {std::pair("offer-card__available-label", StoreStrings::Limit),
                                      {"offer-card__saved-label", StoreStrings::Saved},
                                      {"offer-card__sold-out-label", StoreStrings::SoldOut},
                                      {"offer-card__claim-label", CommonStrings::ClaimText}}) {
        WriteText(*this, label, text);
    }
}

void OfferCard::SetData(const StoreListItemData& item) {
    const OfferCardData& card = item.OfferCardData;
    // Has to precede `SetTitle` and `ShowBundle`, which read the stored size.
    SetOfferSize(card.Size);
    SetOfferState(card.State);
    SetHasBorder(card.IsFeatured);
    SetTitle(card.Title);
    // An offer without a count is treated like 0, which removes the limit class.
    SetAvailableCount(card.AvailableCount.value_or(0));
    SetLockedMessage(card.LockedMessage);
    SetIsFree(card.IsFree);
    SetHasNotification(card.HasNotification);
    SetRarity(card.Rarity);
    SetPinnable(card.Pinnable);
    SetSaved(card.Saved);

    if (auto* const subtitle =
            TryQFromInstance<OfferSubtitleLabel>(*this, "offer-card__subtitle")) {
        subtitle->SetType(card.SubtitleType);
        subtitle->SetLabel(card.Subtitle);
        // Hides the element around the subtitle, so that an empty subtitle doesn't leave its
        // surroundings behind.
        SetVisible(subtitle->Parent(), !card.Subtitle.empty());
    }
    ShowPrices(item);
    ShowLabel("offer-card__marketing-label", "offer-card--has-marketing-label",
              item.MarketingLabelData);
    ShowLabel("offer-card__discount-label", "offer-card--has-discount", item.DiscountData);
    // Without expiry data only the class changes; the timer keeps the data it had.
    SetHasTimer(item.ExpiryData.has_value());
    auto* const timer = Q<TimerLabel>();
    if (timer && item.ExpiryData) timer->SetTimerData(*item.ExpiryData);
    ShowBundle(card.OfferRewards);
}

void OfferCard::ShowPrices(const StoreListItemData& item) {
    auto* const freeLabel = TryQFromInstance<MarketingLabel>(*this, "offer-card__free-label");
    if (freeLabel && item.OfferCardData.IsFree) {
        freeLabel->SetData(MarketingLabelData::FreeLabelData());
    }
    // A free offer has no primary cost either, but it shows the free label and so doesn't count as
    // lacking a price.
    EnableClass("offer-card--no-price",
                !item.OfferCardData.IsFree && !item.OfferCostData.PrimaryCost);
    if (auto* const costs = TryQFromInstance<OfferCardCosts>(*this, "offer-card-costs")) {
        const auto& second = item.OfferCostData.SecondaryCost;
        costs->SetData(item.OfferCostData);
        // Two prices have to share the space, so both become small. A second cost with an empty
        // text doesn't count.
        costs->SetSmall(second && !second->Cost.Cost.empty());
    }
}

// The class follows the data even if the document lacks the label. Without data the label keeps
// its old content, and the class is what tells the style sheet that there is none.
void OfferCard::ShowLabel(const char* part, const char* hasClass,
                          const std::optional<MarketingLabelData>& data) {
    EnableClass(hasClass, data.has_value());
    auto* const label = TryQFromInstance<MarketingLabel>(*this, part);
    if (label && data) label->SetData(*data);
}

// Lists the rewards of an offer that has more than one, on cards of a sufficient size. The
// conversion may finish later, so the list's visibility is decided here from the number of
// entries, while the overflow depends on the number of cards that come back.
void OfferCard::ShowBundle(const economy::BrokerageListPtr& rewards) {
    Element* const bundle = Q("offer-card__bundle-list");
    Element* const overflow = Q("offer-card__overflow");
    if (!bundle || !overflow) return;
    // Low cards have no room for a list of rewards.
    const bool isLow = _size == Size::Small || _size == Size::XSmall;
    const bool isBundle = !isLow && rewards && rewards->BrokerageEntries().size() > 1;
    SetVisible(bundle, isBundle);
    ui::Hide(overflow);
    // Comes before the early return, so that cards still being made for an earlier offer can't
    // appear on one without a bundle.
    _bundle.Drop();
    if (!isBundle) return;
    BrokerageCardDataManager::Get().ConvertToBrokerageItemCardData(
        rewards, WhileLatest(*this, _bundle, [this, bundle, overflow](BrokerageItemCards cards) {
            // The overflow label takes the place of one card. Four cards are all shown; of six,
            // three are shown and the label says "+3". The label must be written before the
            // resize, which discards the full number.
            if (cards.size() > MostRewards) {
                const size_t shown = MostRewards - 1;
                ui::Show(overflow);
                WriteText(*this, "offer-card__overflow-label",
                          "+" + std::to_string(cards.size() - shown));
                cards.resize(shown);
            }
            for (const auto& card : cards) card->SuppressDetailsModal = true;
            const auto data = std::make_shared<BrokerageListData>();
            data->SetCards(cards);
            if (auto* const list = bundle->Q<BrokerageList>()) list->SetDataSource(data);
        }));
}

// Also remembers the size for later calls. It doesn't redo the title or the reward list, so these
// have to be set again after a change of size.
void OfferCard::SetOfferSize(Size size) {
    static const std::map<Size, std::string> classes = {{Size::Large, "offer-card--large"},
                                                        {Size::Medium, "offer-card--medium"},
                                                        {Size::Narrow, "offer-card--narrow"},
                                                        {Size::Small, "offer-card--small"},
                                                        {Size::XSmall, "offer-card--xsmall"}};
    _size = size;
    SwapInClassList(*this, size, classes);
    auto* const discount = TryQFromInstance<MarketingLabel>(*this, "offer-card__discount-label");
    if (!discount) return;
    // The discount label has only two sizes here: large and medium cards use the large one, all
    // others the small one.
    discount->SetSize(size == Size::Large || size == Size::Medium ? MarketingLabelSize::Large
                                                                  : MarketingLabelSize::Small);
}

// Besides the class, this takes the color out of the pictures of offers that are locked or sold
// out. The pictures belong to the derived cards, but are looked up by name here so that both kinds
// behave alike; those a card doesn't have are skipped.
void OfferCard::SetOfferState(State state) {
    static const std::map<State, std::string> classes = {
        {State::Available, "offer-card--available"},
        {State::Locked, "offer-card--locked"},
        {State::SoldOut, "offer-card--sold-out"}};
    SwapInClassList(*this, state, classes);
    for (const char* const part :
         {"hero-card__hero-pose", "hero-card__hero-logo", "item-card__item-icon"}) {
        if (Element* const image = Q(part)) {
            image->EnableClass("desaturate", state != State::Available);
        }
    }
}

void OfferCard::SetRarity(Rarity rarity) { SetRarityClass(*this, "offer-card--", rarity); }

// The line height is put in front of the text as a rich text tag, 20 for the two largest sizes and
// 16 for the others. An empty title gets no tag, since `ShowText` would otherwise see a text and
// not hide the label.
void OfferCard::SetTitle(const std::string& title) {
    const bool isHigh = _size == Size::Large || _size == Size::Medium;
    ShowText(*this, "offer-card__title",
             title.empty() ? "" : (isHigh ? "<line-height=20>" : "<line-height=16>") + title);
}

void OfferCard::SetLockedMessage(const std::string& message) {
    WriteText(*this, "offer-card__locked-label",
              message.empty() ? std::string(CommonStrings::Locked) : message);
}

void OfferCard::SetAvailableCount(int count) {
    EnableClass("offer-card--has-limit", count > 0);
    // A count below 1 leaves the old number in the label, which the missing class makes
    // irrelevant.
    if (count > 0) WriteText(*this, "offer-card__available-count", std::to_string(count));
}

void OfferCard::SetHasNotification(bool has) {
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(has);
}

// Attributes go through the same setters as `SetData`, so they follow the same rules, such as the
// title's dependence on the size.
void OfferCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("offer-size", &OfferCard::SetOfferSize);
    attributes.Add("offer-state", &OfferCard::SetOfferState);
    attributes.Add("rarity", &OfferCard::SetRarity);
    attributes.Add("has-border", &OfferCard::SetHasBorder);
    attributes.Add("title", &OfferCard::SetTitle);
    attributes.Add("locked-message", &OfferCard::SetLockedMessage);
    attributes.Add("available-count", &OfferCard::SetAvailableCount);
    attributes.Add("is-free", &OfferCard::SetIsFree);
    attributes.Add("has-notification", &OfferCard::SetHasNotification);
    attributes.Add("has-timer", &OfferCard::SetHasTimer);
    attributes.Add("pinnable", &OfferCard::SetPinnable);
    attributes.Add("saved", &OfferCard::SetSaved);
}

// Without character data, the hero's parts stay as they are and only the common parts are updated.
void HeroOfferCard::SetData(const StoreListItemData& item) {
    if (const auto& hero = item.OfferCharacterData) {
        SetHeroPoseAddress(hero->Pose());
        SetHeroLogoAddressable(hero->Logo());
        SetHeroClass(hero->CharacterClass());
        // Whether the role is shown is decided apart from which class it shows, so the flag is
        // filled even when hidden.
        SetVisible(Q("hero-card__role-flag"), hero->ShowRole());
    }
    OfferCard::SetData(item);
}

void HeroOfferCard::SetHeroPoseAddress(const std::string& key) {
    ShowPicture(*this, "hero-card__hero-pose", key);
}

void HeroOfferCard::SetHeroLogoAddressable(const std::string& key) {
    ShowPicture(*this, "hero-card__hero-logo", key);
}

void HeroOfferCard::SetHeroClass(const std::string& heroClass) {
    if (auto* const flag = TryQFromInstance<HeroClassElement>(*this, "hero-card__role-flag")) {
        flag->SetHeroClass(heroClass);
    }
}

void HeroOfferCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    OfferCard::DeclareAttributes(attributes);
    attributes.Add("hero-pose-address", &HeroOfferCard::SetHeroPoseAddress);
    attributes.Add("hero-logo-addressable", &HeroOfferCard::SetHeroLogoAddressable);
    attributes.Add("hero-class", &HeroOfferCard::SetHeroClass);
}

// Shows the item's icon at once and then asks for a card that may replace it. The icon therefore
// remains if the offer overrides it, has no rewards, or its first reward has no card of its own.
void ItemOfferCard::SetData(const StoreListItemData& item) {
    OfferCard::SetData(item);
    const OfferCardData& card = item.OfferCardData;
    SetQuantity(item.Quantity);
    for (const char* const label : {"item-card__quantity", "item-card__quantity-outline"}) {
        // A locked offer doesn't show its quantity, whatever the number is.
        SetVisible(Q(label), card.State != State::Locked);
    }
    SetAddressableIconName(item.Icon);
    ui::Hide(Q("item-card__brokerage-slot"));
    // Has to happen before the returns below; otherwise a card requested for the previous offer
    // could cover the new icon.
    _card.Drop();
    if (card.HasIconOverride || !card.OfferRewards) return;
    const auto& rewards = card.OfferRewards->BrokerageEntries();
    if (rewards.empty()) return;
    base::FireAndForget<BrokerageItemCardDataPtr>(
        BrokerageCardDataManager::Get().TryGetProviderCardAsync(rewards.front()), {},
        WhileLatest(*this, _card,
                    [this](const BrokerageItemCardDataPtr& own) { ShowItemCard(own); }));
}

// Puts the loaded card in place of the icon. If the document has no slot or there is no card, it
// returns before touching the icon.
void ItemOfferCard::ShowItemCard(const BrokerageItemCardDataPtr& card) {
    Element* const slot = Q("item-card__brokerage-slot");
    auto* const shown = slot ? slot->Q<BrokerageItemCard>() : nullptr;
    if (!shown || !card) return;
    card->SuppressDetailsModal = true;
    // The quantity is already shown by the labels of the offer card, so the inner card stays at 1.
    card->SetQuantity(1);
    shown->SetDataSource(card);
    ui::Show(slot);
    // The icon is given up only after its replacement is visible. The next `SetData` sets it
    // again.
    if (auto* const icon = Q<TrovImage>("item-card__item-icon")) icon->Release();
}

// The text goes into two labels, one of them for the outline, which must always match. A quantity
// of 3 reads "x3"; for 1 or less, the class tells the style sheet to hide them.
void ItemOfferCard::SetQuantity(int quantity) {
    EnableClass("item-card--no-quantity", quantity <= 1);
    const std::string text = "x" + StringUtils::FormatNumber(quantity);
    WriteText(*this, "item-card__quantity", text);
    WriteText(*this, "item-card__quantity-outline", text);
}

void ItemOfferCard::SetAddressableIconName(const std::string& key) {
    ShowPicture(*this, "item-card__item-icon", key);
}

void ItemOfferCard::DeclareAttributes(toolkit::Attributes& attributes) const {
    OfferCard::DeclareAttributes(attributes);
    attributes.Add("quantity", &ItemOfferCard::SetQuantity);
    attributes.Add("addressable-icon-name", &ItemOfferCard::SetAddressableIconName);
}

// Character data decides between the two kinds of card. `OfferInstance` must be set, as its ID
// goes into the name; the prefix is the same for hero cards. The card is then found by its base
// class, and the virtual `SetData` fills it according to its kind.
OfferCard& AddOfferCard(toolkit::Element& container, const StoreListItemData& item) {
    toolkit::Element& instance =
        AddInstance(container, item.OfferCharacterData ? "HeroOfferCard" : "ItemOfferCard");
    instance.SetName("item-card__root__" + item.OfferInstance->Asset().offer_instance_id());
    auto& card = MustQ<OfferCard>(instance);
    card.SetData(item);
    return card;
}

}  // namespace ui
