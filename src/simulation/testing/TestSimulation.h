#pragma once

#include "simulation/core/Simulation.h"
#include "simulation/setup/RuntimeConfig.h"
#include "simulation/tables/TrovRules.h"

namespace simulation {

/// The game's rules with the content of `content/simulation/`, loaded once for each object.
struct TestContent {
    TestContent();

    TrovRules Rules;
    AssetDatabase Assets{TrovAssetClasses(), Rules.Components()};
};

/// A started simulation for tests of single systems. `F` is its frame.
class TestSimulation {
public:
    /// `content` is more content, as JSON.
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

/// Brings two fighters of the content, whom nobody plays yet.
RuntimePlayer TestPlayer(const AssetDatabase& assets);

/// Two teams of two, at the beginning of their fight.
class TestFight : public TestSimulation {
public:
    /// `left` changes what the first player brings.
    explicit TestFight(const std::function<void(RuntimePlayer&)>& left = {},
                       std::string_view content = {},
                       std::string_view config = "Lattix/DB/Configs/SimulationConfig");

    // Of the team with this id, 1 or 2.
    EntityRef Team(int id) const;
    EntityRef Main(int id) const;
    EntityRef Bench(int id) const;
};

}  // namespace simulation
