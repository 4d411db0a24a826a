#pragma once

#include "simulation/core/BitStream.h"
#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// Returns whether a value counts as true. Throws for assets and vectors.
bool GetTruthyness(const Frame& f, const TrovVariable& value);
std::string ToString(const TrovVariable& value);

/// A value as it is stored in content and in commands.
struct SerializedTrovVariableLeaf {
    QBoolean BoolValue;
    simulation::VariableType VariableType{};
    FP FPValue;
    AssetRef<> AssetRefValue;
    FPVector3 VectorValue;
    FIELDS(SerializedTrovVariableLeaf, BoolValue, VariableType, FPValue, AssetRefValue, VectorValue)

    SerializedTrovVariableLeaf() = default;
    SerializedTrovVariableLeaf(FP value)
        : VariableType(simulation::VariableType::FP), FPValue(value) {}
    SerializedTrovVariableLeaf(bool value)
        : BoolValue(value), VariableType(simulation::VariableType::Bool) {}
    template <class T>
    SerializedTrovVariableLeaf(AssetRef<T> value)
        : VariableType(simulation::VariableType::Asset_Ref), AssetRefValue(value) {}
    SerializedTrovVariableLeaf(const FPVector3& value)
        : VariableType(simulation::VariableType::Vector), VectorValue(value) {}

    /// Throws if the value is an array.
    TrovVariable Load() const;
};

struct SerializedTrovVariable : SerializedTrovVariableLeaf {
    std::vector<SerializedTrovVariableLeaf> ArrayValue;
    FIELDS_DERIVED(SerializedTrovVariable, SerializedTrovVariableLeaf, ArrayValue)

    using SerializedTrovVariableLeaf::SerializedTrovVariableLeaf;

    /// Creates the value. An array belongs to `dataOwner`, or has no owner if that entity doesn't
    /// exist.
    TrovVariable Load(Frame& f, EntityRef dataOwner) const;
    /// Creates the value. An array is destroyed at the end of the tick unless it is stored in a
    /// variable.
    TrovVariable LoadInvalidParent(Frame& f) const;
};

// These functions write or read the type, followed only by the data that the type needs.
void Serialize(BitStream& stream, SerializedTrovVariable& value);
/// Throws if the value is an array.
void Serialize(BitStream& stream, TrovVariable& value);

/// The definition of a named variable.
class VariableDef : public SimString {
public:
    VariableSetBehavior SetBehavior{};
    VariableType Type{};
    SerializedTrovVariable Default;
    bool IsPersistent = false;
    AssetRef<VariableDef> MaxVariable;  // for resources
    OBJECT_FIELDS(VariableDef, SimString, SetBehavior, Type, Default, IsPersistent, MaxVariable)
};

}  // namespace simulation
