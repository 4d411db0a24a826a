#pragma once

#include <functional>

#include "engine/core/SceneBehaviourWithSubscriptions.h"

namespace ui {
struct TrovBasicMessage;
}

namespace game {

/// Lets the player act in the fight by the interface and the keyboard too, pause it and leave it.
/// Fingers need nothing of this.
class FightControls final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(FightControls, Component)

    /// Pauses the fight, where nobody else has to wait.
    static void PauseGame();
    static void UnpauseGame();
    // For developers. Whoever plays against another player can't do this.
    /// Of the left team.
    static void KillMainFighter();
    /// The computer leaves the right team or takes it over.
    static void ToggleRightTeamAI();
    /// Back to the menus, if the player really wants that. Nothing once the fight is decided.
    static void AskToLeave();
    /// Back to the menus at once.
    static void GoFromGameToUI();
    /// Leaves the fight once the server, if it knows of it, has been told that the player gives up.
    /// Whoever else fights, wins.
    static void Forfeit(std::function<void()> then = {});

    void OnStart() override;
    void Update() override;
    void Dispose() override;

private:
    void Handle(const ui::TrovBasicMessage& message);
    void ListenToKeys();

    bool _wantsToLeave = false;
    bool _goesOn = false;  // once nothing lies over the fight any more
};

}  // namespace game
