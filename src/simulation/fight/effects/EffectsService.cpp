/*
 * Creates, advances and ends timed effects on entities. The ApplyEffect functions fill in an
 * instance and pass it to Apply, which enforces the stacking limit, stores the instance as an
 * entity of its own and lists it on the target. EffectsSystem::Update advances the listed
 * instances through EffectsService::Update, which ticks them and ends those that have run out.
 * Remove only marks an instance as stopped and notifies listeners; the entity stays listed until
 * EffectsSystem::Update cleans up. The map _removedListeners indexes the listener entities in the
 * frame and must match them.
 */
#include "simulation/fight/effects/EffectsService.h"

#include "base/CompositeFormat.h"
#include "simulation/fight/effects/StatusEffects.h"
#include "simulation/fight/effects/VariableEffects.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/FighterComponents.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

namespace {

/// Returns the target's oldest matching effect that hasn't ended, or null.
template <class Predicate>
EffectInstanceComponent* Find(Frame& f, EntityRef target, Predicate matches) {
    const auto* effects = f.TryGet<EffectComponent>(target);
    if (!effects) return nullptr;
    // New instances are appended, so the first match is the oldest. Stopped instances stay listed
    // until the cleanup and are passed over.
    for (const EntityRef entity : f.Resolve(effects->Effects)) {
        auto* instance = f.TryGet<EffectInstanceComponent>(entity);
        if (instance && !instance->IsStopped && matches(*instance)) return instance;
    }
    return nullptr;
}

EffectInstanceComponent* FindByKey(Frame& f, EntityRef target, AssetGuid key) {
    return Find(f, target, [key](const auto& each) { return each.StackingKey == key; });
}

}  // namespace

// Uses the caller's duration but the asset's modifier. A result of 0 means that no effect was
// applied.
uint32_t EffectsService::ApplyEffect(Frame& f, EntityRef source, EntityRef target,
                                     AssetRef<EffectData> effect, FP duration,
                                     VariableArrayPtr customTags) {
    const EffectData* data = f.FindAsset(effect);
    return data ? ApplyEffect(f, source, target, effect, duration, data->Modifier, customTags) : 0;
}

uint32_t EffectsService::ApplyEffect(Frame& f, EntityRef source, EntityRef target,
                                     AssetRef<EffectData> effect, FP duration, FP modifier,
                                     VariableArrayPtr customTags) {
    return Apply(f,
                 {.EffectData = effect,
                  .Source = source,
                  .Target = target,
                  .Duration = duration,
                  .WithModifier = modifier},
                 customTags);
}

// Takes duration and modifier from the asset. The offset is how far the ability has gone past the
// effect's start: an ability at 3.5 applies an effect due at 3 with 0.5 already elapsed.
uint32_t EffectsService::ApplyEffectFromAbility(Frame& f, uint32_t abilityInstanceID,
                                                uint32_t groupingID, EntityRef source,
                                                EntityRef target, AssetRef<EffectData> effect,
                                                FP timeOffset, VariableArrayPtr customTags) {
    const EffectData* data = f.FindAsset(effect);
    if (!data) return 0;
    return Apply(f,
                 {.EffectData = effect,
                  .Source = source,
                  .Target = target,
                  .AbilityInstanceID = abilityInstanceID,
                  .GroupingID = groupingID,
                  .TimeElapsed = timeOffset,
                  .Duration = data->Duration,
                  .WithModifier = data->Modifier},
                 customTags);
}

