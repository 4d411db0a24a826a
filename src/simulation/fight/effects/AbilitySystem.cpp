/*
 * Runs abilities as timed queues of effects. StartAbility adds an ability to the list and advances
 * it once right away, and Update then advances it by the frame's time modifier. The status goes
 * from Started through CoolingDown to Finished, or back to Started for a looping ability. Finished
 * abilities stay in the list, ignored by lookups, until Update frees their queues and removes
 * them. Applying an effect may change the list, so an ability is looked up again by its instance
 * ID afterwards.
 */
#include "simulation/fight/effects/AbilitySystem.h"

#include "simulation/fight/effects/EffectsService.h"
#include "simulation/model/FighterComponents.h"

namespace simulation {

namespace {

template <class Predicate>
Ability* Find(const Frame& f, const AbilityComponent& abilities, Predicate matches) {
    for (Ability& ability : f.Resolve(abilities.ActiveAbilities)) {
        if (ability.Status != AbilityStatus::Finished && matches(ability)) return &ability;
    }
    return nullptr;
}

void QueueEffects(Frame& f, Ability& ability, const AbilityData& data) {
    ability.Time = 0;
    ability.Status = AbilityStatus::Started;
    if (data.EffectData.empty()) return;
    const auto queue = f.Allocate(ability.QueuedEffects);
    // A looping ability can still hold effects that start after its duration. They are dropped
    // before the queue is filled again.
    queue.Clear();
    for (const AssetRef<EffectData> effect : data.EffectData) queue.Add({.EffectData = effect});
}

/// Takes the ability by value, because an effect may start other abilities and so move this one in
/// memory.
void ApplyDueEffects(Frame& f, Ability ability) {
    constexpr FP kTolerance = FP::FromRaw(66);  // 0.001 frames
    const auto queue = f.Resolve(ability.QueuedEffects);
    for (int i = 0; i < queue.Count(); ++i) {
        const QueuedEffect queued = queue[i];
        const EffectData* data = f.FindAsset(queued.EffectData);
        if (queued.Status != EffectStatus::NotStarted) continue;
        // The tolerance absorbs rounding errors: at time 2.9995, an effect that starts at 3 is
        // already due.
        if (data && ability.Time + kTolerance < data->StartTime) continue;
        // Marked before it is applied, so that the entry isn't applied twice if the effect leads
        // back to this ability. An entry without an asset is marked too and so leaves the queue
        // below.
        queue[i].Status = EffectStatus::Started;
        if (!data) continue;
        // Within the tolerance the difference can be slightly negative, hence the lower limit of
        // 0.
        Effects(f).ApplyEffectFromAbility(f, ability.InstanceID, queued.GroupingID, ability.Owner,
                                          ability.Owner, queued.EffectData,
                                          Max(ability.Time - data->StartTime, 0));
    }
    for (int i = queue.Count() - 1; i >= 0; --i) {
        if (queue[i].Status == EffectStatus::Started) queue.RemoveAt(i);
    }
}

void Advance(Frame& f, const AbilityComponent& abilities, uint32_t instanceID, FP dt) {
    Ability* ability = AbilitySystem::GetActiveAbility(f, abilities, instanceID);
    if (!ability) return;
    const AbilityData* data = f.FindAsset(ability->AbilityData);
    const FP duration = data ? data->Duration : FP();
    const FP cooldown = data ? data->Cooldown : FP();
    ability->Time += dt;
    if (ability->Status == AbilityStatus::Started) {
        ApplyDueEffects(f, *ability);
        ability = AbilitySystem::GetActiveAbility(f, abilities, instanceID);
        if (!ability) return;  // one of its effects stopped it
        if (duration >= 0 && ability->Time >= duration)
            ability->Status = AbilityStatus::CoolingDown;
    }
    // The cooldown runs on the same clock as the duration. With a duration of 10 and a cooldown of
    // 5, the ability cools down from 10 and ends at 15. Without a cooldown, it ends in the same
    // call.
    if (ability->Status != AbilityStatus::CoolingDown || ability->Time < cooldown + duration)
        return;
    if (ability->IsLooping && data) {
        // Sets the time back to 0, so only effects that are due at the very start are applied in
        // this call.
        QueueEffects(f, *ability, *data);
        ApplyDueEffects(f, *ability);
    } else {
        ability->Status = AbilityStatus::Finished;
    }
}

}  // namespace

Ability* AbilitySystem::GetActiveAbility(const Frame& f, const AbilityComponent& abilities,
                                         uint32_t instanceID) {
    return Find(f, abilities, [=](const Ability& each) { return each.InstanceID == instanceID; });
}

Ability* AbilitySystem::GetActiveAbility(const Frame& f, const AbilityComponent& abilities,
                                         AssetRef<AbilityData> data) {
    return Find(f, abilities, [=](const Ability& each) { return each.AbilityData == data; });
}

std::optional<FP> AbilitySystem::TryGetAbilityTime(const Frame& f,
                                                   const AbilityComponent& abilities,
                                                   uint32_t instanceID) {
    const Ability* ability = GetActiveAbility(f, abilities, instanceID);
    return ability ? std::optional(ability->Time) : std::nullopt;
}

void AbilitySystem::StartAbility(Frame& f, AbilityComponent& abilities, EntityRef owner,
                                 const AbilityData* data, const FPVector3&, uint32_t& instanceID,
                                 bool loop, bool skipFrameZero) {
    if (!data) return;
    // 0 tells the caller that nothing was started. Without data, the caller's value is left as it
    // was.
    instanceID = 0;
    if (GetActiveAbility(f, abilities, AssetRef<AbilityData>(data))) return;
    instanceID = ++f.GetSingleton<AbilitiesManager>().PreviousAbilityID;
    Ability ability{
        .AbilityData = data, .InstanceID = instanceID, .IsLooping = loop, .Owner = owner};
    QueueEffects(f, ability, *data);
    f.Resolve(abilities.ActiveAbilities).Add(ability);
    // Skipping frame zero advances the ability by 1 at once, so an effect that starts at 0 is
    // applied with an offset of 1.
    Advance(f, abilities, instanceID, skipFrameZero ? 1 : 0);
}

// Only marks the ability. Effects that it has already applied aren't touched here, and Update
// removes the entry later.
void AbilitySystem::StopAbility(Frame& f, AbilityComponent& abilities, uint32_t instanceID) {
    Ability* ability = GetActiveAbility(f, abilities, instanceID);
    if (ability) ability->Status = AbilityStatus::Finished;
}

void AbilitySystem::Update(Frame& f, EntityRef entity, AbilityComponent& abilities) {
    const auto list = f.Resolve(abilities.ActiveAbilities);
    if (!f.Has<FreezeComponent>(entity)) {
        // Abilities are passed on by ID, since an effect may add to the list and move its
        // elements.
        for (int i = 0; i < list.Count(); ++i) {
            Advance(f, abilities, list[i].InstanceID, f.TimeModifier());
        }
    }
    // Runs for frozen entities too, so stopped abilities are still cleaned up. Going backwards
    // keeps the remaining indices valid, and the queue must be freed while the entry still refers
    // to it.
    for (int i = list.Count() - 1; i >= 0; --i) {
        if (list[i].Status != AbilityStatus::Finished) continue;
        f.Free(list[i].QueuedEffects);
        list.RemoveAt(i);
    }
}

void AbilitySystem::OnRemoved(Frame& f, EntityRef, AbilityComponent& abilities) {
    for (Ability& ability : f.Resolve(abilities.ActiveAbilities)) f.Free(ability.QueuedEffects);
}

}  // namespace simulation
