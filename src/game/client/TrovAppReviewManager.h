#pragma once

#include <memory>

#include "platform/core/Manager.h"
#include "ui/core/messages/PlatformMessages.h"

namespace game {

/// Asks the player for a review when nothing else goes on: at home, with nothing on top of it. One
/// request at a time; those that come meanwhile are dropped, as is one that waits at a logout. Main
/// thread.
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
    /// Ends the request, unless another one has begun.
    void End(const Request& request);

    Request _inFlight;
    bool _isWaiting = false;
    float _nextLook = 0;  // whether the player has time
};

}  // namespace game
