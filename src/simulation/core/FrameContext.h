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

/// What the players contribute to one tick.
struct TickInput {
    struct Player {
        InputButtons Buttons = InputButtons::None;
        bool IsConnected = true;
        std::shared_ptr<const simulation::Command> Command;
        /// Set in the tick in which the player joins or brings new data; counts in final ticks
        /// only.
        std::shared_ptr<const RuntimePlayerBase> Added;
    };
    std::array<Player, PLAYER_COUNT> Players;
};

/// A small number for each type that is asked for; the same during one run of the program.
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

/// What belongs to one simulation and doesn't roll back: its systems, services and scratch lists.
/// Whatever it remembers about entities may name some of a discarded future: see
/// `System::OnRollback`.
class FrameContext {
public:
    FrameContext(const GameRules& rules, AssetDatabase& assets,
                 std::shared_ptr<const RuntimeConfigBase> runtimeConfig, int updateRate);
    ~FrameContext();
    FrameContext(const FrameContext&) = delete;

    const GameRules& Rules;
    const ComponentTable& Components;
    AssetDatabase Assets;  // this simulation's own, above the shared ones
    const int UpdateRate;  // ticks a second
    const int PlayerCount;
    FP OriginalDT;  // the tick's length before any change of the game's speed

    /// The settings of this simulation, as the game's own class.
    template <class T>
    const T& RuntimeConfig() const {
        return static_cast<const T&>(*_runtimeConfig);
    }
    /// The asset that the settings name; an error if it is missing.
    template <class T>
    const T& SimulationConfig() const {
        return static_cast<const T&>(*_simulationConfig);
    }
    /// What the player brought; null until the player is there.
    template <class T>
    const T* RuntimePlayer(int player) const {
        return static_cast<const T*>(_players.at(player).get());
    }
    void SetRuntimePlayer(int player, std::shared_ptr<const RuntimePlayerBase> data);

    const std::vector<std::unique_ptr<System>>& Systems() const { return _systems; }
    template <class S>
    int SystemIndex() const;

    /// An object of the game that lives as long as the simulation; one of each type.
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

    /// The systems that derive from `Handler`, in list order.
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

    std::vector<std::unique_ptr<EventBase>> Events;  // raised since they were last taken

    struct Removal {
        EntityRef Entity;
        uint16_t Component;
        friend bool operator==(const Removal&, const Removal&) = default;
    };
    std::vector<Removal> Removing;  // whose systems are being told

private:
    const std::vector<SignalHandler>& FindHandlers(int slot, void* (*cast)(System&));
    void Keep(int slot, std::shared_ptr<void> service);

    std::shared_ptr<const RuntimeConfigBase> _runtimeConfig;
    const SimulationConfigBase* _simulationConfig = nullptr;
    std::array<std::shared_ptr<const RuntimePlayerBase>, PLAYER_COUNT> _players;
    std::vector<void*> _services;                       // by type
    std::vector<std::shared_ptr<void>> _ownedServices;  // in the order in which they were made
    std::vector<std::unique_ptr<System>> _systems;
    std::vector<std::unique_ptr<std::vector<SignalHandler>>> _handlers;  // by type
};

}  // namespace simulation
