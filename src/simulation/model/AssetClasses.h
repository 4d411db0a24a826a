/*
 * Forward declarations let model headers name an asset class as a template argument, as in
 * AssetRef<EffectData>, without pulling in its header and risking include cycles. The types stay
 * incomplete here, so code that reads members of an asset must include the real definition. A new
 * entry must match its definition's name and namespace, or it declares a separate type.
 */
#pragma once

#include "simulation/core/Assets.h"

/// The asset classes that components and records refer to, without their definitions.
namespace simulation {

class AbilityData;
class AIDifficultyBase;
class AnimInfo;
class AnimSimData;
class AnimString;
class AttachmentName;
class CharacterAttackInfo;
class CharacterStats;
class CombatInfo;
class DamageTypeVariable;
class DataFlow;
class EffectData;
class EffectRemovedListener;
class EntityPrototype;
class ExpressionService;
class FighterPresentable;
class FighterState;
class FighterStateMachine;
class FPCurve;
class FSMState;
class FSMStateMachine;
class GameMessage;
class GameplayTuning;
class HitDamageInfo;
class HitEventEffectData;
class InitialVariables;
class Level;
class MapCustomData;
class MiscString;
class PetName;
class PetOwnerInfo;
class Projectile;
class Reaction;
class SimString;
class SpecialAttack;
class StatusEffectDef;
class StatusEffectDefaults;
class Tag;
class TagFilter;
class TelemetryStatDef;
class TrovGraph;
class UIAffirmationData;
class UICalloutEffectData;
class UIGaugeEffectData;
class UIIconEffectData;
class VariableDef;
class VariableListener;
class VisualEffectData;

}  // namespace simulation
