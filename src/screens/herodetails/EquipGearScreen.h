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
    // What is chosen, also when the player comes back.
    std::string OpenToClass;  ///< a socket
    heroes::GearPtr OpenToGear;
};

/// Here the player chooses what a hero wears in his sockets, out of all runes that fit, and sees
/// beforehand how each compares with the one that is there.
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

    std::map<std::string, Runes> _runes;  // by the sockets that they fit
    Animation _animRows{*this};
};

}  // namespace ui
