#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/variables/Tags.h"

namespace simulation {

/// Limits how many instances of effects with the same key an entity may have at once.
struct EffectStacking {
    int32_t MaxStacks = 0;
    AssetRef<> Key;  // if null, there is no limit
    simulation::StackingBehavior StackingBehavior{};
    FIELDS(EffectStacking, MaxStacks, Key, StackingBehavior)
};

/// Base class of timed effects: defines what an effect does to its target. All times are in frames.
class EffectData : public AssetObject {
public:
    FP StartTime;  // relative to the start of the ability that applies it
    FP Duration;
    FP Modifier;
    simulation::EffectType EffectType{};
    EffectStacking Stacking;
    SerializedTagArray Tags;
    FIELDS_DERIVED(EffectData, AssetObject, StartTime, Duration, Modifier, EffectType, Stacking,
                   Tags)

    /// Called when an instance is created. The base implementation adds this effect's tags to the
    /// instance, so overrides must call it.
    virtual void OnAdd(Frame& f, EffectInstanceComponent& instance) const;
    virtual void OnRemove(Frame&, EffectInstanceComponent&) const {}
    /// Called when a running instance gets another modifier or duration.
    virtual void OnChange(Frame&, EffectInstanceComponent&, FP /*oldModifier*/) const {}
    virtual void OnTick(Frame&, EffectInstanceComponent&, FP) const {}
    virtual EffectStacking GetStacking(const Frame&) const { return Stacking; }
    /// Returns false while time is paused for this effect.
    virtual bool DoTick(const Frame&) const { return true; }
    virtual std::string GetDebugName(const Frame&) const { return Class().Name; }
};

/// A short timeline of effects that an entity applies to itself. All times are in frames.
class AbilityData : public AssetObject {
public:
    std::string Id;
    FP Cooldown;
    FP Duration;  // if negative, the ability runs until it is stopped
    bool SingleUse = false;
    std::vector<AssetRef<simulation::EffectData>> EffectData;
    OBJECT_FIELDS(AbilityData, AssetObject, Id, Cooldown, Duration, SingleUse, EffectData)
};

}  // namespace simulation
