/*
 * Runs a review prompt in two halves, split where the player has to answer. A push from the
 * server, or the debug manager, starts InitiatePromptFlow, which obtains a review handle from the
 * store and emits a callback that carries it. When the subscriber calls that callback, Acknowledge
 * launches the store's review if the player accepted, and then reports the answer to the server.
 * TriggerPrompt takes no part in this: it only asks the server, and the prompt itself starts with
 * a push.
 */
#include "pursuits/appreview/AppReviewManager.h"

#include "engine/services/StoreReview.h"
#include "platform/core/Root.h"
#include "platform/notifications/NotificationsManager.h"
#include "publishing/services/appreview/common/appreview.pb.h"
#include "publishing/services/appreview/diagnostic/appreview.pb.h"
#include "publishing/services/appreview/game/v1/appreview.pb.h"

namespace pursuits {

using namespace publishing::services::appreview::game::v1;
using publishing::services::appreview::common::AppReviewTriggerNotification;
using publishing::services::appreview::diagnostic::DebugTriggerPromptRequest;

AppReviewManager::AppReviewManager(platform::Root& root)
    : Manager(root, "appreview"), _client{root.CallInvoker()} {}

void AppReviewManager::Init() {
    _subs.Add(Root()
                  .MustGetManagerOfType<platform::NotificationsManager>()
                  .ObserveNotification<AppReviewTriggerNotification>()
                  .ObserveOnMainThread()
                  .Subscribe([this](const AppReviewTriggerNotification& push) {
                      // The handler can't await the flow, so it runs on its own and an error ends
                      // in the log. Store errors derived from std::exception are caught inside the
                      // flow and don't get this far.
                      base::FireAndForget(
                          InitiatePromptFlow(push.app_review_trigger_source()),
                          [hold = Hold(), this](const std::exception_ptr& error) {
                              Logger().Logf(platform::LogLevel::Error,
                                            "App Review: Error initiating prompt flow: {0}", error);
                          });
                  }));
}

base::Task<> AppReviewManager::Shut() {
    // Stops pushes from starting new prompts. Callbacks that subscribers have already received are
    // not revoked.
    _subs.Clear();
    co_return;
}

// Takes the source by value, since the coroutine can outlive the caller's string.
base::Task<> AppReviewManager::InitiatePromptFlow(std::string appReviewTriggerSource) {
    const auto hold = Hold();
    // An opaque handle: this class never looks inside, and only passes it back to the store at
    // launch.
    std::shared_ptr<void> reviewInfo;
    try {
        reviewInfo = co_await engine::StoreReview::Current().RequestReviewFlow();
    } catch (const std::exception& error) {
        Logger().Logf(platform::LogLevel::Error,
                      "Google Play App Review: Review flow request error: {0}", error);
        // Without a handle the player isn't asked and the server isn't told. The task still
        // completes normally, so the caller can't tell this from a prompt that was emitted.
        co_return;
    }
    // The captures are const inside the lambda, so each call passes copies of the handle and the
    // source. A subscriber can therefore call it again, for example after a failed launch.
    _appReviewPromptTriggered.OnNext(
        [hold, this, reviewInfo, source = std::move(appReviewTriggerSource)](
            PromptAcknowledgementType answer, std::string userFeedback) {
            return Acknowledge(reviewInfo, source, answer, std::move(userFeedback));
        });
}

base::Task<bool> AppReviewManager::Acknowledge(std::shared_ptr<void> reviewInfo,
                                               std::string triggerSource,
                                               PromptAcknowledgementType answer,
                                               std::string userFeedback) {
    const auto hold = Hold();
    const bool isAccepted = answer == PROMPT_ACKNOWLEDGEMENT_TYPE_ACCEPT_PROMPT;
    // The launch comes before the report, so that the server doesn't hear of an acceptance whose
    // review failed to launch. Any other answer skips the store and is reported at once.
    if (isAccepted) {
        try {
            co_await engine::StoreReview::Current().LaunchReviewFlow(std::move(reviewInfo));
        } catch (const std::exception& error) {
            Logger().Logf(platform::LogLevel::Error,
                          "Google Play App Review: Review flow launch error: {0}", error);
            // False thus has two meanings for the subscriber: the player didn't accept, or the
            // launch failed.
            co_return false;
        }
    }
    AcknowledgePromptTriggeredRequest request;
    request.set_trigger_source(std::move(triggerSource));
    request.set_acknowledgement_type(answer);
    request.set_user_feedback(std::move(userFeedback));
    // An error here isn't caught and reaches the subscriber through the task, possibly after the
    // review has already been launched.
    co_await _client.AcknowledgePromptTriggered(std::move(request));
    co_return isAccepted;
}

base::Task<bool> AppReviewManager::TriggerPrompt(std::string triggerSource,
                                                 bool bypassRepeatPromptDelay) {
    TriggerPromptRequest request;
    request.set_trigger_source(std::move(triggerSource));
    request.set_bypass_repeat_prompt_delay(bypassRepeatPromptDelay);
    co_return (co_await _client.TriggerPrompt(std::move(request))).triggered();
}

DebugAppReviewManager::DebugAppReviewManager(platform::Root& root)
    : Manager(root, "debugappreview"), _client{root.CallInvoker()} {}

base::Task<bool> DebugAppReviewManager::DebugTriggerPrompt(
    std::string triggerSource, bool bypassRepeatPromptDelay,
    zek::assets::device::common::Platform platformOverride) {
    DebugTriggerPromptRequest request;
    request.set_trigger_source(std::move(triggerSource));
    request.set_bypass_repeat_prompt_delay(bypassRepeatPromptDelay);
    request.set_platform_override(platformOverride);
    co_return (co_await _client.DebugTriggerPrompt(std::move(request))).triggered();
}

base::Task<> DebugAppReviewManager::DebugInitiateClientPromptFlow(std::string triggerSource) {
    // Skips the server's decision whether to prompt. The player's answer is still reported to the
    // server, because the flow emits the same callback as for a push.
    return Root().MustGetManagerOfType<AppReviewManager>().InitiatePromptFlow(
        std::move(triggerSource));
}

}  // namespace pursuits
