#pragma once

#include <map>

#include "heroes/gears/GearWithState.h"
#include "heroes/roster/ICharacter.h"
#include "ui/core/utils/StagedScreen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

struct RuneSocket;

struct EquipGearScreenData : ScreenData {
    explicit EquipGearScreenData(heroes::ICharacterPtr hero = {}, std::string socket = "might",
                                 heroes::GearPtr rune = {});

    const heroes::ICharacterPtr HeroData;
    // The selection, which is kept for when the player returns to the screen.
    std::string OpenToClass;  ///< ID of a socket
    heroes::GearPtr OpenToGear;
};

/// Lets the player choose the runes in a hero's sockets. Lists all runes that fit a socket, and
/// compares the selected one with the equipped one.
class EquipGearScreen : public StagedScreen<EquipGearScreenData> {
protected:
    void Bind() override;
    Parts PartsIn() override;

private:
    using Runes = std::vector<heroes::GearPtr>;

    void ChooseSocket(const RuneSocket& socket);
    void ChooseRune(const heroes::GearPtr& rune);
    void ShowHero();
    void ShowRunes();
    void RevealRunes();
    void ShowRune();
    void ShowMainStat(const heroes::GearWithState::Values& rune);
    void ShowSet(const heroes::GearWithState::Values& rune);
    void ShowButtons(const heroes::GearWithState::Values& rune);
    base::Task<> EquipOrUnequip();

    std::map<std::string, Runes> _runes;  // runes that fit, by socket ID
    Animation _animRows{*this};
};

}  // namespace ui
