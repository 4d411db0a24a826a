/*
 * Stores each variable as an entity of its own: a registry on the owning entity maps the
 * definition to the entity with the base value, and a linked list of stack entries can cover that
 * value. Reads return the head of the list, else the stored value, else the default of the
 * definition. Writes take ownership of arrays and then notify listeners, which are found through
 * an index by scope and variable. FindListeners has to fill that index before changes can reach
 * listeners from earlier ticks. Variables with the ModifyBase behaviour are computed from a base
 * and modifiers.
 */
#include "simulation/variables/VariablesService.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "simulation/core/Log.h"
#include "simulation/model/EntityUtils.h"
#include "simulation/model/Events.h"
#include "simulation/model/ScriptComponents.h"
#include "simulation/model/VariableComponents.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

namespace {

/// Returns whether the entity exists, and logs an error otherwise. Scripts may refer to an entity
/// that doesn't exist, such as the second fighter of a team of one.
bool CanHold(const Frame& f, EntityRef entity, AssetRef<VariableDef> variable) {
    if (f.Exists(entity)) return true;
    Log::Error("Can't set the variable " + variable.ToString() + " of the missing entity " +
               base::TextOf(entity));
    return false;
}

// Has to match the key that SendVariableChangedEvents looks up, which is the scope entity followed
// by the variable's identifier.
ListenerIndex::Key KeyOf(const VariableListenerComponent& listener) {
    return {listener.VariableScope, listener.Variable.Id.Value};
}

}  // namespace

// Returns a null reference both when the entity has no registry and when the registry lacks the
// variable, so callers need only one test.
EntityRef VariablesService::Find(const Frame& f, EntityRef entity,
                                 AssetRef<VariableDef> variable) const {
    const auto* registry = f.TryGet<VariableRegistryComponent>(entity);
    const EntityRef* found = registry ? f.Resolve(registry->Variables).TryGet(variable) : nullptr;
    return found ? *found : EntityRef();
}

std::optional<TrovVariable> VariablesService::TryGetVariable(const Frame& f, EntityRef entity,
                                                             AssetRef<VariableDef> variable) {
    const EntityRef variableEntity = Find(f, entity, variable);
    if (!variableEntity) return std::nullopt;
    const auto& component = f.Get<VariableComponent>(variableEntity);
    // An empty stack has a null head, for which TryGet finds no component, so the value underneath
    // is used.
    const auto* head = f.TryGet<StackVariableComponent>(component.StackHead);
    return head ? head->Value : component.Value;
}

TrovVariable VariablesService::GetVariable(Frame& f, EntityRef entity,
                                           AssetRef<VariableDef> variable) {
    const std::optional<TrovVariable> value = TryGetVariable(f, entity, variable);
    return value ? *value : GetDefault(f, variable);
}

TrovVariable VariablesService::GetDefault(Frame& f, AssetRef<VariableDef> variable) {
    const VariableDef* definition = f.FindAsset(variable);
    if (!definition) {
        Log::Write(LogLevel::Error, "Null VariableDef reference: " + variable.ToString());
        return {};
    }
    // A default whose type differs from the declared type is treated as no default, and the
    // variable reads as None.
    if (definition->Default.VariableType != definition->Type) return {};
    return definition->Default.LoadInvalidParent(f);
}

// Returns the value in a form that `parent` may keep, so that two variables never share one array.
// An array that exists and has no owner yet is adopted as it is; one that belongs to something
// else is copied. The caller has to store the result and not the argument, because the result may
// point to a new array.
TrovVariable VariablesService::HandlePointerVariables(Frame& f, EntityRef parent,
                                                      const TrovVariable& value) {
    if (value.Type != VariableType::ArrayPtr) return value;
    const VariableArrayPtr array = value.GetPointer();
    const auto* child = f.TryGet<ChildComponent>(array.ContainerEntity);
    if (f.Exists(array.ContainerEntity) && (!child || !child->Owner)) {
        VariableArray::SetOwner(f, array, parent);
        return value;
    }
    const VariableArrayPtr copy = VariableArray::Create(f, parent);
    for (const TrovVariable& element : VariableArray::Resolve(f, array)) {
        // Nested arrays are owned by the container of the copy, so they are destroyed along with
        // it.
        const TrovVariable owned = HandlePointerVariables(f, copy.ContainerEntity, element);
        VariableArray::Resolve(f, copy).Add(owned);
    }
    return copy;
}

