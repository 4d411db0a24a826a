/*
 * Takes one health sample of the running fight from its verified frame, so predicted state doesn't
 * enter it. FightReport builds a full report, and the health in it decides between skipping,
 * reporting and stopping. Only the match time and the two teams are then moved into the sample.
 */
#include "game/fight/FightHealthSampler.h"

#include <algorithm>

#include "fight/visuals/GameBehaviour.h"
#include "game/fight/FightReport.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/session/Runners.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/game/v1/fighting.pb.h"

namespace game {

using modes::FightSampleResult;
using simulation::Runners;

namespace {

// Clamps each hero separately, so a negative value can't cancel the other's health: -5 and 20 give
// 20, not 15.
int64_t HealthOf(const trov::assets::fighting::common::encounters::FightResolveTeam& team) {
    return std::max<int64_t>(0, team.main().health().value()) +
           std::max<int64_t>(0, team.bench().health().value());
}

}  // namespace

FightSampleResult SampleFightHealth(modes::FightingManager::FightSample& sample) {
    const auto session = Runners::Instance().Find(simulation::FIGHT_RUNNER);
    const auto* const frame = session ? session->VerifiedFrame() : nullptr;
    if (!frame) return FightSampleResult::Skip;
    using simulation::WorldStateMachine, simulation::WorldStateType;
    if (WorldStateMachine::GetWorldState(*frame) == WorldStateType::PostFight) {
        return FightSampleResult::Stop;
    }
    if (!fight::GameBehaviour::GetLeftTeam()) return FightSampleResult::Skip;

    auto report = FightReport::ExtractGameOverStats(*frame, fight::GameBehaviour::GetLeftTeamId());
    if (!report.left().has_main() || !report.right().has_main()) return FightSampleResult::Skip;
    const int64_t left = HealthOf(report.left()), right = HealthOf(report.right());
    // The report also gives 0 to a hero without a maximum health, so zero on both sides isn't
    // taken as a knockout.
    if (left == 0 && right == 0) return FightSampleResult::Skip;
    sample.set_time_seconds(static_cast<int32_t>(FightReport::GetMatchTime(*frame)));
    sample.mutable_left()->Swap(report.mutable_left());
    sample.mutable_right()->Swap(report.mutable_right());
    return left == 0 || right == 0 ? FightSampleResult::ReportAndStop : FightSampleResult::Report;
}

}  // namespace game
