#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

/// Lets content replace a fighter's actions by others.
class ActionsOverrideSystem : public FilterSystem<TeamComponent, ActionsTempComponent>,
                              public IOnComponentAdded<FighterComponent> {
public:
    void Update(Frame& f, EntityRef entity, TeamComponent& team,
                ActionsTempComponent& actions) override;
    void OnAdded(Frame& f, EntityRef entity, FighterComponent& fighter) override;

    /// The slot that replaces `slot`; `slot` itself if nothing does.
    static ActionSlot GetOverride(const Frame& f, const ActionsOverrideComponent& overrides,
                                  ActionSlot slot);
    // One exact slot, or an action whatever its index; the exact one goes first. These do nothing
    // on an entity that isn't a fighter.
    static void OverrideAction(Frame& f, EntityRef fighter, ActionSlot key, ActionSlot replacement);
    static void OverrideAction(Frame& f, EntityRef fighter, ActionType key, ActionSlot replacement);
    static void ClearAction(Frame& f, EntityRef fighter, ActionSlot key);
    static void ClearAction(Frame& f, EntityRef fighter, ActionType key);
};

/// Lets only one team start a special or a tag-in in a tick.
class ActionsClashResolutionSystem : public System {
public:
    void Update(Frame& f) override;
    /// 0 for an action that doesn't clash.
    static int32_t GetPriority(ActionType action);
};

/// Has each team's fighter do what was decided.
class ActionsProcessorSystem : public FilterSystem<TeamComponent, ActionsTempComponent> {
public:
    void Update(Frame& f, EntityRef entity, TeamComponent& team,
                ActionsTempComponent& actions) override;
    /// `None` for an action that is no attack.
    static AttackType GetAttackType(ActionType action);
};

}  // namespace simulation
