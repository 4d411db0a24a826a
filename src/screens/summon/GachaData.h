#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "economy/brokerage/BrokeragePresentation.h"
#include "heroes/roster/ICharacter.h"
#include "heroes/summoning/SummoningManager.h"
#include "screens/heroes/HeroCardData.h"
#include "screens/summon/SummonUnderWay.h"
#include "ui/core/messages/SummonMessages.h"
#include "ui/modals/ModalBase.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

/// A hero of a summon: either one whom the summon features, or one whom the player received, with
/// the extras that came along.
struct GachaHeroData {
    explicit GachaHeroData(heroes::ICharacterPtr character);

    heroes::ICharacterPtr Character;
    Rarity HeroRarity;

    // For featured heroes.
    std::string GearTemplateId;
    std::vector<std::string> ExclusiveSpecialMoveIds;
    bool IsExclusiveGearTemplate() const;
    // The special move that comes with the hero and the character it belongs to, or a token for
    // one. No summon sets these at the moment.
    std::string SpecialMoveId, SpecialMoveCharacterId;
    int32_t SpecialMoveLevel = 0;
    economy::PresentationEntryPtr SpecialMoveTokenPresentation;

    // For received heroes. The lists are null if they would be empty.
    economy::BrokerageListPtr SpecialMoveOrToken, DupeCurrency;
    bool IsDupe = false;  ///< the player already had this hero
    bool IsOverSurgeUpgrade = false;
    int32_t OverSurgeOldLevel = 0, OverSurgeNewLevel = 0;

    std::string HeroName() const;
    std::string HeroRole() const;  ///< the hero's class
    const std::string& HeroId() const { return Character->ID(); }
    std::string TemplateId() const { return Character->TemplateID(); }
    std::string HeroPoseImage() const;
};

/// A featured hero with the probability of receiving them.
struct GachaFeaturedPick {
    std::shared_ptr<const GachaHeroData> Hero;
    int32_t Probability = 0;
};

/// A summon banner, with everything that the summon screens show.
struct GachaSummonInfo {
    using SummonPtr = heroes::SummoningManager::SummonPtr;

    GachaSummonInfo(SummonPtr summon, std::vector<std::string> exclusiveSpecialMoveIds);

    const SummonPtr Summon;
    const std::vector<std::string> ExclusiveSpecialMoveIds;  ///< moves that no other summon offers
    std::vector<GachaHeroData> HeroesData;                   ///< the featured heroes
    std::string BannerBackground;
    std::vector<SummoningPricingData> Pricings;
    std::set<std::string> AvailableSpecialMoveIds;  ///< from all current summons

    std::string SummonTypeTitle() const;  ///< such as "HEROIC SUMMON"
    std::string SummonTitle() const;
    std::string SummonDescription() const;
    std::string PreviewTitle() const;
    const std::optional<base::UtcTime>& SummonExpiry() const { return Summon->EndDate; }
    int32_t GuaranteedProgress() const { return Summon->Count; }
    int32_t GuaranteedMaxAmount() const { return Summon->Data->channel_max(); }
};
using GachaSummonInfoPtr = std::shared_ptr<const GachaSummonInfo>;

/// Asset names of the summon stages, and the names of their timelines.
struct GachaStagePaths {
    static constexpr const char* STAGE_REVEAL_ASSET = "Stage_Gacha_Reveal_FE";
    static constexpr const char* STAGE_REVEAL_LEGENDARY_ASSET = "Stage_Gacha_Reveal_Legendary_FE";
    static constexpr const char* STAGE_SUMMONING_ASSET = "Stage_Gacha_Summoning_FE";
    static constexpr const char* TIMELINE_OPEN_CRYSTAL_LEGENDARY = "open_crystal_legend";
    static constexpr const char* TIMELINE_OPEN_CRYSTAL_RARE = "open_crystal_rare";
    static constexpr const char* TIMELINE_OPEN_CRYSTAL_COMMON = "open_crystal_common";
    static constexpr const char* TIMELINE_SILHOUETTE_LEGENDARY = "silhouette_reveal_legend";
    static constexpr const char* TIMELINE_SILHOUETTE_RARE = "silhouette_reveal_rare";
};

