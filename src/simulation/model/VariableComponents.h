#pragma once

#include "simulation/model/Records.h"

/// Components of named variables.
namespace simulation {

/// The initial values of an entity's variables. On the entity that owns them.
struct VariableOwnerComponent {
    AssetRef<InitialVariables> InitialVariables;
    FIELDS(VariableOwnerComponent, InitialVariables)
};

struct VariableRegistryComponent {
    QDictionaryPtr<AssetRef<VariableDef>, EntityRef> Variables;
    static constexpr bool kAllocates = true;
    FIELDS(VariableRegistryComponent, Variables)
};

/// A variable, on its own entity.
struct VariableComponent {
    TrovVariable Value;
    AssetRef<VariableDef> Variable;
    EntityRef StackHead;
    FIELDS(VariableComponent, Value, Variable, StackHead)
};

/// A value that temporarily hides the variable's own value. All such values of a variable form a
/// linked list.
struct StackVariableComponent {
    TrovVariable Value;
    int32_t Priority{};
    EntityRef Next;
    EntityRef Prev;  // these two link the list
    EntityRef VariableEntity;
    FIELDS(StackVariableComponent, Value, Priority, Next, Prev, VariableEntity)
};

struct VariableModificationsComponent {
    FP BaseValue;
    FP AdditiveModifier;
    FP MultiplicativeModifier;
    FIELDS(VariableModificationsComponent, BaseValue, AdditiveModifier, MultiplicativeModifier)
};

/// The elements of a variable array.
struct VariableArrayComponent {
    QListPtr<TrovVariable> Variables;
    FIELDS(VariableArrayComponent, Variables)
};

struct VariableListenerComponent {
    EntityRef VariableScope;
    AssetRef<VariableDef> Variable;
    AssetRef<VariableListener> CallbackID;
    FIELDS(VariableListenerComponent, VariableScope, Variable, CallbackID)
};

struct StateNodeVariableListenerComponent {
    int32_t Id{};
    FIELDS(StateNodeVariableListenerComponent, Id)
};

/// Plays a curve that changes the speed of the game.
struct TimeModifierCurveComponent {
    AssetRef<FPCurve> Curve;
    EntityRef StackEntity;
    FP Time;
    FIELDS(TimeModifierCurveComponent, Curve, StackEntity, Time)
};

}  // namespace simulation
