#pragma once

#include <string>

#include "platform/core/Manager.h"
#include "zek/services/objectives/diagnostic/objectives.client.h"

namespace economy::objectives {

/// Lets developers change the player's objectives on the server.
class DebugObjectivesManager : public platform::Manager {
public:
    explicit DebugObjectivesManager(platform::Root& root);

    base::Task<> Debug_SetObjectiveToClaimable(std::string objectiveKey);
    /// The objectives change with the pushes that follow.
    base::Task<> Debug_ResetCategory(std::string category);
    base::Task<> Debug_IssueObjectives();

private:
    const zek::services::objectives::diagnostic::DebugObjectivesServiceClient _client;
};

}  // namespace economy::objectives