// Returns the ID of the new or refreshed instance. The result is 0 if the asset is missing, the
// target has no EffectComponent or the stacking rule refuses the effect.
uint32_t EffectsService::Apply(Frame& f, const EffectInstanceComponent& wanted,
                               VariableArrayPtr customTags) {
    const EntityRef target = wanted.Target;
    const EffectData* data = f.FindAsset(wanted.EffectData);
    const auto* effects = f.TryGet<EffectComponent>(target);
    if (!data || !effects) return 0;

    EffectInstanceComponent fresh = wanted;
    fresh.StartWorldTick = f.Number();
    fresh.OriginalDuration = wanted.Duration;
    fresh.TickInterval = 1;
    // Time that had already passed on creation isn't ticked. With an offset of 0.5 and steps of 1,
    // the first tick comes at 1.5 and covers 1.
    fresh.LastTickTime = wanted.TimeElapsed;

    const EffectStacking stacking = data->GetStacking(f);
    const AssetGuid key = stacking.Key.Id;
    // -1 marks an effect without a key, for which the signal below reports 0. With a key, it
    // reports the number of stacks including the new one.
    int count = key ? GetNumStacks(f, *effects, key) : -1;
    if (key && count >= stacking.MaxStacks) {
        switch (stacking.StackingBehavior) {
            // The limit is ignored and the new instance is added on top.
            case StackingBehavior::Infinite:
                break;
            case StackingBehavior::Ignore:
                return 0;
            case StackingBehavior::ReplaceOldest:
                // Remove marks an instance as stopped, which lowers the count. With a limit of 3
                // and 3 running, one is removed. The check for a count above 0 ends the loop when
                // the limit is 0, and it ensures that FindByKey has something to return.
                while (count > 0 && count >= stacking.MaxStacks) {
                    Remove(f, *FindByKey(f, target, key), EffectRemoveReason::Replaced);
                    count = GetNumStacks(f, *effects, key);
                }
                break;
            case StackingBehavior::RefreshOldest: {
                EffectInstanceComponent* oldest = FindByKey(f, target, key);
                // Happens when the limit is 0 and nothing is running, so there is nothing to
                // refresh.
                if (!oldest) return 0;
                // The new values overwrite the running instance, but its identity, script and tags
                // are kept, so an ID handed out earlier still finds it.
                fresh.EffectInstanceEntity = oldest->EffectInstanceEntity;
                fresh.ScriptEntity = oldest->ScriptEntity;
                fresh.ID = oldest->ID;
                fresh.TimeElapsed = 0;
                // Keeps the time since the last tick across the reset. With 12.5 elapsed and a
                // last tick at 12, the new value is -0.5, so half a frame already counts towards
                // the next tick.
                fresh.LastTickTime = oldest->LastTickTime - oldest->TimeElapsed;
                fresh.Tags = oldest->Tags;
                fresh.StackingKey = key;
                // OnChange finds the new values in the instance and gets the old modifier
                // separately, so that it can tell what changed.
                const FP oldModifier = std::exchange(*oldest, fresh).WithModifier;
                data->OnChange(f, *oldest, oldModifier);
                return fresh.ID;
            }
        }
    }

    const EntityRef entity = EntityUtils::Create(f);
    fresh.EffectInstanceEntity = entity;
    fresh.ID = ++f.GetSingleton<AbilitiesManager>().PreviousEffectID;
    f.Set(entity, ChildComponent{.Owner = target});
    f.Set(entity, fresh);
    // From here on, the stored component is used, since changes to the local copy wouldn't reach
    // it.
    auto& instance = f.Get<EffectInstanceComponent>(entity);
    for (const TrovVariable& tag : VariableArray::Resolve(f, customTags)) {
        f.Resolve(instance.Tags).Add(AssetRef<Tag>(tag.GetAsset()));
    }
    data->OnAdd(f, instance);
    instance.StackingKey = key;
    // Listed after OnAdd, so lookups on the target don't find the instance until it is set up, but
    // before the signal, so that receivers can find it.
    f.Resolve(effects->Effects).Add(entity);
    f.Signal(&IOnEffectAdded::OnEffectAdded, instance, count + 1);
    return instance.ID;
}

void EffectsService::Remove(Frame& f, EffectInstanceComponent& instance,
                            EffectRemoveReason reason) {
    // Set before the callbacks, so that the lookups they make no longer return this instance.
    instance.RemoveReason = reason;
    instance.IsStopped = true;
    if (const EffectData* data = f.FindAsset(instance.EffectData)) data->OnRemove(f, instance);
    f.Signal(&IOnEffectRemoved::OnEffectRemoved, instance);
    // A callback may remove other listeners, so look up the list again after each one.
    for (;;) {
        const auto found = _removedListeners.find(instance.ID);
        if (found == _removedListeners.end()) return;
        // Unlist erases lists that become empty, so there is a first element here. Unlisting
        // before the callback also keeps a listener that removes itself from being destroyed
        // twice.
        const EntityRef listenerEntity = found->second.front();
        Unlist(instance.ID, listenerEntity);
        const auto* component = f.TryGet<EffectRemovedListenerComponent>(listenerEntity);
        const EffectRemovedListener* listener =
            component ? f.FindAsset(component->CallbackID) : nullptr;
        if (listener) listener->OnEffectRemoved(f, listenerEntity, instance);
        // Destroyed even if no callback was found, because a listener serves for one removal only.
        f.Destroy(listenerEntity);
    }
}

