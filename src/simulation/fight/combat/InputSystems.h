#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ActionComponents.h"

namespace simulation {

/// Reduces each player's buttons and command to one intent of the team.
class InputSystem : public System {
public:
    void Update(Frame& f) override;
};

/// Keeps a press alive for a few ticks, for a fighter that can't act just yet.
class InputBufferSystem : public FilterSystem<InputBuffer, IntentTempComponent> {
public:
    void Update(Frame& f, EntityRef team, InputBuffer& buffer,
                IntentTempComponent& intent) override;

    /// 0 for one that isn't buffered.
    static int32_t GetIntentPriority(IntentType intent);
    static bool IsIntentBufferable(IntentType intent) { return GetIntentPriority(intent) != 0; }
};

}  // namespace simulation
