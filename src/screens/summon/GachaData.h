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

/// A hero of a summon: one whom it features, or one who came, with what he brought along.
struct GachaHeroData {
    explicit GachaHeroData(heroes::ICharacterPtr character);

    heroes::ICharacterPtr Character;
    Rarity HeroRarity;

    // Of a summon that features him.
    std::string GearTemplateId;
    std::vector<std::string> ExclusiveSpecialMoveIds;
    bool IsExclusiveGearTemplate() const;
    // The special move that comes with him and whose it is, or else a token for one.
    std::string SpecialMoveId, SpecialMoveCharacterId;
    int32_t SpecialMoveLevel = 0;
    economy::PresentationEntryPtr SpecialMoveTokenPresentation;

    // Of one who came. The lists are null where there was nothing.
    economy::BrokerageListPtr SpecialMoveOrToken, DupeCurrency;
    bool IsDupe = false;  ///< the player had him already
    bool IsOverSurgeUpgrade = false;
    int32_t OverSurgeOldLevel = 0, OverSurgeNewLevel = 0;

    std::string HeroName() const;
    std::string HeroRole() const;  ///< his class
    const std::string& HeroId() const { return Character->ID(); }
    std::string TemplateId() const { return Character->TemplateID(); }
    std::string HeroPoseImage() const;
};

/// A hero whom a summon features, with the chance that he comes.
struct GachaFeaturedPick {
    std::shared_ptr<const GachaHeroData> Hero;
    int32_t Probability = 0;
};

/// A banner, as the screens of summons show it.
struct GachaSummonInfo {
    using SummonPtr = heroes::SummoningManager::SummonPtr;

    GachaSummonInfo(SummonPtr summon, std::vector<std::string> exclusiveSpecialMoveIds);

    const SummonPtr Summon;
    const std::vector<std::string> ExclusiveSpecialMoveIds;  ///< no other summon has them
    std::vector<GachaHeroData> HeroesData;                   ///< whom it features
    std::string BannerBackground;
    std::vector<SummoningPricingData> Pricings;
    std::set<std::string> AvailableSpecialMoveIds;  ///< what all present summons can bring

    std::string SummonTypeTitle() const;  ///< "HEROIC SUMMON"
    std::string SummonTitle() const;
    std::string SummonDescription() const;
    std::string PreviewTitle() const;
    const std::optional<base::UtcTime>& SummonExpiry() const { return Summon->EndDate; }
    int32_t GuaranteedProgress() const { return Summon->Count; }
    int32_t GuaranteedMaxAmount() const { return Summon->Data->channel_max(); }
};
using GachaSummonInfoPtr = std::shared_ptr<const GachaSummonInfo>;

/// The stages of summons, and what is played on them.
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

/// For the screen with all banners.
struct GachaScreenData : ScreenData {
    GachaScreenData();

    // The banner on show, which the screen comes back to: the id, or the place where it is gone.
    int32_t SelectedBannerIndex = 0;
    std::string SelectedBannerId;
    bool IsOpenRateInfo = false;  ///< the odds were open when it was left
};

/// For the screen on which a cube is drawn to the chest.
struct GachaSummonsScreenData : ScreenData {
    using SummonPtr = TrovSummonMessage::SummonPtr;

    GachaSummonsScreenData(SummonPtr summon, SummoningPricingData pricingOne,
                           std::optional<SummoningPricingData> pricingTen,
                           std::vector<std::string> exclusiveSpecialMoveIds);

    const SummonPtr Summon;
    const SummoningPricingData PricingOne;
    const std::optional<SummoningPricingData> PricingTen;  ///< none: there is only one cube
    const std::vector<std::string> ExclusiveSpecialMoveIds;
};

struct GachaOpenHeroPage {
    GachaHeroData HeroData;
    std::set<std::string> AvailableSpecialMoveIds;
};

/// All that a summon brought, in its order.
struct GachaOpenData {
    std::vector<GachaOpenHeroPage> GachaOpenPages;
    bool HasHiddenHeroes = false;  ///< some came whom this device can't show
    economy::PresentationEntries OverflowRewards;  ///< what the inventory had no room for
};
using GachaOpenDataPtr = std::shared_ptr<const GachaOpenData>;

/// For the screen on which the heroes come one by one.
struct GachaOpenScreenData : ScreenData {
    using SummonPtr = TrovSummonMessage::SummonPtr;

    GachaOpenScreenData(SummonPtr summon, SummoningPricingData pricing, GachaOpenDataPtr openData,
                        std::vector<std::string> exclusiveSpecialMoveIds);

    const GachaOpenDataPtr OpenData;
    const SummonPtr Summon;
    const SummoningPricingData Pricing;
    const std::vector<std::string> ExclusiveSpecialMoveIds;
    SummonUnderWayPtr UnderWay;  ///< none once the screen was left
};

struct GachaOddsModalScreenData : ModalBaseScreenData {
    explicit GachaOddsModalScreenData(GachaSummonInfoPtr summonInfo);
    const GachaSummonInfoPtr SummonInfo;
};

/// For the screen on which the player says whom he hopes for: one hero of each class.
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
    /// Whether the wishlist counts, as the server has it.
    UI_PROP(bool, IsActivated, false)
};

namespace GachaWishlistHelper {

/// Empty where the summon has none, and for no summon.
std::string GetWishlistID(const GachaSummonInfo* info);
bool IsWishlistActive(const std::string& wishlistId);

}  // namespace GachaWishlistHelper
}  // namespace ui
