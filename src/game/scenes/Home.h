#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"

namespace game {

/// The home scene's: lets the app's own links lead to their screens, offers to continue the mission
/// that was left last, and says what the header's buttons do. Main thread.
class Home : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(Home, Component)

    /// Null without a home scene.
    static Home* Instance();

    void OnStart() override;
    /// Leads where the notifications say by which the player comes. The menu must be there already:
    /// he comes back to it.
    void FollowNotifications();
};

}  // namespace game
