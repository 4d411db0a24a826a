/*
 * Plays the computer-controlled fighters as a state machine. In each tick of a fight, UpdateFight
 * first corrects a fighter's state, then lets ProcessReactions answer events, and runs the handler
 * of the state only if no reaction led to an action. OnHitResult moves attackers and defenders
 * into the combo and defense states. Choices are drawn by weight in SelectActionFromWeights, which
 * reads variables that InitializeAI must have written. The team's threat shifts these weights;
 * AIThreatSystem changes it with hits and lets it fade to 0.
 */
#include "simulation/fight/opponent/AISystem.h"

#include "simulation/fight/combat/Reactions.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/fight/opponent/AIActions.h"
#include "simulation/model/ActionComponents.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/scripts/runtime/ScriptSystems.h"
#include "simulation/variables/VariablesService.h"

namespace simulation {

namespace {

constexpr FP kReactionTime = FP::FromRaw(6554);  // 0.1
constexpr FP kWaitAfterCombo = 0.25_fp;

bool CanAttack(Frame& f, EntityRef fighter) {
    return FightingUtils::CanAttack(f, fighter) == ActionFailedReason::None;
}

/// Returns a random delay in seconds.
FP DrawDelay(Frame& f, const AIReactionDelay& delay, FP difficulty) {
    // Neither end can be negative, and a maximum below the minimum is raised to it.
    // ProcessReactions relies on this, as it takes a negative delay for one that is not drawn yet.
    // With 6 to 12 frames and a tick of 1/60 second, the delay is 0.1 to 0.2 seconds.
    const FP min = Max(0, delay.MinFramesByDifficulty.Evaluate(difficulty));
    const FP max = Max(min, delay.MaxFramesByDifficulty.Evaluate(difficulty));
    const FP frames = min == max ? min : f.RngSession().NextInclusive(min, max);
    return frames * f.Context().OriginalDT;
}

}  // namespace

void AISystem::InitializeAI(Frame& f, EntityRef fighter, FP difficulty) {
    // Entities that are not fighters are skipped, so InitializeAIForTeam does not check what it
    // passes.
    if (!f.Has<FighterComponent>(fighter)) return;
    // Without this, the scripts of an earlier AIComponent would live on with no list that leads to
    // them.
    CleanupAndRemoveAI(f, fighter);
    VariablesService& variables = Variables(f);
    if (const AIDifficultyBase* tuning = AIDifficultyBase::Get(f)) {
        tuning->ForEachVariable([&](const AITuningVar& each) {
            // A scale of 10 and a curve value of 0.5 give 5. The value is computed only here, so
            // changing Difficulty in the component later does not alter the weights.
            variables.SetVariable(f, fighter, each.Variable,
                                  each.Scale * each.ValueByDifficulty.Evaluate(difficulty));
        });
    }
    AIComponent ai{.Difficulty = difficulty, .CurrentAction = AIAction::Wait};
    const auto scripts = f.Allocate(ai.ActiveScripts);
    if (const auto common = f.Context().SimulationConfig<SimulationConfig>().CommonAIScript) {
        scripts.Add(TrovScriptSystem::InitScript(f, fighter, common));
    }
    if (const auto* own = f.TryGet<AIScriptsComponent>(fighter)) {
        for (const AssetRef<TrovGraph> script : f.Resolve(own->Scripts)) {
            scripts.Add(TrovScriptSystem::InitScript(f, fighter, script));
        }
    }
    variables.SetVariable(f, fighter, VariableConstants::Difficulty, difficulty);
    f.Set(fighter, ai);
}

void AISystem::InitializeAIForTeam(Frame& f, EntityRef team, FP difficulty) {
    InitializeAI(f, TeamUtils::GetMainFighter(f, team), difficulty);
    InitializeAI(f, TeamUtils::GetBenchFighter(f, team), difficulty);
}

void AISystem::CleanupAndRemoveAI(Frame& f, EntityRef fighter) {
    const auto* ai = f.TryGet<AIComponent>(fighter);
    if (!ai) return;
    // The scripts are entities of their own and must be destroyed while the component still lists
    // them.
    for (const EntityRef script : f.Resolve(ai->ActiveScripts)) f.Destroy(script);
    f.Remove<AIComponent>(fighter);
}

void AISystem::CleanupAndRemoveAIForTeam(Frame& f, EntityRef team) {
    CleanupAndRemoveAI(f, TeamUtils::GetMainFighter(f, team));
    CleanupAndRemoveAI(f, TeamUtils::GetBenchFighter(f, team));
}

void AISystem::Update(Frame& f) {
    if (!f.Count<AIComponent>()) return;
    const WorldStateType world = WorldStateMachine::GetWorldState(f);
    if (world == WorldStateType::Fight) UpdateFight(f);
    if (world == WorldStateType::KO) UpdateKO(f);
}

void AISystem::UpdateFight(Frame& f) {
    for (auto [fighter, ai] : f.Filter<AIComponent>()) {
        if (f.Has<IsBenchedComponent>(fighter) || f.Has<IsDeadComponent>(fighter)) {
            SwitchState(f, fighter, ai, AIState::Inactive);
        } else if (ai.State == AIState::Inactive && f.Has<IsActiveComponent>(fighter)) {
            SwitchState(f, fighter, ai, AIState::Neutral);
        }
        if (ai.State == AIState::Inactive) continue;

        const bool canAttack = CanAttack(f, fighter);
        // Being able to attack again is what ends the reception of a combo. The reaction is added
        // before ProcessReactions runs below.
        if (canAttack && ai.State == AIState::ComboReception) {
            SwitchState(f, fighter, ai, AIState::Neutral);
            ReactionsSystem::AddReaction(f, fighter, ReactionConstants::RecoveredFromCombo,
                                         kReactionTime);
        }
        // An idling fighter leaves its reactions unanswered. CurrentAction keeps its value after
        // the timer ends, so this lasts until another action or state replaces it. Wait does not
        // count as idling.
        const bool isIdling =
            ai.State == AIState::Neutral &&
            (ai.CurrentAction == AIAction::Idle || ai.CurrentAction == AIAction::LongIdle);
        if (!isIdling && ProcessReactions(f, fighter, ai, canAttack)) continue;
        switch (ai.State) {
            case AIState::Combo:
            case AIState::Offense:
                // A combo goes on when the fighter can attack again. If the selection is missing,
                // HandleCombo is called at once, since it then returns the fighter to Neutral.
                if (canAttack || !f.Has<ComboSelectionComponent>(fighter)) {
                    HandleCombo(f, fighter, ai);
                }
                break;
            case AIState::Defense:
                // Called even if the fighter cannot attack, because the block has to be kept up.
                HandleDefense(f, fighter, ai, canAttack);
                break;
            case AIState::Neutral:
                if (canAttack) HandleNeutral(f, fighter, ai);
                break;
            case AIState::Inactive:
            case AIState::ComboReception:
                break;
        }
    }
}

void AISystem::UpdateKO(Frame& f) {
    for (auto [fighter, ai, active] :
         f.Filter<AIComponent, IsActiveComponent>(Without<IsBenchedComponent, IsDeadComponent>{})) {
        // Has an effect only in the first tick of the KO, while the Block intent is set in each
        // one.
        SwitchState(f, fighter, ai, AIState::Defense);
        AIActions::SetIntent(f, fighter, IntentType::Block);
        f.Remove<ComboSelectionComponent>(fighter);
    }
}

void AISystem::SwitchState(Frame& f, EntityRef fighter, AIComponent& ai, AIState state) {
    // Hits within a combo ask for the same state again. Returning here keeps the combo that was
    // chosen on entry, instead of drawing a new one with every hit.
    if (ai.State == state) return;
    ai.State = state;
    ai.CurrentAction = AIAction::None;
    ai.ActionTimer = 0;
    const AIDifficultyBase* tuning = AIDifficultyBase::Get(f);
    if (!tuning) return;
    if (state == AIState::Combo) ChooseCombo(f, fighter, tuning->ComboParameters);
    if (state == AIState::Offense) ChooseCombo(f, fighter, tuning->OffenseParameters);
}

void AISystem::ChooseCombo(Frame& f, EntityRef fighter, const ComboGeneratorTuning& tuning) {
    // The ender is drawn as if the fighter were free to attack, since it is used only after the
    // filler attacks. It is null if no ender is possible, and the combo then ends without an
    // attack.
    const AIActionWeight* ender = SelectActionFromWeights(f, fighter, tuning.EnderWeights, true);
    const FP none = tuning.NoFillerWeight.Get(f, fighter);
    const FP some = tuning.SomeFillerWeight.Get(f, fighter);
    const FP max = tuning.MaxFillerWeight.Get(f, fighter);
    const FP drawn = f.RngSession().NextInclusive(0, none + some + max);
    // The light attacks that may still follow. With LightAttackIndex 0 there are 2, and half of
    // them is 1; with index 1 there is 1, and half is rounded down to 0. Given weights of 1, 2 and
    // 1, a draw below 1 means no filler, below 3 half of it and otherwise all.
    const int32_t left = 2 - f.Get<FighterComponent>(fighter).LightAttackIndex;
    f.Set(fighter, ComboSelectionComponent{.FillerLength = drawn < none          ? 0
                                                           : drawn < none + some ? left / 2
                                                                                 : left,
                                           .Ender = ender ? ender->Action : AIAction::None});
}

const AIActionWeight* AISystem::SelectActionFromWeights(Frame& f, EntityRef fighter,
                                                        const std::vector<AIActionWeight>& weights,
                                                        bool canAttack) {
    // About 0.001.
    constexpr FP kLeastWeight = FP::FromRaw(66);
    // The list is a member that is reused by each call. The returned pointer does not point into
    // it but into `weights`, so it outlives the next call.
    _choices.clear();
    const AIDifficultyBase* tuning = AIDifficultyBase::Get(f);
    if (!tuning) return nullptr;
    const FP threat = Variables(f).GetFloat(f, FightingUtils::GetTeamEntity(f, fighter),
                                            VariableConstants::Threat) *
                      tuning->MetaParameters.ThreatScale.Get(f, fighter);
    FP sum;
    for (const AIActionWeight& each : weights) {
        if (!AIActions::CanPerformAction(f, fighter, each.Action, each.Conditions, canAttack)) {
            continue;
        }
        // Threat can raise or lower a weight. With a weight of 1, a ThreatEffect of 2 and a scaled
        // threat of 0.5, the result is 2; at -0.5 it is 0, and the action is dropped below.
        // Negative weights are dropped as well, so the sum only grows.
        const FP weight = each.Weight.Get(f, fighter) + each.ThreatEffect * threat;
        if (weight < kLeastWeight) continue;
        _choices.push_back({&each, weight});
        sum += weight;
    }
    if (_choices.empty()) return nullptr;
    FP drawn = f.RngSession().NextInclusive(0, sum);
    // Walks along the weights until the drawn number is used up. With weights 1 and 3, a draw of
    // 2.5 leaves 1.5 after the first and picks the second. The draw is at most the sum, so the
    // last choice brings it to 0 or below.
    for (const Choice& choice : _choices) {
        drawn -= choice.Weight;
        if (drawn <= 0) return choice.Action;
    }
    return nullptr;
}

bool AISystem::ProcessReactions(Frame& f, EntityRef fighter, AIComponent& ai, bool canAttack) {
    const auto* owner = f.TryGet<ReactionsOwnerComponent>(fighter);
    const AIDifficultyBase* tuning = AIDifficultyBase::Get(f);
    if (!owner || !tuning) return false;
    EntityRef next = owner->NextReaction;
    while (auto* reaction = f.TryGet<ReactionComponent>(next)) {
        // The next reaction is read before this one may be removed, so that the walk can go on.
        const EntityRef entity = std::exchange(next, reaction->NextReaction);
        const AIReactionHandler* handler = tuning->TryGetReactionHandler(reaction->Reaction);
        if (!handler || handler->DisableBelowDifficulty > ai.Difficulty) continue;
        // Drawn once and kept in the reaction, so that it does not change from tick to tick.
        if (reaction->Delay < 0) reaction->Delay = DrawDelay(f, handler->Delay, ai.Difficulty);
        if (reaction->TimeAlive < reaction->Delay) continue;
        const AIActionWeight* response =
            SelectActionFromWeights(f, fighter, handler->Responses, canAttack);
        // The reaction stays in the list and is tried again in the next tick, for example when the
        // fighter is free to attack.
        if (!response || response->Action == AIAction::None) continue;
        ReactionsSystem::RemoveReaction(f, entity);
        // Ignoring uses the reaction up but not the tick, so the following reactions still get
        // their turn.
        if (response->Action == AIAction::IgnoreReaction ||
            response->Action == AIAction::IgnoreReactionWhileStunned) {
            continue;
        }
        AIActions::PerformAction(f, fighter, ai, response->Action,
                                 response->Conditions.RangeCondition);
        return true;
    }
    return false;
}

void AISystem::HandleNeutral(Frame& f, EntityRef fighter, AIComponent& ai) {
    // Lets the next light or medium hit start a combo again.
    ai.FinishedCombo = false;
    // The timer counts only ticks in Neutral in which the fighter can attack, as this method is
    // not called in others.
    ai.ActionTimer -= f.DeltaTime();
    if (ai.ActionTimer > 0) {
        if (ai.CurrentAction == AIAction::Block || ai.CurrentAction == AIAction::LongBlock) {
            AIActions::SetIntent(f, fighter, IntentType::Block);
        }
        return;
    }
    const AIDifficultyBase* tuning = AIDifficultyBase::Get(f);
    const AIActionWeight* action =
        tuning ? SelectActionFromWeights(f, fighter, tuning->NeutralActions, true) : nullptr;
    // The timer has run out, so the choice is repeated in the next tick.
    if (!action) return;
    AIActions::PerformAction(f, fighter, ai, action->Action, action->Conditions.RangeCondition);
}

void AISystem::HandleCombo(Frame& f, EntityRef fighter, AIComponent& ai) {
    auto* combo = f.TryGet<ComboSelectionComponent>(fighter);
    if (!combo) return SwitchState(f, fighter, ai, AIState::Neutral);
    // Each call makes one attack: a FillerLength of 2 gives two light attacks, and the third call
    // performs the ender.
    if (combo->FillerLength > 0) {
        --combo->FillerLength;
        return AIActions::SetIntent(f, fighter, IntentType::LightAttack);
    }
    const AIAction ender = combo->Ender;
    AIActions::PerformAction(f, fighter, ai, ender, AIRangeCondition::Any);
    // Keeps the hit of the ender from starting another combo in OnHitResult.
    ai.FinishedCombo = true;
    // Switching clears the action and the timer, so the wait after a light or medium ender has to
    // be set afterwards.
    SwitchState(f, fighter, ai, AIState::Neutral);
    if (ender == AIAction::Light || ender == AIAction::Medium) {
        ai.CurrentAction = AIAction::Wait;
        ai.ActionTimer = kWaitAfterCombo;
    }
    f.Remove<ComboSelectionComponent>(fighter);
}

void AISystem::HandleDefense(Frame& f, EntityRef fighter, AIComponent& ai, bool canAttack) {
    if (canAttack) {
        const auto phase =
            FightingUtils::TryGetAttackPhase(f, FightingUtils::GetEnemyTeamMainFighter(f, fighter));
        // The defense ends only when the fighter is free and the opponent is not attacking or is
        // already recovering. During the earlier phases of an attack the block is held.
        if (!phase || *phase == AttackPhase::Recovery) {
            ReactionsSystem::AddReaction(f, fighter, ReactionConstants::FinishedDefense,
                                         kReactionTime);
            SwitchState(f, fighter, ai, AIState::Neutral);
        }
        ai.FinishedCombo = false;
    }
    AIActions::SetIntent(f, fighter, IntentType::Block);
}

void AISystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    if (result.Has(HitResultFlags::Missed)) return;
    const bool isBlocked = result.Has(HitResultFlags::Blocked);
    auto* attacker = f.TryGet<AIComponent>(result.Attacker);
    // Only light and medium attacks lead into a combo, and not if a projectile made the hit. A
    // blocked one leads to Offense, which draws from weights of its own.
    if (attacker && !attacker->FinishedCombo &&
        (result.AttackType == AttackType::Light || result.AttackType == AttackType::Medium) &&
        !f.Has<ProjectileComponent>(result.AttackSource)) {
        SwitchState(f, result.Attacker, *attacker, isBlocked ? AIState::Offense : AIState::Combo);
    }
    if (auto* defender = f.TryGet<AIComponent>(result.Defender)) {
        // Further hits of the same kind leave the state as it is. A block after an open hit
        // changes it to Defense.
        SwitchState(f, result.Defender, *defender,
                    isBlocked ? AIState::Defense : AIState::ComboReception);
    }
}

