/*
 * Applies status and attribute effects, either once from an action node or for as long as a state
 * node lasts. A status effect takes a fixed path: the instigator's modifiers, the immunity check,
 * the target's modifiers, and then the effects service, which returns an instance ID, or 0 for
 * none. The state nodes share `ApplyEffectStateNode`, which calls `ApplyOnce` of the derived class
 * and listens for the end of each instance, so that the end of an effect ends the node and the end
 * of the node removes its first effect. Nodes work in seconds and the service in frames.
 */
#include "simulation/fightnodes/StatusEffectNodes.h"
#include "simulation/model/Signals.h"
#include "simulation/scripts/messages/GameMessageConstants.h"
#include "simulation/scripts/runtime/Listeners.h"
#include "simulation/scripts/runtime/TrovGraph.h"
#include "simulation/variables/TagConstants.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

using namespace GameMessageConstants;
using Magnitude = ApplyStatusEffectActionNode::Magnitude;

namespace {

const StatusEffectData& GetData(const Frame& f, AssetRef<StatusEffectData> effect) {
    const StatusEffectData* data = f.FindAsset(effect);
    if (!data) throw base::InvalidOperationError("No status effect " + effect.ToString());
    return *data;
}

/// Applies the effect to the target, with the target's own modifiers.
EffectInstanceComponent* ApplyToTarget(Frame& f, const StatusEffectData& data,
                                       FP unmodifiedDuration, Magnitude outgoing,
                                       EntityRef instigator, EntityRef target,
                                       VariableArrayPtr customTags) {
    VariablesService& variables = Variables(f);
    const StatusEffectDef& definition = data.GetDefinition(f);
    FP frames = outgoing.Duration * f.UpdateRate();
    FP potency = outgoing.Potency;
    if (definition.HasModifierStats) {
        // A modifier is a share that is added to 1: 0 changes nothing, and 0.5 turns 120 frames
        // into 180.
        frames = (1 + variables.GetFloat(f, target, definition.DurationModifierIncoming)) * frames;
        potency = (1 + variables.GetFloat(f, target, definition.PotencyModifierIncoming)) * potency;
    }
    // Only the first of these tags applies.
    for (const AssetRef<Tag> tag : data.Tags.Values) {
        if (tag == TagConstants::Tag_Buff) {
            // Here 100 is neutral: 150 turns 60 frames into 90.
            frames *= variables.GetFloat(f, target, VariableConstants::buff_duration) / 100;
            break;
        }
        if (tag == TagConstants::Tag_Debuff) {
            const FP recovery = variables.GetFloat(f, target, VariableConstants::status_recovery);
            // A recovery of 25 turns 60 frames into 45. Above 100, the factor would be negative
            // without `Max`, and so would the duration, which other code here treats as one
            // without an end.
            frames *= Max(0, 1 - recovery / 100);
            break;
        }
    }
    const uint32_t id = Effects(f).ApplyEffect(f, instigator, target, AssetRef<EffectData>(&data),
                                               frames, potency, customTags);
    EffectInstanceComponent* instance =
        id ? Effects(f).TryGetEffectInstance(f, target, id) : nullptr;
    // Covers both an application that failed and an instance that is already gone.
    if (!instance) return nullptr;
    // The script of the effect gets the values from before the target's modifiers, in seconds.
    // With them, the effect can be passed on without counting this target's modifiers for the next
    // one.
    const std::pair<AssetRef<VariableDef>, FP> arguments[] = {
        {ARG_StatusEffect_UnmodifiedDuration, unmodifiedDuration},
        {ARG_StatusEffect_OriginalOutgoingDuration, outgoing.Duration},
        {ARG_StatusEffect_OriginalOutgoingPotency, outgoing.Potency},
    };
    for (const auto& [argument, value] : arguments) {
        variables.SetVariable(f, instance->ScriptEntity, argument, value);
    }
    return instance;
}

}  // namespace