// Limits a resource to the range from 0 to its maximum on the same entity. With a maximum of 100,
// 130 becomes 100 and -5 becomes 0. Other variables, and resources without a MaxVariable, pass
// through unchanged.
TrovVariable VariablesService::ClampResource(Frame& f, EntityRef entity,
                                             AssetRef<VariableDef> variable,
                                             const TrovVariable& value) {
    const VariableDef* definition = f.FindAsset(variable);
    if (!definition || definition->SetBehavior != VariableSetBehavior::Resource ||
        !definition->MaxVariable) {
        return value;
    }
    return Clamp(value.GetFP(), 0, GetFloat(f, entity, definition->MaxVariable));
}

SetVarResult VariablesService::SetVariable(Frame& f, EntityRef entity,
                                           AssetRef<VariableDef> variable,
                                           const TrovVariable& value,
                                           bool forceSendVariableChangedEvent) {
    // Clamping comes before the comparison with the old value. A resource that is already at its
    // maximum of 100 and is set to 130 therefore counts as unchanged and sends no event.
    const TrovVariable clamped = ClampResource(f, entity, variable, value);
    const EntityRef variableEntity = Find(f, entity, variable);
    if (!variableEntity) {
        // The check is needed only here, because a variable can be found only through the registry
        // of its entity.
        if (!CanHold(f, entity, variable)) return SetVarResult::Ignored;
        AddVariable(f, entity, variable, clamped);
        return SetVarResult::Added;
    }
    auto& component = f.Get<VariableComponent>(variableEntity);
    // While a stack entry covers the value, a change underneath isn't visible to readers, so it is
    // stored without notifying listeners.
    const bool isHidden = f.Exists(component.StackHead);
    const TrovVariable old = component.Value;
    if (old == clamped) {
        if (forceSendVariableChangedEvent && !isHidden) {
            // A forced event carries the same value as old and new.
            SendVariableChangedEvents(f, entity, variable, clamped, clamped);
        }
        return SetVarResult::Ignored;
    }
    // The new value is claimed or copied before the old array is destroyed. An array nested in the
    // old one has an owner, so it is copied while its source still exists.
    const TrovVariable stored = HandlePointerVariables(f, variableEntity, clamped);
    component.Value = stored;
    if (old.Type == VariableType::ArrayPtr) f.Destroy(old.GetPointer().ContainerEntity);
    if (!isHidden) SendVariableChangedEvents(f, entity, variable, old, stored);
    return SetVarResult::Changed;
}

EntityRef VariablesService::AddVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                                        const TrovVariable& value) {
    const VariableDef* definition = f.FindAsset(variable);
    // Checked before the entity is created, so a failed call leaves nothing behind.
    if (!definition) {
        throw base::InvalidOperationError("No definition of variable " + variable.ToString());
    }
    const EntityRef variableEntity = EntityUtils::Create(f);
    const TrovVariable owned = HandlePointerVariables(f, variableEntity, value);
    // Only these variables get the component that SetVariableBase and ModifyVariable need. A None
    // value is accepted too and supplies the base through GetFP.
    if (definition->SetBehavior == VariableSetBehavior::ModifyBase) {
        if (owned.Type != VariableType::FP && owned.Type != VariableType::None) {
            throw base::InvalidOperationError(
                "value.Type == VariableType.FP || value.Type == VariableType.None");
        }
        f.Set(variableEntity, VariableModificationsComponent{.BaseValue = owned.GetFP()});
    }
    // Ties the lifetime of the variable to its entity. ChangeStackValue and RemoveStack also read
    // this owner to learn the scope for their events.
    f.Set(variableEntity, ChildComponent{.Owner = entity});
    f.Set(variableEntity, VariableComponent{.Value = owned, .Variable = variable});
    // Registered before the event is sent, so a listener that reads the variable already finds the
    // new value.
    f.Resolve(f.Add<VariableRegistryComponent>(entity).Variables).Set(variable, variableEntity);
    // Going from no variable to None isn't reported as a change.
    if (owned.Type != VariableType::None) {
        SendVariableChangedEvents(f, entity, variable, {}, owned);
    }
    return variableEntity;
}

// Needs a variable with the ModifyBase behaviour if it has already been added, because only those
// have a base value to read.
FP VariablesService::GetVariableBase(Frame& f, EntityRef entity, AssetRef<VariableDef> variable) {
    const EntityRef variableEntity = Find(f, entity, variable);
    if (variableEntity) return f.Get<VariableModificationsComponent>(variableEntity).BaseValue;
    // An existing entity that has no registry reports 0 whatever the default is. With a registry
    // that lacks this variable, the default is used instead.
    if (f.Exists(entity) && !f.Has<VariableRegistryComponent>(entity)) return 0;
    return GetDefault(f, variable).GetFP();
}

