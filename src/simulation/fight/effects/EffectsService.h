#pragma once

#include <unordered_map>

#include "simulation/core/System.h"
#include "simulation/fight/effects/EffectData.h"

namespace simulation {

struct StatusEffectFilter;

/// A callback for the end of an effect. `listenerEntity` is the entity that
/// `AddEffectRemovedListener` returned.
class EffectRemovedListener : public AssetObject {
public:
    FIELDS_DERIVED(EffectRemovedListener, AssetObject)
    virtual void OnEffectRemoved(Frame& f, EntityRef listenerEntity,
                                 const EffectInstanceComponent& effect) const = 0;
};

/// Applies effects to entities that have an `EffectComponent`, and removes them. Each applied
/// effect is an entity, which exists until the end of the target's next update after the effect
/// ended. Each simulation has its own service:
///
///     Effects(f).ApplyEffect(f, source, target, effect, duration);
class EffectsService {
public:
    // These return the ID of the new effect instance, or 0 if nothing was applied. `customTags` are
    // added to the effect's own tags.

    uint32_t ApplyEffect(Frame& f, EntityRef source, EntityRef target, AssetRef<EffectData> effect,
                         FP duration, VariableArrayPtr customTags = {});
    uint32_t ApplyEffect(Frame& f, EntityRef source, EntityRef target, AssetRef<EffectData> effect,
                         FP duration, FP modifier, VariableArrayPtr customTags = {});
    /// Applies the effect as if it had started `timeOffset` frames ago.
    uint32_t ApplyEffectFromAbility(Frame& f, uint32_t abilityInstanceID, uint32_t groupingID,
                                    EntityRef source, EntityRef target, AssetRef<EffectData> effect,
                                    FP timeOffset, VariableArrayPtr customTags = {});

    void RemoveEffectByEffectInstanceID(Frame& f, EntityRef target, uint32_t id);
    void RemoveEffectByAbilityInstanceID(Frame& f, EntityRef target, uint32_t abilityInstanceID);
    void RemoveEffectsByTag(Frame& f, EntityRef target, AssetRef<Tag> tag);
    /// Removes the effects that change the variable.
    void RemoveEffectsByVariable(Frame& f, EntityRef target, AssetRef<VariableDef> variable);

    // These change an effect that is still running.
    void SetEffectInstanceTime(Frame& f, EntityRef target, uint32_t id, FP time);
    void SetEffectInstanceModifier(Frame& f, EntityRef target, uint32_t id, FP modifier);

    // These return the oldest match that hasn't ended, or null.
    EffectInstanceComponent* TryGetEffectInstance(Frame& f, EntityRef target, uint32_t id) const;
    EffectInstanceComponent* TryGetEffectInstance(Frame& f, EntityRef target,
                                                  AssetRef<EffectData> effect) const;
    int GetNumStacks(const Frame& f, const EffectComponent& effects, AssetGuid stackingKey) const;
    /// Counts the entity's status effects that pass the filter. Without `countDuplicates`, each
    /// definition counts only once.
    int CountEffects(Frame& f, EntityRef entity, const StatusEffectFilter& filter,
                     bool countDuplicates) const;
    /// Lists the entity's effects, for debugging.
    std::string GetDebugString(const Frame& f, const EffectComponent& effects) const;

    /// Returns the listener's entity, which is destroyed after the callback.
    EntityRef AddEffectRemovedListener(Frame& f, uint32_t id,
                                       AssetRef<EffectRemovedListener> listener);
    void RemoveEffectRemovedListener(Frame& f, uint32_t id, EntityRef listenerEntity);

    /// Used by the systems that run the effects.
    void Update(Frame& f, EffectInstanceComponent& instance, FP dt);
    void FindListeners(const Frame& f);
    void Reset() { _removedListeners.clear(); }

private:
    uint32_t Apply(Frame& f, const EffectInstanceComponent& instance, VariableArrayPtr customTags);
    void Remove(Frame& f, EffectInstanceComponent& instance, EffectRemoveReason reason);
    bool Unlist(uint32_t id, EntityRef listenerEntity);
    template <class Predicate>
    void RemoveAll(Frame& f, EntityRef target, Predicate matches);

    std::unordered_map<uint32_t, std::vector<EntityRef>> _removedListeners;  // by effect ID
};

inline EffectsService& Effects(const Frame& f) { return f.Context().Service<EffectsService>(); }

/// Advances the effects of all entities. The effects of frozen entities are paused.
class EffectsSystem : public FilterSystem<EffectComponent> {
public:
    void Update(Frame& f, EntityRef entity, EffectComponent& effects) override;
};

/// Rebuilds the service's list of effect listeners from the frame in every tick.
class EffectsListenerSystem : public System {
public:
    void Update(Frame& f) override { Effects(f).FindListeners(f); }
    void OnRollback(Frame& f) override { Effects(f).Reset(); }
};

}  // namespace simulation
