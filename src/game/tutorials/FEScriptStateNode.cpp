/*
 * Gives script state nodes their common behaviour: a tick with an optional timeout, a watch on the
 * current screen, and reports to the simulation. The reports pass through Flow, which queues a
 * command for the session of the state instead of changing the simulation directly. Once Advance
 * has set _isDone, ticks and screen changes no longer reach the derived class.
 */
#include "engine/core/World.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/StateNames.h"
#include "game/tutorials/FEScriptNodes.h"
#include "game/tutorials/FrontEndScriptingManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

/// Overlays that close by themselves soon.
const std::vector<std::string> transientOverlays = {"ProcessingModal"};

double Now() { return engine::Time().unscaledTime; }

}  // namespace

void FEScriptStateNode::Flow(int outcome, bool keepAlive, int subgraph) {
    const auto command = std::make_shared<simulation::CommandFrontEndStateNodeFlow>();
    command->StateEntity = _state.Entity;
    command->NodeIndex = outcome;
    command->KeepAlive = keepAlive;
    command->SubgraphOp = subgraph;
    // Without a scripting manager the command is dropped.
    if (auto* const scripting = FrontEndScriptingManager::Instance()) {
        scripting->Queue(*_state.Session, command);
    }
}

void FEScriptStateNode::Advance(int outcome) {
    if (!std::exchange(_isDone, true)) Flow(outcome, false, 0);
}

void FEScriptStateNode::Nudge(int outcome) { Flow(outcome, true, 0); }

void FEScriptStateNode::ShowSubgraph() {
    if (!_isDone) Flow(0, false, 1);
}

void FEScriptStateNode::HideSubgraph() {
    if (!_isDone) Flow(0, false, 2);
}

void FEScriptStateNode::Update() {
    if (_isDone) return;
    if (_timeoutEnd > 0 && Now() >= _timeoutEnd) {
        // Cleared before the call, so that the timeout fires once and OnTimeoutElapsed can start a
        // new one.
        _timeoutEnd = 0;
        OnTimeoutElapsed();
    }
    // Checked again because OnTimeoutElapsed may have called Advance.
    if (!_isDone) OnUpdateNode();
}

// A later call replaces the running timeout: 5 seconds started at time 100 end at 105, and a call
// with 3 at time 104 moves the end to 107.
void FEScriptStateNode::StartTimeout(float seconds) {
    if (seconds > 0) _timeoutEnd = Now() + seconds;
}

void FEScriptStateNode::WatchScreens(bool withOverlays, ScreenCallback onScreen) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) return;
    const auto tell = [=, this](const ui::ScreenStateInfo& info) {
        if (_isDone) return;
        const std::string overlay =
            withOverlays ? screens->TopOfOverlayStackIDIgnoring(transientOverlays) : "";
        // While an overlay is open, it is reported whatever the event was about.
        if (!overlay.empty()) return onScreen(overlay, ui::ScreenStates::ShowingScreen);
        if (info.EventType == ui::ScreenEventType::Screen) {
            if (!info.ScreenId.empty()) onScreen(info.ScreenId, info.ScreenState);
        } else if (withOverlays && !screens->ActiveScreen().empty()) {
            // Reached by an overlay event with no overlay left, such as the closing of the last
            // one; the screen beneath becomes current again.
            onScreen(screens->ActiveScreen(), screens->CurrentState());
        }
    };
    _screens = screens->ScreenState().Subscribe(tell);
    tell({.EventType = ui::ScreenEventType::Screen,
          .ScreenState = screens->CurrentState(),
          .ScreenId = screens->ActiveScreen()});
}

bool FEScriptStateNode::IsGameplayActive() {
    const auto* const states = GameStateManager::Instance();
    return states && states->CurrentStateName() == StateNames::Gameplay;
}

}  // namespace game
