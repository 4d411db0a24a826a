/*
 * Lets a script graph change status effects that already run on an entity: lengthen, shorten,
 * refresh, remove, move or copy them. Execute gathers the entities of the matching instances,
 * optionally sorts and cuts that list, then hands each instance to Manipulate. Duration changes go
 * through GetChange, while moving and copying go through CopyTo, and Remove ends an instance.
 * Execute and its helpers share the list of entity references rather than component references, so
 * each component is looked up again when it is needed.
 */
#include "simulation/fightnodes/StatusEffectNodes.h"
#include "simulation/model/Events.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

using namespace GameMessageConstants;

namespace {

/// Returns whether `a` takes precedence over `b`.
bool GoesBefore(ManipulationPriorityType priority, const EffectInstanceComponent& a,
                const EffectInstanceComponent& b) {
    // Orders by the smaller value and breaks ties by the lower entity index, so the order is the
    // same on every run. Callers negate both values to put the larger first: start ticks 100 and
    // 80 become -100 and -80, so the newer effect wins.
    const auto compare = [&](const auto& x, const auto& y) {
        return x != y ? x < y : a.EffectInstanceEntity.Index < b.EffectInstanceEntity.Index;
    };
    switch (priority) {
        case ManipulationPriorityType::Newest:
            return compare(-a.StartWorldTick, -b.StartWorldTick);
        case ManipulationPriorityType::Oldest:
            return compare(a.StartWorldTick, b.StartWorldTick);
        case ManipulationPriorityType::LongestRemainingDuration:
            return compare(-a.Duration, -b.Duration);
        case ManipulationPriorityType::ShortestRemainingDuration:
            return compare(a.Duration, b.Duration);
        case ManipulationPriorityType::LongestOriginalDuration:
            return compare(-a.OriginalDuration, -b.OriginalDuration);
        case ManipulationPriorityType::ShortestOriginalDuration:
            return compare(a.OriginalDuration, b.OriginalDuration);
    }
    // An unlisted priority ranks no instance before another, which the sort treats as all being
    // equal.
    return false;
}

// Announces the removal, then removes the instance. Signal handlers and icon events come first
// because they rely on the instance and its script entity still being there.
void Remove(Frame& f, const EffectInstanceComponent& instance, StatusEffectRemoveReason reason) {
    // The argument refers to the live component, while Target and ID are still read after the
    // handlers have run, so work continues on a copy.
    const EffectInstanceComponent copy = instance;
    f.Signal(&IOnStatusEffectRemoved::StatusEffectRemoved, copy, reason);
    if (const auto* script = f.TryGet<ScriptComponent>(copy.ScriptEntity)) {
        for (const auto& state : f.Resolve(script->StateEntities)) {
            const auto* icon = f.TryGet<ActiveShowUIIconComponent>(state.Value);
            auto* event = icon ? f.Event<EventUIIconDestroyed>() : nullptr;
            if (!event) continue;
            event->Entity = icon->Target;
            event->Data = icon->Data;
            event->Progress = icon->Progress;
        }
    }
    Effects(f).RemoveEffectByEffectInstanceID(f, copy.Target, copy.ID);
}

// CopyTo uses these by position: 0 is the unmodified duration, 1 and 2 are the outgoing duration
// and potency. Reordering them would swap the arguments of the plain copy.
constexpr AssetRef<VariableDef> kOrigin[] = {ARG_StatusEffect_UnmodifiedDuration,
                                             ARG_StatusEffect_OriginalOutgoingDuration,
                                             ARG_StatusEffect_OriginalOutgoingPotency};

// Applies the same effect to the target with the old source. A true copy passes on the current
// duration and modifier and then restores the origin variables; a plain copy applies the effect
// afresh from those origin values.
void CopyTo(Frame& f, const EffectInstanceComponent& old, EntityRef target, bool isTrueCopy) {
    FP origin[std::size(kOrigin)];
    for (size_t i = 0; i < std::size(kOrigin); ++i) {
        origin[i] = Variables(f).GetFloat(f, old.ScriptEntity, kOrigin[i]);
    }
    EffectInstanceComponent* copy = nullptr;
    if (isTrueCopy) {
        const uint32_t id = Effects(f).ApplyEffect(f, old.Source, target, old.EffectData,
                                                   old.Duration, old.WithModifier);
        copy = id ? Effects(f).TryGetEffectInstance(f, target, id) : nullptr;
    } else {
        copy = ApplyStatusEffectActionNode::ApplyStatusEffectNoOutgoingModifiers(
            f, AssetRef<StatusEffectData>(old.EffectData), origin[0], {origin[1], origin[2]},
            old.Source, target);
    }
    // Applying may yield no instance, or the old one itself. In the latter case, freeing its tags
    // below would destroy the set that is about to be read.
    if (!copy || copy == &old) return;
    // The copy continues where the old instance stands: with a duration of 300 and 120 elapsed,
    // 180 are left instead of a full run.
    copy->TimeElapsed = old.TimeElapsed;
    // The new instance gets a set of its own with exactly the old tags. Sharing the pointer would
    // tie both instances to one allocation.
    f.Free(copy->Tags);
    const auto tags = f.Allocate(copy->Tags);
    for (const AssetRef<Tag> tag : f.Resolve(old.Tags)) tags.Add(tag);
    // Does nothing for a plain copy.
    for (size_t i = 0; isTrueCopy && i < std::size(kOrigin); ++i) {
        Variables(f).SetVariable(f, copy->ScriptEntity, kOrigin[i], origin[i]);
    }
}

}  // namespace

