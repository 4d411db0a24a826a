/*
 * Copies a hero's state into the properties that card elements observe.
 * `HeroCardData::SetCharacter` sets what depends on a fight and then calls the base class, which
 * runs the virtual `Show` and announces "Character" last. `Show` is also the way in for later
 * changes of the same hero, so it contains only what comes from `CharacterValues`.
 */
#include "screens/heroes/HeroCardData.h"

#include "heroes/schemas/Characters.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/RosterUtils.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

void HeroCardPortraitData::SetCharacter(heroes::ICharacterPtr character) {
    // The values are copied before the hero is announced, so a listener to "Character" already
    // finds the new hero's name, picture and rarity.
    if (character) Show(*character->Now());
    SetAndNotify(Character_, std::move(character), "Character");
}

void HeroCardPortraitData::Show(const heroes::CharacterValues& now) {
    SetPortrait(now.Cosmetic->portrait());
    SetCardPose(now.Cosmetic->card_pose());
    // A hero whose presentables give no rarity is shown as `T1`.
    SetRarity(RarityOf(now.Template->presentables()).value_or(ui::Rarity::T1));
}

void HeroCardData::SetCharacter(heroes::ICharacterPtr character) {
    SetIsItemDisabled(!ShowKillswitchedAsNormal && RosterUtils::IsKillswitched(character));
    if (character) {
        // A hero outside a fight isn't a `CharacterWithHealth` and gets full health, a maximum of
        // 1 and no pips. This also replaces what an earlier fighter left on the card.
        const auto* const fighter =
            dynamic_cast<const modes::CharacterWithHealth*>(character.get());
        SetTracksPips(fighter && fighter->TracksPips());
        SetPips(fighter ? fighter->Pips() : 0);
        SetMaxHealth(fighter ? fighter->MaxHealth() : 1);
        SetHealth(fighter ? fighter->NormalizedHealth() : 1);
        SetHealthNext(fighter ? fighter->NormalizeHealthWithPendingHeal() : 1);
    }
    // Without a hero `Show` doesn't run, so the old power text would otherwise remain.
    if (!character) SetPowerText("");
    // Must come last, because it moves the pointer away and notifies the listeners.
    HeroCardPortraitData::SetCharacter(std::move(character));
}

void HeroCardData::Show(const heroes::CharacterValues& now) {
    SetHeroClass(now.Template->class_());
    SetHeroName(Name(*now.Template));
    SetLogo(now.Template->presentable().logo());
    SetPowerIndex(now.PowerLevel);
    SetPowerText(StringUtils::FormatNumber(now.PowerLevel));
    SetLevel(now.LevelXP.Level);
    SetOversurgeLevel(now.OversurgeLevel);
    HeroCardPortraitData::Show(now);
}

void HeroCardData::UpdateComputedProperties() {
    constexpr int bench = static_cast<int>(ui::RosterPosition::Bench);
    const int position = static_cast<int>(RosterPosition());
    // An unspecified position is 0, and the selected index is then compared instead: index 2
    // equals `Bench`, while -1, 0 and 1 don't. The empty label is tested so that the first run
    // sets one even if the styling keeps its initial value.
    if (SetUseBenchStyling((position ? position : ItemSelectedIndex()) == bench) ||
        SlotLabelLocID().empty()) {
        SetSlotLabelLocID(UseBenchStyling() ? "ID_SCREENS_FIGHTERSELECT_BASE_SLOT_BENCH"
                                            : "ID_SCREENS_FIGHTERSELECT_BASE_SLOT_STARTER");
    }
    SetItemVisualElementNameSpecifier(Character() ? Character()->ID() : "empty");
    HeroCardPortraitData::UpdateComputedProperties();
}

std::string HeroCardData::HeroClassAddressable() const {
    return HeroClass().empty() ? "" : HeroClassUtility::GetHeroClassBadgeAddress(HeroClass());
}

bool HeroCardData::IsDead() const { return modes::CharacterWithHealth::IsDead(Health()); }

// Drops the fraction: health 0.999 of a maximum of 500 is about 499.5 and is shown as 499.
int HeroCardData::CurrentDisplayHealth() const { return static_cast<int>(Health() * MaxHealth()); }

std::string HeroCardData::CurrentDisplayHealthText() const {
    return StringUtils::FormatNumber(CurrentDisplayHealth()) + "/" +
           StringUtils::FormatNumber(static_cast<int32_t>(MaxHealth()));
}

void HeroCardGridData::SetCharacters(CharacterLists characters) {
    _characters = std::move(characters);
    // Notifies on each call without comparing, so a grid always subscribes to the observable it
    // was given last.
    NotifyAndPublish("Characters");
}

}  // namespace ui
