/*
 * Checks whether the computer opponent could take an action and turns a chosen action into an
 * intent of its team. The two steps belong together: AISystem selects among the actions that pass
 * CanPerformAction and hands the selected one to PerformAction with the same range condition. An
 * action does not say which special it means, so PerformAction searches for a usable one again.
 * Blocking and idling also set ActionTimer, which AISystem counts down before it selects the next
 * neutral action.
 */
#include "simulation/fight/opponent/AIActions.h"

#include <array>

#include "base/Exception.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/combat/IntentSystem.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/variables/VariablesService.h"

namespace simulation::AIActions {

namespace {

constexpr FP kShortTime = 0.25_fp;
constexpr FP kLongTime = 1;

bool HasMove(const Frame& f, EntityRef fighter, AssetRef<AnimString> anim) {
    return CombatUtils::HasAbilityForAnimState(f, fighter, anim);
}

bool IsInRange(Frame& f, EntityRef fighter, AIRangeCondition condition, IntentType intent,
               int32_t specialIndex = -1) {
    // Any is answered before the range is looked up, so it also holds for a fighter without the
    // move. For the other conditions a missing move has a range of -1, which makes it OutOfRange
    // at any distance from 0 up.
    if (condition == AIRangeCondition::Any) return true;
    return RangeCheck(condition, FightingUtils::GetDistanceToOpponent(f, fighter),
                      GetEffectiveRange(f, fighter, intent, specialIndex));
}

bool CanUseSpecial(Frame& f, EntityRef fighter, AIRangeCondition condition, int32_t index) {
    return FightingUtils::CanSpecial(f, fighter, index) == ActionFailedReason::None &&
           IsInRange(f, fighter, condition, IntentType::Special, index);
}

// The order decides ties in FindSpecial, where the special with the higher index wins.
constexpr std::array<int32_t, 3> kSpecials{2, 1, 0};

/// Returns -1 if no special can be used. If several cost the same, the first one is returned.
int32_t FindSpecial(Frame& f, EntityRef fighter, AIRangeCondition condition, bool strongest) {
    int32_t best = -1;
    FP bestCost;
    for (const int32_t index : kSpecials) {
        if (!CanUseSpecial(f, fighter, condition, index)) continue;
        const FP cost = FightingUtils::GetEnergyRequiredForSpecial(f, fighter, index);
        // The first usable special is taken whatever it costs, so bestCost is not read before it
        // is set. After that only a strictly better cost replaces it. If the specials 2, 1 and 0
        // cost 2, 1 and 1, the strongest is 2 and the cheapest is 1, because 0 is not cheaper than
        // 1.
        if (best < 0 || (strongest ? cost > bestCost : cost < bestCost)) {
            best = index;
            bestCost = cost;
        }
    }
    return best;
}

void UseSpecial(Frame& f, EntityRef fighter, int32_t index) {
    // An index of -1 from FindSpecial sets no intent.
    if (index >= 0) SetIntent(f, fighter, IntentType::Special, index);
}

void Block(Frame& f, EntityRef fighter, AIComponent& ai, FP seconds) {
    // The timer makes the block last: while it runs, AISystem::HandleNeutral sets the Block intent
    // again in each tick in which the fighter is free to attack. The block press is stamped only
    // here, at the start, and not with those repeated intents.
    ai.ActionTimer = seconds;
    FightingUtils::TryStampBlockPress(f, fighter);
    SetIntent(f, fighter, IntentType::Block);
}

}  // namespace

void SetIntent(Frame& f, EntityRef fighter, IntentType intent, int32_t specialIndex) {
    // The intent belongs to the team entity, so callers can pass the fighter itself.
    IntentSystem::SetIntent(f, FightingUtils::GetTeamEntity(f, fighter), intent, specialIndex,
                            IntentSystem::kPlayerPriority);
}

bool CheckCustomConditionVariable(Frame& f, EntityRef fighter,
                                  const AIActionConditions& conditions) {
    const auto holds = [&](AssetRef<VariableDef> variable) {
        return GetTruthyness(f, Variables(f).GetVariable(f, fighter, variable));
    };
    // A requirement that is not set counts as met, so conditions without variables hold.
    return (!conditions.TrueRequirement || holds(conditions.TrueRequirement)) &&
           !(conditions.FalseRequirement && holds(conditions.FalseRequirement));
}

bool RangeCheck(AIRangeCondition rangeCondition, FP distance, FP range) {
    switch (rangeCondition) {
        case AIRangeCondition::Any:
            return true;
        case AIRangeCondition::InRange:
            // A distance equal to the range is still in range: with a range of 2, a distance of 2
            // is InRange and 2.1 is OutOfRange.
            return distance <= range;
        case AIRangeCondition::OutOfRange:
            return distance > range;
    }
    throw base::ArgumentError("Unknown range condition");
}

bool CanPerformAction(Frame& f, EntityRef fighter, AIAction action,
                      const AIActionConditions& conditions, bool canAttack) {
    if (!CheckCustomConditionVariable(f, fighter, conditions)) return false;
    const AIRangeCondition range = conditions.RangeCondition;
    switch (action) {
        case AIAction::Dodge:
        // These two pass even if the fighter cannot attack. IgnoreReaction, in contrast, falls to
        // the default case and needs canAttack.
        case AIAction::IgnoreReactionWhileStunned:
            return true;
        case AIAction::Light:
            return canAttack && IsInRange(f, fighter, range, IntentType::LightAttack);
        case AIAction::CheapestSpecial:
        case AIAction::StrongestSpecial:
        case AIAction::RandomSpecial:
            // One usable special is enough for all three actions, since they differ only in which
            // of the usable ones is picked.
            return canAttack && std::ranges::any_of(kSpecials, [&](int32_t index) {
                       return CanUseSpecial(f, fighter, range, index);
                   });
        case AIAction::TagOut:
            return FightingUtils::CanTagOut(f, fighter, false) == ActionFailedReason::None;
        case AIAction::EnhancedTagIn:
            return TeamUtils::CanTagIn(f, FightingUtils::GetTeamEntity(f, fighter), true) ==
                   ActionFailedReason::None;
        case AIAction::Blockbreaker:
            // For a fighter that is not free, this action stands for escaping a throw, and the
            // range does not matter. Otherwise the range is that of the launcher, or of the throw
            // if there is no launcher, which is the same preference as in PerformAction.
            if (!canAttack) return FightingUtils::CanThrowEscape(f, fighter);
            return IsInRange(f, fighter, range,
                             HasMove(f, fighter, AnimConstants::attack_launcher)
                                 ? IntentType::Launcher
                                 : IntentType::Throw);
        case AIAction::ChargeUpAction:
            return FightingUtils::CanUseChargeAction(f, fighter);
        default:
            return canAttack;
    }
}

// Apart from the search for a special, nothing is checked again here, so the action must have
// passed CanPerformAction.
void PerformAction(Frame& f, EntityRef fighter, AIComponent& ai, AIAction action,
                   AIRangeCondition rangeCondition) {
    switch (action) {
        case AIAction::Light:
            SetIntent(f, fighter, IntentType::LightAttack);
            break;
        case AIAction::Medium:
            SetIntent(f, fighter, IntentType::MediumAttack);
            break;
        case AIAction::Dodge:
            SetIntent(f, fighter, IntentType::Dodge);
            break;
        case AIAction::CheapestSpecial:
        case AIAction::StrongestSpecial:
            UseSpecial(
                f, fighter,
                FindSpecial(f, fighter, rangeCondition, action == AIAction::StrongestSpecial));
            break;
        case AIAction::RandomSpecial: {
            const int32_t last = f.RngSession().Next(0, 3);
            // Tries the three specials in a rotated order, with the drawn index at the end: a draw
            // of 0 gives 1, 2, 0. If only one special is usable, it is therefore found with any
            // draw.
            for (const int32_t index : {(last + 1) % 3, (last + 2) % 3, last}) {
                if (!CanUseSpecial(f, fighter, rangeCondition, index)) continue;
                UseSpecial(f, fighter, index);
                break;
            }
            break;
        }
        case AIAction::TagOut:
            SetIntent(f, fighter, IntentType::TagIn);
            break;
        case AIAction::EnhancedTagIn:
            SetIntent(f, fighter, IntentType::EnhancedTagIn);
            break;
        case AIAction::Block:
            Block(f, fighter, ai, kShortTime);
            break;
        case AIAction::LongBlock:
            Block(f, fighter, ai, kLongTime);
            break;
        case AIAction::Idle:
        case AIAction::Wait:
            // Idling sets no intent. It only delays the next neutral action until the timer has
            // run out.
            ai.ActionTimer = kShortTime;
            break;
        case AIAction::LongIdle:
            ai.ActionTimer = kLongTime;
            break;
        case AIAction::Blockbreaker:
            if (HasMove(f, fighter, AnimConstants::attack_launcher)) {
                SetIntent(f, fighter, IntentType::Launcher);
            } else if (HasMove(f, fighter, AnimConstants::attack_throw)) {
                SetIntent(f, fighter, IntentType::Throw);
            }
            break;
        case AIAction::ChargeUpAction:
            SetIntent(f, fighter, IntentType::ChargeUpAction);
            break;
        case AIAction::None:
        case AIAction::IgnoreReaction:
        case AIAction::IgnoreReactionWhileStunned:
            break;
    }
    // Stored even if no intent was set. AISystem reads it to keep a block up and to tell whether
    // the fighter is idling.
    ai.CurrentAction = action;
}

}  // namespace simulation::AIActions
