#pragma once

#include <unordered_map>

#include "simulation/core/System.h"
#include "simulation/fight/effects/EffectData.h"

namespace simulation {

struct StatusEffectFilter;

/// Is told when an effect that a listener entity watches has ended.
class EffectRemovedListener : public AssetObject {
public:
    FIELDS_DERIVED(EffectRemovedListener, AssetObject)
    virtual void OnEffectRemoved(Frame& f, EntityRef listenerEntity,
                                 const EffectInstanceComponent& effect) const = 0;
};

/// Applies effects to entities that have an `EffectComponent`, and takes them back. Each one is an
/// entity, which stays until the end of the target's next update. One for each simulation:
/// `Effects(f).ApplyEffect(f, source, target, effect, duration)`.
class EffectsService {
public:
    // These return the effect's id, or 0 if nothing was applied. `customTags` join its own.

    uint32_t ApplyEffect(Frame& f, EntityRef source, EntityRef target, AssetRef<EffectData> effect,
                         FP duration, VariableArrayPtr customTags = {});
    uint32_t ApplyEffect(Frame& f, EntityRef source, EntityRef target, AssetRef<EffectData> effect,
                         FP duration, FP modifier, VariableArrayPtr customTags = {});
    /// `timeOffset` of the effect's time has passed already.
    uint32_t ApplyEffectFromAbility(Frame& f, uint32_t abilityInstanceID, uint32_t groupingID,
                                    EntityRef source, EntityRef target, AssetRef<EffectData> effect,
                                    FP timeOffset, VariableArrayPtr customTags = {});

    void RemoveEffectByEffectInstanceID(Frame& f, EntityRef target, uint32_t id);
    void RemoveEffectByAbilityInstanceID(Frame& f, EntityRef target, uint32_t abilityInstanceID);
    void RemoveEffectsByTag(Frame& f, EntityRef target, AssetRef<Tag> tag);
    /// Those that change the variable.
    void RemoveEffectsByVariable(Frame& f, EntityRef target, AssetRef<VariableDef> variable);

    // These change an effect that hasn't ended.
    void SetEffectInstanceTime(Frame& f, EntityRef target, uint32_t id, FP time);
    void SetEffectInstanceModifier(Frame& f, EntityRef target, uint32_t id, FP modifier);

    // The first one that hasn't ended; null if there is none.
    EffectInstanceComponent* TryGetEffectInstance(Frame& f, EntityRef target, uint32_t id) const;
    EffectInstanceComponent* TryGetEffectInstance(Frame& f, EntityRef target,
                                                  AssetRef<EffectData> effect) const;
    int GetNumStacks(const Frame& f, const EffectComponent& effects, AssetGuid stackingKey) const;
    /// The entity's status effects; without `countDuplicates` one for each definition.
    int CountEffects(Frame& f, EntityRef entity, const StatusEffectFilter& filter,
                     bool countDuplicates) const;
    /// For developers: what is on the entity.
    std::string GetDebugString(const Frame& f, const EffectComponent& effects) const;

    /// Returns the listener's entity, which goes when it was told.
    EntityRef AddEffectRemovedListener(Frame& f, uint32_t id,
                                       AssetRef<EffectRemovedListener> listener);
    void RemoveEffectRemovedListener(Frame& f, uint32_t id, EntityRef listenerEntity);

    /// For the systems that run the effects.
    void Update(Frame& f, EffectInstanceComponent& instance, FP dt);
    void FindListeners(const Frame& f);
    void Reset() { _removedListeners.clear(); }

private:
    uint32_t Apply(Frame& f, const EffectInstanceComponent& instance, VariableArrayPtr customTags);
    void Remove(Frame& f, EffectInstanceComponent& instance, EffectRemoveReason reason);
    bool Unlist(uint32_t id, EntityRef listenerEntity);
    template <class Predicate>
    void RemoveAll(Frame& f, EntityRef target, Predicate matches);

    std::unordered_map<uint32_t, std::vector<EntityRef>> _removedListeners;  // by the effect's id
};

inline EffectsService& Effects(const Frame& f) { return f.Context().Service<EffectsService>(); }

/// Lets time pass for effects. A frozen target's don't advance.
class EffectsSystem : public FilterSystem<EffectComponent> {
public:
    void Update(Frame& f, EntityRef entity, EffectComponent& effects) override;
};

/// Finds in every tick who wants to know of the end of effects.
class EffectsListenerSystem : public System {
public:
    void Update(Frame& f) override { Effects(f).FindListeners(f); }
    void OnRollback(Frame& f) override { Effects(f).Reset(); }
};

}  // namespace simulation
