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

/// Puts a status effect on its target. All of one definition stack together, unless this has a key
/// of its own.
class StatusEffectData : public EffectData {
public:
    AssetRef<StatusEffectDef> StatusEffect;
    OBJECT_FIELDS(StatusEffectData, EffectData, StatusEffect)

    /// An error if it isn't there.
    const StatusEffectDef& GetDefinition(const Frame& f) const;

    void OnAdd(Frame& f, EffectInstanceComponent& instance) const override;
    void OnRemove(Frame& f, EffectInstanceComponent& instance) const override;
    void OnChange(Frame& f, EffectInstanceComponent& instance, FP oldModifier) const override;
    void OnTick(Frame& f, EffectInstanceComponent& instance, FP dt) const override;
    EffectStacking GetStacking(const Frame& f) const override;
    /// Scripts may pause all status effects.
    bool DoTick(const Frame& f) const override { return f.Globals().PauseStatusEffectsCount == 0; }
};

/// Which status effects are meant. Only the first condition that is set counts.
struct StatusEffectFilter {
    AssetRef<StatusEffectDef> SolitaryTarget;
    std::vector<AssetRef<StatusEffectDef>> OneOfEffects;
    SerializedTagArray WithAny;
    SerializedTagArray WithAll;
    FIELDS(StatusEffectFilter, SolitaryTarget, OneOfEffects, WithAny, WithAll)

    bool Passes(const Frame& f, const EffectInstanceComponent& instance,
                AssetRef<StatusEffectDef> definition) const;
    /// For one that isn't applied yet.
    bool Passes(const Frame& f, const StatusEffectData& effect, VariableArrayPtr customTags) const;
};

/// Calls `visit(instance, data)` for the entity's status effects that the filter lets through, the
/// oldest first.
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

/// Tuning for scripts: how long and how strong a status effect is by default.
class StatusEffectDefaults : public AssetObject {
public:
    FP Duration;
    FP PotencyMultiplier;
    AssetRef<DamageTypeVariable> Stat;  // which the potency follows
    SerializedTagArray DamageTypeTags;
    OBJECT_FIELDS(StatusEffectDefaults, AssetObject, Duration, PotencyMultiplier, Stat,
                  DamageTypeTags)
};

}  // namespace simulation
