#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"

namespace game {

/// Component of the home scene. It handles links into the app, offers to continue the mission that
/// the player left last, and sets up the header's buttons. Main thread only.
class Home : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(Home, Component)

    /// Returns null if the home scene isn't loaded.
    static Home* Instance();

    void OnStart() override;
    /// Follows the links of notifications with which the player opens the app. Call it when the
    /// home menu is already open, because the player returns there afterwards.
    void FollowNotifications();
};

}  // namespace game
