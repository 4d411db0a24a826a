/*
 * Declares a manager that forwards developer commands to the diagnostic trials service, with
 * Resolve as the shared path for wins and losses and Resync as the last step of each command.
 */
#pragma once

#include <string>
#include <vector>

#include "platform/core/Manager.h"
#include "trov/services/trials/diagnostic/trials.client.h"
#include "trov/services/trials/diagnostic/trials.pb.h"

namespace modes {

/// Lets developers change the player's progress in trials. Each operation fetches the trial's new
/// state before it completes.
class DebugTrialsManager : public platform::Manager {
public:
    using Response = trov::services::trials::diagnostic::DebugResolveFightResponse;
    using Ids = std::vector<std::string>;

    explicit DebugTrialsManager(platform::Root& root);

    // Without heroIDs, the request goes out with an empty list of heroes. Advancing a tier has no
    // such default, so its callers must pass a list.
    base::Task<Response> Debug_WinNextFight(std::string trialID, Ids heroIDs = {});
    base::Task<Response> Debug_LoseNextFight(std::string trialID, Ids heroIDs = {});
    base::Task<Response> Debug_AdvanceToNextTier(std::string trialID, Ids heroIDs);
    base::Task<> Debug_RerollCurrentTier(std::string trialID);

private:
    base::Task<Response> Resolve(std::string trialID, bool win, Ids heroIDs);
    base::Task<> Resync(std::string trialID);

    const trov::services::trials::diagnostic::DebugTrialsServiceClient _client;
};

}  // namespace modes