SetVarResult VariablesService::SetVariableBase(Frame& f, EntityRef entity,
                                               AssetRef<VariableDef> variable, FP value) {
    const EntityRef variableEntity = Find(f, entity, variable);
    if (!variableEntity) {
        if (!CanHold(f, entity, variable)) return SetVarResult::Ignored;
        AddVariable(f, entity, variable, value);
        return SetVarResult::Added;
    }
    FP& base = f.Get<VariableModificationsComponent>(variableEntity).BaseValue;
    if (base == value) return SetVarResult::Ignored;
    base = value;
    Recalculate(f, entity, variableEntity);
    return SetVarResult::Changed;
}

void VariablesService::ModifyVariable(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                                      FP additive, FP multiplicative) {
    // Stricter than SetVariable, which logs a missing entity and ignores the call.
    if (!f.Exists(entity)) {
        throw base::InvalidOperationError(
            base::CompositeFormat("Cannot modify variable {0} with entity that doesn't exist {1}",
                                  variable.ToString(), base::TextOf(entity)));
    }
    // A variable that hasn't been added yet starts from its default, so the modifiers apply to
    // that as the base.
    const EntityRef variableEntity = FindOrAddDefault(f, entity, variable);
    auto* modifications = f.TryGet<VariableModificationsComponent>(variableEntity);
    if (!modifications) {
        throw base::InvalidOperationError(base::CompositeFormat(
            "Tried to modify variable {0} with no VariableModificationsComponent. Check "
            "SetBehaviour is correct.",
            variable.ToString()));
    }
    // Modifiers accumulate over calls and aren't tracked by source. To take one back, the caller
    // passes the same amounts with the opposite sign.
    modifications->AdditiveModifier += additive;
    modifications->MultiplicativeModifier += multiplicative;
    Recalculate(f, entity, variableEntity);
}

EntityRef VariablesService::FindOrAddDefault(Frame& f, EntityRef entity,
                                             AssetRef<VariableDef> variable) {
    const EntityRef variableEntity = Find(f, entity, variable);
    return variableEntity ? variableEntity
                          : AddVariable(f, entity, variable, GetDefault(f, variable));
}

// Rebuilds the value from the base and the modifiers and uses the current value only to detect a
// change.
void VariablesService::Recalculate(Frame& f, EntityRef entity, EntityRef variableEntity) {
    const auto& modifications = f.Get<VariableModificationsComponent>(variableEntity);
    auto& component = f.Get<VariableComponent>(variableEntity);
    const TrovVariable old = component.Value;
    // Multiplicative modifiers are summed before they are applied and so don't compound. With a
    // base of 100, multipliers of 0.2 and 0.3 and an additive 10, the result is 10 + 100 * 1.5 =
    // 160.
    const TrovVariable value = modifications.AdditiveModifier +
                               modifications.BaseValue * (1 + modifications.MultiplicativeModifier);
    if (value == old) return;
    component.Value = value;
    SendVariableChangedEvents(f, entity, component.Variable, old, value);
}

// Inserts an entry into the stack, which is sorted by ascending priority from the head. Because
// readers see the head, the smallest number wins, and among equal numbers the newest entry does.
// The returned entity is what ChangeStackValue and RemoveStack expect.
EntityRef VariablesService::AddStack(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                                     const TrovVariable& value, int32_t priority) {
    const EntityRef variableEntity = FindOrAddDefault(f, entity, variable);
    EntityRef before;
    EntityRef after = f.Get<VariableComponent>(variableEntity).StackHead;
    while (const auto* node = f.TryGet<StackVariableComponent>(after)) {
        // Stops at the first entry with an equal or larger number. With entries 1 and 5, a new 3
        // passes the 1 and goes in before the 5, while a new 1 becomes the head.
        if (node->Priority >= priority) break;
        before = after;
        after = node->Next;
    }
    const EntityRef stackEntity = EntityUtils::Create(f);
    const TrovVariable owned = HandlePointerVariables(f, stackEntity, value);
    f.Set(stackEntity, StackVariableComponent{.Value = owned,
                                              .Priority = priority,
                                              .Next = after,
                                              .Prev = before,
                                              .VariableEntity = variableEntity});
    // The entries belong to the variable, so they go away together with it.
    f.Set(stackEntity, ChildComponent{.Owner = variableEntity});
    // There is no following entry when the new one is the last, and then there is no back link to
    // set.
    if (auto* node = f.TryGet<StackVariableComponent>(after)) node->Prev = stackEntity;
    // An entry behind the head doesn't change what readers see, so no event is sent.
    if (before) {
        f.Get<StackVariableComponent>(before).Next = stackEntity;
        return stackEntity;
    }
    auto& component = f.Get<VariableComponent>(variableEntity);
    component.StackHead = stackEntity;
    const TrovVariable unstacked = component.Value;
    if (value != unstacked) SendVariableChangedEvents(f, entity, variable, unstacked, owned);
    return stackEntity;
}

