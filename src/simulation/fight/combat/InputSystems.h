#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ActionComponents.h"

namespace simulation {

/// Reduces each player's buttons and command to a single intent of the team.
class InputSystem : public System {
public:
    void Update(Frame& f) override;
};

/// Keeps a button press for a few ticks, in case the fighter can't act immediately.
class InputBufferSystem : public FilterSystem<InputBuffer, IntentTempComponent> {
public:
    void Update(Frame& f, EntityRef team, InputBuffer& buffer,
                IntentTempComponent& intent) override;

    /// Returns 0 for an intent that isn't buffered.
    static int32_t GetIntentPriority(IntentType intent);
    static bool IsIntentBufferable(IntentType intent) { return GetIntentPriority(intent) != 0; }
};

}  // namespace simulation
