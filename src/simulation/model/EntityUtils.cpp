/*
 * Routes every overload to the one that takes a prototype pointer, so the limit is checked in one
 * place. The check needs the new index and therefore runs after creation: when it throws, the
 * frame has already created the entity.
 */
#include "simulation/model/EntityUtils.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"

namespace simulation::EntityUtils {

void ValidateEntityCount(EntityRef entity) {
    // The limit itself is allowed: index 6140 passes and 6141 throws.
    if (entity.Index <= kMaxIndex) return;
    throw base::InvalidOperationError(
        base::CompositeFormat("Exceeded max entity capacity, created entity with ID {0} (>{1})",
                              entity.Index, kMaxIndex));
}

// The cast picks the pointer overload, with null standing for no prototype.
EntityRef Create(Frame& f) { return Create(f, static_cast<const EntityPrototype*>(nullptr)); }

EntityRef Create(Frame& f, const EntityPrototype* prototype) {
    const EntityRef entity = f.Create(prototype);
    ValidateEntityCount(entity);
    return entity;
}

EntityRef Create(Frame& f, AssetRef<EntityPrototype> prototype) {
    return Create(f, f.FindAsset(prototype));
}

}  // namespace simulation::EntityUtils
