#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// An entity counts as spawned until the end of the tick.
class SpawnFlagCleanupSystem : public System {
public:
    void Update(Frame& f) override {
        for (auto [entity, flag] : f.Filter<SpawnedFlagComponent>()) {
            f.Remove<SpawnedFlagComponent>(entity);
        }
    }
};

}  // namespace simulation
