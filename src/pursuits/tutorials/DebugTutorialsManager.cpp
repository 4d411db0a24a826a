/*
 * Sends developers' requests about tutorials to the server and hands back the prerequisite
 * rollbacks that failed. Each method fills a request, awaits the call and copies the list out of
 * the response; nothing is stored here. `Init` registers the error details of these calls, so that
 * they can surface as typed exceptions.
 */
#include "pursuits/tutorials/DebugTutorialsManager.h"

#include "platform/core/Root.h"
#include "pursuits/services/tutorials/diagnostic/errors.pb.h"
#include "pursuits/services/tutorials/diagnostic/tutorials.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace pursuits {

using namespace services::tutorials::diagnostic;

namespace {

// Fits any request with these two fields. The tutorial and the variant are sent separately, so
// `FullAssetID` isn't used here.
template <class Request>
Request For(const TutorialAssetID& id) {
    Request request;
    request.set_tutorial_i_d(id.TutorialID);
    request.set_variant(id.Variant);
    return request;
}

// Copies the messages, because the callers pass a temporary response that is gone at the end of
// their statement.
template <class Response>
DebugTutorialsManager::FailedRollbacks RollbacksIn(const Response& response) {
    const auto& failed = response.failed_prerequisite_rollbacks();
    return {failed.begin(), failed.end()};
}

}  // namespace

DebugTutorialsManager::DebugTutorialsManager(platform::Root& root)
    : Manager(root, "debugtutorials"), _client{root.CallInvoker()} {}

void DebugTutorialsManager::Init() {
    // The exception keeps the typed detail next to the status message, so a handler can examine
    // the cause.
    Root().RegisterException<DebugResetAllTutorialsError>(
        [](const auto& status, const DebugResetAllTutorialsError& detail) {
            return DebugTutorialsException_DebugResetAllTutorialsError(status.message(), detail);
        });
    Root().RegisterException<DebugTutorialAPIError>(
        [](const auto& status, const DebugTutorialAPIError& detail) {
            return DebugTutorialsException_DebugTutorialAPIError(status.message(), detail);
        });
}

base::Task<DebugTutorialsManager::FailedRollbacks>
DebugTutorialsManager::Debug_ResetAllTutorials() {
    co_return RollbacksIn(co_await _client.DebugResetAllTutorials({}));
}

base::Task<DebugTutorialsManager::FailedRollbacks> DebugTutorialsManager::Debug_ResetTutorial(
    TutorialAssetID id) {
    co_return RollbacksIn(co_await _client.DebugResetTutorial(For<DebugResetTutorialRequest>(id)));
}

base::Task<DebugTutorialsManager::FailedRollbacks>
DebugTutorialsManager::Debug_SetTutorialProgressToStep(TutorialAssetID id, uint32_t stageIdx,
                                                       uint32_t stepIdx,
                                                       TutorialsManager::ClientData clientData) {
    auto request = For<DebugSetTutorialProgressToStepRequest>(id);
    request.set_stage_idx(stageIdx);
    request.set_step_idx(stepIdx);
    // Null leaves the field unset, which is not the same as an empty message.
    if (clientData) *request.mutable_client_data() = *clientData;
    co_return RollbacksIn(co_await _client.DebugSetTutorialProgressToStep(std::move(request)));
}

base::Task<> DebugTutorialsManager::Debug_CompleteTutorial(TutorialAssetID id) {
    co_await _client.DebugCompleteTutorial(For<DebugCompleteTutorialRequest>(id));
}

}  // namespace pursuits
