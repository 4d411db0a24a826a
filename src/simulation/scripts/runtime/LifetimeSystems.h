#pragma once

#include "simulation/core/System.h"
#include "simulation/model/ScriptComponents.h"

namespace simulation {

/// Destroys entities once their time is up. Until then they are there, but dead and inactive.
class UnspawnSystem : public FilterSystem<UnspawnComponent>,
                      public IOnComponentAdded<UnspawnComponent> {
public:
    void Update(Frame& f, EntityRef entity, UnspawnComponent& unspawn) override;
    void OnAdded(Frame& f, EntityRef entity, UnspawnComponent& unspawn) override;
};

/// Destroys what belonged to an entity that is gone.
class OrphanedChildCleanupSystem : public FilterSystem<ChildComponent> {
public:
    void Update(Frame& f, EntityRef entity, ChildComponent& child) override;
};

}  // namespace simulation
