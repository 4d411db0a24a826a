#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "platform/core/Manager.h"
#include "publishing/services/appreview/diagnostic/appreview.client.h"
#include "publishing/services/appreview/game/v1/appreview.client.h"
#include "publishing/services/appreview/game/v1/appreview.fwd.h"
#include "zek/assets/device/common/device.fwd.h"

namespace pursuits {

/// Asks the player for a review in the app store when the server requests it. First checks that the
/// store can show a review, then asks the player. Main thread.
class AppReviewManager : public platform::Manager {
public:
    using PromptAcknowledgementType =
        publishing::services::appreview::game::v1::PromptAcknowledgementType;
    /// Receives the player's answer and feedback. If the player accepts, shows the store's review.
    /// Reports the answer to the server and returns whether the review was shown.
    using PromptAndAcknowledgeCallback =
        std::function<base::Task<bool>(PromptAcknowledgementType, std::string)>;

    explicit AppReviewManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Emits when the player should be asked. The subscriber calls the callback with the answer.
    base::Observable<PromptAndAcknowledgeCallback> AppReviewPromptTriggeredObservable() const {
        return _appReviewPromptTriggered;
    }
    base::Task<> InitiatePromptFlow(std::string appReviewTriggerSource);
    /// Asks the server to request a review. Returns whether it does.
    base::Task<bool> TriggerPrompt(std::string triggerSource, bool bypassRepeatPromptDelay);

private:
    base::Task<bool> Acknowledge(std::shared_ptr<void> reviewInfo, std::string triggerSource,
                                 PromptAcknowledgementType answer, std::string userFeedback);

    const publishing::services::appreview::game::v1::AppReviewServiceClient _client;
    const base::Subject<PromptAndAcknowledgeCallback> _appReviewPromptTriggered;
    base::DisposableCollection _subs;
};

/// Lets developers trigger review requests.
class DebugAppReviewManager : public platform::Manager {
public:
    explicit DebugAppReviewManager(platform::Root& root);

    base::Task<bool> DebugTriggerPrompt(std::string triggerSource, bool bypassRepeatPromptDelay,
                                        zek::assets::device::common::Platform platformOverride);
    /// Asks the player without involving the server.
    base::Task<> DebugInitiateClientPromptFlow(std::string triggerSource);

private:
    const publishing::services::appreview::diagnostic::DebugAppReviewServiceClient _client;
};

}  // namespace pursuits