void AIThreatSystem::Update(Frame& f, EntityRef fighter, AIComponent&, TeamMember& member,
                            IsActiveComponent&) {
    const AIDifficultyBase* tuning = AIDifficultyBase::Get(f);
    // The threat belongs to the team, so the benched fighter is left out and does not make it fade
    // a second time.
    if (!tuning || f.Has<IsBenchedComponent>(fighter)) return;
    const FP threat = Variables(f).GetFloat(f, member.TeamEntity, VariableConstants::Threat);
    if (threat == 0) return;
    const FP decay = tuning->MetaParameters.ThreatDecayRate.Get(f, fighter) * f.DeltaTime();
    // Moves towards 0 from either side without passing it: a threat of 0.01 with a decay of 0.02
    // becomes 0, not -0.01.
    Variables(f).SetVariable(f, member.TeamEntity, VariableConstants::Threat,
                             threat > 0 ? Max(0, threat - decay) : Min(0, threat + decay));
}

void AIThreatSystem::OnHitResult(Frame& f, const HitResult& result, const DamageBreakdown&) {
    const AIDifficultyBase* tuning = AIDifficultyBase::Get(f);
    // A move with several hits changes the threat once, with its last hit. Blocked hits get
    // through, as they carry the Hit flag too.
    if (!tuning || !result.Has(HitResultFlags::Hit) || !result.HitData.IsLastHit) return;
    const AIMetaParameters& meta = tuning->MetaParameters;
    const auto change = [&](EntityRef fighter, const AITuningVar& amount, FP sign) {
        if (!f.Has<AIComponent>(fighter)) return;
        // With an amount of 1 and a HitsToMaxThreat of 5, a hit changes the threat by 0.2, and a
        // multiplier of 0.5 makes that 0.1 if it is blocked. HitsToMaxThreat is a divisor and must
        // not be 0.
        FP step = amount.Get(f, fighter) / meta.HitsToMaxThreat.Get(f, fighter) * sign;
        if (result.Has(HitResultFlags::Blocked)) {
            step = step * meta.BlockedHitThreatMultiplier.Get(f, fighter);
        }
        const EntityRef team = FightingUtils::GetTeamEntity(f, fighter);
        const FP threat = Variables(f).GetFloat(f, team, VariableConstants::Threat);
        Variables(f).SetVariable(f, team, VariableConstants::Threat, Clamp(threat + step, -1, 1));
    };
    // Landing a hit lowers the threat of the attacker's team, and taking one raises that of the
    // defender's. Each side uses the tuning values of its own fighter, and a side without an
    // AIComponent is skipped.
    change(result.Attacker, meta.LossMod, -1);
    change(result.Defender, meta.GainMod, 1);
}

}  // namespace simulation
