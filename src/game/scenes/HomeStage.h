#pragma once

#include "engine/core/SceneBehaviourWithSubscriptions.h"
#include "game/frontstage/FrontEndStage.h"
#include "landing/assets/home/client/home.fwd.h"

namespace game {

/// Puts the player's hero on the home scene's stage: him whose picture the player has chosen, or
/// those whom the venue names. Main thread.
class HomeStage final : public engine::SceneBehaviourWithSubscriptions {
public:
    /// Null without a home scene.
    static HomeStage* Instance();

    engine::Ref<FrontEndStage> DefaultStage;
    OBJECT_FIELDS(HomeStage, Component, DefaultStage)

    /// Whether nothing more will come before the player does something.
    bool IsReady() const { return _isReady; }

    void OnStart() override;

private:
    void InitHomeFE3DStageAndModel();

    bool _isReady = false;
    std::shared_ptr<const landing::assets::home::client::Venue> _venue;  ///< on show
};

}  // namespace game
