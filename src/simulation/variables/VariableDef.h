#pragma once

#include "simulation/core/BitStream.h"
#include "simulation/core/Frame.h"
#include "simulation/model/Strings.h"
#include "simulation/model/TrovVariable.h"

namespace simulation {

/// Whether a value counts as true; an error for an asset or a vector.
bool GetTruthyness(const Frame& f, const TrovVariable& value);
std::string ToString(const TrovVariable& value);

/// A value as content and commands carry it.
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

    /// An error for an array.
    TrovVariable Load() const;
};

struct SerializedTrovVariable : SerializedTrovVariableLeaf {
    std::vector<SerializedTrovVariableLeaf> ArrayValue;
    FIELDS_DERIVED(SerializedTrovVariable, SerializedTrovVariableLeaf, ArrayValue)

    using SerializedTrovVariableLeaf::SerializedTrovVariableLeaf;

    /// An array belongs to `dataOwner` if that is alive, else to nobody.
    TrovVariable Load(Frame& f, EntityRef dataOwner) const;
    /// An array goes at the end of the tick, unless it is copied first.
    TrovVariable LoadInvalidParent(Frame& f) const;
};

// The type, then only what that type has.
void Serialize(BitStream& stream, SerializedTrovVariable& value);
/// An error for writing an array.
void Serialize(BitStream& stream, TrovVariable& value);

/// What content says of a named variable.
class VariableDef : public SimString {
public:
    VariableSetBehavior SetBehavior{};
    VariableType Type{};
    SerializedTrovVariable Default;
    bool IsPersistent = false;
    AssetRef<VariableDef> MaxVariable;  // of a resource
    OBJECT_FIELDS(VariableDef, SimString, SetBehavior, Type, Default, IsPersistent, MaxVariable)
};

}  // namespace simulation
