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

/// What an offer's card says, whatever is offered.
struct OfferCardData {
    OfferCardSize Size = OfferCardSize::Medium;
    OfferCardState State = OfferCardState::Available;
    std::string Title, Subtitle;
    OfferSubtitleType SubtitleType = OfferSubtitleType::Featured;
    std::optional<int32_t> AvailableCount;  ///< none where that isn't shown
    bool IsFeatured = false;
    ui::Rarity Rarity = Rarity::Unspecified;
    bool IsFree = false;  ///< at one of its prices
    bool Saved = false, Pinnable = false;
    bool HasNotification = false;
    std::string LockedMessage;
    economy::BrokerageListPtr OfferRewards;
    /// The offer has a picture of its own, which no card of what is in it replaces.
    bool HasIconOverride = false;
};

/// The hero who is offered, or whose look is.
struct OfferCharacterData {
    explicit OfferCharacterData(const heroes::ICharacter& hero)
        : Template(hero.Template()), CosmeticPresentable(hero.Cosmetic()) {}

    const std::string& CharacterTemplateID() const;
    const std::string& CharacterClass() const;
    const std::string& Logo() const;
    const std::string& Pose() const;
    /// Another look than the hero's own says nothing about what the hero does.
    bool ShowRole() const;

    heroes::CharacterTypes::TemplatePtr Template;
    heroes::CharacterTypes::CosmeticPtr CosmeticPresentable;
};

/// An offer as the player sees it.
struct StoreListItemData {
    int32_t SortOrder = 0;
    ui::OfferCardData OfferCardData;
    ui::OfferCostData OfferCostData;
    std::optional<ui::MarketingLabelData> MarketingLabelData, DiscountData;
    std::optional<TimerLabelData> ExpiryData;
    std::optional<ui::OfferCharacterData> OfferCharacterData;
    std::string Description;
    std::string Icon;
    int32_t Quantity = 1;  ///< of the one thing that is offered
    economy::OfferInstancePtr OfferInstance;
};
using StoreListItems = std::vector<StoreListItemData>;

/// Offers of one size, one above the other.
using StoreListColumnData = StoreListItems;

/// Offers under one heading.
struct OfferCardGroupData {
    int32_t SortOrder = 0;
    std::string CategoryHeading;
    std::optional<base::UtcTime> GroupExpiration, GroupRefresh;
    /// What its offers are drawn from; null where they are always the same.
    economy::BrokerageListPtr GroupItems;
    std::vector<StoreListColumnData> Columns;
};

namespace StoreUtils {

using AssetOverrideType = trov::assets::trovpresentables::client::AssetOverrideType;

/// What the config shows in the place of the usual; empty for nothing else.
std::string GetAssetOverride(const platform::WithPresentablesContainer& presentables,
                             AssetOverrideType type);
std::string GetAssetOverride(
    const zek::assets::presentables::common::PresentablesContainer& presentables,
    AssetOverrideType type);
/// Whether it is a hero or a hero's look.
bool IsCharacterReward(const economy::IBrokerageEntry& reward);

}  // namespace StoreUtils

/// Turns what the store offers into what the player sees. Main thread.
namespace StoreListItemFactory {

/// Throws where the offer names a look that there isn't.
StoreListItemData ConvertFromOffer(const economy::OfferInstancePtr& offer);
/// In the order in which they are shown. What can't be shown is logged and left out.
StoreListItems GenerateStoreListItemData(const std::vector<economy::OfferInstancePtr>& offers);
/// The groups in the order in which they are shown.
std::vector<OfferCardGroupData> GenerateStoreTabOfferData(const economy::StoreTabInstance& tab);

/// What that many cost; none where they are free.
std::optional<CostDataForOffers> CreateCostData(const economy::Pricing& pricing, int32_t quantity);

}  // namespace StoreListItemFactory

namespace StoreListItemLayout {

/// Leaves the items in their order. Low ones of the same size stand two to a column.
std::vector<StoreListColumnData> LayoutStoreListItems(StoreListItems items);

}  // namespace StoreListItemLayout
}  // namespace ui
