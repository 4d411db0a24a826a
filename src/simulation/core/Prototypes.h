#pragma once

#include <span>
#include <vector>

#include "simulation/core/Assets.h"
#include "simulation/core/Components.h"

namespace simulation {

/// The authored value of a component, or of an element of a component's collection. Entities are
/// given by their index in the set of entities that is created together, and collections by their
/// elements.
class RecordPrototype {
public:
    RecordPrototype() = default;
    RecordPrototype(const base::TypeInfo& type, const nlohmann::ordered_json& json,
                    const AssetDatabase& assets);
    template <class C>
    explicit RecordPrototype(const C& value)
        : _type(base::TypeOf<C>),
          _bytes(reinterpret_cast<const char*>(&value),
                 reinterpret_cast<const char*>(&value) + (std::is_empty_v<C> ? 0 : sizeof(C))) {}

    const base::TypeInfo& Type() const { return *_type; }
    /// Creates the record's collections in the heap and returns the record's bytes. References to
    /// entities that aren't in `entities` become null.
    std::vector<char> Materialize(FrameHeap& heap, std::span<const EntityRef> entities) const;
    void AddReferences(std::vector<AssetGuid>& references) const;

private:
    struct Link {
        uint32_t Offset;
        const base::TypeInfo* Type;
        int32_t Entity = -1;
        std::vector<RecordPrototype> Elements = {};
    };

    const base::TypeInfo* _type = nullptr;
    std::vector<char> _bytes;
    std::vector<Link> _links;
};

/// The components that an entity starts with. In content, they look like this:
///
///     "Components": {"PetComponent": {"Owner": 0}}
struct ComponentPrototypes {
    std::vector<RecordPrototype> Items;
    FIELDS(ComponentPrototypes)

    void Read(const nlohmann::ordered_json& json, const AssetDatabase& assets);
};

class EntityPrototype : public AssetObject {
public:
    /// In content, another prototype, whose components this one has, too, unless it has its own of
    /// the same type. Null once loaded.
    AssetRef<EntityPrototype> Base;
    ComponentPrototypes Components;
    OBJECT_FIELDS(EntityPrototype, AssetObject, Base, Components)

    void Loaded(AssetDatabase& assets) override;

    /// Adds a component to a prototype that is created by code.
    template <class C>
    EntityPrototype& Add(const C& component) {
        Components.Items.emplace_back(component);
        return *this;
    }
};

/// An arena or scene: the entities that it starts with, and the game's own description of it.
class Map : public AssetObject {
public:
    std::vector<ComponentPrototypes> Entities;
    AssetRef<> UserAsset;
    OBJECT_FIELDS(Map, AssetObject, Entities, UserAsset)
};

/// Adds the components to the entities. All components are in place before the systems are notified
/// of the first one.
void AddPrototypes(Frame& f, std::span<const EntityRef> entities,
                   std::span<const ComponentPrototypes> prototypes);

}  // namespace simulation
