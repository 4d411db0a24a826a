#pragma once

#include "simulation/fight/effects/EffectData.h"

namespace simulation {

/// A named buff or debuff: scripts say what it does.
class StatusEffectDef : public AssetObject {
public:
    AssetRef<TrovGraph> Script;             // one for each instance
    AssetRef<TrovGraph> NonStackingScript;  // one for each target
    bool HasModifierStats = false;
    AssetRef<VariableDef> DurationModifierOutgoing;
    AssetRef<VariableDef> DurationModifierIncoming;
    AssetRef<VariableDef> PotencyModifierOutgoing;
    AssetRef<VariableDef> PotencyModifierIncoming;
    int32_t MaxStacks = 0;
    simulation::StackingBehavior StackingBehavior{};
    SerializedTagArray Tags;
    OBJECT_FIELDS(StatusEffectDef, AssetObject, Script, NonStackingScript, HasModifierStats,
                  DurationModifierOutgoing, DurationModifierIncoming, PotencyModifierOutgoing,
                  PotencyModifierIncoming, MaxStacks, StackingBehavior, Tags)
};

/// Puts a status effect on its target.
class StatusEffectData : public EffectData {
public:
    AssetRef<StatusEffectDef> StatusEffect;
    OBJECT_FIELDS(StatusEffectData, EffectData, StatusEffect)
};

}  // namespace simulation