/// Data of the screen with all banners.
struct GachaScreenData : ScreenData {
    GachaScreenData();

    // The banner to return to. If no banner has this ID any more, the index is used.
    int32_t SelectedBannerIndex = 0;
    std::string SelectedBannerId;
    bool IsOpenRateInfo = false;  ///< the odds were open when the player left the screen
};

/// Data of the screen on which the player drags a cube to the chest.
struct GachaSummonsScreenData : ScreenData {
    using SummonPtr = TrovSummonMessage::SummonPtr;

    GachaSummonsScreenData(SummonPtr summon, SummoningPricingData pricingOne,
                           std::optional<SummoningPricingData> pricingTen,
                           std::vector<std::string> exclusiveSpecialMoveIds);

    const SummonPtr Summon;
    const SummoningPricingData PricingOne;
    const std::optional<SummoningPricingData> PricingTen;  ///< if empty, there is only one cube
    const std::vector<std::string> ExclusiveSpecialMoveIds;
};

struct GachaOpenHeroPage {
    GachaHeroData HeroData;
    std::set<std::string> AvailableSpecialMoveIds;
};

/// Everything that a summon brought, in the server's order.
struct GachaOpenData {
    std::vector<GachaOpenHeroPage> GachaOpenPages;
    bool HasHiddenHeroes = false;  ///< the player received heroes that this client can't show
    /// Rewards that didn't fit into the inventory. No summon sets these at the moment.
    economy::PresentationEntries OverflowRewards;
};
using GachaOpenDataPtr = std::shared_ptr<const GachaOpenData>;

/// Data of the screen that reveals the heroes one by one.
struct GachaOpenScreenData : ScreenData {
    using SummonPtr = TrovSummonMessage::SummonPtr;

    GachaOpenScreenData(SummonPtr summon, SummoningPricingData pricing, GachaOpenDataPtr openData,
                        std::vector<std::string> exclusiveSpecialMoveIds);

    const GachaOpenDataPtr OpenData;
    const SummonPtr Summon;
    const SummoningPricingData Pricing;
    const std::vector<std::string> ExclusiveSpecialMoveIds;
    SummonUnderWayPtr UnderWay;  ///< null once the player has left the screen
};

struct GachaOddsModalScreenData : ModalBaseScreenData {
    explicit GachaOddsModalScreenData(GachaSummonInfoPtr summonInfo);
    const GachaSummonInfoPtr SummonInfo;
};

/// Data of the screen on which the player chooses a preferred hero of each class.
class GachaWishlistScreenData : public ScreenData {
public:
    explicit GachaWishlistScreenData(GachaSummonInfoPtr summonInfo = {});

    const ui::GachaSummonInfoPtr GachaSummonInfo;
    std::function<void()> BackClickedEvent;

    UI_PROP(HeroCardDataPtr, MightSlot)
    UI_PROP(HeroCardDataPtr, ResilienceSlot)
    UI_PROP(HeroCardDataPtr, AgilitySlot)
    UI_PROP(HeroCardDataPtr, TacticsSlot)
    UI_PROP(std::shared_ptr<HeroCardGridData>, ChoiceGrid)
    UI_PROP(std::string, ProgressText, "0/4")
    /// Whether the wishlist is active on the server.
    UI_PROP(bool, IsActivated, false)
};

namespace GachaWishlistHelper {

/// Returns an empty string if `info` is null or the summon has no wishlist.
std::string GetWishlistID(const GachaSummonInfo* info);
bool IsWishlistActive(const std::string& wishlistId);

}  // namespace GachaWishlistHelper
}  // namespace ui
