#pragma once

#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/Observable.h"
#include "fight/visuals/VisualEntityBase.h"

namespace fight {

/// All that is shown of the fight's entities, by entity, index and class. It stands beside
/// `GameBehaviour` and owns none of them.
class VisualEntityManager final : public engine::Component {
public:
    OBJECT_FIELDS(VisualEntityManager, Component)

    /// Readies the entity and adds it to its team. A second one for the same entity is refused.
    void RegisterEntity(const Frames& frames, VisualEntityBase& entity);
    /// Does nothing for one that isn't registered.
    void UnregisterEntity(VisualEntityBase& entity);

    // Null where there is none, or it is of another class.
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
    /// The entity that is of this very class.
    template <class T>
    T* GetSingletonVisualEntity() const {
        return static_cast<T*>(FindSingleton(typeid(T)));
    }
    /// All entities in the order in which they came.
    const std::vector<VisualEntityBase*>& Entities() const { return _entities; }

    /// One that is about to join its team, and one that has left it.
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
