#pragma once

#include <cstring>

#include "simulation/core/Assets.h"
#include "simulation/core/Types.h"
#include "simulation/model/Enums.h"

namespace simulation {

/// An array of values, stored on an entity of its own.
struct VariableArrayPtr {
    EntityRef ContainerEntity;
    FIELDS(VariableArrayPtr, ContainerEntity)

    /// Returns true if the pointer is set, even if the entity no longer exists.
    bool IsValid() const { return static_cast<bool>(ContainerEntity); }
    friend bool operator==(const VariableArrayPtr&, const VariableArrayPtr&) = default;
};

/// A valid but empty array that isn't stored on any entity.
inline constexpr VariableArrayPtr kNoElements{EntityRef{0, -1}};

/// A value together with its type. Named variables, script ports and message arguments all use it.
struct TrovVariable {
    VariableType Type{};
    uint32_t Bytes[6] = {};
    FIELDS(TrovVariable, Type, Bytes)

    constexpr TrovVariable() = default;
    TrovVariable(FP value) { Write(VariableType::FP, value); }
    TrovVariable(bool value) { Write(VariableType::Bool, QBoolean(value)); }
    TrovVariable(QBoolean value) { Write(VariableType::Bool, value); }
    TrovVariable(EntityRef value) { Write(VariableType::Entity_Ref, value); }
    TrovVariable(AssetGuid value) { Write(VariableType::Asset_Ref, value); }
    template <class T>
    TrovVariable(AssetRef<T> value) : TrovVariable(value.Id) {}
    TrovVariable(VariableArrayPtr value) { Write(VariableType::ArrayPtr, value); }
    TrovVariable(const FPVector3& value) { Write(VariableType::Vector, value); }

    // These functions interpret the bytes as the requested type, regardless of `Type`. If there is
    // no value, they return zero.
    FP GetFP() const { return Read<FP>(); }
    bool GetBool() const { return Read<QBoolean>(); }
    EntityRef GetEntity() const { return Read<EntityRef>(); }
    AssetGuid GetAsset() const { return Read<AssetGuid>(); }
    /// Returns a valid, empty array if there is no value.
    VariableArrayPtr GetPointer() const {
        return Type == VariableType::None ? kNoElements : Read<VariableArrayPtr>();
    }
    FPVector3 GetVector() const { return Read<FPVector3>(); }

    /// Compares types and values. Two arrays are equal only if they are the same one.
    friend bool operator==(const TrovVariable&, const TrovVariable&) = default;

private:
    template <class T>
    T Read() const {
        T value;
        std::memcpy(&value, Bytes, sizeof(T));
        return value;
    }
    template <class T>
    void Write(VariableType type, const T& value) {
        static_assert(sizeof(T) <= sizeof(Bytes));
        Type = type;
        std::memcpy(Bytes, &value, sizeof(T));
    }
};

}  // namespace simulation
