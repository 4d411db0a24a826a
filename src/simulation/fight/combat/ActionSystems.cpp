/*
 * Carries the action that each team has chosen for a tick, an ActionsTempComponent on the team's
 * entity, through three steps. The overrides rewrite its slot, the clash resolution sets the
 * actions of the losing teams to None, and the processor removes the component and lets the main
 * fighter act. The steps depend on this order: an override can produce an action that clashes, and
 * after the processor there is nothing left to resolve.
 */
#include "simulation/fight/combat/ActionSystems.h"

#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/model/HitComponents.h"

namespace simulation {

// Gives each new fighter the component in which the functions below store and find its overrides.
void ActionsOverrideSystem::OnAdded(Frame& f, EntityRef entity, FighterComponent&) {
    f.Add<ActionsOverrideComponent>(entity);
}

void ActionsOverrideSystem::Update(Frame& f, EntityRef, TeamComponent& team,
                                   ActionsTempComponent& actions) {
    // The overrides belong to the fighter and not to the team, so after a change of the main
    // fighter those of the new one apply. The result isn't looked up again: if A leads to B and B
    // to C, then A becomes B.
    const auto* overrides = f.TryGet<ActionsOverrideComponent>(team.MainFighter);
    if (overrides) actions.Slot = GetOverride(f, *overrides, actions.Slot);
}

ActionSlot ActionsOverrideSystem::GetOverride(const Frame& f,
                                              const ActionsOverrideComponent& overrides,
                                              ActionSlot slot) {
    if (const ActionSlot* specific = f.Resolve(overrides.Specific).TryGet(slot)) return *specific;
    // The replacement brings its own index. If Special is mapped to LightAttack with index 2, then
    // Special with index 0 and with index 1 both become LightAttack with index 2.
    if (const ActionSlot* any = f.Resolve(overrides.Any).TryGet(slot.Action)) return *any;
    return slot;
}

void ActionsOverrideSystem::OverrideAction(Frame& f, EntityRef fighter, ActionSlot key,
                                           ActionSlot replacement) {
    auto* overrides = f.TryGet<ActionsOverrideComponent>(fighter);
    if (overrides) f.Resolve(overrides->Specific).Set(key, replacement);
}

void ActionsOverrideSystem::OverrideAction(Frame& f, EntityRef fighter, ActionType key,
                                           ActionSlot replacement) {
    auto* overrides = f.TryGet<ActionsOverrideComponent>(fighter);
    if (overrides) f.Resolve(overrides->Any).Set(key, replacement);
}

// If the whole action has an override too, that one applies to this slot from now on.
void ActionsOverrideSystem::ClearAction(Frame& f, EntityRef fighter, ActionSlot key) {
    auto* overrides = f.TryGet<ActionsOverrideComponent>(fighter);
    if (overrides) f.Resolve(overrides->Specific).Remove(key);
}

// Overrides of exact slots with the same action remain.
void ActionsOverrideSystem::ClearAction(Frame& f, EntityRef fighter, ActionType key) {
    auto* overrides = f.TryGet<ActionsOverrideComponent>(fighter);
    if (overrides) f.Resolve(overrides->Any).Remove(key);
}

// The highest number wins, so a special attack beats a tag-in.
int32_t ActionsClashResolutionSystem::GetPriority(ActionType action) {
    switch (action) {
        case ActionType::Special:
        case ActionType::AirSpecial:
            return 2;
        case ActionType::TagIn:
        case ActionType::EnhancedTagIn:
            return 1;
        default:
            return 0;
    }
}

void ActionsClashResolutionSystem::Update(Frame& f) {
    int32_t highest = 0;
    int count = 0;
    for (auto [entity, actions] : f.Filter<ActionsTempComponent>()) {
        const int32_t priority = GetPriority(actions.Slot.Action);
        // A higher priority makes the earlier candidates irrelevant, so counting starts again. For
        // the priorities 1, 2, 2 the count goes 1, 1, 2.
        if (priority > highest) count = 0;
        highest = std::max(highest, priority);
        count += priority == highest;
    }
    // Without a special attack or a tag-in nothing clashes, and all actions stay.
    if (highest == 0) return;
    // Draw a random number only if there is a tie: an extra one would change all later random
    // numbers.
    int ahead = count > 1 ? f.RngSession().Next(0, count) : 0;
    for (auto [entity, actions] : f.Filter<ActionsTempComponent>()) {
        const int32_t priority = GetPriority(actions.Slot.Action);
        // `ahead` is the number of tied teams to pass over before the winner, and only tied teams
        // decrease it. If it is 1, the first tied team loses, the second finds 0 and keeps its
        // action, and later ones find a negative number and lose. Actions with priority 0 are left
        // alone.
        if (priority == 0 || (priority == highest && ahead-- == 0)) continue;
        actions.Slot.Action = ActionType::None;
    }
}

AttackType ActionsProcessorSystem::GetAttackType(ActionType action) {
    switch (action) {
        case ActionType::LightAttack:
            return AttackType::Light;
        case ActionType::MediumAttack:
            return AttackType::Medium;
        case ActionType::AirLightAttack:
            return AttackType::AirLight;
        case ActionType::AirMediumAttack:
            return AttackType::AirMedium;
        case ActionType::Launcher:
            return AttackType::Launcher;
        case ActionType::Special:
            return AttackType::Special;
        case ActionType::AirSpecial:
            return AttackType::AirSpecial;
        case ActionType::Throw:
            return AttackType::Throw;
        case ActionType::ChargeUpAction:
            return AttackType::ChargeUpAction;
        case ActionType::AltAttack:
            return AttackType::Alt;
        default:
            return AttackType::None;
    }
}

void ActionsProcessorSystem::Update(Frame& f, EntityRef entity, TeamComponent& team,
                                    ActionsTempComponent& actions) {
    // Copy the slot first, because `actions` refers to the component that the next line removes.
    // Removing it before any return ensures that an action is never performed again in a later
    // tick.
    const ActionSlot slot = actions.Slot;
    f.Remove<ActionsTempComponent>(entity);
    const EntityRef fighter = team.MainFighter;
    if (!f.Has<FighterComponent>(fighter)) return;
    const EntityRef enemy = TeamUtils::GetEnemyTeamMainFighter(f, entity);
    switch (slot.Action) {
        case ActionType::Launcher:
        case ActionType::Throw:
        case ActionType::ChargeUpAction:
            // These attacks use index 0, whatever the slot says.
            return FightingUtils::Attack(f, fighter, GetAttackType(slot.Action), 0);
        case ActionType::ChargeUpActionCharge:
            FightingUtils::ChargeAttack(f, fighter, AttackType::ChargeUpAction, 0);
            return;
        case ActionType::ChargeUpActionRelease:
            FightingUtils::ReleaseAttack(f, fighter, AttackType::ChargeUpAction, 0);
            return;
        case ActionType::Dodge:
            return FightingUtils::Dodge(f, fighter);
        case ActionType::Dash:
            return FightingUtils::Dash(f, fighter);
        case ActionType::Block:
            return FightingUtils::Block(f, fighter);
        case ActionType::Unblock:
            FightingUtils::Unblock(f, fighter);
            return;
        case ActionType::ThrowEscape:
            // Only notes the attempt and the opponent on the fighter; the escape isn't decided
            // here.
            f.Set(fighter, ThrowEscapeTempComponent{.Attacker = enemy});
            return;
        case ActionType::TagIn:
            TeamUtils::TagIn(
                f, entity,
                FightingUtils::IsDead(f, enemy) ? TagInType::Defensive : TagInType::Offensive,
                false);
            return;
        case ActionType::EnhancedTagIn:
            // An enhanced tag-in happens in the middle of an attack, so skip the intro of the
            // tag-out.
            if (TeamUtils::TagIn(f, entity, TagInType::Enhanced, false) &&
                !FightingUtils::IsDead(f, fighter)) {
                // `fighter` was read before the tag-in, so it still means the one who has to
                // leave, even if the team has a new main fighter by now.
                FightingUtils::TagOut(f, fighter, true, false);
            }
            return;
        case ActionType::TagInSpecial:
            TeamUtils::TagInSpecial(f, entity, slot.AttackIndex);
            return;
        default:
            break;
    }
    // The attacks that weren't handled above keep the index of their slot. An action that lost a
    // clash is None and ends here without effect.
    const AttackType attack = GetAttackType(slot.Action);
    if (attack != AttackType::None) FightingUtils::Attack(f, fighter, attack, slot.AttackIndex);
}

}  // namespace simulation
