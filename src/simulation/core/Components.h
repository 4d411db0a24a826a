#pragma once

#include <initializer_list>
#include <vector>

#include "simulation/core/Assets.h"
#include "simulation/core/Collections.h"
#include "simulation/core/Types.h"

namespace simulation {

class Frame;

/// Implemented by systems that react when a component of type `C` is added or removed. During the
/// call, the component and its collections can be accessed.
template <class C>
struct IOnComponentAdded {
    virtual void OnAdded(Frame& f, EntityRef entity, C& component) = 0;
};
template <class C>
struct IOnComponentRemoved {
    virtual void OnRemoved(Frame& f, EntityRef entity, C& component) = 0;
};

/// The number of a component type; 0 if no `ComponentTable` contains the type.
template <class C>
inline uint16_t ComponentNumber = 0;

/// Describes a component type to the frame. Collections whose handles are direct fields of the
/// component are freed with it. They are also allocated when it is added if the component declares:
///
///     static constexpr bool kAllocates = true;
struct ComponentInfo {
    const base::TypeInfo* Type;
    uint16_t* Number;
    uint32_t Size;  // 0 if the component has no fields
    bool Allocates;
    void (*RaiseAdded)(Frame&, EntityRef, void*);
    void (*RaiseRemoved)(Frame&, EntityRef, void*);
    std::vector<uint32_t> Collections;  // offsets of the collection handles
};

template <class C>
ComponentInfo Component();  // defined in System.h

/// All component types of a game. Their numbers are the same on every device: the framework's own
/// types come first, followed by those of the list.
class ComponentTable {
public:
    ComponentTable(std::initializer_list<ComponentInfo> components);

    int Count() const { return static_cast<int>(_components.size()); }
    const ComponentInfo& operator[](int number) const { return _components[number]; }
    /// Returns the number of the component, or 0 if there is none of that name. Also accepts the
    /// names used by older content, which end in "Prototype" or "_Prototype".
    uint16_t Find(std::string_view name) const;
    uint16_t Find(const base::TypeInfo& type) const;
    /// Returns a hash that differs between builds whose frames can't be exchanged.
    uint64_t LayoutHash() const;

private:
    std::vector<ComponentInfo> _components;  // index 0 means "none"
};

/// The position and rotation of an entity. Its own +z axis points forward.
struct Transform3D {
    FPVector3 Position;
    FPQuaternion Rotation;
    FIELDS(Transform3D, Position, Rotation)

    FPVector3 Forward() const { return Rotation * FPVector3{0, 0, 1}; }
};

class EntityView;

/// Selects what the presentation shows for an entity.
struct View {
    AssetRef<EntityView> Current;
    FIELDS(View, Current)
};

}  // namespace simulation
