#pragma once

#include "simulation/core/Frame.h"
#include "simulation/model/EffectComponents.h"
#include "simulation/variables/Tags.h"

namespace simulation {

/// How many instances of effects with the same key an entity may have at once.
struct EffectStacking {
    int32_t MaxStacks = 0;
    AssetRef<> Key;  // none: these don't count each other
    simulation::StackingBehavior StackingBehavior{};
    FIELDS(EffectStacking, MaxStacks, Key, StackingBehavior)
};

/// What a timed effect does to its target; each kind of effect is a class. All times are in frames.
class EffectData : public AssetObject {
public:
    FP StartTime;  // after which an ability applies it
    FP Duration;
    FP Modifier;
    simulation::EffectType EffectType{};
    EffectStacking Stacking;
    SerializedTagArray Tags;
    FIELDS_DERIVED(EffectData, AssetObject, StartTime, Duration, Modifier, EffectType, Stacking,
                   Tags)

    /// Gives the instance this effect's tags; a kind does its own first.
    virtual void OnAdd(Frame& f, EffectInstanceComponent& instance) const;
    virtual void OnRemove(Frame&, EffectInstanceComponent&) const {}
    /// The instance goes on with another modifier or duration.
    virtual void OnChange(Frame&, EffectInstanceComponent&, FP /*oldModifier*/) const {}
    virtual void OnTick(Frame&, EffectInstanceComponent&, FP) const {}
    virtual EffectStacking GetStacking(const Frame&) const { return Stacking; }
    /// Whether time passes for it at present.
    virtual bool DoTick(const Frame&) const { return true; }
    virtual std::string GetDebugName(const Frame&) const { return Class().Name; }
};

/// A short timeline of effects that an entity runs. All times are in frames.
class AbilityData : public AssetObject {
public:
    std::string Id;
    FP Cooldown;
    FP Duration;  // negative: it goes on until it is stopped
    bool SingleUse = false;
    std::vector<AssetRef<simulation::EffectData>> EffectData;
    OBJECT_FIELDS(AbilityData, AssetObject, Id, Cooldown, Duration, SingleUse, EffectData)
};

}  // namespace simulation
