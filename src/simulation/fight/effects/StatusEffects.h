#pragma once

#include "simulation/fight/effects/EffectData.h"

namespace simulation {

/// A named buff or debuff, whose behavior is defined by scripts.
class StatusEffectDef : public AssetObject {
public:
    AssetRef<TrovGraph> Script;             // runs once for each instance
    AssetRef<TrovGraph> NonStackingScript;  // runs once for each target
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

/// Applies a status effect to its target. Effects with the same definition share one stack unless
/// this effect has a stacking key of its own.
class StatusEffectData : public EffectData {
public:
    AssetRef<StatusEffectDef> StatusEffect;
    OBJECT_FIELDS(StatusEffectData, EffectData, StatusEffect)

    /// Throws if the definition doesn't exist.
    const StatusEffectDef& GetDefinition(const Frame& f) const;

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
    void OnChange(Frame& f, EffectInstanceComponent& instance, FP oldModifier) const override;
    void OnTick(Frame& f, EffectInstanceComponent& instance, FP dt) const override;
    EffectStacking GetStacking(const Frame& f) const override;
    /// Returns false while a script has paused all status effects.
    bool DoTick(const Frame& f) const override { return f.Globals().PauseStatusEffectsCount == 0; }
};

/// Selects status effects. Only the first condition that is set applies.
struct StatusEffectFilter {
    AssetRef<StatusEffectDef> SolitaryTarget;
    std::vector<AssetRef<StatusEffectDef>> OneOfEffects;
    SerializedTagArray WithAny;
    SerializedTagArray WithAll;
    FIELDS(StatusEffectFilter, SolitaryTarget, OneOfEffects, WithAny, WithAll)

    bool Passes(const Frame& f, const EffectInstanceComponent& instance,
                AssetRef<StatusEffectDef> definition) const;
    /// Tests an effect that hasn't been applied yet.
    bool Passes(const Frame& f, const StatusEffectData& effect, VariableArrayPtr customTags) const;
};

/// Calls `visit(instance, data)` for each of the entity's running status effects that pass the
/// filter, oldest first.
template <class Visit>
void ForEachStatusEffect(Frame& f, EntityRef entity, const StatusEffectFilter& filter,
                         Visit&& visit) {
    const auto* effects = f.TryGet<EffectComponent>(entity);
    if (!effects) return;
    for (const EntityRef each : f.Resolve(effects->Effects)) {
        auto& instance = f.Get<EffectInstanceComponent>(each);
        if (instance.IsStopped) continue;
        const auto* data = f.FindAsset(AssetRef<StatusEffectData>(instance.EffectData));
        if (data && filter.Passes(f, instance, data->StatusEffect)) visit(instance, *data);
    }
}

/// The default duration and potency of status effects, for scripts.
class StatusEffectDefaults : public AssetObject {
public:
    FP Duration;
    FP PotencyMultiplier;
    AssetRef<DamageTypeVariable> Stat;  // the stat that scales the potency
    SerializedTagArray DamageTypeTags;
    OBJECT_FIELDS(StatusEffectDefaults, AssetObject, Duration, PotencyMultiplier, Stat,
                  DamageTypeTags)
};

}  // namespace simulation
