#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Reserved for carrying out developers' commands. There are none yet, but the system already has
/// its fixed place in the system lists.
class DebugCommandSystem : public System {};

/// Creates the entities of a map when it becomes the current one.
class EntityPrototypeSystem : public System, public IOnMapChanged {
public:
    void OnMapChanged(Frame& f, AssetRef<Map> previousMap) override;
};

/// Notifies the systems when a player's connection is lost.
class PlayerConnectedSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
