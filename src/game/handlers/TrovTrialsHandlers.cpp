/*
 * Connects the trial screens with TrialsManager: fetching trials and ranks, previewing points,
 * starting fights, cashing out, recovering and abandoning. The handlers mostly await one request
 * and pass its reply to the message's callback. After a cash-out or an abandoned fight,
 * RefreshMissionOf fills in a mission state that the reply lacks.
 */
#include "events/services/leaderboards/game/v1/leaderboards.pb.h"
#include "game/client/ZEK.h"
#include "game/fight/FightStart.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/operators/Operator.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "modes/trials/TrialsManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"
#include "ui/core/messages/TrialMessages.h"

namespace game {
namespace {

using modes::TrialsManager;

/// Refreshes the mission on which the trial is played. Needed if the server's response doesn't
/// include the mission's new state.
base::Task<> RefreshMissionOf(std::string trialId, std::string missionId = "") {
    // A mission ID from the caller takes precedence, and the trial's own is the fallback. If
    // neither is known, nothing is refreshed.
    const auto trial = ManagerOf<TrialsManager>().FindTrial(trialId);
    if (missionId.empty() && trial) missionId = trial->mission_id();
    if (!missionId.empty()) {
        co_await ManagerOf<missions::MissionManager>().RefreshMission(missionId);
    }
}

base::Task<> OnFetchActive(ui::TrialsFetchActiveMessage message) {
    const auto trials = co_await ManagerOf<TrialsManager>().GetActiveTrials();
    if (message.OnActiveTrials) message.OnActiveTrials(trials);
}

base::Task<> OnFetchRank(ui::TrialsFetchRankMessage message) {
    const auto scores = co_await ManagerOf<pursuits::LeaderboardsManager>().GetScores(
        message.LeaderboardId, events::services::leaderboards::game::v1::SCORES_TYPE_ME, 0, 0, 0);
    // Stays empty if the player has no score on the leaderboard, so that OnRank can tell "no rank"
    // from a number.
    std::optional<int64_t> rank;
    if (!scores.empty() && scores.front().Score) rank = scores.front().Score->rank();
    if (message.OnRank) message.OnRank(rank);
}

base::Task<> OnPreviewPoints(ui::TrialsPreviewPointsMessage message) {
    const auto preview =
        co_await ManagerOf<TrialsManager>().PreviewPoints(message.TrialId, message.HeroIds);
    if (message.OnPreview) message.OnPreview(preview);
}

base::Task<> OnStartFight(ui::TrialsStartFightMessage message) {
    // Comes first, so that no trial fight is requested while this check fails.
    ExpectNoFight();
    std::vector<std::string> heroes;
    for (const auto& hero : message.TeamHeroes) heroes.push_back(hero->ID());
    const auto setup = std::make_shared<const trov::services::fighting::common::v1::FightSetup>(
        co_await ManagerOf<TrialsManager>().StartFight(message.TrialId, std::move(heroes)));
    // FightingManager learns which trial the fight ID belongs to before StartFight begins the
    // fight.
    ManagerOf<modes::FightingManager>().OnTrialFightStarted(message.TrialId, setup->fight_i_d());
    co_await StartFight(setup, message.ScreenOnReturn);
}

base::Task<> OnCashOut(ui::TrialsCashOutMessage message) {
    const auto reply = co_await ManagerOf<TrialsManager>().Cashout(message.TrialId);
    // The callback gets the reply before the mission is refreshed, so it neither waits for that
    // request nor depends on its success.
    if (message.OnCashedOut) message.OnCashedOut(reply);
    if (!reply.has_mission_state()) co_await RefreshMissionOf(message.TrialId);
}

base::Task<> OnRecover(ui::TrialsRecoverMessage message) {
    const auto reply = co_await ManagerOf<TrialsManager>().Recover(message.TrialId);
    if (message.OnRecovered) message.OnRecovered(reply);
}

base::Task<> OnAbandonLockedFight(ui::TrialsAbandonLockedFightMessage message) {
    const auto reply = co_await ManagerOf<TrialsManager>().AbandonLockedFight(message.TrialId);
    if (message.OnAbandoned) message.OnAbandoned(reply);
    // The mission state is nested in the encounter result here, unlike in the cash-out reply. The
    // message's own mission ID is passed along, so the refresh works even if the trial is no
    // longer found.
    if (!reply.encounter_result().has_mission_state()) {
        co_await RefreshMissionOf(message.TrialId, message.MissionId);
    }
}

}  // namespace

void TrovTrialsHandlers(Operator& registry) {
    // Nothing depends on the end of these requests.
    registry.On<ui::TrialsFetchActiveMessage>(OnFetchActive, {.BesideQueue = true});
    registry.On<ui::TrialsFetchRankMessage>(OnFetchRank, {.BesideQueue = true});
    registry.On<ui::TrialsPreviewPointsMessage>(OnPreviewPoints, {.BesideQueue = true});
    // This message and the ones below change the trial's state, so they stay in the queue and run
    // in order.
    registry.On<ui::TrialsStartFightMessage>(OnStartFight);
    registry.On<ui::TrialsCashOutMessage>(OnCashOut);
    registry.On<ui::TrialsRecoverMessage>(OnRecover);
    registry.On<ui::TrialsAbandonLockedFightMessage>(OnAbandonLockedFight);
}

}  // namespace game
