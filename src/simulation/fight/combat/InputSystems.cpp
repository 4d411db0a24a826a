/*
 * Turns each player's buttons and command into one intent per team and tick, and remembers
 * bufferable intents so that an early press can still take effect. InputSystem::Update picks the
 * intent, stores it in the team's InputBuffer and passes it to IntentSystem::SetIntent.
 * InputBufferSystem::Update may then put the remembered intent in place of a weaker current one.
 * It has to run after InputSystem and before IntentSystem::Update, which removes the
 * IntentTempComponent.
 */
#include "simulation/fight/combat/InputSystems.h"

#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/combat/IntentSystem.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/fight/fighters/TeamUtils.h"
#include "simulation/fight/movement/AnimConstants.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MatchComponents.h"
#include "simulation/scripts/runtime/TimelineSystem.h"

namespace simulation {

namespace {

/// Returns the first intent that applies. A button counts as long as it is held.
IntentType ChooseIntent(Frame& f, EntityRef team, EntityRef fighter, const Input& input,
                        const Command* command) {
    // Must come before the first return: if a Special were returned with the button up and the
    // marker still set, a press on the next tick could not start an auto-releasing charge action.
    if (!input.ChargeUpAction.IsDown()) f.Remove<ChargeButtonConsumedComponent>(team);
    if (dynamic_cast<const CommandSpecial*>(command)) return IntentType::Special;

    if (input.ChargeUpAction.WasReleased() && FightingUtils::IsChargingAttack(f, fighter)) {
        return IntentType::ChargeUpActionRelease;
    }
    if (input.ChargeUpAction.IsDown() && FightingUtils::CanUseChargeAction(f, fighter)) {
        // Without auto-release, the charge is reported on each tick of the hold. With it, one
        // press gives one ChargeUpAction: IntentSystem sets the marker when it starts the action,
        // and later ticks fall through to the other buttons.
        if (!FightingUtils::IsChargeActionAutoRelease(f, fighter)) {
            return IntentType::ChargeUpActionCharge;
        }
        if (!f.Has<ChargeButtonConsumedComponent>(team)) return IntentType::ChargeUpAction;
    }

    if (input.Dodge.IsDown()) return IntentType::Dodge;
    if (input.Block.IsDown()) {
        if (input.Block.WasPressed()) f.Set(team, BlockButtonComponent{f.Number()});
        return IntentType::Block;
    }
    if (input.Launcher.IsDown() &&
        CombatUtils::HasAbilityForAnimState(f, fighter, AnimConstants::attack_launcher)) {
        return IntentType::Launcher;
    }
    if (input.MediumAttack.IsDown()) return IntentType::MediumAttack;
    if (input.Throw.IsDown() &&
        CombatUtils::HasAbilityForAnimState(f, fighter, AnimConstants::attack_throw)) {
        return IntentType::Throw;
    }
    if (input.LightAttack.IsDown()) return IntentType::LightAttack;
    // Comes last, so a held button that yields an intent wins over a tag-in command of the same
    // tick.
    if (const auto* tagIn = dynamic_cast<const CommandTagIn*>(command)) {
        return tagIn->IsEnhanced ? IntentType::EnhancedTagIn : IntentType::TagIn;
    }
    return IntentType::None;
}

bool IsTagIn(IntentType intent) {
    return intent == IntentType::TagIn || intent == IntentType::EnhancedTagIn;
}

}  // namespace

void InputSystem::Update(Frame& f) {
    for (auto [entity, team, link] : f.Filter<TeamComponent, PlayerLink>()) {
        if (!f.Has<CombatComponent>(team.MainFighter)) continue;
        const Command* command = f.GetPlayerCommand(link.Player);
        const IntentType intent =
            ChooseIntent(f, entity, team.MainFighter, f.GetPlayerInput(link.Player), command);
        const int32_t specialIndex = intent == IntentType::Special
                                         ? static_cast<const CommandSpecial*>(command)->SpecialIndex
                                         : -1;
        // A held button renews the buffer, so its age counts from the last tick of the hold.
        // Intents of priority 0 leave an older buffer alone, so a light attack tapped just before
        // blocking stays pending.
        if (InputBufferSystem::IsIntentBufferable(intent)) {
            InputBuffer buffer{.Frame = f.Number(),
                               .BufferedIntent = intent,
                               .BufferedSpecialIndex = specialIndex};
            if (IsTagIn(intent)) {
                // Recorded now because InputBufferSystem reads it when the buffer expires, and the
                // answer may have changed by then.
                buffer.BufferedFailReason = static_cast<int32_t>(
                    TeamUtils::CanTagIn(f, entity, intent == IntentType::EnhancedTagIn));
            }
            f.Set(entity, buffer);
        }
        IntentSystem::SetIntent(f, entity, intent, specialIndex, IntentSystem::kPlayerPriority);
    }

    for (int player = 0; player < f.PlayerCount(); ++player) {
        if (!dynamic_cast<const CommandSkipCinematic*>(f.GetPlayerCommand(player))) continue;
        const EntityRef world = f.SingletonEntity<WorldComponent>();
        auto* cinematic = f.TryGet<WorldStateCinematicContextComponent>(world);
        if (cinematic) cinematic->Skipped = true;
    }
}

void InputBufferSystem::Update(Frame& f, EntityRef team, InputBuffer& buffer,
                               IntentTempComponent& intent) {
    const int32_t priority = GetIntentPriority(buffer.BufferedIntent);
    // The limit is inclusive: if it were 5, a press on tick 100 would count through tick 105 and
    // expire on 106.
    if (f.Number() - buffer.Frame <= FightingConstants::kInputBufferTimeInFrames) {
        if (priority == 0) {
            f.Remove<InputBuffer>(team);
        } else if (priority >= GetIntentPriority(intent.Intent) &&
                   intent.Priority == IntentSystem::kPlayerPriority) {
            // A buffered LightAttack (1) replaces a held Block (0) but not a Dodge (2). Intents
            // set with a lower priority number, as scripts do, are left alone.
            intent.Intent = buffer.BufferedIntent;
            intent.SpecialIndex = buffer.BufferedSpecialIndex;
        }
        return;
    }
    const auto reason = static_cast<ActionFailedReason>(buffer.BufferedFailReason);
    const EntityRef fighter = TeamUtils::GetMainFighter(f, team);
    if (IsTagIn(buffer.BufferedIntent) && fighter &&
        (reason == ActionFailedReason::TagInsDisabled ||
         reason == ActionFailedReason::TagInsCoolingDown)) {
        TimelineSystem::PlayTimelineOneShot(f, fighter, fighter,
                                            TimelineEventConstants::VFX_TagIn_Failed, {},
                                            f.Context().OriginalDT);
    }
    f.Remove<InputBuffer>(team);
}

// Block and ChargeUpActionCharge need no buffer because ChooseIntent reports them anew while the
// button is held. An IntentType without its own case gets 2 and is therefore buffered,
// ChargeUpActionRelease included.
int32_t InputBufferSystem::GetIntentPriority(IntentType intent) {
    switch (intent) {
        case IntentType::None:
        case IntentType::Block:
        case IntentType::ChargeUpActionCharge:
            return 0;
        case IntentType::LightAttack:
            return 1;
        case IntentType::Special:
            return 3;
        default:
            return 2;
    }
}

}  // namespace simulation
