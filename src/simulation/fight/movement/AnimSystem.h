#pragma once

#include "simulation/core/System.h"
#include "simulation/model/MovementComponents.h"

namespace simulation {

/// Advances the animations of the fighters and calculates their root motion.
class AnimSystem : public System, public IOnComponentAdded<AnimComponent> {
public:
    void Update(Frame& f) override;
    void OnAdded(Frame& f, EntityRef entity, AnimComponent& anim) override;
};

}  // namespace simulation