Magnitude ApplyStatusEffectActionNode::GetModifiedOutgoingDurationAndPotency(
    Frame& f, const StatusEffectDef& definition, EntityRef instigator, Magnitude given) {
    // Without modifier stats, the definition's modifier variables must not be read, and the values
    // stay as given.
    if (!definition.HasModifierStats) return given;
    const auto factor = [&](AssetRef<VariableDef> modifier) {
        return 1 + Variables(f).GetFloat(f, instigator, modifier);
    };
    // An outgoing modifier of 0.25 turns 4 s into 5 s.
    return {given.Duration * factor(definition.DurationModifierOutgoing),
            given.Potency * factor(definition.PotencyModifierOutgoing)};
}

// Goes through the entries that active immunity nodes have left on the target; one match is
// enough. A dynamic filter takes precedence over the node's static `Filter`, and the custom tags
// count only for the latter.
bool ApplyStatusEffectActionNode::IsImmune(const Frame& f, const StatusEffectData& effect,
                                           EntityRef target, VariableArrayPtr customTags) {
    const auto* immunities = f.TryGet<StatusEffectImmunitiesComponent>(target);
    if (!immunities) return false;
    for (const auto& entry : f.Resolve(immunities->Immunities)) {
        const TrovVariable filter =
            f.Get<ActiveStatusEffectImmunityStateNodeComponent>(entry.Key).DynamicFilter;
        bool matches = false;
        if (filter.Type == VariableType::ArrayPtr) {
            // The list holds definitions, so one entry covers all effect data that share a
            // definition.
            matches = VariableArray::Resolve(f, filter.GetPointer()).Contains(effect.StatusEffect);
        } else if (filter.Type == VariableType::Asset_Ref) {
            matches = filter.GetAsset() == effect.StatusEffect.Id;
        } else {
            const TrovNode& node = TrovGraph::Get(f, entry.Value.Graph).GetNode(entry.Value.NodeID);
            // The cast throws if the entry's ID belongs to a node of another type.
            matches = dynamic_cast<const StatusEffectImmunityStateNode&>(node).Filter.Passes(
                f, effect, customTags);
        }
        if (matches) return true;
    }
    return false;
}

EffectInstanceComponent* ApplyStatusEffectActionNode::ApplyStatusEffect(
    Frame& f, AssetRef<StatusEffectData> effect, Magnitude given, EntityRef instigator,
    EntityRef target, VariableArrayPtr customTags) {
    // The given duration is passed on separately because the modified one no longer reveals it.
    return ApplyStatusEffectNoOutgoingModifiers(
        f, effect, given.Duration,
        GetModifiedOutgoingDurationAndPotency(f, GetData(f, effect).GetDefinition(f), instigator,
                                              given),
        instigator, target, customTags);
}

EffectInstanceComponent* ApplyStatusEffectActionNode::ApplyStatusEffectNoOutgoingModifiers(
    Frame& f, AssetRef<StatusEffectData> effect, FP unmodifiedDuration, Magnitude outgoing,
    EntityRef instigator, EntityRef target, VariableArrayPtr customTags) {
    const StatusEffectData& data = GetData(f, effect);
    if (IsImmune(f, data, target, customTags)) {
        // Handlers get the outgoing values, without the target's modifiers, as these are applied
        // only after this check.
        f.Signal(&IOnStatusEffectImmune::StatusEffectImmune, data.GetDefinition(f), instigator,
                 target, outgoing.Duration, outgoing.Potency, customTags);
        return nullptr;
    }
    return ApplyToTarget(f, data, unmodifiedDuration, outgoing, instigator, target, customTags);
}

