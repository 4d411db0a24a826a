#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that affect whole teams.
namespace simulation {

class ForceTagInActionNode : public TrovActionNode {
public:
    InputValuePort TargetTeam;
    simulation::TagInType TagInType{};  // `None` is treated as `Offensive`
    bool SkipTagOutSequence = false;
    OBJECT_FIELDS(ForceTagInActionNode, TrovActionNode, TargetTeam, TagInType, SkipTagOutSequence)
    void Execute(ExecutionContext& ctx) const override;
};

/// Only exchanges the roles of the team's main and benched fighter.
class SwapMainFighterNode : public TrovActionNode {
public:
    InputValuePort Target;
    OBJECT_FIELDS(SwapMainFighterNode, TrovActionNode, Target)
    void Execute(ExecutionContext& ctx) const override;
};

/// Calls the benched fighter to assist. The fighter's own scripts receive a message and decide what
/// to do.
class CallAssistNode : public TrovActionNode {
public:
    InputValuePort Target, AssistType, FirstAttackType, FirstAttackIndex, SecondAttackType,
        SecondAttackIndex, CustomAnim, AutoTagIn;
    OBJECT_FIELDS(CallAssistNode, TrovActionNode, Target, AssistType, FirstAttackType,
                  FirstAttackIndex, SecondAttackType, SecondAttackIndex, CustomAnim, AutoTagIn)
    void Execute(ExecutionContext& ctx) const override;

    static bool CanTriggerAssist(Frame& f, EntityRef fighter);
};

/// Lets the computer control a team or a fighter, or ends that if the difficulty is 0 or not set.
class SetAIProfileNode : public TrovActionNode {
public:
    InputValuePort Target, Difficulty;
    OBJECT_FIELDS(SetAIProfileNode, TrovActionNode, Target, Difficulty)
    void Execute(ExecutionContext& ctx) const override;
};

class ForceEndFightNode : public TrovActionNode {
public:
    InputValuePort Input, WinningTeam;  // `Input` is unused
    OBJECT_FIELDS(ForceEndFightNode, TrovActionNode, Input, WinningTeam)
    void Execute(ExecutionContext& ctx) const override;
};

}  // namespace simulation
