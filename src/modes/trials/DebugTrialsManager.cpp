/*
 * Sends a developer's commands to the diagnostic trials service and then brings the client's copy
 * of the trial up to date. Each command fills a request, awaits the reply and then calls Resync,
 * which goes through TrialsManager so that observers there see the result. A command that fails
 * throws before Resync, so nothing is fetched for it. Winning and losing differ only in the flag
 * that they pass to Resolve.
 */
#include "modes/trials/DebugTrialsManager.h"

#include "modes/trials/TrialsManager.h"
#include "platform/core/Root.h"

namespace modes {

using namespace trov::services::trials::diagnostic;

DebugTrialsManager::DebugTrialsManager(platform::Root& root)
    : Manager(root, "debugtrials"), _client{root.CallInvoker()} {}

base::Task<DebugResolveFightResponse> DebugTrialsManager::Debug_WinNextFight(std::string trialID,
                                                                             Ids heroIDs) {
    return Resolve(std::move(trialID), true, std::move(heroIDs));
}

base::Task<DebugResolveFightResponse> DebugTrialsManager::Debug_LoseNextFight(std::string trialID,
                                                                              Ids heroIDs) {
    return Resolve(std::move(trialID), false, std::move(heroIDs));
}

base::Task<DebugResolveFightResponse> DebugTrialsManager::Resolve(std::string trialID, bool win,
                                                                  Ids heroIDs) {
    const auto hold = Hold();
    DebugResolveFightRequest request;
    // Copied rather than moved, because Resync needs the ID after the call.
    request.set_trial_i_d(trialID);
    request.set_win(win);
    request.mutable_hero_i_ds()->Assign(heroIDs.begin(), heroIDs.end());
    auto response = co_await _client.DebugResolveFight(std::move(request));
    co_await Resync(std::move(trialID));
    co_return response;
}

base::Task<DebugResolveFightResponse> DebugTrialsManager::Debug_AdvanceToNextTier(
    std::string trialID, Ids heroIDs) {
    const auto hold = Hold();
    DebugAdvanceTierRequest request;
    request.set_trial_i_d(trialID);
    request.mutable_hero_i_ds()->Assign(heroIDs.begin(), heroIDs.end());
    auto response = co_await _client.DebugAdvanceTier(std::move(request));
    co_await Resync(std::move(trialID));
    co_return response;
}

base::Task<> DebugTrialsManager::Debug_RerollCurrentTier(std::string trialID) {
    const auto hold = Hold();
    DebugRerollTierRequest request;
    request.set_trial_i_d(trialID);
    co_await _client.DebugRerollTier(std::move(request));
    co_await Resync(std::move(trialID));
}

// GetTrialState publishes the new state if the trial has been observed, so its result can be
// ignored here. An error in this fetch reaches the caller in place of the command's response.
base::Task<> DebugTrialsManager::Resync(std::string trialID) {
    co_await Root().MustGetManagerOfType<TrialsManager>().GetTrialState(std::move(trialID));
}

}  // namespace modes