void ManipulateStatusEffectNode::Execute(ExecutionContext& ctx) const {
    Frame& f = ctx.F;
    // Collected before anything is changed, because manipulating can remove effects from the
    // collection being walked.
    std::vector<EntityRef> instances;
    ForEachStatusEffect(f, ctx.GetEntity(Target), Filter, [&](const auto& instance, const auto&) {
        instances.push_back(instance.EffectInstanceEntity);
    });
    if (const auto max = ctx.TryGetEnum32(MaxEffectsManipulated)) {
        std::ranges::sort(instances, [&](EntityRef a, EntityRef b) {
            return GoesBefore(ManipulationPriority, f.Get<EffectInstanceComponent>(a),
                              f.Get<EffectInstanceComponent>(b));
        });
        // A negative maximum counts as 0, and one above the number of matches keeps them all: -1
        // keeps none, and 5 with three matches keeps three.
        instances.resize(std::min(instances.size(), static_cast<size_t>(std::max(*max, 0))));
    }
    for (const EntityRef entity : instances) {
        Manipulate(ctx, f.Get<EffectInstanceComponent>(entity));
    }
    // With no match the variable keeps its former value. WriteModified needs at least one instance
    // because it reads the first.
    if (StatusEffectsModifiedOutVar && !instances.empty()) WriteModified(ctx, instances);
    ctx.Flow(Out);
}

// Adds up three parts, with unset inputs counting as 0. For duration 300, elapsed 120, original
// 200, multipliers 0.5 and 0.1, flat 2 and an update rate of 60, the result is 90 + 20 + 120 =
// 230.
FP ManipulateStatusEffectNode::GetChange(ExecutionContext& ctx,
                                         const EffectInstanceComponent& instance) const {
    const FP remaining = instance.Duration - instance.TimeElapsed;
    return ctx.TryGetFP(RemainingMultiplicativeModifier).value_or(FP(0)) * remaining +
           ctx.TryGetFP(OriginalDurationMultiplicativeModifier).value_or(FP(0)) *
               instance.OriginalDuration +
           ctx.TryGetFP(FlatModifier).value_or(FP(0)) * ctx.F.UpdateRate();
}

void ManipulateStatusEffectNode::Manipulate(ExecutionContext& ctx,
                                            EffectInstanceComponent& instance) const {
    using enum StatusEffectManipulationType;
    switch (ManipulationType) {
        case Extend:
            instance.Duration = Max(instance.Duration + GetChange(ctx, instance), 0);
            return;
        case Shorten:
            // Duration includes the time already elapsed. With a remaining multiplier of 1, 300 -
            // 180 leaves 120, which equals the elapsed time. The lower bound keeps large changes
            // from making it negative.
            instance.Duration = Max(instance.Duration - GetChange(ctx, instance), 0);
            return;
        case Refresh:
            // Shifted before TimeElapsed is cleared, so the time since the last tick survives:
            // elapsed 125 and last tick 120 become 0 and -5, still 5 apart.
            instance.LastTickTime -= instance.TimeElapsed;
            instance.TimeElapsed = 0;
            return;
        case Purge:
        case SystemRemove:
            return Remove(ctx.F, instance, StatusEffectRemoveReason::Purged);
        case Transfer:
        case TrueTransfer:
            // Copied before the removal, since the copy reads the old instance's tags and script
            // variables.
            CopyTo(ctx.F, instance, ctx.GetEntity(NewTarget), ManipulationType == TrueTransfer);
            return Remove(ctx.F, instance, StatusEffectRemoveReason::Transfered);
        case Copy:
        case TrueCopy:
            CopyTo(ctx.F, instance, ctx.GetEntity(NewTarget), ManipulationType == TrueCopy);
            return;
    }
}

void ManipulateStatusEffectNode::WriteModified(ExecutionContext& ctx,
                                               const std::vector<EntityRef>& instances) const {
    Frame& f = ctx.F;
    const auto definitionOf = [&f](EntityRef entity) {
        const AssetRef<StatusEffectData> data(f.Get<EffectInstanceComponent>(entity).EffectData);
        return TrovVariable(f.FindAsset(data)->StatusEffect);
    };
    // A single instance is stored as a plain value and several as an array, so graphs reading the
    // variable must handle both forms. The array follows the order of the list and repeats a
    // definition shared by two instances.
    TrovVariable modified = definitionOf(instances.front());
    if (instances.size() > 1) {
        const VariableArrayPtr array = VariableArray::CreateUnparented(f);
        for (const EntityRef each : instances) {
            VariableArray::Resolve(f, array).Add(definitionOf(each));
        }
        modified = array;
    }
    Variables(f).SetVariable(f, ctx.ScriptEntity, StatusEffectsModifiedOutVar, modified);
}

}  // namespace simulation
