/*
 * Decides which intent a team has in a tick and turns it into the action slot that its fighter
 * gets. SetIntent collects candidates in IntentTempComponent, where the lowest priority number
 * wins. Update then signals a changed intent, lets Translate test it against the state of the
 * fight, and writes the result to ActionsTempComponent. Translate also reports whether the intent
 * is used up, which decides if the InputBuffer survives for another try on the next tick.
 */
#include "simulation/fight/combat/IntentSystem.h"

#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/model/Signals.h"

namespace simulation {

void IntentSystem::SetIntent(Frame& f, EntityRef team, IntentType intent, int32_t specialIndex,
                             int32_t priority) {
    const auto* stronger = f.TryGet<IntentTempComponent>(team);
    // Only a strictly lower number blocks the call, so among equal priorities the latest call
    // wins. With 5 stored, a player's intent is turned away, while 5 or 3 overwrites it.
    if (stronger && stronger->Priority < priority) return;
    f.Set(team, IntentTempComponent{intent, specialIndex, priority});
}

void IntentSystem::Update(Frame& f, EntityRef entity, TeamComponent& team,
                          IntentTempComponent& intent) {
    const PreviousIntentComponent now{intent.Intent, intent.SpecialIndex};
    const auto* previous = f.TryGet<PreviousIntentComponent>(entity);
    // Compared before translation, so listeners hear of a new intent even if the fighter can't act
    // on it. Holding a button signals once, but switching from one special index to another
    // signals again.
    if (!previous || previous->Intent != now.Intent || previous->SpecialIndex != now.SpecialIndex) {
        f.Signal(&IOnIntentChanged::OnIntentChanged, entity, now.Intent, now.SpecialIndex);
        f.Set(entity, now);
    }
    const Translation translation = Translate(f, entity, team, now);
    // Dropping the buffer keeps one press from causing a second action. If the intent was kept,
    // the buffer stays and InputBufferSystem can offer it again until it expires.
    if (translation.IsConsumed) f.Remove<InputBuffer>(entity);
    // Clears the way for the next tick; a script's intent left here would keep turning away the
    // player's, which has the highest number.
    f.Remove<IntentTempComponent>(entity);
    f.Set(entity, ActionsTempComponent{translation.Slot});
}

IntentSystem::Translation IntentSystem::Translate(Frame& f, EntityRef entity,
                                                  const TeamComponent& team,
                                                  const PreviousIntentComponent& wanted) {
    const EntityRef fighter = team.MainFighter;
    const IntentType intent = wanted.Intent;
    const auto kept = [](ActionType action) { return Translation{{action}, false}; };
    const auto consumed = [](ActionType action, int32_t index = 0) {
        return Translation{{action, index}, true};
    };

    const auto* filter = f.TryGet<FilterIntentComponent>(entity);
    // A set bit blocks that intent. It counts as consumed, so a blocked press doesn't come through
    // later when the filter is gone. None passes, so the fighter can still go idle.
    if (intent != IntentType::None && filter && filter->Filter.IsSet(static_cast<int>(intent))) {
        return consumed(ActionType::None);
    }
    const WorldStateType world = WorldStateMachine::GetWorldState(f);
    if (world != WorldStateType::Fight && world != WorldStateType::KO) {
        return kept(ActionType::None);
    }
    const bool hasOpponent = f.PlayerCount() >= 2;
    if (hasOpponent && !f.Has<FighterComponent>(TeamUtils::GetEnemyTeamMainFighter(f, entity))) {
        return kept(ActionType::None);
    }
    // Handle the release even during a freeze: the button is only released once.
    if (intent == IntentType::ChargeUpActionRelease &&
        FightingUtils::IsChargingAttack(f, fighter)) {
        return consumed(ActionType::ChargeUpActionRelease);
    }
    if (f.Has<FreezeComponent>(fighter)) return kept(ActionType::None);
    // A fighter leaves its block when the player holds no button.
    constexpr ActionType idle = ActionType::Unblock;
    const bool isAirborne = FightingUtils::IsAirborne(f, fighter);

    if ((intent == IntentType::Throw || intent == IntentType::Launcher) && hasOpponent &&
        FightingUtils::CanThrowEscape(f, fighter)) {
        return consumed(ActionType::ThrowEscape);
    }
    // There is no charge to release, so the buffered release is discarded instead of being
    // retried.
    if (intent == IntentType::ChargeUpActionRelease) return consumed(idle);
    if (intent == IntentType::Special) {
        const int32_t index = wanted.SpecialIndex;
        // Specials, launchers and tag-ins have their own conditions and are tested before the
        // CanAttack gate below. A special that the fighter can't perform may still become a tag-in
        // special with the same index; failing both, it ends as kept.
        if (FightingUtils::CanSpecial(f, fighter, index) == ActionFailedReason::None) {
            return consumed(isAirborne ? ActionType::AirSpecial : ActionType::Special, index);
        }
        if (TeamUtils::CanTagInSpecial(f, entity, index)) {
            return consumed(ActionType::TagInSpecial, index);
        }
    }

    const bool canAttack = FightingUtils::CanAttack(f, fighter) == ActionFailedReason::None;
    if (canAttack && !isAirborne && intent == IntentType::None) return consumed(idle);
    if (intent == IntentType::Launcher && FightingUtils::CanLaunch(f, fighter)) {
        return consumed(ActionType::Launcher);
    }
    if (intent == IntentType::TagIn &&
        TeamUtils::CanTagIn(f, entity, false) == ActionFailedReason::None) {
        return consumed(ActionType::TagIn);
    }
    if (intent == IntentType::EnhancedTagIn &&
        TeamUtils::CanTagIn(f, entity, true) == ActionFailedReason::None) {
        return consumed(ActionType::EnhancedTagIn);
    }
    // The remaining actions need a fighter that can attack. Keeping the intent lets a press made
    // slightly too early start its action once the fighter is ready.
    if (!canAttack) return kept(idle);

    if (isAirborne) {
        const bool isAttack =
            intent == IntentType::LightAttack || intent == IntentType::MediumAttack;
        // In the air, light and medium both become AirLightAttack. Other intents, and attacks once
        // the index is 3, are kept and may still work after landing.
        if (!isAttack || f.Get<FighterComponent>(fighter).LightAirAttackIndex == 3) {
            return kept(idle);
        }
        return consumed(ActionType::AirLightAttack,
                        FightingUtils::GetNextAirLightIndex(f, fighter));
    }
    switch (intent) {
        case IntentType::LightAttack:
            return consumed(ActionType::LightAttack, FightingUtils::GetNextLightIndex(f, fighter));
        case IntentType::MediumAttack:
            if (!FightingUtils::IsPerformingCombo(f, fighter)) return consumed(ActionType::Dash);
            return consumed(ActionType::MediumAttack,
                            FightingUtils::GetNextMediumIndex(f, fighter));
        case IntentType::Dodge:
            return consumed(ActionType::Dodge);
        case IntentType::Block:
            return consumed(ActionType::Block);
        case IntentType::Throw:
            return consumed(ActionType::Throw);
        case IntentType::ChargeUpAction:
            if (!FightingUtils::CanUseChargeAction(f, fighter)) return kept(idle);
            // Makes ChooseIntent ignore the button until it is let go. Teams without a PlayerLink
            // get no marker, since InputSystem, which clears it, handles only linked teams.
            if (f.Has<PlayerLink>(entity)) f.Add<ChargeButtonConsumedComponent>(entity);
            return consumed(ActionType::ChargeUpAction);
        case IntentType::ChargeUpActionCharge:
            if (!FightingUtils::CanUseChargeAction(f, fighter)) return kept(idle);
            return consumed(ActionType::ChargeUpActionCharge);
        default:
            return kept(idle);
    }
}

}  // namespace simulation
