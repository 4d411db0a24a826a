#pragma once

#include "simulation/core/Simulation.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/tables/TrovRules.h"

namespace simulation {

/// The game's rules with the content of `content/simulation/`. Each object loads its own copy.
struct TestContent {
    TestContent();

    TrovRules Rules;
    AssetDatabase Assets{TrovAssetClasses(), Rules.Components()};
};

/// A started simulation for tests of individual systems. `F` is its frame.
class TestSimulation {
public:
    /// `content` is additional content, as JSON.
    explicit TestSimulation(std::string_view content = {},
                            std::string_view config = "Lattix/DB/Configs/SimulationConfig");

    /// Runs ticks without any input.
    void Run(int ticks = 1);
    EntityRef World() const;

    TestContent Content;

private:
    std::unique_ptr<Simulation> _simulation;
    std::unique_ptr<Frame> _frame;

protected:
    TickInput _input;

public:
    Frame& F;
};

/// Returns the data of a player with two fighters from the content. Neither of them is controlled
/// by the computer.
RuntimePlayer TestPlayer(const AssetDatabase& assets);

/// A fight between two teams of two fighters, right after it has begun.
class TestFight : public TestSimulation {
public:
    /// `left` can modify the data of the first player.
    explicit TestFight(const std::function<void(RuntimePlayer&)>& left = {},
                       std::string_view content = {},
                       std::string_view config = "Lattix/DB/Configs/SimulationConfig");

    // Entities of the team with this ID, which is 1 or 2.
    EntityRef Team(int id) const;
    EntityRef Main(int id) const;
    EntityRef Bench(int id) const;
};

}  // namespace simulation
