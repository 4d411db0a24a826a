#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "heroes/roster/ICharacter.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

enum class HeroCardType : int32_t { Default, Tall, HUD };
ENUM_NAMES(HeroCardType, Default, Tall, HUD)

/// The first hero of a team begins the fight, the others wait on the bench.
enum class RosterPosition : int32_t { Unspecified, Main, Bench };
ENUM_NAMES(RosterPosition, Unspecified, Main, Bench)

class HeroCardFrameData : public ItemVisualElementData {
    UI_PROP(ui::Rarity, Rarity)
};

class HeroCardPortraitData : public HeroCardFrameData {
public:
    const heroes::ICharacterPtr& Character() const { return Character_; }
    /// Null removes the hero, but leaves the card's other values as they are.
    virtual void SetCharacter(heroes::ICharacterPtr character);
    /// Copies the hero's current values to the card.
    virtual void Show(const heroes::CharacterValues& now);

    UI_PROP(std::string, Portrait)
    UI_PROP(std::string, CardPose)
    UI_FIELD(heroes::ICharacterPtr, Character)
};

/// Everything that a card shows about a hero, or about a free slot. The values are those of the
/// moment when the hero was set; an attached `GridHeroCard` keeps them up to date.
class HeroCardData : public HeroCardPortraitData {
public:
    static constexpr int FallbackMaxPips = 3;

    HeroCardData() = default;
    explicit HeroCardData(heroes::ICharacterPtr character) { SetCharacter(std::move(character)); }

    /// If true, a hero disabled by the server looks like any other. Takes effect when the next hero
    /// is set.
    bool ShowKillswitchedAsNormal = false;

    void SetCharacter(heroes::ICharacterPtr character) override;
    void Show(const heroes::CharacterValues& now) override;
    void UpdateComputedProperties() override;

    /// Returns the key of the class's icon, or an empty string if there is no class.
    std::string HeroClassAddressable() const;
    bool IsDead() const;
    /// The hero's health in hit points.
    int CurrentDisplayHealth() const;
    std::string CurrentDisplayHealthText() const;

    UI_PROP(std::string, RedDotKey)  ///< key of the card's notification dot; empty for none
    UI_PROP(std::string, HeroName)
    UI_PROP(std::string, HeroClass)
    UI_PROP(std::string, Logo)
    UI_PROP(ui::RosterPosition, RosterPosition)
    UI_PROP(bool, IsNext, false)  ///< true for the slot that the next hero will take
    UI_PROP(int32_t, PowerIndex)
    UI_PROP(std::string, PowerText)  ///< for display; empty without a hero
    UI_PROP(int32_t, Level)
    UI_PROP(int32_t, OversurgeLevel)
    UI_PROP(float, Health, 1)      ///< from 0 to 1
    UI_PROP(float, HealthNext, 0)  ///< health after the selected heal, from 0 to 1
    UI_PROP(float, MaxHealth, 1)   ///< in hit points
    UI_PROP(bool, TracksPips, false)
    UI_PROP(int32_t, Pips)
    UI_PROP(int32_t, MaxPips, FallbackMaxPips)
    // Derived from `RosterPosition`.
    UI_PROP(bool, UseBenchStyling, false)
    UI_PROP(std::string, SlotLabelLocID)
};
using HeroCardDataPtr = std::shared_ptr<HeroCardData>;
using HeroCards = std::vector<HeroCardDataPtr>;

/// An opponent on a mission's map.
class FightNodeHeroCardData : public HeroCardData {
    UI_PROP(bool, IsCompleted, false)
    UI_PROP(bool, IsUnreachable, false)
};

class HeroCardGridData : public VisualElementData {
public:
    using CharacterLists = base::Observable<std::vector<heroes::ICharacterPtr>>;

    // Applied to each card that the grid creates.
    bool ShowKillswitchedAsNormal = false;
    std::string RedDotKey;
    int32_t MaxPips = 0;

    std::function<void()> OnHeroCardsReady;  ///< called after each new list of heroes
    std::function<void(int index, const heroes::ICharacterPtr& character)> OnCharacterSelected;

    /// The heroes to show, in their order.
    const std::optional<CharacterLists>& Characters() const { return _characters; }
    void SetCharacters(CharacterLists characters);

    UI_PROP(HeroCards, Heroes)

private:
    std::optional<CharacterLists> _characters;
};

}  // namespace ui
