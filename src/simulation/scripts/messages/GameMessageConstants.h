/*
 * Turns asset names into typed references at compile time, so that code can send messages and fill
 * in arguments without loading an asset or comparing strings. A sender passes a message reference
 * to GameMessageService::Send, which uses the ID as part of the listener key, and pairs argument
 * references with values that become variables of the message entity. Script nodes find those
 * values again through the same argument references. GameMessage.h includes this header, so
 * GameMessage has to stay a mere declaration here.
 */
#pragma once

#include "simulation/core/Assets.h"
#include "simulation/model/AssetClasses.h"

/// The messages that code and the client send, and the variables that contain their arguments. Each
/// constant refers to the asset of the same name.
namespace simulation::GameMessageConstants {

using Ref = AssetRef<GameMessage>;
// Derives the ID from the folder and the name, so Message("OnDeath") stands for the asset OnDeath
// in Lattix/DB/GameMessages/. The string decides the ID and the constant's name has no influence.
// A misspelled string still compiles, but gives an ID under which the intended listeners are not
// registered.
constexpr Ref Message(std::string_view name) {
    return Ref(AssetGuid::FromPath("Lattix/DB/GameMessages/", name));
}

// The constants don't depend on each other, so their order has no effect. They are sorted by name,
// except for the Oversurge group. Because they are inline, every source file that includes the
// header shares one definition.
inline constexpr Ref OnAssistBuffApplied = Message("OnAssistBuffApplied");
inline constexpr Ref OnAssistCall = Message("OnAssistCall");
// Each stage of an attack is a message type of its own. The listener key contains the type, so a
// node that listens to OnAttackStarted hears nothing of OnAttackEnded.
inline constexpr Ref OnAttackEnded = Message("OnAttackEnded");
inline constexpr Ref OnAttackIntro = Message("OnAttackIntro");
inline constexpr Ref OnAttackPhaseChanged = Message("OnAttackPhaseChanged");
inline constexpr Ref OnAttackStarted = Message("OnAttackStarted");
// Incoming and Outgoing variants are unrelated assets. Sending one doesn't send the other, so code
// that wants to inform both sides has to call Send twice, each time with the right scope.
inline constexpr Ref OnBlockIncoming = Message("OnBlockIncoming");
inline constexpr Ref OnBlockOutgoing = Message("OnBlockOutgoing");
inline constexpr Ref OnBlockResolvedIncoming = Message("OnBlockResolvedIncoming");
inline constexpr Ref OnBlockResolvedOutgoing = Message("OnBlockResolvedOutgoing");
inline constexpr Ref OnCinematicEnd = Message("OnCinematicEnd");
inline constexpr Ref OnCinematicStart = Message("OnCinematicStart");
// Both damage messages have the same C++ type, so the compiler doesn't notice when a sender
// confuses them.
inline constexpr Ref OnDamageDealt = Message("OnDamageDealt");
inline constexpr Ref OnDamageTaken = Message("OnDamageTaken");
inline constexpr Ref OnDeath = Message("OnDeath");
inline constexpr Ref OnDebugAssistTrigger = Message("OnDebugAssistTrigger");
inline constexpr Ref OnEnergyBarChanged = Message("OnEnergyBarChanged");
inline constexpr Ref OnFTEEvent = Message("OnFTEEvent");
inline constexpr Ref OnFightEnd = Message("OnFightEnd");
// Buffered and immediate switches are separate types. A script that has to react to both needs a
// node for each, because a node holds a single GameMessageType.
inline constexpr Ref OnFighterStateSwitchBuffered = Message("OnFighterStateSwitchBuffered");
inline constexpr Ref OnFighterStateSwitchImmediate = Message("OnFighterStateSwitchImmediate");
inline constexpr Ref OnGameEnd = Message("OnGameEnd");
inline constexpr Ref OnGaugeActivate = Message("OnGaugeActivate");
// The list has no Outgoing counterpart for this message.
inline constexpr Ref OnGlanceResolvedIncoming = Message("OnGlanceResolvedIncoming");
inline constexpr Ref OnGoodCombo = Message("OnGoodCombo");
inline constexpr Ref OnGreatCombo = Message("OnGreatCombo");
inline constexpr Ref OnHealGiven = Message("OnHealGiven");
inline constexpr Ref OnHealReceived = Message("OnHealReceived");
// The hit messages come in three pairs: plain, Resolved and Started. Choose the stage as carefully
// as the direction, since a listener for one stage isn't reached by another.
inline constexpr Ref OnHitIncoming = Message("OnHitIncoming");
inline constexpr Ref OnHitOutgoing = Message("OnHitOutgoing");
inline constexpr Ref OnHitResolvedIncoming = Message("OnHitResolvedIncoming");
inline constexpr Ref OnHitResolvedOutgoing = Message("OnHitResolvedOutgoing");
inline constexpr Ref OnHitStartedIncoming = Message("OnHitStartedIncoming");
inline constexpr Ref OnHitStartedOutgoing = Message("OnHitStartedOutgoing");
// There is one message for each of the four variants instead of an argument that tells them apart,
// so a script selects the variant by the message type it listens to.
inline constexpr Ref OnOversurge_Agile_Activated = Message("OnOversurge_Agile_Activated");
inline constexpr Ref OnOversurge_Might_Activated = Message("OnOversurge_Might_Activated");
inline constexpr Ref OnOversurge_Resilient_Activated = Message("OnOversurge_Resilient_Activated");
inline constexpr Ref OnOversurge_Tactical_Activated = Message("OnOversurge_Tactical_Activated");
inline constexpr Ref OnIncomingAttackDodged = Message("OnIncomingAttackDodged");
inline constexpr Ref OnIntentChanged = Message("OnIntentChanged");
// The two miss messages exist just as Outgoing, so a script can't listen for a miss under an
// Incoming name.
inline constexpr Ref OnMissOutgoing = Message("OnMissOutgoing");
inline constexpr Ref OnMissResolvedOutgoing = Message("OnMissResolvedOutgoing");
inline constexpr Ref OnMissionNodeResolved = Message("OnMissionNodeResolved");
inline constexpr Ref OnObjectiveComplete = Message("OnObjectiveComplete");
inline constexpr Ref OnOutgoingAttackDodged = Message("OnOutgoingAttackDodged");
// This is a different type from OnHitOutgoing, so listeners of the one don't receive the other.
inline constexpr Ref OnPreHitOutgoing = Message("OnPreHitOutgoing");
inline constexpr Ref OnProjectileCollision = Message("OnProjectileCollision");
inline constexpr Ref OnSaveActivated = Message("OnSaveActivated");
inline constexpr Ref OnScreenChange = Message("OnScreenChange");
inline constexpr Ref OnScreenOverlayEvent = Message("OnScreenOverlayEvent");
inline constexpr Ref OnSpecialAttackOutgoing = Message("OnSpecialAttackOutgoing");
inline constexpr Ref OnSpecialHitOutgoing = Message("OnSpecialHitOutgoing");
// Applied, Immune and Removed are independent types. A script that tracks an effect from start to
// end has to listen to more than one of them.
inline constexpr Ref OnStatusEffectApplied = Message("OnStatusEffectApplied");
inline constexpr Ref OnStatusEffectImmune = Message("OnStatusEffectImmune");
inline constexpr Ref OnStatusEffectRemoved = Message("OnStatusEffectRemoved");
inline constexpr Ref OnStrikerUsed = Message("OnStrikerUsed");
inline constexpr Ref OnTagIn = Message("OnTagIn");
// OnTagInSpecial isn't a subtype of OnTagIn. Keys are compared as a whole, so a listener for
// OnTagIn doesn't receive it.
inline constexpr Ref OnTagInSpecial = Message("OnTagInSpecial");
inline constexpr Ref OnTagOut = Message("OnTagOut");
inline constexpr Ref OnTechThrowIncoming = Message("OnTechThrowIncoming");
inline constexpr Ref OnTechThrowOutgoing = Message("OnTechThrowOutgoing");
inline constexpr Ref OnWallCollision = Message("OnWallCollision");
inline constexpr Ref OnWorldStateSwitch = Message("OnWorldStateSwitch");
// The last two names don't begin with On, but they are built and delivered like the others.
inline constexpr Ref TriggerStickyExplosion = Message("TriggerStickyExplosion");
inline constexpr Ref Unique_OnConsumeVulnerable = Message("Unique_OnConsumeVulnerable");

using ArgumentRef = AssetRef<VariableDef>;
// Works like Message, but with another folder and another asset type. References to arguments and
// to messages are therefore distinct C++ types. The assets are VariableDefs, although the folder
// lies below Strings.
constexpr ArgumentRef Argument(std::string_view name) {
    return ArgumentRef(AssetGuid::FromPath("Lattix/DB/Strings/Arguments/", name));
}

// Unlike an ordinary argument, this variable is set on the receiving script, not on the message.
// GameMessageService::Deliver stores the message entity in it, and Hear reads it to find the other
// arguments. Without it, a node couldn't tell which message it is handling.
inline constexpr ArgumentRef ARG_GameMessage_Entity = Argument("ARG_GameMessage_Entity");
inline constexpr ArgumentRef ARG_OnAssist_AssistType = Argument("ARG_OnAssist_AssistType");
inline constexpr ArgumentRef ARG_OnAssist_CustomAnim = Argument("ARG_OnAssist_CustomAnim");
// First and Second are separate variables, each with its own index and type. A script that needs
// both attacks needs four mappings.
inline constexpr ArgumentRef ARG_OnAssist_First_AttackIndex =
    Argument("ARG_OnAssist_First_AttackIndex");
inline constexpr ArgumentRef ARG_OnAssist_First_AttackType =
    Argument("ARG_OnAssist_First_AttackType");
inline constexpr ArgumentRef ARG_OnAssist_Second_AttackIndex =
    Argument("ARG_OnAssist_Second_AttackIndex");
inline constexpr ArgumentRef ARG_OnAssist_Second_AttackType =
    Argument("ARG_OnAssist_Second_AttackType");
inline constexpr ArgumentRef ARG_OnAssist_ShouldAutoTagIn =
    Argument("ARG_OnAssist_ShouldAutoTagIn");
inline constexpr ArgumentRef ARG_OnAssist_ShouldSlowDownGame =
    Argument("ARG_OnAssist_ShouldSlowDownGame");
// AttackType also occurs in the OnAssist and OnHit groups, but each full name gives its own ID. A
// mapping for this argument doesn't find the value of ARG_OnHit_AttackType.
inline constexpr ArgumentRef ARG_OnAttack_AttackType = Argument("ARG_OnAttack_AttackType");
inline constexpr ArgumentRef ARG_OnAttack_Phase = Argument("ARG_OnAttack_Phase");
inline constexpr ArgumentRef ARG_OnAttack_SpecialRangedType =
    Argument("ARG_OnAttack_SpecialRangedType");
inline constexpr ArgumentRef ARG_OnBlock_IsParry = Argument("ARG_OnBlock_IsParry");
// Current and Previous have the same C++ type, so swapped values compile without an error. The
// state switch arguments below share this risk.
inline constexpr ArgumentRef ARG_OnEnergyBar_CurrentBars = Argument("ARG_OnEnergyBar_CurrentBars");
inline constexpr ArgumentRef ARG_OnEnergyBar_PreviousBars =
    Argument("ARG_OnEnergyBar_PreviousBars");
inline constexpr ArgumentRef ARG_OnFTEEvent_Context = Argument("ARG_OnFTEEvent_Context");
inline constexpr ArgumentRef ARG_OnFTEEvent_Type = Argument("ARG_OnFTEEvent_Type");
inline constexpr ArgumentRef ARG_OnFightEnd_FightType = Argument("ARG_OnFightEnd_FightType");
inline constexpr ArgumentRef ARG_OnFightEnd_ResolveState = Argument("ARG_OnFightEnd_ResolveState");
// The name fits both OnFighterStateSwitchBuffered and OnFighterStateSwitchImmediate, so it doesn't
// tell a script which of them arrived.
inline constexpr ArgumentRef ARG_OnFighterStateSwitch_CurrentState =
    Argument("ARG_OnFighterStateSwitch_CurrentState");
inline constexpr ArgumentRef ARG_OnFighterStateSwitch_PreviousState =
    Argument("ARG_OnFighterStateSwitch_PreviousState");
inline constexpr ArgumentRef ARG_OnGaugeActivate_GaugeCurrent =
    Argument("ARG_OnGaugeActivate_GaugeCurrent");
// The prefix names neither OnHealGiven nor OnHealReceived in particular, so one argument can serve
// both.
inline constexpr ArgumentRef ARG_OnHeal_Amount = Argument("ARG_OnHeal_Amount");
inline constexpr ArgumentRef ARG_OnHeal_Tags = Argument("ARG_OnHeal_Tags");
inline constexpr ArgumentRef ARG_OnHit_AttackIndex = Argument("ARG_OnHit_AttackIndex");
inline constexpr ArgumentRef ARG_OnHit_AttackSource = Argument("ARG_OnHit_AttackSource");
inline constexpr ArgumentRef ARG_OnHit_AttackType = Argument("ARG_OnHit_AttackType");
inline constexpr ArgumentRef ARG_OnHit_ComboCount = Argument("ARG_OnHit_ComboCount");
inline constexpr ArgumentRef ARG_OnHit_Damage = Argument("ARG_OnHit_Damage");
inline constexpr ArgumentRef ARG_OnHit_Defender = Argument("ARG_OnHit_Defender");
// The position is split into two variables. A mapping copies one variable, so a script needs two
// mappings for the whole point.
inline constexpr ArgumentRef ARG_OnHit_HitPositionX = Argument("ARG_OnHit_HitPositionX");
inline constexpr ArgumentRef ARG_OnHit_HitPositionY = Argument("ARG_OnHit_HitPositionY");
inline constexpr ArgumentRef ARG_OnHit_HitProgression = Argument("ARG_OnHit_HitProgression");
inline constexpr ArgumentRef ARG_OnHit_IsFirstHit = Argument("ARG_OnHit_IsFirstHit");
inline constexpr ArgumentRef ARG_OnHit_IsLastHit = Argument("ARG_OnHit_IsLastHit");
// This is a separate value from ARG_OnHit_Damage. A script that maps the wrong one gets no error
// from the mapping.
inline constexpr ArgumentRef ARG_OnHit_PreMitigationDamage =
    Argument("ARG_OnHit_PreMitigationDamage");
inline constexpr ArgumentRef ARG_OnHit_SpecialId = Argument("ARG_OnHit_SpecialId");
inline constexpr ArgumentRef ARG_OnHit_Tags = Argument("ARG_OnHit_Tags");
inline constexpr ArgumentRef ARG_OnIntentChanged_Intent = Argument("ARG_OnIntentChanged_Intent");
inline constexpr ArgumentRef ARG_OnMissionNodeResolved_Category =
    Argument("ARG_OnMissionNodeResolved_Category");
inline constexpr ArgumentRef ARG_OnMissionNodeResolved_IsBoss =
    Argument("ARG_OnMissionNodeResolved_IsBoss");
inline constexpr ArgumentRef ARG_OnMissionNodeResolved_MinTeamHp =
    Argument("ARG_OnMissionNodeResolved_MinTeamHp");
// ResolveState exists here and in the OnFightEnd group under different IDs, so a mapping can't be
// carried over from one message to the other.
inline constexpr ArgumentRef ARG_OnMissionNodeResolved_ResolveState =
    Argument("ARG_OnMissionNodeResolved_ResolveState");
inline constexpr ArgumentRef ARG_OnObjectiveComplete_Category =
    Argument("ARG_OnObjectiveComplete_Category");
inline constexpr ArgumentRef ARG_OnScreenChange_ScreenID = Argument("ARG_OnScreenChange_ScreenID");
inline constexpr ArgumentRef ARG_OnScreenChange_ScreenState =
    Argument("ARG_OnScreenChange_ScreenState");
inline constexpr ArgumentRef ARG_OnScreenOverlay_TransitionDirection =
    Argument("ARG_OnScreenOverlay_TransitionDirection");
inline constexpr ArgumentRef ARG_OnTagInSpecial_SpecialIndex =
    Argument("ARG_OnTagInSpecial_SpecialIndex");
inline constexpr ArgumentRef ARG_OnTagIn_IsOffensive = Argument("ARG_OnTagIn_IsOffensive");
inline constexpr ArgumentRef ARG_OnTagIn_IsSynergySurge = Argument("ARG_OnTagIn_IsSynergySurge");
inline constexpr ArgumentRef ARG_OnWallCollision_Speed = Argument("ARG_OnWallCollision_Speed");
inline constexpr ArgumentRef ARG_OnWorldStateSwitch_CurrentState =
    Argument("ARG_OnWorldStateSwitch_CurrentState");
inline constexpr ArgumentRef ARG_OnWorldStateSwitch_PreviousState =
    Argument("ARG_OnWorldStateSwitch_PreviousState");
// From here on, several prefixes don't repeat the name of a message, so the name alone doesn't
// show which message carries the argument.
inline constexpr ArgumentRef ARG_SocketedSpecial_Cost = Argument("ARG_SocketedSpecial_Cost");
inline constexpr ArgumentRef ARG_SpecialScript_SpecialId = Argument("ARG_SpecialScript_SpecialId");
// Duration, OriginalOutgoingDuration and UnmodifiedDuration are three variables. Check which of
// them the sender fills in before mapping one.
inline constexpr ArgumentRef ARG_StatusEffect_Duration = Argument("ARG_StatusEffect_Duration");
inline constexpr ArgumentRef ARG_StatusEffect_EffectDef = Argument("ARG_StatusEffect_EffectDef");
inline constexpr ArgumentRef ARG_StatusEffect_Instigator = Argument("ARG_StatusEffect_Instigator");
inline constexpr ArgumentRef ARG_StatusEffect_OriginalOutgoingDuration =
    Argument("ARG_StatusEffect_OriginalOutgoingDuration");
inline constexpr ArgumentRef ARG_StatusEffect_OriginalOutgoingPotency =
    Argument("ARG_StatusEffect_OriginalOutgoingPotency");
inline constexpr ArgumentRef ARG_StatusEffect_Potency = Argument("ARG_StatusEffect_Potency");
inline constexpr ArgumentRef ARG_StatusEffect_RemoveReason =
    Argument("ARG_StatusEffect_RemoveReason");
inline constexpr ArgumentRef ARG_StatusEffect_StackCount = Argument("ARG_StatusEffect_StackCount");
inline constexpr ArgumentRef ARG_StatusEffect_Tags = Argument("ARG_StatusEffect_Tags");
inline constexpr ArgumentRef ARG_StatusEffect_TimeElapsed =
    Argument("ARG_StatusEffect_TimeElapsed");
inline constexpr ArgumentRef ARG_StatusEffect_TimeRemaining_Pct =
    Argument("ARG_StatusEffect_TimeRemaining_Pct");
inline constexpr ArgumentRef ARG_StatusEffect_Type = Argument("ARG_StatusEffect_Type");
inline constexpr ArgumentRef ARG_StatusEffect_UnmodifiedDuration =
    Argument("ARG_StatusEffect_UnmodifiedDuration");
// This is the one argument without the ARG_ prefix. Its ID still comes from the same folder, so
// the full string has to stay as it is.
inline constexpr ArgumentRef Filter_Candidate = Argument("Filter_Candidate");

}  // namespace simulation::GameMessageConstants
