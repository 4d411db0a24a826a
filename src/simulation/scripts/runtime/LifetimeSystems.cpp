/*
 * Ends entities either by a countdown or by the loss of their owner.
 */
#include "simulation/scripts/runtime/LifetimeSystems.h"

#include "simulation/model/FighterComponents.h"

namespace simulation {

void UnspawnSystem::Update(Frame& f, EntityRef entity, UnspawnComponent& unspawn) {
    // With 0.5 seconds left, the updates count down to zero or below, and only the next one
    // destroys the entity.
    if (unspawn.TimeToUnspawn > 0) {
        unspawn.TimeToUnspawn -= f.DeltaTime();
    } else {
        f.Destroy(entity);
    }
}

void UnspawnSystem::OnAdded(Frame& f, EntityRef entity, UnspawnComponent&) {
    f.Add<IsDeadComponent>(entity);
    f.Remove<IsActiveComponent>(entity);
}

void OrphanedChildCleanupSystem::Update(Frame& f, EntityRef entity, ChildComponent& child) {
    if (!f.Exists(child.Owner)) f.Destroy(entity);
}

}  // namespace simulation
