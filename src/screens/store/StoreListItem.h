#pragma once

#include "economy/offers/Offers.h"
#include "heroes/roster/ICharacter.h"
#include "screens/store/OfferCosts.h"
#include "screens/store/OfferLabels.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

enum class OfferCardSize : int32_t { Large, Medium, Narrow, Small, XSmall };
ENUM_NAMES(OfferCardSize, Large, Medium, Narrow, Small, XSmall)
enum class OfferCardState : int32_t { Available, Locked, SoldOut };
ENUM_NAMES(OfferCardState, Available, Locked, SoldOut)

/// The part of a card's data that doesn't depend on the kind of offer.
struct OfferCardData {
    OfferCardSize Size = OfferCardSize::Medium;
    OfferCardState State = OfferCardState::Available;
    std::string Title, Subtitle;
    OfferSubtitleType SubtitleType = OfferSubtitleType::Featured;
    std::optional<int32_t> AvailableCount;  ///< empty if the number isn't shown
    bool IsFeatured = false;
    ui::Rarity Rarity = Rarity::Unspecified;
    bool IsFree = false;  ///< one of its prices is free
    bool Saved = false, Pinnable = false;
    bool HasNotification = false;
    std::string LockedMessage;
    economy::BrokerageListPtr OfferRewards;
    /// The offer has its own picture, which takes precedence over the card of its item.
    bool HasIconOverride = false;
};

/// The hero whom an offer contains, or for whom it contains a costume.
struct OfferCharacterData {
    explicit OfferCharacterData(const heroes::ICharacter& hero)
        : Template(hero.Template()), CosmeticPresentable(hero.Cosmetic()) {}

    const std::string& CharacterTemplateID() const;
    const std::string& CharacterClass() const;
    const std::string& Logo() const;
    const std::string& Pose() const;
    /// False for costumes, which don't change the hero's role.
    bool ShowRole() const;

    heroes::CharacterTypes::TemplatePtr Template;
    heroes::CharacterTypes::CosmeticPtr CosmeticPresentable;
};

/// An offer as shown to the player.
struct StoreListItemData {
    int32_t SortOrder = 0;
    ui::OfferCardData OfferCardData;
    ui::OfferCostData OfferCostData;
    std::optional<ui::MarketingLabelData> MarketingLabelData, DiscountData;
    std::optional<TimerLabelData> ExpiryData;
    std::optional<ui::OfferCharacterData> OfferCharacterData;
    std::string Description;
    std::string Icon;
    int32_t Quantity = 1;  ///< only if the offer contains a single item
    economy::OfferInstancePtr OfferInstance;
};
using StoreListItems = std::vector<StoreListItemData>;

/// Offers of the same size that are stacked in a column.
using StoreListColumnData = StoreListItems;

/// A group of offers with a heading.
struct OfferCardGroupData {
    int32_t SortOrder = 0;
    std::string CategoryHeading;
    std::optional<base::UtcTime> GroupExpiration, GroupRefresh;
    /// The items from which the offers are randomly drawn; null if the offers are fixed.
    economy::BrokerageListPtr GroupItems;
    std::vector<StoreListColumnData> Columns;
};

namespace StoreUtils {

using AssetOverrideType = trov::assets::trovpresentables::client::AssetOverrideType;

/// Returns the configured replacement for an asset, or an empty string if there is none.
std::string GetAssetOverride(const platform::WithPresentablesContainer& presentables,
                             AssetOverrideType type);
std::string GetAssetOverride(
    const zek::assets::presentables::common::PresentablesContainer& presentables,
    AssetOverrideType type);
/// Returns whether the reward is a hero or a hero's costume.
bool IsCharacterReward(const economy::IBrokerageEntry& reward);

}  // namespace StoreUtils

/// Converts the store's offers to what the player sees. Main thread only.
namespace StoreListItemFactory {

/// Throws if the offer refers to an unknown costume.
StoreListItemData ConvertFromOffer(const economy::OfferInstancePtr& offer);
/// Returns the items in display order. Offers that can't be shown are logged and skipped.
StoreListItems GenerateStoreListItemData(const std::vector<economy::OfferInstancePtr>& offers);
/// Returns the groups in display order.
std::vector<OfferCardGroupData> GenerateStoreTabOfferData(const economy::StoreTabInstance& tab);

/// Returns the price of `quantity` pieces, or nothing if they are free.
std::optional<CostDataForOffers> CreateCostData(const economy::Pricing& pricing, int32_t quantity);

}  // namespace StoreListItemFactory

namespace StoreListItemLayout {

/// Distributes the items to columns without changing their order. Two small items of the same size
/// share a column.
std::vector<StoreListColumnData> LayoutStoreListItems(StoreListItems items);

}  // namespace StoreListItemLayout
}  // namespace ui
