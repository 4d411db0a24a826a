/*
 * Assigns int32 values to the named choices that the simulation's records and events carry. Each
 * scoped enumeration is followed by an ENUM_NAMES line that lists its enumerators again, so the
 * two lists have to be edited together. An enumerator without an initializer is one more than the
 * one before it, so its place decides its value: a new one goes at the end or takes a free number
 * explicitly. Zero deserves care, since records initialize such fields with empty braces and then
 * start with whichever enumerator is 0.
 */
#pragma once

#include <cstdint>

#include "base/Fields.h"

/// The enumerations shared by the records, signals, events, scripts and assets of the simulation.
/// Their numeric values must not change, because content contains them and peers exchange them.
namespace simulation {

// The fixed underlying type lets a variable hold any int32 value. A number converted from data may
// therefore match none of the three names, and a switch over them can pass every case by.
enum class AbilityStatus : int32_t { Started, CoolingDown, Finished };
// The macro is given names but no numbers, so explicit values and gaps can be seen in the
// enumeration alone.
ENUM_NAMES(AbilityStatus, Started, CoolingDown, Finished)

enum class ActionType : int32_t {
    None,
    LightAttack,
    MediumAttack,
    AirLightAttack,
    AirMediumAttack,
    Launcher,
    Special,
    AirSpecial,
    Dodge,
    Dash,
    Block,
    Throw,
    ThrowEscape,
    TagIn,
    ChargeUpAction,
    AltAttack,
    ChargeUpActionRelease,
    TagInSpecial,
    EnhancedTagIn,
    Unblock,
    ChargeUpActionCharge
};
// A cast to IntentType or AttackType doesn't convert an action. The values agree for None, light
// and medium attack, then part: Launcher is 5 here, 3 in IntentType and 7 in AttackType.
ENUM_NAMES(ActionType, None, LightAttack, MediumAttack, AirLightAttack, AirMediumAttack, Launcher,
           Special, AirSpecial, Dodge, Dash, Block, Throw, ThrowEscape, TagIn, ChargeUpAction,
           AltAttack, ChargeUpActionRelease, TagInSpecial, EnhancedTagIn, Unblock,
           ChargeUpActionCharge)

enum class ActiveTimelineRemoveAction : int32_t { Kill, Interrupt };
ENUM_NAMES(ActiveTimelineRemoveAction, Kill, Interrupt)

enum class AIAction : int32_t {
    None,
    Light,
    Medium,
    Dodge,
    CheapestSpecial,
    StrongestSpecial,
    TagOut,
    Block,
    Idle,
    Wait,
    Blockbreaker,
    IgnoreReaction,
    ChargeUpAction,
    IgnoreReactionWhileStunned,
    RandomSpecial,
    LongIdle,
    LongBlock,
    EnhancedTagIn
};
// Numbered independently of the other action lists: Block is 7 here, 10 in ActionType and 6 in
// IntentType. A choice has to be translated by name.
ENUM_NAMES(AIAction, None, Light, Medium, Dodge, CheapestSpecial, StrongestSpecial, TagOut, Block,
           Idle, Wait, Blockbreaker, IgnoreReaction, ChargeUpAction, IgnoreReactionWhileStunned,
           RandomSpecial, LongIdle, LongBlock, EnhancedTagIn)

enum class AIState : int32_t { Inactive, Combo, Defense, Offense, Neutral, ComboReception };
ENUM_NAMES(AIState, Inactive, Combo, Defense, Offense, Neutral, ComboReception)

enum class AnimBone : int32_t {
    LeftProp,
    RightProp,
    Neck,
    Root,
    ThrowRef,
    Hips,
    Head,
    LeftLowerArm,
    RightLowerArm,
    LeftHand,
    RightHand,
    LeftFoot,
    RightFoot
};
ENUM_NAMES(AnimBone, LeftProp, RightProp, Neck, Root, ThrowRef, Hips, Head, LeftLowerArm,
           RightLowerArm, LeftHand, RightHand, LeftFoot, RightFoot)

enum class ApplyFreezeActionType : int32_t { Global, ExceptTarget, ExceptTargetTeamFighters };
ENUM_NAMES(ApplyFreezeActionType, Global, ExceptTarget, ExceptTargetTeamFighters)

enum class ArrayOperation : int32_t { ContainsAny, ContainsAll, Concat };
ENUM_NAMES(ArrayOperation, ContainsAny, ContainsAll, Concat)

enum class AttackPhase : int32_t { Startup, Active, Recovery };
// Startup is 0, so a cleared FighterStateAttackContext begins in this phase without an assignment.
ENUM_NAMES(AttackPhase, Startup, Active, Recovery)

enum class AttackType : int32_t {
    None,
    Light,
    Medium,
    AirLight,
    AirMedium,
    Special,
    Throw,
    Launcher,
    AirSpecial,
    TagIn,
    // Skips 10, since TagIn is 9, and makes Alt 12. Without the initializer this value and Alt
    // would both drop by one, and stored numbers would mean another attack.
    ChargeUpAction = 11,
    Alt
};
ENUM_NAMES(AttackType, None, Light, Medium, AirLight, AirMedium, Special, Throw, Launcher,
           AirSpecial, TagIn, ChargeUpAction, Alt)

enum class BubblePosition : int32_t { TopLeft, TopRight, BottomRight, BottomLeft, None };
// The corners run clockwise from TopLeft at 0, so the opposite corner is two further, modulo 4:
// from TopRight, 1, to BottomLeft, 3. None is 4 and must be ruled out first. Empty braces give
// TopLeft, not None.
ENUM_NAMES(BubblePosition, TopLeft, TopRight, BottomRight, BottomLeft, None)

enum class CharacterPortraitState : int32_t { Default, Alt1, Alt2, Alt3 };
ENUM_NAMES(CharacterPortraitState, Default, Alt1, Alt2, Alt3)

enum class ChaseVarModifiedBehavior : int32_t { IgnoreResume, KeepResume, KeepStop };
ENUM_NAMES(ChaseVarModifiedBehavior, IgnoreResume, KeepResume, KeepStop)

enum class CombatLogDataKey : int32_t {
    None,
    Source,
    Target,
    Damage,
    HitFlags,
    StatusEffect,
    Potency,
    Duration,
    AttackType,
    AttackIndex,
    Script,
    BaseDamage,
    PreMitigationDamage,
    // Has the value 13, which is also the number of enumerators before it, None included. A key
    // inserted further up would move it and all keys in between.
    Count
};
ENUM_NAMES(CombatLogDataKey, None, Source, Target, Damage, HitFlags, StatusEffect, Potency,
           Duration, AttackType, AttackIndex, Script, BaseDamage, PreMitigationDamage, Count)

enum class CombatLogEventType : int32_t {
    None,
    HitResolved,
    ModifyHealth,
    StatusEffectAdded,
    StatusEffectExpired,
    StatusEffectPurged,
    AttackStarted
};
// None is what EventCombatLog holds until its EventType is assigned.
ENUM_NAMES(CombatLogEventType, None, HitResolved, ModifyHealth, StatusEffectAdded,
           StatusEffectExpired, StatusEffectPurged, AttackStarted)

enum class CombatModType : int32_t { OutgoingDamage, IncomingDamage, OutgoingHeal, IncomingHeal };
// The two low bits can be read separately: bit 0 is set for incoming, bit 1 for healing.
// IncomingHeal is 3, with both set. A further entry would have to keep this pattern if code relies
// on it.
ENUM_NAMES(CombatModType, OutgoingDamage, IncomingDamage, OutgoingHeal, IncomingHeal)

enum class ComparisonType : int32_t {
    LessThan,
    GreaterThan,
    EqualTo,
    LessThanOrEqual,
    GreaterThanOrEqual,
    NotEqualTo
};
// The opposite of a comparison can't be calculated from its number and needs a table or switch:
// LessThan, 0, is negated by GreaterThanOrEqual, 4, but EqualTo, 2, by NotEqualTo, 5.
ENUM_NAMES(ComparisonType, LessThan, GreaterThan, EqualTo, LessThanOrEqual, GreaterThanOrEqual,
           NotEqualTo)

enum class DebugEventType : int32_t { ScriptEvent, CombatLog, AIEvent };
ENUM_NAMES(DebugEventType, ScriptEvent, CombatLog, AIEvent)

enum class DisableFighterInputType : int32_t { FilterAllExcept, FilterOnly };
ENUM_NAMES(DisableFighterInputType, FilterAllExcept, FilterOnly)

enum class EffectRemoveReason : int32_t { Expired, Replaced, Removed };
ENUM_NAMES(EffectRemoveReason, Expired, Replaced, Removed)

enum class EffectStatus : int32_t { NotStarted, Deferred, Started };
ENUM_NAMES(EffectStatus, NotStarted, Deferred, Started)

enum class EffectType : int32_t { None, AttributeAddMod, AttributeMulMod, AttributeBaseAddMod };
ENUM_NAMES(EffectType, None, AttributeAddMod, AttributeMulMod, AttributeBaseAddMod)

enum class EnableOptions : int32_t { DisableAllExcept = 1, DisableAll, EnableAll };
// Starts at 1, so 0 names no option. A variable initialized with empty braces matches none of the
// three and has to be assigned before it is used.
ENUM_NAMES(EnableOptions, DisableAllExcept, DisableAll, EnableAll)

enum class FEAnchorPosition : int32_t {
    Top,
    TopLeft,
    Left,
    BottomLeft,
    Bottom,
    BottomRight,
    Right,
    TopRight,
    Center
};
// The first eight run counterclockwise from Top, so adding 4 modulo 8 gives the opposite anchor:
// Left, 2, leads to Right, 6. Center is 8 and outside the ring; the same formula would turn it
// into 4, Bottom.
ENUM_NAMES(FEAnchorPosition, Top, TopLeft, Left, BottomLeft, Bottom, BottomRight, Right, TopRight,
           Center)

enum class FEDisplayState : int32_t { Flex, None };
// None isn't the zero value here: empty braces give Flex.
ENUM_NAMES(FEDisplayState, Flex, None)

enum class FEHighlightShape : int32_t { Circle, Square };
ENUM_NAMES(FEHighlightShape, Circle, Square)

enum class FEHighlightSize : int32_t { Unset, Small, Medium, Large };
ENUM_NAMES(FEHighlightSize, Unset, Small, Medium, Large)

enum class FEPointerStyle : int32_t { Arrow, Hand };
ENUM_NAMES(FEPointerStyle, Arrow, Hand)

enum class FERotationDirection : int32_t { N, NE, E, SE, S, SW, W, NW };
// Clockwise from N in steps of 45 degrees, so the value times 45 is the compass bearing: SE is 3,
// or 135 degrees. A turn past NW, 7, has to wrap to 0.
ENUM_NAMES(FERotationDirection, N, NE, E, SE, S, SW, W, NW)

enum class FightingEntityState : int32_t {
    None,
    Idle,
    Attack,
    AttackIntro,
    Block,
    BlockReact,
    Dash,
    Dodge,
    HitReact,
    Jump,
    JumpFallLoop,
    JumpLand,
    Run,
    ThrowFail,
    ThrowMiss,
    HitReactFallLoop,
    HitReactFallLand,
    GetUp,
    Dead,
    HitReactWall,
    AttackStartup,
    AttackIdle,
    DashLoop,
    Evasion,
    DeadIdle,
    HitReactKnockdownIdle,
    DeadDoT,
    // Leaves 27 free after DeadDoT, 26. The states that follow count on from here, up to Stagger
    // at 38.
    TagInRelease = 28,
    TagInIntroLoop,
    TagIn,
    TagInDefensive,
    TagOut,
    Bench,
    TagOutDeathOutro,
    Stun,
    Ultimate,
    UltimateRelease,
    Stagger,
    // Leaves 39 and 40 free and makes Custom 43, the highest state. A bit mask indexed by state
    // therefore needs more than 32 bits, and a table needs 44 places, three of them unused.
    Disabled = 41,
    PreTagOut,
    Custom
};
ENUM_NAMES(FightingEntityState, None, Idle, Attack, AttackIntro, Block, BlockReact, Dash, Dodge,
           HitReact, Jump, JumpFallLoop, JumpLand, Run, ThrowFail, ThrowMiss, HitReactFallLoop,
           HitReactFallLand, GetUp, Dead, HitReactWall, AttackStartup, AttackIdle, DashLoop,
           Evasion, DeadIdle, HitReactKnockdownIdle, DeadDoT, TagInRelease, TagInIntroLoop, TagIn,
           TagInDefensive, TagOut, Bench, TagOutDeathOutro, Stun, Ultimate, UltimateRelease,
           Stagger, Disabled, PreTagOut, Custom)

enum class FTEActionHintSide : int32_t { Left, Right };
ENUM_NAMES(FTEActionHintSide, Left, Right)

enum class FTELabeledElement : int32_t { Dialogue, Tooltip };
ENUM_NAMES(FTELabeledElement, Dialogue, Tooltip)

enum class FTELabelSide : int32_t { Left, Right, Center };
ENUM_NAMES(FTELabelSide, Left, Right, Center)

enum class GetEntityOption : int32_t {
    Owner,
    MainFighter,
    BenchFighter,
    Team,
    EnemyTeam,
    EnemyMain,
    EnemyBench,
    Script,
    World,
    PetOwner,
    Args
};
ENUM_NAMES(GetEntityOption, Owner, MainFighter, BenchFighter, Team, EnemyTeam, EnemyMain,
           EnemyBench, Script, World, PetOwner, Args)

enum class HealthCalculationType : int32_t { Flat, MultiplyStat };
ENUM_NAMES(HealthCalculationType, Flat, MultiplyStat)

enum class HealthModificationType : int32_t { Damage, TrueHeal, Heal };
ENUM_NAMES(HealthModificationType, Damage, TrueHeal, Heal)

enum class HitReactType : int32_t { Knockback, Sync };
ENUM_NAMES(HitReactType, Knockback, Sync)

enum class HitResultFlags : int32_t {
    // Means that no bit is set, so it is tested by equality. A bitwise and with it gives 0 for
    // every value.
    None = 0,
    // From here on each flag is a single bit, so several can hold at once. Blocked together with
    // Crit is 1 + 1024 = 1025, which equals no enumerator; a combined value has to be tested bit
    // by bit, not with a switch.
    Blocked = 1,
    Teched = 2,
    Missed = 4,
    Hit = 8,
    Invulnerable = 16,
    KnockedUp = 32,
    Parried = 64,
    Unstoppable = 128,
    Indestructible = 256,
    Staggered = 512,
    Crit = 1024,
    Trade = 2048,
    Glancing = 4096,
    DamageOverTime = 8192,
    Punish = 16384,
    // The highest bit in use. A further flag would take 65536, the next power of two, and not
    // 32769, which already means Counter with Blocked.
    Counter = 32768
};
// A scoped enumeration has no built-in bitwise operators, so combining or testing flags takes
// overloads or casts to int32_t.
ENUM_NAMES(HitResultFlags, None, Blocked, Teched, Missed, Hit, Invulnerable, KnockedUp, Parried,
           Unstoppable, Indestructible, Staggered, Crit, Trade, Glancing, DamageOverTime, Punish,
           Counter)

enum class IntentType : int32_t {
    None,
    LightAttack,
    MediumAttack,
    Launcher,
    Special,
    Dodge,
    Block,
    Throw,
    TagIn,
    ChargeUpAction,
    ChargeUpActionRelease,
    EnhancedTagIn,
    ChargeUpActionCharge
};
// Each name here also occurs in ActionType, but not the reverse: AirLightAttack and Dash, for
// example, have no intent. Translation by name therefore works for all values in one direction
// only.
ENUM_NAMES(IntentType, None, LightAttack, MediumAttack, Launcher, Special, Dodge, Block, Throw,
           TagIn, ChargeUpAction, ChargeUpActionRelease, EnhancedTagIn, ChargeUpActionCharge)

enum class LogicOperation : int32_t { And, Or, Not, XOR, NOr, NAnd };
ENUM_NAMES(LogicOperation, And, Or, Not, XOR, NOr, NAnd)

enum class ManipulationPriorityType : int32_t {
    Newest,
    Oldest,
    LongestRemainingDuration,
    ShortestRemainingDuration,
    LongestOriginalDuration,
    ShortestOriginalDuration
};
// Entries come in pairs of opposites, so flipping the lowest bit reverses the order:
// LongestRemainingDuration, 2, becomes ShortestRemainingDuration, 3.
ENUM_NAMES(ManipulationPriorityType, Newest, Oldest, LongestRemainingDuration,
           ShortestRemainingDuration, LongestOriginalDuration, ShortestOriginalDuration)

enum class MathOperation : int32_t { Add, Subtract, Multiply, Divide, Modulo };
ENUM_NAMES(MathOperation, Add, Subtract, Multiply, Divide, Modulo)

enum class MissionNodeBeaconState : int32_t {
    Incomplete,
    Completed,
    Choosable,
    Here,
    Locked,
    Unlocked
};
ENUM_NAMES(MissionNodeBeaconState, Incomplete, Completed, Choosable, Here, Locked, Unlocked)

enum class PipIconType : int32_t {
    // The negative value keeps Regular at 0, so empty braces give Regular and not None. Code that
    // indexes a table by icon has to rule out None first.
    None = -1,
    Regular,
    Hold,
    SwipeRight,
    SwipeLeft,
    SwipeUp,
    SwipeDown
};
ENUM_NAMES(PipIconType, None, Regular, Hold, SwipeRight, SwipeLeft, SwipeUp, SwipeDown)

enum class RootMotionFlags : int32_t { None = 0, XAxis = 1, YAxis = 2, ZAxis = 4 };
// One bit for each axis, so axes can be combined: X with Z is 1 + 4 = 5, and all three are 7.
ENUM_NAMES(RootMotionFlags, None, XAxis, YAxis, ZAxis)

enum class RoundResult : int32_t { Win, Loss, Draw };
// Win is 0, so the Result of a TeamRoundResultsComponent reads as a win until another value is
// assigned.
ENUM_NAMES(RoundResult, Win, Loss, Draw)

enum class SpecialAttackRangeType : int32_t { Melee, Ranged };
ENUM_NAMES(SpecialAttackRangeType, Melee, Ranged)

enum class StackingBehavior : int32_t { Infinite, Ignore, ReplaceOldest, RefreshOldest };
ENUM_NAMES(StackingBehavior, Infinite, Ignore, ReplaceOldest, RefreshOldest)

enum class StateShutdownReason : int32_t { Aborted, Ended, ScriptDestroyed };
ENUM_NAMES(StateShutdownReason, Aborted, Ended, ScriptDestroyed)

enum class StatusEffectRemoveReason : int32_t { Expired, Replaced, Purged, Transfered };
// Agrees with EffectRemoveReason on Expired and Replaced, 0 and 1, but 2 is Purged here and
// Removed there, and 3 exists only here.
ENUM_NAMES(StatusEffectRemoveReason, Expired, Replaced, Purged, Transfered)

enum class SwitchStateCondition : int32_t { None, OnHit, OnMiss, OnLaunched };
ENUM_NAMES(SwitchStateCondition, None, OnHit, OnMiss, OnLaunched)

enum class TagInType : int32_t { None, Offensive, Defensive, Enhanced };
ENUM_NAMES(TagInType, None, Offensive, Defensive, Enhanced)

enum class TailPosition : int32_t {
    TopLeft,
    TopCenter,
    TopRight,
    RightTop,
    RightCenter,
    RightBottom,
    BottomRight,
    BottomCenter,
    BottomLeft,
    LeftTop,
    LeftCenter,
    LeftBottom,
    Center,
    None
};
// Three positions to an edge, so the value divided by 3 gives the edge: 0 top, 1 right, 2 bottom,
// 3 left. RightBottom, 5, gives 1. The left edge runs from top to bottom, which breaks the
// clockwise order of the others. Center and None, 12 and 13, give 4 and belong to no edge.
ENUM_NAMES(TailPosition, TopLeft, TopCenter, TopRight, RightTop, RightCenter, RightBottom,
           BottomRight, BottomCenter, BottomLeft, LeftTop, LeftCenter, LeftBottom, Center, None)

enum class TargetInteractionEventType : int32_t { PointerDown, PointerUp, Click };
ENUM_NAMES(TargetInteractionEventType, PointerDown, PointerUp, Click)

enum class TeamFilter : int32_t { Any, Allied, Enemy };
ENUM_NAMES(TeamFilter, Any, Allied, Enemy)

enum class TelemetryAggregationMode : int32_t { Sum, Max };
ENUM_NAMES(TelemetryAggregationMode, Sum, Max)

enum class TriggerRateStatOption : int32_t { None, Offensive, Defensive };
ENUM_NAMES(TriggerRateStatOption, None, Offensive, Defensive)

enum class TrovGameMode : int32_t { PvE, PvP, FE };
ENUM_NAMES(TrovGameMode, PvE, PvP, FE)

enum class TutorialMessageType : int32_t { TutorialStatus, GameStateChange, ScreenChange };
ENUM_NAMES(TutorialMessageType, TutorialStatus, GameStateChange, ScreenChange)

enum class UIGaugeState : int32_t { Inactive, Ready, Active };
ENUM_NAMES(UIGaugeState, Inactive, Ready, Active)

enum class UIGaugeStyle : int32_t { Fuel, Ammo, Venom };
ENUM_NAMES(UIGaugeStyle, Fuel, Ammo, Venom)

enum class UpdatePeriod : int32_t { Fastest = 1, Medium = 6, Slow = 12, Slower = 30, Slowest = 60 };
// The numbers are used as they stand, not as ranks. None of them is 0, so empty braces give no
// valid period; each one divides 60, so all periods meet again at every multiple of 60.
ENUM_NAMES(UpdatePeriod, Fastest, Medium, Slow, Slower, Slowest)

enum class VariableSetBehavior : int32_t { Default, CodeOnly, ModifyBase, Resource };
ENUM_NAMES(VariableSetBehavior, Default, CodeOnly, ModifyBase, Resource)

enum class VariableType : int32_t { None, FP, Bool, Entity_Ref, Asset_Ref, ArrayPtr, Vector };
// Being scoped, the enumerator FP doesn't clash with the number type FP that the records use.
ENUM_NAMES(VariableType, None, FP, Bool, Entity_Ref, Asset_Ref, ArrayPtr, Vector)

enum class VisibilityOptions : int32_t {
    HideElements,
    ShowElements,
    HideAllExcept,
    HideAll,
    ShowAll
};
ENUM_NAMES(VisibilityOptions, HideElements, ShowElements, HideAllExcept, HideAll, ShowAll)

enum class WaitForHitsCategory : int32_t { Any, Hit, Block, Miss };
// Not a copy of the hit flags: Hit, Block and Miss are 1, 2 and 3 here, while HitResultFlags has
// Hit 8, Blocked 1 and Missed 4. A result has to be mapped, not cast.
ENUM_NAMES(WaitForHitsCategory, Any, Hit, Block, Miss)

enum class WallSide : int32_t { LeftWall, RightWall };
ENUM_NAMES(WallSide, LeftWall, RightWall)

enum class WorldStateType : int32_t {
    // Values are written out with gaps, so a state can be added between two others without moving
    // any: 12 to 19 are free between Intro2 and Countdown. A table indexed by value would need 61
    // places for these twelve states.
    None = 0,
    WaitForPlayers = 5,
    Intro = 10,
    Intro2 = 11,
    Countdown = 20,
    Fight = 30,
    UltimateCinematic = 31,
    WallBreak = 35,
    Outro = 40,
    KO = 50,
    TimeOver = 51,
    PostFight = 60
};
ENUM_NAMES(WorldStateType, None, WaitForPlayers, Intro, Intro2, Countdown, Fight, UltimateCinematic,
           WallBreak, Outro, KO, TimeOver, PostFight)

}  // namespace simulation
