/*
 * Lists the asset classes that content may use, as one constant table handed out through a span.
 * Each entry comes from AssetClassOf for one type, so the list of types is the only thing to
 * maintain here. The table is built by the compiler, which means no registration step has to run
 * before the first call. The headers above supply the listed types, so a new entry usually needs
 * its header as well.
 */
#include "simulation/core/EntityView.h"
#include "simulation/core/Prototypes.h"
#include "simulation/fight/combat/CombatInfo.h"
#include "simulation/fight/combat/HitDamageInfo.h"
#include "simulation/fight/combat/Reactions.h"
#include "simulation/fight/effects/FighterEffects.h"
#include "simulation/fight/effects/PresentedEffects.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/fight/effects/VariableEffects.h"
#include "simulation/fight/fighters/AttackStates.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/MovementStates.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/fight/fighters/ReactionStates.h"
#include "simulation/fight/fighters/TagStates.h"
#include "simulation/fight/fighters/WorldStates.h"
#include "simulation/fight/movement/AnimInfo.h"
#include "simulation/fight/movement/MapService.h"
#include "simulation/fight/movement/Projectiles.h"
#include "simulation/fight/opponent/AIDifficultyBase.h"
#include "simulation/fight/statistics/Telemetry.h"
#include "simulation/model/FPCurve.h"
#include "simulation/model/SimulationConfig.h"
#include "simulation/model/Strings.h"
#include "simulation/schemas/SerializationCoverageAllTypes.h"
#include "simulation/scripts/messages/GameMessage.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/session/SessionSettings.h"
#include "simulation/setup/FightData.h"
#include "simulation/setup/ServerMappings.h"
#include "simulation/tables/TrovRules.h"
#include "simulation/variables/DamageTypeVariable.h"
#include "simulation/variables/DataFlow.h"
#include "simulation/variables/ExpressionService.h"
#include "simulation/variables/InitialVariables.h"
#include "simulation/variables/Tags.h"

