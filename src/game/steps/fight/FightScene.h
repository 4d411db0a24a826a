#pragma once

#include "base/Subscription.h"
#include "engine/core/Component.h"

namespace game {

/// Stands in an arena's scene and names the simulation's map of it, by its path.
class MapData : public engine::Component {
public:
    std::string Asset;
    OBJECT_FIELDS(MapData, Component, Asset)
};

/// The root of a fight's scene: measures how the device copes with the fight.
class GameBehaviour : public engine::Component {
public:
    OBJECT_FIELDS(GameBehaviour, Component)

    /// Null outside a fight.
    static GameBehaviour* Instance();

    void OnCreate() override;
    void Update() override;

private:
    base::Subscription _simulated;
};

}  // namespace game
