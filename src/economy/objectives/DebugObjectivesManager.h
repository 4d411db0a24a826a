#pragma once

#include <string>

#include "platform/core/Manager.h"
#include "zek/services/objectives/diagnostic/objectives.client.h"

namespace economy::objectives {

/// Changes the player's objectives on the server as developers wish.
class DebugObjectivesManager : public platform::Manager {
public:
    explicit DebugObjectivesManager(platform::Root& root);

    base::Task<> Debug_SetObjectiveToClaimable(std::string objectiveKey);
    /// The change comes with the pushes that follow.
    base::Task<> Debug_ResetCategory(std::string category);
    base::Task<> Debug_IssueObjectives();

private:
    const zek::services::objectives::diagnostic::DebugObjectivesServiceClient _client;
};

}  // namespace economy::objectives
