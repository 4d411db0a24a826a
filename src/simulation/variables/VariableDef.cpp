/*
 * Converts variable values between the live form in a frame, the stored form used by content and
 * commands, and the data of a stream. Loading a stored array creates an entity, so the caller
 * chooses the load function by who is to own it. The Serialize functions use the same code for
 * reading and writing: the type goes first and decides which payload follows. A type that a
 * conversion can't handle ends in an exception, except in ToString, which falls back to a fixed
 * text.
 */
#include "simulation/variables/VariableDef.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "simulation/variables/VariableArray.h"

namespace simulation {

bool GetTruthyness(const Frame& f, const TrovVariable& value) {
    switch (value.Type) {
        case VariableType::None:
            return false;
        case VariableType::FP:
            // Negative numbers count as true as well, for example -0.5.
            return value.GetFP() != 0;
        case VariableType::Bool:
            return value.GetBool();
        case VariableType::Entity_Ref:
            // A reference is true only while its entity exists, so it turns false once the entity
            // is destroyed.
            return f.Exists(value.GetEntity());
        case VariableType::ArrayPtr:
            // A missing array resolves to an empty list and so counts as false.
            return !VariableArray::Resolve(f, value.GetPointer()).IsEmpty();
        case VariableType::Asset_Ref:
            throw base::InvalidOperationError(
                "Attempted to convert TrovVariable of type AssetRef to bool");
        case VariableType::Vector:
            throw base::InvalidOperationError(
                "Attempted to convert TrovVariable of type Vector to bool");
    }
    // Reached only if Type holds a value outside the cases above, since each of them returns or
    // throws.
    throw base::InvalidOperationError(
        base::CompositeFormat("Invalid TrovVariable.Type ({0})", static_cast<int>(value.Type)));
}

std::string ToString(const TrovVariable& value) {
    switch (value.Type) {
        case VariableType::None:
            break;
        case VariableType::FP:
            return "[FP: " + value.GetFP().ToString() + "]";
        case VariableType::Bool:
            return value.GetBool() ? "[bool: True]" : "[bool: False]";
        case VariableType::Entity_Ref:
            return "[EntityRef: " + base::TextOf(value.GetEntity()) + "]";
        case VariableType::Asset_Ref:
            return "[AssetRef: " + value.GetAsset().ToString() + "]";
        case VariableType::ArrayPtr:
            return "[ArrayPtr: " + base::TextOf(value.GetPointer().ContainerEntity) + "]";
        case VariableType::Vector:
            return "[Vec: " + base::TextOf(value.GetVector()) + "]";
    }
    return "[default: No Value]";
}

TrovVariable SerializedTrovVariableLeaf::Load() const {
    switch (VariableType) {
        case VariableType::None:
            return {};
        case VariableType::FP:
            return FPValue;
        case VariableType::Bool:
            return BoolValue;
        case VariableType::Entity_Ref:
            return EntityRef();  // content can't refer to the entities of a frame
        case VariableType::Asset_Ref:
            return AssetRefValue;
        case VariableType::Vector:
            return VectorValue;
        case VariableType::ArrayPtr:
            break;
    }
    throw base::InvalidOperationError(base::CompositeFormat(
        "Can't load a value of variable type {0}", static_cast<int>(VariableType)));
}

// Loads arrays one level deep: the elements are leaves, and a leaf of array type throws in its own
// Load.
TrovVariable SerializedTrovVariable::Load(Frame& f, EntityRef dataOwner) const {
    if (VariableType != VariableType::ArrayPtr) return SerializedTrovVariableLeaf::Load();
    const VariableArrayPtr array = f.Exists(dataOwner) ? VariableArray::Create(f, dataOwner)
                                                       : VariableArray::CreateUnparented(f);
    for (const auto& leaf : ArrayValue) VariableArray::Resolve(f, array).Add(leaf.Load());
    return array;
}

TrovVariable SerializedTrovVariable::LoadInvalidParent(Frame& f) const {
    // The null owner makes Load choose CreateUnparented. SetOwner then adds a ChildComponent with
    // a null owner, which makes the array temporary and still lets HandlePointerVariables claim
    // it.
    const TrovVariable value = Load(f, {});
    if (value.Type == VariableType::ArrayPtr) {
        VariableArray::SetOwner(f, value.GetPointer(), {});
    }
    return value;
}

namespace {

void SerializeLeaf(BitStream& stream, SerializedTrovVariableLeaf& value) {
    switch (value.VariableType) {
        case VariableType::FP:
            return stream.Serialize(value.FPValue);
        case VariableType::Bool:
            return stream.Serialize(value.BoolValue);
        case VariableType::Asset_Ref:
            return stream.Serialize(value.AssetRefValue);
        case VariableType::Vector:
            return stream.Serialize(value.VectorValue);
        case VariableType::None:
        // These types have no payload in the stream, so an entity reference loses its target and
        // loads as null.
        case VariableType::Entity_Ref:
            return;
        case VariableType::ArrayPtr:
            break;
    }
    throw base::FormatError("A variable has a type that can't be serialized");
}

}  // namespace

void Serialize(BitStream& stream, SerializedTrovVariable& value) {
    stream.Serialize(value.VariableType);
    // When reading, the type has just been replaced by the one from the stream, so this test
    // follows the incoming data.
    if (value.VariableType != VariableType::ArrayPtr) return SerializeLeaf(stream, value);
    auto count = static_cast<int32_t>(value.ArrayValue.size());
    stream.SerializeCount(count, 32);
    // This changes nothing when writing. When reading, it makes room for the leaves that the loop
    // then fills.
    value.ArrayValue.resize(count);
    for (auto& leaf : value.ArrayValue) {
        stream.Serialize(leaf.VariableType);
        SerializeLeaf(stream, leaf);
    }
}

void Serialize(BitStream& stream, TrovVariable& value) {
    if (stream.IsWriting() && value.Type == VariableType::ArrayPtr) {
        // Refused before anything is written, so the stream isn't left with a type that has no
        // payload.
        throw base::InvalidOperationError("Not supported");
    }
    // The type is read into a local copy, so `value` stays as it was until `as` or the None case
    // assigns the new type and payload together.
    VariableType type = value.Type;
    stream.Serialize(type);
    const auto as = [&]<class T>(T payload) {
        stream.Serialize(payload);
        value = payload;
    };
    switch (type) {
        case VariableType::None:
            value = {};
            return;
        case VariableType::FP:
            return as(value.GetFP());
        case VariableType::Bool:
            return as(QBoolean(value.GetBool()));
        case VariableType::Entity_Ref:
            return as(value.GetEntity());
        case VariableType::Asset_Ref:
            return as(value.GetAsset());
        case VariableType::Vector:
            return as(value.GetVector());
        case VariableType::ArrayPtr:
            break;
    }
    throw base::FormatError("A variable has a type that can't be serialized");
}

}  // namespace simulation