namespace simulation {

// The result is a view of static storage: the caller owns nothing, must not free anything and may
// keep the span for the whole run of the program. The entries are const, so no caller can add or
// change a class at run time. Each call returns the same array, which makes repeated calls cheap
// and lets several threads read it without a lock. A class that is left out still compiles, and
// nothing in this function reports the gap.
std::span<const AssetClass> TrovAssetClasses() {
    // The array must be static, because the returned span only points at it and would dangle if
    // the array ended with the call. Being constexpr, it needs each AssetClassOf call to be a
    // constant expression, and an entry that is not one fails to compile. The length follows from
    // the entries, so no count has to be updated. The entries are sorted by name without regard to
    // case, which makes a duplicate easy to spot: AIDifficultyBase follows
    // AdditiveVariableModifierEffectData because d comes before i. An entry stands for exactly the
    // type it names, so FighterStateDash and FighterStateDashBase each need their own.
    static constexpr AssetClass classes[] = {
        AssetClassOf<AbilityData>(),
        AssetClassOf<AdditiveVariableModifierEffectData>(),
        AssetClassOf<AIDifficultyBase>(),
        AssetClassOf<AnimInfo>(),
        AssetClassOf<AnimSimData>(),
        AssetClassOf<AnimString>(),
        AssetClassOf<AttachmentName>(),
        AssetClassOf<AttributeEffectData>(),
        AssetClassOf<CharacterAttackInfo>(),
        AssetClassOf<CharacterStats>(),
        AssetClassOf<CombatInfo>(),
        AssetClassOf<DamageTypeVariable>(),
        AssetClassOf<DataFlow>(),
        AssetClassOf<EntityPrototype>(),
        AssetClassOf<EntityView>(),
        AssetClassOf<ExpressionService>(),
        AssetClassOf<FightData>(),
        AssetClassOf<FighterPresentable>(),
        AssetClassOf<FighterStateAbilityBase>(),
        AssetClassOf<FighterStateAttack>(),
        AssetClassOf<FighterStateAttackIdle>(),
        AssetClassOf<FighterStateAttackIntro>(),
        AssetClassOf<FighterStateAttackStartup>(),
        AssetClassOf<FighterStateBench>(),
        AssetClassOf<FighterStateBlock>(),
        AssetClassOf<FighterStateCinematic>(),
        AssetClassOf<FighterStateCustom>(),
        AssetClassOf<FighterStateDash>(),
        AssetClassOf<FighterStateDashBase>(),
        AssetClassOf<FighterStateDead>(),
        AssetClassOf<FighterStateDeadIdle>(),
        AssetClassOf<FighterStateDodge>(),
        AssetClassOf<FighterStateGetUp>(),
        AssetClassOf<FighterStateHitReact>(),
        AssetClassOf<FighterStateHitReactFallLand>(),
        AssetClassOf<FighterStateHitReactFallLoop>(),
        AssetClassOf<FighterStateHitReactKnockdownIdle>(),
        AssetClassOf<FighterStateHitReactWall>(),
        AssetClassOf<FighterStateIdle>(),
        AssetClassOf<FighterStateJump>(),
        AssetClassOf<FighterStateJumpFallLoop>(),
        AssetClassOf<FighterStateList>(),
        AssetClassOf<FighterStateMachine>(),
        AssetClassOf<FighterStatePreTagOut>(),
        AssetClassOf<FighterStateRun>(),
        AssetClassOf<FighterStateStagger>(),
        AssetClassOf<FighterStateStun>(),
        AssetClassOf<FighterStateTagIn>(),
        AssetClassOf<FighterStateTagInIntroBase>(),
        AssetClassOf<FighterStateTagOut>(),
        AssetClassOf<FighterStateThrowFail>(),
        AssetClassOf<FighterStateUltimate>(),
        AssetClassOf<FighterStateUltimateRelease>(),
        AssetClassOf<FPCurve>(),
        AssetClassOf<GameMessage>(),
        AssetClassOf<GameplayTuning>(),
        AssetClassOf<HitDamageInfo>(),
        AssetClassOf<HitEventEffectData>(),
        AssetClassOf<InitialVariables>(),
        AssetClassOf<Level>(),
        AssetClassOf<Map>(),
        AssetClassOf<MapCustomData>(),
        AssetClassOf<MiscString>(),
        AssetClassOf<MultiplicativeVariableModifierEffectData>(),
        AssetClassOf<NorvuTimelineEffectData>(),
        AssetClassOf<PetName>(),
        AssetClassOf<PetOwnerInfo>(),
        AssetClassOf<Projectile>(),
        AssetClassOf<Reaction>(),
        AssetClassOf<ResetComboSequenceEffectData>(),
        AssetClassOf<SerializationCoverageAllTypes>(),
        AssetClassOf<ServerGameplayTagMap>(),
        AssetClassOf<ServerGameplayVariableMap>(),
        AssetClassOf<SessionConfig>(),
        AssetClassOf<SimString>(),
        AssetClassOf<SimulationConfig>(),
        AssetClassOf<SlideEffectData>(),
        AssetClassOf<SpawnProjectileEffectData>(),
        AssetClassOf<SpecialAttack>(),
        AssetClassOf<StatusEffectData>(),
        AssetClassOf<StatusEffectDef>(),
        AssetClassOf<StatusEffectDefaults>(),
        AssetClassOf<SwitchStateEffectData>(),
        AssetClassOf<Tag>(),
        AssetClassOf<TagFilter>(),
        AssetClassOf<TelemetryStatDef>(),
        AssetClassOf<TrovGraph>(),
        AssetClassOf<UIAffirmationData>(),
        AssetClassOf<UICalloutEffectData>(),
        AssetClassOf<UIGaugeEffectData>(),
        AssetClassOf<UIIconEffectData>(),
        AssetClassOf<VariableDef>(),
        AssetClassOf<WorldStateCinematic>(),
        AssetClassOf<WorldStateCountdown>(),
        AssetClassOf<WorldStateFight>(),
        AssetClassOf<WorldStateKO>(),
        AssetClassOf<WorldStateMachine>(),
        AssetClassOf<WorldStateOutro>(),
        AssetClassOf<WorldStatePostFight>(),
        AssetClassOf<WorldStateTimeOver>(),
        AssetClassOf<WorldStateWaitForPlayers>(),
        AssetClassOf<WorldStateWallBreak>(),
    };
    // The array converts to a span without copying an entry. The span takes its length from the
    // array type, so it covers the complete list and grows with it when a line is added.
    return classes;
}

}  // namespace simulation
