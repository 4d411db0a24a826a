#pragma once

#include <functional>

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "ui/modals/ModalUtils.h"

namespace ui {
struct TrovBasicMessage;
}

namespace game {

/// Handles the buttons of the interface and the keyboard during a fight, including pausing and
/// leaving. Touches on the fight itself are handled by `fight::GameInput`.
class FightControls final : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(FightControls, Component)

    /// Pauses the fight, except in modes where other players would have to wait.
    static void PauseGame();
    static void UnpauseGame();
    // Debug commands. They have no effect in fights against other players.
    /// Kills the main fighter of the left team.
    static void KillMainFighter();
    /// Turns the AI of the right team on or off.
    static void ToggleRightTeamAI();
    /// Asks the player for confirmation to leave the fight. Does nothing once the fight has been
    /// decided.
    static void AskToLeave();
    /// Returns to the menus at once.
    static void GoFromGameToUI();
    /// Forfeits and leaves the fight. If it is one of the server's fights, the forfeit is reported
    /// first. The opponent wins.
    static void Forfeit(std::function<void()> then = {});

    void OnStart() override;
    void OnFocus(bool focused) override;
    void Update() override;
    void Dispose() override;

private:
    void Handle(const ui::TrovBasicMessage& message);
    void ListenToKeys();
    /// Tells the player if the fight stands still because the opponent's device doesn't respond.
    void CheckOpponent();

    bool _wantsToLeave = false;
    bool _isPlayerAway = false;  // pause the fight as soon as possible
    bool _goesOn = false;        // resume the fight once all overlays are closed
    int _lastTick = -1;          // of an online fight
    float _stillFor = 0;         // in seconds
    ui::ModalUtils::Question _waiting;
};

}  // namespace game
