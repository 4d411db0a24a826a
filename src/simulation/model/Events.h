/*
 * Carries news of the fight out of the simulation as small records, all derived from EventBase
 * directly or through one of two intermediate bases. The macro at the end of each names the type,
 * its base, its ID and the fields it adds, so a new field has to go into both the structure and
 * the macro. IDs have to be unique across all events, and the two bases use up 10 and 14 although
 * they are not raised themselves.
 */
#pragma once

#include "simulation/core/Events.h"
#include "simulation/model/Records.h"

/// The events with which the simulation informs the presentation. Their IDs are fixed; IDs 5 to 9
/// belong to the script nodes of the front end.
namespace simulation {

struct EventGameResult : EventBase {
    int32_t Frame{};
    EVENT_FIELDS(EventGameResult, EventBase, 0, true, Frame)
};

struct EventSetHudVisibility : EventBase {
    QBoolean Visibility;
    EVENT_FIELDS(EventSetHudVisibility, EventBase, 1, true, Visibility)
};

struct EventCalloutText : EventBase {
    EntityRef Team;
    AssetRef<UICalloutEffectData> CalloutData;
    EVENT_FIELDS(EventCalloutText, EventBase, 2, true, Team, CalloutData)
};

struct EventUIAffirmationText : EventBase {
    EntityRef Team;
    AssetRef<UIAffirmationData> AffirmationData;
    EVENT_FIELDS(EventUIAffirmationText, EventBase, 3, true, Team, AffirmationData)
};

// One event serves all kinds of log entry. EventType decides which keys can be asked for, so a
// reader checks it before calling a getter.
struct EventCombatLog : EventBase {
    CombatLogEventType EventType{};
    CombatLogData Data;
    EVENT_FIELDS(EventCombatLog, EventBase, 4, true, EventType, Data)