void ApplyStatusEffectActionNode::Execute(ExecutionContext& ctx) const {
    // Without a target nothing is applied, but the script still goes on through `Out`.
    if (const EntityRef target = ctx.GetEntity(Target)) {
        // The inputs are read once before the loop, so all applications use the same values even
        // if the first one changes a variable behind them.
        const Magnitude given{ctx.GetFP(Duration), ctx.GetFP(Potency)};
        const EntityRef instigator = ctx.TryGetEntity(Instigator).value_or(ctx.ScriptOwner);
        const auto tags = ctx.TryGetArray(CustomTags).value_or(VariableArrayPtr());
        // A missing quantity, 0 or a negative number all mean one application.
        const int quantity = std::max(1, ctx.TryGetEnum32(Quantity).value_or(1));
        for (int i = 0; i < quantity; ++i) {
            ApplyStatusEffect(ctx.F, StatusEffect, given, instigator, target, tags);
        }
    }
    ctx.Flow(Out);
}

void EffectStateNodeListener::OnEffectRemoved(Frame& f, EntityRef listenerEntity,
                                              const EffectInstanceComponent&) const {
    // The string must match the name of the port in `ApplyEffectStateNode`.
    EnterNode(f, listenerEntity, "EffectRemoved");
}

// Applies the effects one by one and begins if at least one instance results. Applying an effect
// can run handlers that end this very node, so the state is set beforehand and fetched again after
// each application; if it is gone, the node has ended.
template <class State>
bool ApplyEffectStateNode<State>::TryBegin(ExecutionContext& ctx, EntityRef stateEntity) const {
    Frame& f = ctx.F;
    const EntityRef target = ctx.GetEntity(Target);
    const int quantity = target ? GetQuantity(ctx) : 0;
    if (!target) this->PostFailure(ctx, "ApplyStatusEffectStateNode: Target not found");
    if (quantity) f.Set(stateEntity, State{.TargetEntity = target});
    std::vector<uint32_t> applied;  // a refreshed effect returns the same ID again
    for (int i = 0; i < quantity; ++i) {
        const uint32_t id = ApplyOnce(ctx, target);
        State* state = f.TryGet<State>(stateEntity);
        if (!state) {  // a signal handler has ended the node
            // `HandleCleanup` has already run without knowing this ID, so the new effect has to be
            // removed here.
            Effects(f).RemoveEffectByEffectInstanceID(f, target, id);
            return false;
        }
        if (!id) {
            this->PostFailure(ctx, "ApplyStatusEffectStateNode: Invalid effect instance ID");
            continue;
        }
        // With at most 3 stacks, a quantity of 4 can refresh the first effect and return its ID
        // again. A second listener for it would make `OnFinished` flow twice.
        if (std::ranges::find(applied, id) != applied.end()) continue;
        applied.push_back(id);
        // Every distinct instance gets a listener, so whichever ends first ends the node.
        const EntityRef listener = Effects(f).AddEffectRemovedListener(
            f, id, &DynamicListener<EffectStateNodeListener>(f));
        this->SetListener(ctx, listener, stateEntity);
        // Only the first instance is recorded, and so it is the only one that `HandleCleanup`
        // removes.
        if (state->InstanceID) continue;
        state->ListenerEntity = listener;
        state->InstanceID = id;
    }
    const bool begins = !applied.empty();
    // Nothing was applied, so there is nothing to track, and the state must not stay behind on a
    // node that doesn't begin.
    if (!begins) f.Remove<State>(stateEntity);
    this->PostEvent(ctx, "ExecuteEvent", begins);
    return begins;
}

template <class State>
void ApplyEffectStateNode<State>::HandleUpdate(ExecutionContext& ctx, EntityRef,
                                               State& state) const {
    if (!TimeElapsedVariable && !TimeRemainingVariable) return;
    const EffectInstanceComponent* instance =
        Effects(ctx.F).TryGetEffectInstance(ctx.F, state.TargetEntity, state.InstanceID);
    if (!instance) return;
    const FP elapsed = instance->TimeElapsed;
    // A negative duration is reported as -1 whatever has elapsed. Otherwise, 180 frames of which
    // 11 have elapsed give 169.
    const FP remaining = instance->Duration < 0 ? FP(-1) : instance->Duration - elapsed;
    const auto write = [&ctx](AssetRef<VariableDef> variable, FP value) {
        // Either variable can be left unset.
        if (variable) Variables(ctx.F).SetVariable(ctx.F, ctx.ScriptEntity, variable, value);
    };
    write(TimeElapsedVariable, elapsed);
    write(TimeRemainingVariable, remaining);
}

