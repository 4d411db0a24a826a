#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ScriptComponents.h"

namespace simulation {

/// Destroys entities when their time has run out. Until then, they still exist but count as dead
/// and inactive.
class UnspawnSystem : public FilterSystem<UnspawnComponent>,
                      public IOnComponentAdded<UnspawnComponent> {
public:
    void Update(Frame& f, EntityRef entity, UnspawnComponent& unspawn) override;
    void OnAdded(Frame& f, EntityRef entity, UnspawnComponent& unspawn) override;
};

/// Destroys the entities whose owner no longer exists.
class OrphanedChildCleanupSystem : public FilterSystem<ChildComponent> {
public:
    void Update(Frame& f, EntityRef entity, ChildComponent& child) override;
};

}  // namespace simulation
