/*
 * Builds the records that the summon screens share: heroes, banners and the data of the screens.
 * Constructors with arguments move them into the members, and several screens also choose their
 * header and background here, so a screen gets its look along with its content. The text getters
 * read the hero's or the summon's data on each call and store nothing, so those pointers must not
 * be null. The wishlist helpers work in two steps: `GetWishlistID` takes the ID from a banner, and
 * `IsWishlistActive` looks that ID up in the manager.
 */
#include "screens/summon/GachaData.h"

#include <algorithm>

#include "economy/drops/WishlistsManager.h"
#include "heroes/schemas/Characters.h"
#include "platform/assets/StandardPresentables.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/frontstage/TrovBackgroundType.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

// `HeroRarity` is read through the member `Character`, because the parameter is already moved from
// by then. This works only while `Character` is declared before `HeroRarity`. The character must
// not be null; a template without a rarity gives `Unspecified`.
GachaHeroData::GachaHeroData(heroes::ICharacterPtr character)
    : Character(std::move(character)),
      HeroRarity(RarityOf(Character->Template()->presentables()).value_or(Rarity::Unspecified)) {}

bool GachaHeroData::IsExclusiveGearTemplate() const {
    // The check for an empty ID comes first, so a hero without gear is never exclusive, whatever
    // the list contains.
    return !GearTemplateId.empty() && std::ranges::find(ExclusiveSpecialMoveIds, GearTemplateId) !=
                                          ExclusiveSpecialMoveIds.end();
}

std::string GachaHeroData::HeroName() const { return Name(*Character->Template()); }

std::string GachaHeroData::HeroRole() const { return Character->Template()->class_(); }

// The pose comes from the character's cosmetic, while name and role come from the template.
std::string GachaHeroData::HeroPoseImage() const { return Character->Cosmetic()->pose(); }

GachaSummonInfo::GachaSummonInfo(SummonPtr summon, std::vector<std::string> exclusiveSpecialMoveIds)
    : Summon(std::move(summon)), ExclusiveSpecialMoveIds(std::move(exclusiveSpecialMoveIds)) {}

std::string GachaSummonInfo::SummonTypeTitle() const {
    // The short name is inserted into a localized pattern, so each language decides where it
    // stands in the title.
    return StringUtils::Format(GachaLocalization::ID_SCREENS_SUMMONS_BASE_TYPE_TITLE_LABEL,
                               PreviewTitle());
}

std::string GachaSummonInfo::SummonTitle() const { return Name(Summon->Data->presentable()); }

std::string GachaSummonInfo::SummonDescription() const {
    return Description(Summon->Data->presentable());
}

std::string GachaSummonInfo::PreviewTitle() const {
    return Summon->Data->presentable().short_name_localized().translated();
}

GachaScreenData::GachaScreenData() {
    HeaderTitle = GachaLocalization::ID_COMMON_TITLES_BASE_SUMMONS;
    HeaderData = std::make_shared<TrovHeaderData>(TrovHeaderState::SHOW_BACK_AND_RESOURCES,
                                                  ResourceBarState::Summons);
    BgType = TrovBackgroundType::EMPTY_GACHA;
}

GachaSummonsScreenData::GachaSummonsScreenData(SummonPtr summon, SummoningPricingData pricingOne,
                                               std::optional<SummoningPricingData> pricingTen,
                                               std::vector<std::string> exclusiveSpecialMoveIds)
    : Summon(std::move(summon)),
      PricingOne(std::move(pricingOne)),
      PricingTen(std::move(pricingTen)),
      ExclusiveSpecialMoveIds(std::move(exclusiveSpecialMoveIds)) {
    HeaderState = TrovHeaderState::HIDDEN;
    BgType = TrovBackgroundType::NONE;
}

// `UnderWay` isn't a parameter, so whoever creates this data has to set it afterwards.
GachaOpenScreenData::GachaOpenScreenData(SummonPtr summon, SummoningPricingData pricing,
                                         GachaOpenDataPtr openData,
                                         std::vector<std::string> exclusiveSpecialMoveIds)
    : OpenData(std::move(openData)),
      Summon(std::move(summon)),
      Pricing(std::move(pricing)),
      ExclusiveSpecialMoveIds(std::move(exclusiveSpecialMoveIds)) {
    HeaderState = TrovHeaderState::HIDDEN;
    BgType = TrovBackgroundType::NONE;
}

GachaOddsModalScreenData::GachaOddsModalScreenData(GachaSummonInfoPtr summonInfo)
    : SummonInfo(std::move(summonInfo)) {
    Title = GachaLocalization::ID_SCREENS_SUMMONS_BASE_ODDS_TITLE;
}

GachaWishlistScreenData::GachaWishlistScreenData(GachaSummonInfoPtr summonInfo)
    : GachaSummonInfo(std::move(summonInfo)) {
    HeaderTitle = GachaLocalization::ID_SCREENS_SUMMONS_BASE_WISHLIST_TITLE;
    HeaderState = TrovHeaderState::SHOW_BACK;
    BgType = TrovBackgroundType::GACHA_WISHLIST;
    // The lambda reads `BackClickedEvent` at the moment of the click, so the event can be set or
    // replaced after construction, and an empty one does nothing. It holds a plain `this` and must
    // not be called after this object is gone.
    OnBackOverride = [this] {
        if (BackClickedEvent) BackClickedEvent();
    };
    // The loop goes over pointers to the members, so that the assignment reaches the slots
    // themselves. Each slot gets a card of its own; a shared one would show the same hero in all
    // four classes.
    for (HeroCardDataPtr* const slot :
         {&MightSlot_, &ResilienceSlot_, &AgilitySlot_, &TacticsSlot_}) {
        *slot = std::make_shared<HeroCardData>();
        (*slot)->ShowKillswitchedAsNormal = true;
    }
    ChoiceGrid_ = std::make_shared<HeroCardGridData>();
    ChoiceGrid_->ShowKillswitchedAsNormal = true;
}

namespace GachaWishlistHelper {

// Only `info` itself may be null; its summon and the summon's data must exist.
std::string GetWishlistID(const GachaSummonInfo* info) {
    return info ? info->Summon->Data->wishlist().wishlist_i_d() : "";
}

// Returns false as well if there is no manager or it doesn't know the ID.
bool IsWishlistActive(const std::string& wishlistId) {
    const auto* const manager = GameUIManager::ManagerOfType<economy::WishlistsManager>();
    if (!manager) return false;
    const auto wishlists = manager->Wishlists();
    const auto wishlist = wishlists.Find(wishlistId);
    return wishlist && wishlist->IsActivated();
}

}  // namespace GachaWishlistHelper
}  // namespace ui