// Runs once for each instance that ends, so possibly after the node has ended, when there is no
// state any more. Clearing the ID makes `HandleCleanup` skip the removal during the shutdown
// below, and any other effects of the node stay on the target.
template <class State>
void ApplyEffectStateNode<State>::EffectRemovedPort(ExecutionContext& ctx) const {
    if (auto* state = ctx.F.TryGet<State>(this->GetStateEntity(ctx))) state->InstanceID = 0;
    ctx.Flow(OnFinished);
    this->ShutdownRecursive(ctx, StateShutdownReason::Ended);
}

template <class State>
void ApplyEffectStateNode<State>::HandleCleanup(ExecutionContext& ctx, EntityRef,
                                                State& state) const {
    // A copy, because removing the effect can run handlers that change or remove the component
    // behind `state`.
    const State old = state;
    if (!old.InstanceID) return;
    // The listener goes first. Otherwise, removing the effect would enter `EffectRemoved`, and
    // `OnFinished` would flow although the node was ended from elsewhere.
    Effects(ctx.F).RemoveEffectRemovedListener(ctx.F, old.InstanceID, old.ListenerEntity);
    Effects(ctx.F).RemoveEffectByEffectInstanceID(ctx.F, old.TargetEntity, old.InstanceID);
}

// The template's methods are defined in this source file, so a node with another state type needs
// its own line here to link.
template class ApplyEffectStateNode<ActiveApplyStatusEffectStateComponent>;
template class ApplyEffectStateNode<ActiveApplyAttributeEffectActionComponent>;

int ApplyStatusEffectStateNode::GetQuantity(ExecutionContext& ctx) const {
    return std::max(1, ctx.TryGetEnum32(Quantity).value_or(1));
}

// Reads its inputs anew for each application, so with a quantity above 1, later effects can differ
// from the first if an input changes in between.
uint32_t ApplyStatusEffectStateNode::ApplyOnce(ExecutionContext& ctx, EntityRef target) const {
    const EffectInstanceComponent* instance = ApplyStatusEffectActionNode::ApplyStatusEffect(
        ctx.F, StatusEffect, {ctx.GetFP(Duration), ctx.GetFP(Potency)},
        ctx.TryGetEntity(Instigator).value_or(ctx.ScriptOwner), target,
        ctx.TryGetArray(CustomTags).value_or(VariableArrayPtr()));
    return instance ? instance->ID : 0;
}

void ApplyAttributeEffectActionNode::Execute(ExecutionContext& ctx) const {
    if (const EntityRef target = ctx.GetEntity(Target)) {
        // Goes straight to the service: immunity and the modifiers of status effects play no part
        // for attribute effects.
        Effects(ctx.F).ApplyEffect(ctx.F, ctx.ScriptOwner, target, EffectData,
                                   ctx.GetFP(Duration) * ctx.F.UpdateRate(), ctx.GetFP(Modifier));
    }
    ctx.Flow(Out);
}

uint32_t ApplyAttributeEffectStateNode::ApplyOnce(ExecutionContext& ctx, EntityRef target) const {
    // The service's ID is returned as it is, with 0 for a failure, which `TryBegin` reports before
    // it goes on to the next application.
    return Effects(ctx.F).ApplyEffect(ctx.F, ctx.ScriptOwner, target, EffectData,
                                      ctx.GetFP(Duration) * ctx.F.UpdateRate(),
                                      ctx.GetFP(Modifier));
}

}  // namespace simulation
