/*
 * Sends debug requests that change objectives on the server. Two of the three methods then refresh
 * the states through `ObjectivesManager`, so that a caller who awaits them can go on with the new
 * states.
 */
#include "economy/objectives/DebugObjectivesManager.h"

#include "economy/objectives/ObjectivesManager.h"
#include "platform/core/Root.h"
#include "zek/services/objectives/diagnostic/objectives.pb.h"

namespace economy::objectives {

using namespace zek::services::objectives::diagnostic;

DebugObjectivesManager::DebugObjectivesManager(platform::Root& root)
    : Manager(root, "debugobjectives"), _client{root.CallInvoker()} {}

base::Task<> DebugObjectivesManager::Debug_SetObjectiveToClaimable(std::string objectiveKey) {
    // Stays in the coroutine frame until the end, as the manager is still used after the first
    // await.
    const auto hold = Hold();
    DebugSetObjectiveToClaimableRequest request;
    request.set_objective_key(std::move(objectiveKey));
    co_await _client.DebugSetObjectiveToClaimable(std::move(request));
    co_await Root().MustGetManagerOfType<ObjectivesManager>().RefreshObjectiveStates();
}

base::Task<> DebugObjectivesManager::Debug_ResetCategory(std::string category) {
    DebugResetCategoryRequest request;
    request.set_category(std::move(category));
    co_await _client.DebugResetCategory(std::move(request));
}

base::Task<> DebugObjectivesManager::Debug_IssueObjectives() {
    const auto hold = Hold();
    auto& objectives = Root().MustGetManagerOfType<ObjectivesManager>();
    co_await objectives.IssueObjectivesNow();
    // Must follow the issuing; states fetched earlier could lack the new objectives.
    co_await objectives.RefreshObjectiveStates();
}

}  // namespace economy::objectives