// Replaces the value of an entry without moving it in the stack. Listeners are told only if the
// entry is the head, since otherwise another value covers it.
void VariablesService::ChangeStackValue(Frame& f, EntityRef stackEntity,
                                        const TrovVariable& value) {
    auto& node = f.Get<StackVariableComponent>(stackEntity);
    const TrovVariable old = node.Value;
    if (old == value) return;
    const TrovVariable owned = HandlePointerVariables(f, stackEntity, value);
    node.Value = owned;
    const EntityRef variableEntity = node.VariableEntity;
    const auto* component = f.TryGet<VariableComponent>(variableEntity);
    if (!component || component->StackHead != stackEntity) return;
    SendVariableChangedEvents(f, f.Get<ChildComponent>(variableEntity).Owner, component->Variable,
                              old, owned);
}

// Unlinks the entry first and then sends the event, so listeners that read the variable already
// see the value that was underneath.
void VariablesService::RemoveStack(Frame& f, EntityRef stackEntity) {
    // A copy, so the old links and value remain at hand while the neighbours are changed and the
    // listeners run.
    const StackVariableComponent node = f.Get<StackVariableComponent>(stackEntity);
    if (auto* previous = f.TryGet<StackVariableComponent>(node.Prev)) previous->Next = node.Next;
    auto* next = f.TryGet<StackVariableComponent>(node.Next);
    if (next) next->Prev = node.Prev;
    auto* component = f.TryGet<VariableComponent>(node.VariableEntity);
    if (component && component->StackHead == stackEntity) {
        component->StackHead = node.Next;
        // What appears is the next entry, or the variable's own value if this was the last one. If
        // it equals the removed value, readers notice no difference and no event is sent.
        const TrovVariable visible = next ? next->Value : component->Value;
        if (visible != node.Value) {
            SendVariableChangedEvents(f, f.Get<ChildComponent>(node.VariableEntity).Owner,
                                      component->Variable, node.Value, visible);
        }
    }
    // Destroyed last, so an array held by the removed value still exists while the listeners run.
    f.Destroy(stackEntity);
}

EntityRef VariablesService::AddListener(Frame& f, EntityRef entity, AssetRef<VariableDef> variable,
                                        AssetRef<VariableListener> listener) {
    const EntityRef listenerEntity = EntityUtils::Create(f);
    const VariableListenerComponent component{
        .VariableScope = entity, .Variable = variable, .CallbackID = listener};
    f.Set(listenerEntity, component);
    // Entered into the index at once, so the listener hears of changes later in this tick without
    // waiting for the next FindListeners.
    _listeners.Insert(KeyOf(component), listenerEntity);
    return listenerEntity;
}

// The index is a member of this service and not a component, so it has to be filled from the
// listener components. That is also why VariablesSystem resets it on a rollback.
void VariablesService::FindListeners(const Frame& f) {
    _listeners.Collect<VariableListenerComponent>(f, KeyOf);
}

void VariablesService::SendVariableChangedEvents(Frame& f, EntityRef scope,
                                                 AssetRef<VariableDef> variable,
                                                 const TrovVariable& oldValue,
                                                 const TrovVariable& newValue) {
    _listeners.ForEach({scope, variable.Id.Value}, [&](EntityRef listenerEntity) {
        const auto* component = f.TryGet<VariableListenerComponent>(listenerEntity);
        const auto* child = f.TryGet<ChildComponent>(listenerEntity);
        // The index can be out of date: since it was filled, a listener may have been removed or
        // its owner destroyed. A listener without a ChildComponent has no owner to check and is
        // still called.
        if (!component || (child && !f.Exists(child->Owner))) return;
        if (const VariableListener* listener = f.FindAsset(component->CallbackID)) {
            listener->OnVariableChanged(f, component->VariableScope, listenerEntity,
                                        component->Variable, oldValue, newValue);
        }
    });
    // Resources raise a frame event in addition to the callbacks, whether or not there are any
    // listeners.
    const VariableDef* definition = f.FindAsset(variable);
    if (!definition || definition->SetBehavior != VariableSetBehavior::Resource) return;
    // Event may return null, in which case there is nothing to fill in.
    if (auto* event = f.Event<EventResourceChanged>()) {
        event->Entity = scope;
        event->Variable = variable;
        event->Value = newValue.GetFP();
        event->PreviousValue = oldValue.GetFP();
    }
}

}  // namespace simulation
