#pragma once

#include "simulation/core/System.h"
#include "simulation/model/MovementComponents.h"

namespace simulation {

/// Plays the animations of the fighters and finds how far their roots move.
class AnimSystem : public System, public IOnComponentAdded<AnimComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, AnimComponent& anim) override;
};

}  // namespace simulation
