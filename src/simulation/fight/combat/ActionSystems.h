#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Replaces a fighter's actions with others that content has configured.
class ActionsOverrideSystem : public FilterSystem<TeamComponent, ActionsTempComponent>,
                              public IOnComponentAdded<FighterComponent> {
public:
    void Update(Frame& f, EntityRef entity, TeamComponent& team,
                ActionsTempComponent& actions) override;
    void OnAdded(Frame& f, EntityRef entity, FighterComponent& fighter) override;

    /// Returns the slot that replaces `slot`, or `slot` itself if it isn't overridden.
    static ActionSlot GetOverride(const Frame& f, const ActionsOverrideComponent& overrides,
                                  ActionSlot slot);
    // An override applies to one exact slot, or to an action with any index; the exact slot takes
    // precedence. These functions do nothing if the entity isn't a fighter.
    static void OverrideAction(Frame& f, EntityRef fighter, ActionSlot key, ActionSlot replacement);
    static void OverrideAction(Frame& f, EntityRef fighter, ActionType key, ActionSlot replacement);
    static void ClearAction(Frame& f, EntityRef fighter, ActionSlot key);
    static void ClearAction(Frame& f, EntityRef fighter, ActionType key);
};

/// Ensures that only one team starts a special attack or a tag-in in the same tick.
class ActionsClashResolutionSystem : public System {
public:
    void Update(Frame& f) override;
    /// Returns 0 for an action that never clashes.
    static int32_t GetPriority(ActionType action);
};

/// Makes each team's main fighter perform the action chosen in this tick.
class ActionsProcessorSystem : public FilterSystem<TeamComponent, ActionsTempComponent> {
public:
    void Update(Frame& f, EntityRef entity, TeamComponent& team,
                ActionsTempComponent& actions) override;
    /// Returns `None` if the action isn't an attack.
    static AttackType GetAttackType(ActionType action);
};

}  // namespace simulation
