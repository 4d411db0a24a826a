#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"

namespace game {

/// The home scene's: lets the app's own links lead to their screens, follows those of notifications
/// by which the player has come, offers to continue the mission that was left last, and says what
/// the header's buttons do. Main thread.
class Home : public engine::SceneBehaviourWithSubscriptions {
public:
    OBJECT_FIELDS(Home, Component)

    void OnStart() override;
};

}  // namespace game
