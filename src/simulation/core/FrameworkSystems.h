#pragma once

#include "simulation/core/System.h"

namespace simulation {

/// Where developers' commands would be carried out; there are none so far, but the place in the
/// lists is fixed.
class DebugCommandSystem : public System {};

/// Fills the map's entities in.
class EntityPrototypeSystem : public System, public IOnMapChanged {
public:
    void OnMapChanged(Frame& f, AssetRef<Map> previousMap) override;
};

/// Tells the systems when a player's connection is lost.
class PlayerConnectedSystem : public System {
public:
    void Update(Frame& f) override;
};

}  // namespace simulation