template <class Predicate>
void EffectsService::RemoveAll(Frame& f, EntityRef target, Predicate matches) {
    const auto* effects = f.TryGet<EffectComponent>(target);
    if (!effects) return;
    // Remove marks instances as stopped and doesn't itself take them out of the list that is being
    // walked.
    for (const EntityRef entity : f.Resolve(effects->Effects)) {
        auto* instance = f.TryGet<EffectInstanceComponent>(entity);
        if (instance && matches(*instance)) Remove(f, *instance, EffectRemoveReason::Removed);
    }
}

void EffectsService::RemoveEffectByEffectInstanceID(Frame& f, EntityRef target, uint32_t id) {
    EffectInstanceComponent* instance = TryGetEffectInstance(f, target, id);
    if (instance) Remove(f, *instance, EffectRemoveReason::Removed);
}

void EffectsService::RemoveEffectByAbilityInstanceID(Frame& f, EntityRef target,
                                                     uint32_t abilityInstanceID) {
    RemoveAll(f, target, [=](const EffectInstanceComponent& each) {
        return !each.IsStopped && each.AbilityInstanceID == abilityInstanceID;
    });
}

void EffectsService::RemoveEffectsByTag(Frame& f, EntityRef target, AssetRef<Tag> tag) {
    RemoveAll(f, target, [&](const EffectInstanceComponent& each) {
        return f.Resolve(each.Tags).Contains(tag);
    });
}

void EffectsService::RemoveEffectsByVariable(Frame& f, EntityRef target,
                                             AssetRef<VariableDef> variable) {
    RemoveAll(f, target, [&](const EffectInstanceComponent& each) {
        // Effects that don't resolve to AttributeEffectData have no variable to compare and are
        // skipped.
        const auto* data = f.FindAsset(AssetRef<AttributeEffectData>(each.EffectData));
        return !each.IsStopped && data && data->Variable == variable;
    });
}

void EffectsService::SetEffectInstanceTime(Frame& f, EntityRef target, uint32_t id, FP time) {
    // LastTickTime stays as it is, so the next tick also covers the jump. After a last tick at 2,
    // a jump to 5 and a step of 1 give a tick of 4, if the duration allows it.
    if (auto* instance = TryGetEffectInstance(f, target, id)) instance->TimeElapsed = time;
}

void EffectsService::SetEffectInstanceModifier(Frame& f, EntityRef target, uint32_t id,
                                               FP modifier) {
    auto* instance = TryGetEffectInstance(f, target, id);
    if (!instance) return;
    // The new modifier is stored before OnChange runs, as when an effect is refreshed.
    const FP oldModifier = std::exchange(instance->WithModifier, modifier);
    const EffectData* data = f.FindAsset(instance->EffectData);
    if (data) data->OnChange(f, *instance, oldModifier);
}

EffectInstanceComponent* EffectsService::TryGetEffectInstance(Frame& f, EntityRef target,
                                                              uint32_t id) const {
    return Find(f, target, [id](const auto& each) { return each.ID == id; });
}

EffectInstanceComponent* EffectsService::TryGetEffectInstance(Frame& f, EntityRef target,
                                                              AssetRef<EffectData> effect) const {
    return Find(f, target, [effect](const auto& each) { return each.EffectData == effect; });
}

int EffectsService::GetNumStacks(const Frame& f, const EffectComponent& effects,
                                 AssetGuid stackingKey) const {
    int count = 0;
    for (const EntityRef entity : f.Resolve(effects.Effects)) {
        const auto* instance = f.TryGet<EffectInstanceComponent>(entity);
        // Must count the same instances that FindByKey can return, because Apply dereferences that
        // result while the count is above 0.
        count += instance && !instance->IsStopped && instance->StackingKey == stackingKey;
    }
    return count;
}

int EffectsService::CountEffects(Frame& f, EntityRef entity, const StatusEffectFilter& filter,
                                 bool countDuplicates) const {
    int count = 0;
    std::vector<AssetRef<StatusEffectDef>> counted;
    ForEachStatusEffect(f, entity, filter, [&](const auto&, const StatusEffectData& data) {
        // Without duplicates, instances that share a StatusEffect count once: three instances of
        // two status effects give 2.
        if (!countDuplicates) {
            if (std::ranges::find(counted, data.StatusEffect) != counted.end()) return;
            counted.push_back(data.StatusEffect);
        }
        ++count;
    });
    return count;
}

