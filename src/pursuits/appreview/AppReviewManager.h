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

/// Asks the player for a review in the phone's store when the server wishes: first the store is
/// asked whether it would show one, then the player whether he wants to. Main thread.
class AppReviewManager : public platform::Manager {
public:
    using PromptAcknowledgementType =
        publishing::services::appreview::game::v1::PromptAcknowledgementType;
    /// Takes the player's answer and a feedback text. Shows the store's review if he accepts, tells
    /// the server, and returns whether the review was shown.
    using PromptAndAcknowledgeCallback =
        std::function<base::Task<bool>(PromptAcknowledgementType, std::string)>;

    explicit AppReviewManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    /// Tells whoever asks the player that it is time.
    base::Observable<PromptAndAcknowledgeCallback> AppReviewPromptTriggeredObservable() const {
        return _appReviewPromptTriggered;
    }
    base::Task<> InitiatePromptFlow(std::string appReviewTriggerSource);
    /// Asks the server to wish for one; tells whether it does.
    base::Task<bool> TriggerPrompt(std::string triggerSource, bool bypassRepeatPromptDelay);

private:
    base::Task<bool> Acknowledge(std::shared_ptr<void> reviewInfo, std::string triggerSource,
                                 PromptAcknowledgementType answer, std::string userFeedback);

    const publishing::services::appreview::game::v1::AppReviewServiceClient _client;
    const base::Subject<PromptAndAcknowledgeCallback> _appReviewPromptTriggered;
    base::DisposableCollection _subs;
};

/// Asks for a review whenever developers wish.
class DebugAppReviewManager : public platform::Manager {
public:
    explicit DebugAppReviewManager(platform::Root& root);

    base::Task<bool> DebugTriggerPrompt(std::string triggerSource, bool bypassRepeatPromptDelay,
                                        zek::assets::device::common::Platform platformOverride);
    /// Asks the player without the server.
    base::Task<> DebugInitiateClientPromptFlow(std::string triggerSource);

private:
    const publishing::services::appreview::diagnostic::DebugAppReviewServiceClient _client;
};

}  // namespace pursuits
