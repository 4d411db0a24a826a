#pragma once

#include <initializer_list>
#include <vector>

#include "simulation/core/Assets.h"
#include "simulation/core/Collections.h"
#include "simulation/core/Types.h"

namespace simulation {

class Frame;

/// A system that wants to know of components of type `C` derives from these. The value is in place
/// when it is told, with its collections.
template <class C>
struct IOnComponentAdded {
    virtual void OnAdded(Frame& f, EntityRef entity, C& component) = 0;
};
template <class C>
struct IOnComponentRemoved {
    virtual void OnRemoved(Frame& f, EntityRef entity, C& component) = 0;
};

/// The number of a component type; 0 while it stands in no table.
template <class C>
inline uint16_t ComponentNumber = 0;

/// What the frame knows of a component type. Collections that the component holds directly are
/// freed with it. One that declares `static constexpr bool kAllocates = true;` also gets them when
/// it is added.
struct ComponentInfo {
    const base::TypeInfo* Type;
    uint16_t* Number;
    uint32_t Size;  // 0 for a flag
    bool Allocates;
    void (*RaiseAdded)(Frame&, EntityRef, void*);
    void (*RaiseRemoved)(Frame&, EntityRef, void*);
    std::vector<uint32_t> Collections;  // where their handles stand
};

template <class C>
ComponentInfo Component();  // in Frame.h

/// All component types of a game. Their numbers are the same on every device: the framework's own
/// come first, then the list's.
class ComponentTable {
public:
    ComponentTable(std::initializer_list<ComponentInfo> components);

    int Count() const { return static_cast<int>(_components.size()); }
    const ComponentInfo& operator[](int number) const { return _components[number]; }
    /// Accepts the names of older content, with "Prototype" or "_Prototype" at the end. 0 if there
    /// is none.
    uint16_t Find(std::string_view name) const;
    uint16_t Find(const base::TypeInfo& type) const;
    /// Differs between builds whose frames can't be exchanged.
    uint64_t LayoutHash() const;

private:
    std::vector<ComponentInfo> _components;  // the first stands for "none"
};

/// Where an entity is. It looks along +z of its own.
struct Transform3D {
    FPVector3 Position;
    FPQuaternion Rotation;
    FIELDS(Transform3D, Position, Rotation)

    FPVector3 Forward() const { return Rotation * FPVector3{0, 0, 1}; }
};

class EntityView;

/// What the presentation shows for an entity.
struct View {
    AssetRef<EntityView> Current;
    FIELDS(View, Current)
};

}  // namespace simulation
