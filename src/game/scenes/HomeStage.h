#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "game/frontstage/FrontEndStage.h"
#include "landing/assets/home/client/home.fwd.h"

namespace game {

/// Shows heroes on the stage of the home scene: the one of the player's profile picture, or else
/// those of the current venue. Main thread only.
class HomeStage final : public engine::SceneBehaviourWithSubscriptions {
public:
    /// Returns null if the home scene isn't loaded.
    static HomeStage* Instance();
    /// Returns true while the home screen is open. Other screens put their own heroes on the stage.
    static bool IsCurrent();

    engine::Ref<FrontEndStage> DefaultStage;
    OBJECT_FIELDS(HomeStage, Component, DefaultStage)

    /// Returns true when the stage is complete and no longer changes by itself.
    bool IsReady() const { return _isReady; }

    void OnStart() override;

private:
    void InitHomeFE3DStageAndModel();

    bool _isReady = false;
    std::shared_ptr<const landing::assets::home::client::Venue> _venue;  ///< the venue on display
};

}  // namespace game
