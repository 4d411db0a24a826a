#pragma once

#include "simulation/scripts/runtime/TrovNode.h"

/// Nodes that decide for whole teams.
namespace simulation {

class ForceTagInActionNode : public TrovActionNode {
public:
    InputValuePort TargetTeam;
    simulation::TagInType TagInType{};  // `None` counts as an offensive one
    bool SkipTagOutSequence = false;
    OBJECT_FIELDS(ForceTagInActionNode, TrovActionNode, TargetTeam, TagInType, SkipTagOutSequence)
    void Execute(ExecutionContext& ctx) const override;
};

/// The team's fighters exchange their roles, and nothing else.
class SwapMainFighterNode : public TrovActionNode {
public:
    InputValuePort Target;
    OBJECT_FIELDS(SwapMainFighterNode, TrovActionNode, Target)
    void Execute(ExecutionContext& ctx) const override;
};

/// Calls a bench fighter for help. What it does is up to its own scripts, which get the message.
class CallAssistNode : public TrovActionNode {
public:
    InputValuePort Target, AssistType, FirstAttackType, FirstAttackIndex, SecondAttackType,
        SecondAttackIndex, CustomAnim, AutoTagIn;
    OBJECT_FIELDS(CallAssistNode, TrovActionNode, Target, AssistType, FirstAttackType,
                  FirstAttackIndex, SecondAttackType, SecondAttackIndex, CustomAnim, AutoTagIn)
    void Execute(ExecutionContext& ctx) const override;

    static bool CanTriggerAssist(Frame& f, EntityRef fighter);
};

/// The computer plays a team or a fighter from now on; without a difficulty it stops.
class SetAIProfileNode : public TrovActionNode {
public:
    InputValuePort Target, Difficulty;
    OBJECT_FIELDS(SetAIProfileNode, TrovActionNode, Target, Difficulty)
    void Execute(ExecutionContext& ctx) const override;
};

class ForceEndFightNode : public TrovActionNode {
public:
    InputValuePort Input, WinningTeam;  // `Input` is never read
    OBJECT_FIELDS(ForceEndFightNode, TrovActionNode, Input, WinningTeam)
    void Execute(ExecutionContext& ctx) const override;
};

}  // namespace simulation
