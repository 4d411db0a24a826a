/*
 * Runs script nodes that act on teams and fighters: forced tag-ins, role swaps, assists, computer
 * control and ending the fight. Each Execute resolves its inputs through the context, passes the
 * entities to the team, message, AI or round code, and finally flows to Out. That last step also
 * happens when a check rejects the target, so a graph cannot tell from the flow whether anything
 * was done.
 */
#include "simulation/fightnodes/TeamNodes.h"

#include "simulation/fight/fighters/RoundResultUtils.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/opponent/AISystem.h"
#include "simulation/scripts/messages/GameMessageService.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

void ForceTagInActionNode::Execute(ExecutionContext& ctx) const {
    // The input must be an entity with a TeamComponent, as it is fetched without a check. The team
    // used is the one that component names.
    const EntityRef team = ctx.F.Get<TeamComponent>(ctx.GetEntity(TargetTeam)).TeamEntity;
    // The member TagInType hides the enum of the same name, hence the qualified name.
    const bool isUnspecified = TagInType == simulation::TagInType::None;
    TeamUtils::TagIn(ctx.F, team, isUnspecified ? simulation::TagInType::Offensive : TagInType,
                     SkipTagOutSequence);
    ctx.Flow(Out);
}

void SwapMainFighterNode::Execute(ExecutionContext& ctx) const {
    const EntityRef team = ctx.GetEntity(Target);
    // Any target that is not a team entity is ignored.
    if (ctx.F.Has<TeamComponent>(team)) TeamUtils::SwapMainFighter(ctx.F, team, TagInType::None);
    ctx.Flow(Out);
}

// Requires a living fighter who is currently the benched one, so passing the main fighter always
// fails. Both main fighters must be alive and not in a special attack, and the enemy must not be
// tagging in. The own main fighter must also be on the ground.
bool CallAssistNode::CanTriggerAssist(Frame& f, EntityRef fighter) {
    using namespace FightingUtils;
    const EntityRef team = GetTeamEntity(f, fighter);
    const EntityRef main = TeamUtils::GetMainFighter(f, team);
    const EntityRef enemy = TeamUtils::GetEnemyTeamMainFighter(f, team);
    return team && !IsDead(f, fighter) && !IsDead(f, main) && !IsDead(f, enemy) &&
           fighter == TeamUtils::GetBenchFighter(f, team) &&
           !Variables(f).GetBool(f, fighter, VariableConstants::Disable_Assist) &&
           !IsAssisting(f, fighter) && !IsTaggingIn(f, fighter) && !IsTaggingIn(f, enemy) &&
           !IsSpecialAttacking(f, main) && !IsSpecialAttacking(f, enemy) && !IsAirborne(f, main) &&
           !f.Has<IsActiveComponent>(fighter);
}

void CallAssistNode::Execute(ExecutionContext& ctx) const {
    using namespace GameMessageConstants;
    const EntityRef target = ctx.GetEntity(Target);
    if (CanTriggerAssist(ctx.F, target)) {
        std::vector<GameMessageArgument> arguments;
        // Pairs each message argument with its port. The ports are held by reference, so the table
        // is only valid while the node exists.
        const std::pair<AssetRef<VariableDef>, const InputValuePort&> inputs[] = {
            {ARG_OnAssist_AssistType, AssistType},
            {ARG_OnAssist_First_AttackType, FirstAttackType},
            {ARG_OnAssist_First_AttackIndex, FirstAttackIndex},
            {ARG_OnAssist_Second_AttackType, SecondAttackType},
            {ARG_OnAssist_Second_AttackIndex, SecondAttackIndex},
            {ARG_OnAssist_CustomAnim, CustomAnim},
            {ARG_OnAssist_ShouldAutoTagIn, AutoTagIn},
        };
        for (const auto& [argument, input] : inputs) {
            // Unset inputs are left out instead of being sent with a default. If only AssistType
            // and CustomAnim have values, the message carries two arguments.
            if (const auto value = ctx.TryGetValue(input)) arguments.push_back({argument, *value});
        }
        GameMessages(ctx.F).Send(ctx.F, target, OnAssistCall, arguments);
    }
    ctx.Flow(Out);
}

void SetAIProfileNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    const EntityRef target = ctx.TryGetEntity(Target).value_or(EntityRef());
    const FP difficulty = ctx.TryGetFP(Difficulty).value_or(FP(0));
    // Teams are tested first, so the fighter branch is reached only by entities without a
    // TeamComponent. A target with neither component is left alone.
    if (f.Has<TeamComponent>(target)) {
        if (difficulty != 0) {
            AISystem::InitializeAIForTeam(f, target, difficulty);
        } else {
            AISystem::CleanupAndRemoveAIForTeam(f, target);
        }
    } else if (f.Has<FighterComponent>(target)) {
        if (difficulty != 0) {
            AISystem::InitializeAI(f, target, difficulty);
        } else {
            AISystem::CleanupAndRemoveAI(f, target);
        }
    }
    ctx.Flow(Out);
}

void ForceEndFightNode::Execute(ExecutionContext& ctx) const {
    // The win is passed on before the state switch, so anything the switch sets off runs after the
    // winner was given.
    RoundResultUtils::Win(ctx.F, ctx.GetEntity(WinningTeam));
    WorldStateMachine::SwitchState(ctx.F, WorldStateType::PostFight);
    ctx.Flow(Out);
}

}  // namespace simulation
