#pragma once

#include <memory>

#include "platform/core/Manager.h"
#include "ui/core/messages/PlatformMessages.h"

namespace game {

/// Asks the player for a review of the app as soon as the home screen is idle and nothing covers
/// it. Only one request is handled at a time; further ones are dropped. A logout drops the pending
/// request. Main thread only.
class TrovAppReviewManager : public platform::Manager,
                             public platform::LoginCallbacks,
                             public platform::IUpdateable {
public:
    using Request = std::shared_ptr<const ui::AppReviewTriggeredMessage>;

    explicit TrovAppReviewManager(platform::Root& root) : Manager(root, "trovappreview") {}
    base::Task<> Shut() override;
    base::Task<> OnLogin() override { co_return; }
    base::Task<> OnLogout() override { return Shut(); }
    void Update() override;

    void TriggerAppReview(const ui::AppReviewTriggeredMessage& message);

private:
    void Show();
    void OnUserResponse(const Request& request,
                        ui::AppReviewTriggeredMessage::UserResponseType response);
    /// Ends the request if it is still the current one.
    void End(const Request& request);

    Request _inFlight;
    bool _isWaiting = false;
    float _nextLook = 0;  // time of the next check whether the home screen is idle
};

}  // namespace game
