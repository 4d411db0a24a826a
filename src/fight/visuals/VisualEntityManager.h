#pragma once

#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Observable.h"
#include "fight/visuals/VisualEntityBase.h"

namespace fight {

/// The registry of all entities that are shown in the fight, by entity, index and class. It belongs
/// to the node of `GameBehaviour` and doesn't own the entities.
class VisualEntityManager final : public engine::Component {
public:
    OBJECT_FIELDS(VisualEntityManager, Component)

    /// Initializes the entity and adds it to its team. If the same entity is already registered,
    /// logs a warning and does nothing.
    void RegisterEntity(const Frames& frames, VisualEntityBase& entity);
    /// Does nothing if the entity isn't registered.
    void UnregisterEntity(VisualEntityBase& entity);

    // These return null if there is no such entity or it is of another class.
    VisualEntityBase* GetVisualEntity(EntityRef entity) const;
    VisualEntityBase* GetVisualEntity(std::uint32_t id) const;
    template <class T>
    T* GetVisualEntity(EntityRef entity) const {
        return dynamic_cast<T*>(GetVisualEntity(entity));
    }
    template <class T>
    T* GetVisualEntity(std::uint32_t id) const {
        return dynamic_cast<T*>(GetVisualEntity(id));
    }
    /// Returns the singleton whose class is exactly `T`, or null if there is none.
    template <class T>
    T* GetSingletonVisualEntity() const {
        return static_cast<T*>(FindSingleton(typeid(T)));
    }
    /// Returns all entities in the order of their registration.
    const std::vector<VisualEntityBase*>& Entities() const { return _entities; }

    /// Raised when an entity is about to join its team, and when it has left the team.
    const base::Observable<VisualEntityBase*>& OnSpawn() const { return _onSpawn; }
    const base::Observable<VisualEntityBase*>& OnUnspawn() const { return _onUnspawn; }

    void OnDestroy() override;

private:
    VisualEntityBase* FindSingleton(std::type_index type) const;

    struct HashOfRef {
        size_t operator()(EntityRef entity) const {
            return static_cast<size_t>(entity.Index) * 1953897 ^
                   static_cast<size_t>(entity.Version);
        }
    };
    std::vector<VisualEntityBase*> _entities;
    std::unordered_map<EntityRef, VisualEntityBase*, HashOfRef> _entitiesDict;
    std::unordered_map<std::uint32_t, EntityRef> _idToEntityRefs;
    std::unordered_map<std::type_index, VisualEntityBase*> _singletons;
    base::Subject<VisualEntityBase*> _onSpawn, _onUnspawn;
};

}  // namespace fight
