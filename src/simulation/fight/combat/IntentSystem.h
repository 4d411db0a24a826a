#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Turns what a team wants its fighter to do into what the fighter can do right now.
class IntentSystem : public FilterSystem<TeamComponent, IntentTempComponent> {
public:
    /// The priority of players and of the computer opponent; scripts have lower numbers.
    static constexpr int32_t kPlayerPriority = 2147483647;

    void Update(Frame& f, EntityRef entity, TeamComponent& team,
                IntentTempComponent& intent) override;

    /// For this tick, unless a stronger claim, one with a lower number, is there.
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
