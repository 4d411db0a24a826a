#pragma once

#include "base/Fields.h"
#include "engine/core/Object.h"
#include "engine/math/Math.h"

/// Makes the engine's own types usable as fields of components and data assets. Vectors and colors
/// are stored as lists of numbers, a `Ref` as a reference that loading and cloning resolve.
namespace base {

template <>
struct TypeInfoOf<engine::Vector2> : FixedListInfo<engine::Vector2, float> {};
template <>
struct TypeInfoOf<engine::Vector3> : FixedListInfo<engine::Vector3, float> {};
template <>
struct TypeInfoOf<engine::Vector4> : FixedListInfo<engine::Vector4, float> {};
template <>
struct TypeInfoOf<engine::Quaternion> : FixedListInfo<engine::Quaternion, float> {};
template <>
struct TypeInfoOf<engine::Color> : FixedListInfo<engine::Color, float> {};
template <>
struct TypeInfoOf<engine::Rect> : FixedListInfo<engine::Rect, float> {};

}  // namespace base

namespace engine {

class Component;
class Node;

/// Type information of a `Ref` field. Its text form is the name of the referenced object.
struct RefInfo : base::TypeInfo {
    Object* (*Get)(const void* ref);
    /// Returns false if the object is of the wrong class.
    bool (*Set)(void* ref, Object* target);
    bool PointsIntoScene;  ///< true for nodes and components, false for assets

    /// Returns null if the type isn't a `Ref`.
    static const RefInfo* Of(const base::TypeInfo& type) {
        return type.Name == ClassName ? static_cast<const RefInfo*>(&type) : nullptr;
    }
    static constexpr char ClassName[] = "Ref";
};

}  // namespace engine

template <class T>
struct base::TypeInfoOf<engine::Ref<T>> {
    using Ref = engine::Ref<T>;
    static engine::Object* Get(const void* ref) {
        return const_cast<engine::Object*>(
            dynamic_cast<const engine::Object*>(static_cast<const Ref*>(ref)->Get()));
    }
    static constexpr engine::RefInfo Value{
        {.Kind = TypeInfo::Kinds::Text,
         .Size = sizeof(Ref),
         .Name = engine::RefInfo::ClassName,
         .GetText =
             [](const void* ref) {
                 const engine::Object* target = Get(ref);
                 return target ? target->Name() : std::string();
             },
         // A name alone doesn't identify an object.
         .SetText = [](void*, std::string_view) { return false; }},
        Get,
        [](void* ref, engine::Object* target) {
            T* typed = dynamic_cast<T*>(target);
            *static_cast<Ref*>(ref) = typed;
            return typed || !target;
        },
        std::is_same_v<std::remove_const_t<T>, engine::Node> ||
            std::is_base_of_v<engine::Component, T> || !std::is_base_of_v<engine::Object, T>};
};
