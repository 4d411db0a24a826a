/*
 * Keeps the lookup tables for shown entities and leads each entity through joining and leaving the
 * fight. Registration initializes the entity, enters it in the tables, announces it and then hands
 * it to its team; unregistering takes it out of the team first and out of the tables last.
 * Subscribers and hooks can thus look it up during both.
 */
#include "fight/visuals/VisualEntityManager.h"

#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualTeamManager.h"

namespace fight {
namespace {

/// Returns the team that the entity belongs to, or null for a team.
VisualTeam* TeamOf(const engine::Node& root, const VisualEntityBase& entity) {
    const auto* const teams = root.GetComponent<VisualTeamManager>();
    // A team isn't a member of itself, so it gets null like an entity without a team.
    if (!teams || !entity.TeamEntityRef() || dynamic_cast<const VisualTeam*>(&entity)) {
        return nullptr;
    }
    return teams->GetVisualTeamById(entity.TeamID());
}

}  // namespace

void VisualEntityManager::RegisterEntity(const Frames& frames, VisualEntityBase& entity) {
    if (GetVisualEntity(entity.EntityRef())) {
        engine::Log::Warning("Trying to register entity twice: " + entity.EntityName());
        return;
    }
    // `Init` reads the team reference that `TeamOf` needs below.
    entity.Init(frames);
    _entitiesDict[entity.EntityRef()] = &entity;
    _idToEntityRefs[entity.ID()] = entity.EntityRef();
    _entities.push_back(&entity);
    // `try_emplace` keeps the first singleton of a class. A second one is still registered by
    // reference and index.
    if (entity.IsSingleton() && !_singletons.try_emplace(typeid(entity), &entity).second) {
        engine::Log::Warning("Trying to register singleton of type type twice!! ");
    }
    _onSpawn.OnNext(&entity);
    if (VisualTeam* const team = TeamOf(SceneNode(), entity)) team->AddEntity(frames, entity);
}

void VisualEntityManager::UnregisterEntity(VisualEntityBase& entity) {
    // Compares objects, so a rejected duplicate can't remove the registered one. It also makes a
    // second call harmless.
    if (GetVisualEntity(entity.EntityRef()) != &entity) return;
    if (VisualTeam* const team = TeamOf(SceneNode(), entity)) team->RemoveEntity(entity);
    _onUnspawn.OnNext(&entity);
    entity.DeInit();
    if (FindSingleton(typeid(entity)) == &entity) _singletons.erase(typeid(entity));
    // The index may already belong to a newer entity.
    const auto id = _idToEntityRefs.find(entity.ID());
    // If index 7 has passed from version 1 to version 2, removing version 1 leaves the entry for
    // version 2 in place.
    if (id != _idToEntityRefs.end() && id->second == entity.EntityRef()) _idToEntityRefs.erase(id);
    _entitiesDict.erase(entity.EntityRef());
    std::erase(_entities, &entity);
}

VisualEntityBase* VisualEntityManager::GetVisualEntity(EntityRef entity) const {
    const auto found = _entitiesDict.find(entity);
    return found == _entitiesDict.end() ? nullptr : found->second;
}

VisualEntityBase* VisualEntityManager::GetVisualEntity(std::uint32_t id) const {
    const auto found = _idToEntityRefs.find(id);
    return found == _idToEntityRefs.end() ? nullptr : GetVisualEntity(found->second);
}

VisualEntityBase* VisualEntityManager::FindSingleton(std::type_index type) const {
    const auto found = _singletons.find(type);
    return found == _singletons.end() ? nullptr : found->second;
}

void VisualEntityManager::OnDestroy() {
    // Entities may look for each other in `DeInit`, so clear the maps afterward.
    const std::vector<VisualEntityBase*> entities = _entities;
    // Iterates over the copy, which stays valid if a subscriber or `DeInit` changes `_entities`.
    for (VisualEntityBase* const entity : entities) {
        _onUnspawn.OnNext(entity);
        entity->DeInit();
    }
    _entities.clear();
    _entitiesDict.clear();
    _idToEntityRefs.clear();
    _singletons.clear();
}

}  // namespace fight
