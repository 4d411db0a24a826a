#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/model/MessageComponents.h"

namespace simulation {

/// Whether fighters act and die: neither before the fight, nor in a cinematic, nor after the end.
inline bool IsFightOn(const Frame& f) {
    const auto* world = f.TryGet<FSMComponent>(f.SingletonEntity<WorldComponent>());
    const auto state = static_cast<WorldStateType>(world ? world->State : 0);
    return state == WorldStateType::Fight || state == WorldStateType::KO;
}

}  // namespace simulation
