#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Removes the spawn flags at the end of the tick.
class SpawnFlagCleanupSystem : public System {
public:
    void Update(Frame& f) override {
        for (auto [entity, flag] : f.Filter<SpawnedFlagComponent>()) {
            f.Remove<SpawnedFlagComponent>(entity);
        }
    }
};

}  // namespace simulation
