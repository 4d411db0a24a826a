#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Translates a team's intent into an action that its fighter can perform right now.
class IntentSystem : public FilterSystem<TeamComponent, IntentTempComponent> {
public:
    /// The priority of players and of the computer opponent. Scripts use lower numbers, which take
    /// precedence.
    static constexpr int32_t kPlayerPriority = 2147483647;

    void Update(Frame& f, EntityRef entity, TeamComponent& team,
                IntentTempComponent& intent) override;

    /// Sets the team's intent for this tick, unless an intent with a lower priority number is
    /// already set.
    static void SetIntent(Frame& f, EntityRef team, IntentType intent, int32_t specialIndex,
                          int32_t priority);

private:
    struct Translation {
        ActionSlot Slot;
        bool IsConsumed = true;
    };
    static Translation Translate(Frame& f, EntityRef entity, const TeamComponent& team,
                                 const PreviousIntentComponent& wanted);
};

}  // namespace simulation