    /// Throws if records of this type don't have the key.
    const TrovVariable& GetValue(CombatLogDataKey key) const;
    // Both getters look the key up through GetValue and so throw for the same keys. Whether to
    // read an FP or an entity is the caller's choice.
    FP GetFP(CombatLogDataKey key) const { return GetValue(key).GetFP(); }
    EntityRef GetEntity(CombatLogDataKey key) const { return GetValue(key).GetEntity(); }
};

struct EventModifyHealthEvent : EventBase {
    FP Amount;
    EntityRef Target;
    QBoolean HasDuration;
    static constexpr int kId = 10;  // only derived events are raised
    FIELDS_DERIVED(EventModifyHealthEvent, EventBase, Amount, Target, HasDuration)
};

// Inherits Amount, Target and HasDuration. HitFlags can hold several bits at once: a critical hit
// is Hit with Crit, 8 + 1024 = 1032.
struct EventDamageEvent : EventModifyHealthEvent {
    FP Baseline;
    FP RemainingHealth;
    FP MaxHealth;
    EntityRef Attacker;
    HitResultFlags HitFlags{};
    // Lists only the fields declared here. The inherited ones are listed by
    // EventModifyHealthEvent, so the base named in the macro has to match the C++ base.
    EVENT_FIELDS(EventDamageEvent, EventModifyHealthEvent, 11, true, Baseline, RemainingHealth,
                 MaxHealth, Attacker, HitFlags)
};

// The originator is called Source here and Attacker in EventDamageEvent, so code that handles both
// through their base can't read it there.
struct EventHealEvent : EventModifyHealthEvent {
    EntityRef Source;
    EVENT_FIELDS(EventHealEvent, EventModifyHealthEvent, 12, true, Source)
};

struct EventDeathEvent : EventBase {
    EntityRef Attacker;
    EntityRef Target;
    EVENT_FIELDS(EventDeathEvent, EventBase, 13, true, Attacker, Target)
};

struct EventEntityEvent : EventBase {
    // Lets a handler find the entity concerned without knowing which derived event it has.
    EntityRef Entity;
    static constexpr int kId = 14;  // only derived events are raised
    FIELDS_DERIVED(EventEntityEvent, EventBase, Entity)
};

struct EventFighterStateChange : EventEntityEvent {
    FightingEntityState State{};
    FightingEntityState Previous{};
    EVENT_FIELDS(EventFighterStateChange, EventEntityEvent, 15, false, State, Previous)
};

struct EventEnableView : EventEntityEvent {
    QBoolean Enabled;
    EVENT_FIELDS(EventEnableView, EventEntityEvent, 16, false, Enabled)
};

struct EventTagOut : EventBase {
    EntityRef Team;
    EntityRef TagInEntity;
    EntityRef TagOutEntity;
    // The qualifier is needed because the member has the same name as its type; unqualified, the
    // name would change its meaning within the class.
    simulation::TagInType TagInType{};
    EVENT_FIELDS(EventTagOut, EventBase, 17, true, Team, TagInEntity, TagOutEntity, TagInType)
};

// The states are plain integers and bring no names with them, unlike the typed pair in
// EventFighterStateChange.
struct EventFSMStateChange : EventEntityEvent {
    int32_t State{};
    int32_t Previous{};
    EVENT_FIELDS(EventFSMStateChange, EventEntityEvent, 18, true, State, Previous)
};

struct EventHitResult : EventBase {
    HitResult Result;
    EVENT_FIELDS(EventHitResult, EventBase, 19, false, Result)
};

// Has an Entity of its own but doesn't derive from EventEntityEvent, so code written for that base
// doesn't cover it.
struct EventOnEntityTeleported : EventBase {
    EntityRef Entity;
    EVENT_FIELDS(EventOnEntityTeleported, EventBase, 20, false, Entity)
};

struct EventUIIconDestroyed : EventEntityEvent {
    AssetRef<UIIconEffectData> Data;
    FP Progress;
    EVENT_FIELDS(EventUIIconDestroyed, EventEntityEvent, 21, false, Data, Progress)
};

struct EventHitStreakChanged : EventBase {
    EntityRef Fighter;
    EntityRef Team;
    int32_t FighterStreak{};
    int32_t TeamStreak{};
    EVENT_FIELDS(EventHitStreakChanged, EventBase, 22, true, Fighter, Team, FighterStreak,
                 TeamStreak)
};

// Laid out like EventHitStreakChanged, so the two are told apart by type and ID, 23 and 22, not by
// content.
struct EventComboCounterChanged : EventBase {
    EntityRef Fighter;
    EntityRef Team;
    int32_t FighterCombo{};
    int32_t TeamCombo{};
    EVENT_FIELDS(EventComboCounterChanged, EventBase, 23, true, Fighter, Team, FighterCombo,
                 TeamCombo)
};

struct EventComboProgressionChanged : EventBase {
    EntityRef Fighter;
    int32_t Progression{};
    EVENT_FIELDS(EventComboProgressionChanged, EventBase, 24, true, Fighter, Progression)
};

struct EventComboProgressionEnded : EventBase {
    EntityRef Fighter;
    int32_t NumLightAttacks{};
    int32_t NumMediumAttacks{};
    QBoolean DidHeavy;
    QBoolean DidTagIn;
    EVENT_FIELDS(EventComboProgressionEnded, EventBase, 25, true, Fighter, NumLightAttacks,
                 NumMediumAttacks, DidHeavy, DidTagIn)
};

struct EventPlayTimeline : EventBase {
    EntityRef Source;
    EntityRef Target;
    AssetGuid EventName;
    // Being optional, it keeps the point (0, 0) distinct from no position, so test for presence
    // and not for zero.
    std::optional<FPVector2> Offset;  // a position in the arena; without one, that of the target
    FP StartTime;
    QBoolean IgnoreTimeModifier;
    QBoolean LocalOnly;
    EVENT_FIELDS(EventPlayTimeline, EventBase, 26, false, Source, Target, EventName, Offset,
                 StartTime, IgnoreTimeModifier, LocalOnly)
};

struct EventResourceChanged : EventEntityEvent {
    AssetRef<VariableDef> Variable;
    FP Value;
    // Sent along so that a handler needs no memory of its own: a fall from 40 to 25 is 25 - 40 =
    // -15.
    FP PreviousValue;
    EVENT_FIELDS(EventResourceChanged, EventEntityEvent, 27, true, Variable, Value, PreviousValue)
};

struct EventCommandPlayScriptConfirmed : EventBase {
    EntityRef ScriptTargetEntity;
    EntityRef ScriptEntity;
    AssetRef<TrovGraph> Graph;
    uint32_t CommandID{};
    EVENT_FIELDS(EventCommandPlayScriptConfirmed, EventBase, 28, true, ScriptTargetEntity,
                 ScriptEntity, Graph, CommandID)
};

// Has the same fields as the confirmation for playing a script; only type and ID, 29 instead of
// 28, differ.
struct EventCommandStopScriptConfirmed : EventBase {
    EntityRef ScriptTargetEntity;
    EntityRef ScriptEntity;
    AssetRef<TrovGraph> Graph;
    uint32_t CommandID{};
    EVENT_FIELDS(EventCommandStopScriptConfirmed, EventBase, 29, true, ScriptTargetEntity,
                 ScriptEntity, Graph, CommandID)
};

// Has no fields, as its arrival is the whole message.
struct EventCommandEditorHotLoadScriptsComplete : EventBase {
    EVENT_FIELDS(EventCommandEditorHotLoadScriptsComplete, EventBase, 30, false)
};

// Names the winner, which EventGameResult, with just a frame number, doesn't.
struct EventGameOver : EventBase {
    EntityRef WinningTeam;
    EVENT_FIELDS(EventGameOver, EventBase, 31, true, WinningTeam)
};

}  // namespace simulation
