#pragma once

#include <array>
#include <memory>
#include <utility>
#include <vector>

#include "simulation/core/Assets.h"
#include "simulation/core/Input.h"

namespace simulation {

class Command;
class ComponentTable;
class EventBase;
class GameRules;
struct RuntimeConfigBase;
struct RuntimePlayerBase;
class SimulationConfigBase;
class System;

/// The input of all players for one tick.
struct TickInput {
    struct Player {
        InputButtons Buttons = InputButtons::None;
        bool IsConnected = true;
        std::shared_ptr<const simulation::Command> Command;
        /// The player's data, set in the tick in which the player joins or sends new data. Ignored
        /// in ticks that aren't final.
        std::shared_ptr<const RuntimePlayerBase> Added;
    };
    std::array<Player, PLAYER_COUNT> Players;
};

/// Assigns each type a small number on first use. The numbers are valid for one run of the program.
class TypeSlot {
public:
    template <class T>
    static int Of() {
        static const int slot = Next();
        return slot;
    }

private:
    static int Next();
};

/// The parts of a simulation that don't roll back: its systems, services and scratch lists.
/// Entities remembered here may belong to a prediction that was discarded; see
/// `System::OnRollback`.
class FrameContext {
public:
    FrameContext(const GameRules& rules, AssetDatabase& assets,
                 std::shared_ptr<const RuntimeConfigBase> runtimeConfig, int updateRate);
    ~FrameContext();
    FrameContext(const FrameContext&) = delete;

    const GameRules& Rules;
    const ComponentTable& Components;
    AssetDatabase Assets;  // this simulation's own assets, on top of the shared ones
    const int UpdateRate;  // ticks per second
    const int PlayerCount;
    FP OriginalDT;  // the length of a tick at normal game speed

    /// Returns the settings of this simulation, as the game's own class.
    template <class T>
    const T& RuntimeConfig() const {
        return static_cast<const T&>(*_runtimeConfig);
    }
    /// Returns the configuration asset that the settings refer to. The constructor throws if it
    /// doesn't exist.
    template <class T>
    const T& SimulationConfig() const {
        return static_cast<const T&>(*_simulationConfig);
    }
    /// Returns the data that the player joined with, or null if the player hasn't joined yet.
    template <class T>
    const T* RuntimePlayer(int player) const {
        return static_cast<const T*>(_players.at(player).get());
    }
    void SetRuntimePlayer(int player, std::shared_ptr<const RuntimePlayerBase> data);

    const std::vector<std::unique_ptr<System>>& Systems() const { return _systems; }
    template <class S>
    int SystemIndex() const;

    /// Creates an object of the game that lives as long as the simulation. There is one service of
    /// each type.
    template <class S, class... Arguments>
    S& AddService(Arguments&&... arguments) {
        auto service = std::make_shared<S>(std::forward<Arguments>(arguments)...);
        S& added = *service;
        Keep(TypeSlot::Of<S>(), std::move(service));
        return added;
    }
    template <class S>
    S& Service() const {
        return *static_cast<S*>(_services[TypeSlot::Of<S>()]);
    }

    /// A system that implements a certain handler interface. `HandlersOf` returns them in the order
    /// of the system list.
    struct SignalHandler {
        int System;
        void* Handler;
    };
    template <class Handler>
    const std::vector<SignalHandler>& HandlersOf() {
        const int slot = TypeSlot::Of<Handler>();
        if (slot < static_cast<int>(_handlers.size()) && _handlers[slot]) return *_handlers[slot];
        return FindHandlers(
            slot, [](System& system) -> void* { return dynamic_cast<Handler*>(&system); });
    }

    std::vector<std::unique_ptr<EventBase>> Events;  // raised but not yet taken by the session

    struct Removal {
        EntityRef Entity;
        uint16_t Component;
        friend bool operator==(const Removal&, const Removal&) = default;
    };
    std::vector<Removal> Removing;  // removals that the systems are being notified of

private:
    const std::vector<SignalHandler>& FindHandlers(int slot, void* (*cast)(System&));
    void Keep(int slot, std::shared_ptr<void> service);

    std::shared_ptr<const RuntimeConfigBase> _runtimeConfig;
    const SimulationConfigBase* _simulationConfig = nullptr;
    std::array<std::shared_ptr<const RuntimePlayerBase>, PLAYER_COUNT> _players;
    std::vector<void*> _services;                       // by `TypeSlot`
    std::vector<std::shared_ptr<void>> _ownedServices;  // in order of creation
    std::vector<std::unique_ptr<System>> _systems;
    std::vector<std::unique_ptr<std::vector<SignalHandler>>> _handlers;  // by `TypeSlot`
};

}  // namespace simulation
