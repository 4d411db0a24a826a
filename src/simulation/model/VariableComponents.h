#pragma once

#include "simulation/model/Records.h"

/// Components of named variables.
namespace simulation {

/// An entity that owns variables, with its initial values.
struct VariableOwnerComponent {
    AssetRef<InitialVariables> InitialVariables;
    FIELDS(VariableOwnerComponent, InitialVariables)
};

struct VariableRegistryComponent {
    QDictionaryPtr<AssetRef<VariableDef>, EntityRef> Variables;
    static constexpr bool kAllocates = true;
    FIELDS(VariableRegistryComponent, Variables)
};

/// One variable, on its own entity.
struct VariableComponent {
    TrovVariable Value;
    AssetRef<VariableDef> Variable;
    EntityRef StackHead;
    FIELDS(VariableComponent, Value, Variable, StackHead)
};

/// One stacked override of a variable.
struct StackVariableComponent {
    TrovVariable Value;
    int32_t Priority{};
    EntityRef Next;
    EntityRef Prev;  // neighbours in the stack
    EntityRef VariableEntity;
    FIELDS(StackVariableComponent, Value, Priority, Next, Prev, VariableEntity)
};

struct VariableModificationsComponent {
    FP BaseValue;
    FP AdditiveModifier;
    FP MultiplicativeModifier;
    FIELDS(VariableModificationsComponent, BaseValue, AdditiveModifier, MultiplicativeModifier)
};

/// The storage of one variable array.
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

/// Drives `TimeModifier`.
struct TimeModifierCurveComponent {
    AssetRef<FPCurve> Curve;
    EntityRef StackEntity;
    FP Time;
    FIELDS(TimeModifierCurveComponent, Curve, StackEntity, Time)
};

}  // namespace simulation