std::string EffectsService::GetDebugString(const Frame& f, const EffectComponent& effects) const {
    std::string text;
    for (const EntityRef entity : f.Resolve(effects.Effects)) {
        const auto* instance = f.TryGet<EffectInstanceComponent>(entity);
        const EffectData* data = instance ? f.FindAsset(instance->EffectData) : nullptr;
        if (!data || instance->IsStopped) continue;
        text +=
            base::CompositeFormat("{0}: {1}-{2} {3} {4}\n", data->GetDebugName(f),
                                  base::TextOf(data->EffectType), base::TextOf(instance->Source),
                                  instance->TimeElapsed.ToString(), instance->Duration.ToString());
    }
    return text;
}

EntityRef EffectsService::AddEffectRemovedListener(Frame& f, uint32_t id,
                                                   AssetRef<EffectRemovedListener> listener) {
    const EntityRef entity = EntityUtils::Create(f);
    f.Set(entity, EffectRemovedListenerComponent{.ID = id, .CallbackID = listener});
    // The component records the listener in the frame, while the map finds it by effect ID when
    // that effect is removed.
    _removedListeners[id].push_back(entity);
    return entity;
}

void EffectsService::RemoveEffectRemovedListener(Frame& f, uint32_t id, EntityRef listenerEntity) {
    // Remove may already have unlisted the entity to run its callback. It then destroys the entity
    // itself, so nothing is done here.
    if (Unlist(id, listenerEntity)) f.Destroy(listenerEntity);
}

bool EffectsService::Unlist(uint32_t id, EntityRef listenerEntity) {
    const auto found = _removedListeners.find(id);
    if (found == _removedListeners.end() || !std::erase(found->second, listenerEntity)) {
        return false;
    }
    if (found->second.empty()) _removedListeners.erase(found);
    return true;
}

void EffectsService::FindListeners(const Frame& f) {
    // The map is a member of the service, so it has to be rebuilt from the components whenever it
    // may not match the frame.
    Reset();
    for (auto [entity, listener] : f.Filter<EffectRemovedListenerComponent>()) {
        _removedListeners[listener.ID].push_back(entity);
    }
}

void EffectsService::Update(Frame& f, EffectInstanceComponent& instance, FP dt) {
    const EffectData* data = f.FindAsset(instance.EffectData);
    // While DoTick returns false, no time passes, so the effect can't run out either.
    if (!data || !data->DoTick(f)) return;
    instance.TimeElapsed += dt;
    const FP duration = instance.Duration;
    // A duration of 0 ends at the first update in a later frame, and a negative one doesn't run
    // out. Otherwise the whole part of the elapsed time must exceed the duration: with 3, the
    // effect still runs at 3.9 and stops at 4.
    instance.IsStopped = duration == 0 ? f.Number() > instance.StartWorldTick
                                       : duration > 0 && Floor(instance.TimeElapsed) > duration;
    if (instance.IsStopped ||
        instance.TimeElapsed - instance.LastTickTime >= instance.TickInterval) {
        // The tick is capped at the duration. With a duration of 3 and steps of 1, OnTick gets 1,
        // 1 and 1, then 0 in the stopping update at 4.
        const FP time = duration >= 0 ? Min(instance.TimeElapsed, duration) : instance.TimeElapsed;
        data->OnTick(f, instance, time - instance.LastTickTime);
        instance.LastTickTime = instance.TimeElapsed;
    }
    if (instance.IsStopped) Remove(f, instance, instance.RemoveReason);
}

void EffectsSystem::Update(Frame& f, EntityRef entity, EffectComponent& effects) {
    const auto list = f.Resolve(effects.Effects);
    if (!f.Has<FreezeComponent>(entity)) {
        for (const EntityRef each : list) {
            auto& instance = f.Get<EffectInstanceComponent>(each);
            // An effect applied in this frame starts to advance in the next one.
            if (instance.IsStopped || instance.IsPaused || instance.StartWorldTick >= f.Number()) {
                continue;
            }
            Effects(f).Update(f, instance, f.TimeModifier());
        }
    }
    // Runs for frozen entities too, so effects that were removed meanwhile still disappear.
    // Destruction waits until the loop above has finished with the instances, and going backwards
    // keeps the remaining indices valid.
    for (int i = list.Count() - 1; i >= 0; --i) {
        if (!f.Get<EffectInstanceComponent>(list[i]).IsStopped) continue;
        f.Destroy(list[i]);
        list.RemoveAt(i);
    }
}

}  // namespace simulation
