#pragma once

#include <memory>
#include <string>
#include <vector>

#include "simulation/core/Assets.h"
#include "simulation/core/Types.h"

namespace simulation {

class CommandTable;
class ComponentTable;
class EntityPrototype;
class FrameContext;
class Frame;
class Map;
class SimulationConfigBase;
class System;
class SystemsConfig;

/// The settings that every simulation needs. A game derives its own settings from it.
struct RuntimeConfigBase {
    virtual ~RuntimeConfigBase() = default;
    virtual const base::TypeInfo& Class() const { return *base::TypeOf<RuntimeConfigBase>; }

    int32_t Seed = 0;
    AssetRef<simulation::Map> Map;
    AssetRef<SimulationConfigBase> SimulationConfig;
    AssetRef<simulation::SystemsConfig> SystemsConfig;
    int32_t PlayerCount = 0;
    FIELDS(RuntimeConfigBase, Seed, Map, SimulationConfig, SystemsConfig, PlayerCount)
};

/// The data that a player brings into a simulation. A game derives its own class from it.
struct RuntimePlayerBase {
    virtual ~RuntimePlayerBase() = default;
    virtual const base::TypeInfo& Class() const { return *base::TypeOf<RuntimePlayerBase>; }

    AssetRef<EntityPrototype> PlayerAvatar;
    std::string PlayerNickname;
    FIELDS(RuntimePlayerBase, PlayerAvatar, PlayerNickname)
};

/// Tuning values shared by all simulations of a kind. A game derives its own class from it.
class SimulationConfigBase : public AssetObject {
public:
    FP ChecksumSnapshotHistoryLengthSeconds = 3;
    int32_t HeapPageShift = 15;
    int32_t HeapPageCount = 256;
    OBJECT_FIELDS(SimulationConfigBase, AssetObject, ChecksumSnapshotHistoryLengthSeconds,
                  HeapPageShift, HeapPageCount)

    uint32_t FrameSize() const { return static_cast<uint32_t>(HeapPageCount) << HeapPageShift; }
};

/// Defines what a game adds to the framework.
class GameRules {
public:
    virtual ~GameRules() = default;
    virtual const ComponentTable& Components() const = 0;
    virtual const CommandTable& Commands() const = 0;
    virtual std::vector<std::unique_ptr<System>> CreateSystems(
        const FrameContext& context) const = 0;
    virtual void CreateServices(FrameContext&) const {}
    /// Called once, with the empty frame of a new simulation, before the systems' `OnInit`.
    virtual void InitUser(Frame&) const {}
    /// Creates an object into which a peer's data is read.
    virtual std::unique_ptr<RuntimePlayerBase> CreateRuntimePlayer() const {
        return std::make_unique<RuntimePlayerBase>();
    }
    virtual std::unique_ptr<RuntimeConfigBase> CreateRuntimeConfig() const {
        return std::make_unique<RuntimeConfigBase>();
    }
};

}  // namespace simulation
