#include "game/fight/FightLink.h"

#include "engine/core/Node.h"
#include "fight/session/GameBehaviour.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/diagnostics/PerfMonitor.h"
#include "simulation/session/Runners.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

using simulation::Runners, simulation::SessionMode;

void FightLink::OnCreate() {
    Runners& runners = Runners::Instance();
    Subs.Add(runners.GameStarted().Subscribe([](const simulation::Session* game) {
        CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::FightStarted,
                                   {{"mode", base::TextOf(game->Mode())}});
        ui::GameUIManager::Instance().Store.Dispatch(
            ui::SetIsNetworkGame(game->Mode() == SessionMode::Multiplayer));
    }));
    Subs.Add(runners.Simulated().Subscribe([](const Runners::SimulateFinished& frame) {
        if (frame.Of->Id() != simulation::FIGHT_RUNNER || !frame.Of->IsOnline()) return;
        PerfMonitor::Fight().OnFrameSimulated(frame.Tick, frame.IsPredicted);
    }));
    if (const auto* const fight = SceneNode().GetComponent<fight::GameBehaviour>()) {
        Subs.Add(fight->ReadyingUp().Subscribe([] {
            const auto idOf = [](const fight::VisualTeam* team, std::uint32_t id) {
                return team ? std::optional(id) : std::nullopt;
            };
            using fight::GameBehaviour;
            ui::GameUIManager& ui = ui::GameUIManager::Instance();
            ui.LeftTeam = idOf(GameBehaviour::GetLeftTeam(), GameBehaviour::GetLeftTeamId());
            ui.RightTeam = idOf(GameBehaviour::GetRightTeam(), GameBehaviour::GetRightTeamId());
        }));
    }
}

void FightLink::Update() { PerfMonitor::Fight().Update(); }

}  // namespace game
