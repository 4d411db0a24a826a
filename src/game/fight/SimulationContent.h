#pragma once

#include <memory>
#include <unordered_set>
#include <vector>

#include "base/Stopwatch.h"
#include "base/Task.h"
#include "simulation/core/Assets.h"
#include "simulation/session/Session.h"
#include "simulation/tables/TrovRules.h"

namespace simulation {
class FightData;
}

namespace game {

using FightDataPtr = std::shared_ptr<const simulation::FightData>;

/// The rules and assets that all running simulations share. They stay loaded while they are
/// referenced; the simulation of the menus does so during and after fights. Main thread only.
class SimulationContent {
public:
    /// Loads the assets from the catalog, or returns those already loaded.
    static base::Task<std::shared_ptr<SimulationContent>> Load();

    /// Returns the arguments for a new session with this content and the common settings.
    static simulation::SessionArguments ArgumentsFor(
        const std::shared_ptr<SimulationContent>& content, std::string runnerId);

    simulation::TrovRules Rules;
    simulation::AssetDatabase Assets{simulation::TrovAssetClasses(), Rules.Components()};
};

/// Creates assets before a simulation needs them, spread over several frames, and measures how long
/// that takes. Main thread only.
class LattixAssetsPreloader {
public:
    int AssetsWalked = 0;
    base::Ticks PreloadElapsed{};
    /// Addresses of the visual templates of the assets loaded so far.
    std::vector<std::string> Views;
    // Parts of `PreloadElapsed`.
    base::Ticks SimConfig{}, Characters{}, Scripts{};

    /// Creates the assets in `roots` and all assets they refer to. The elapsed time is also added
    /// to `part`.
    static base::Task<> PreloadFromRootsAsync(std::shared_ptr<LattixAssetsPreloader> self,
                                              std::shared_ptr<SimulationContent> content,
                                              std::vector<simulation::AssetGuid> roots,
                                              base::Ticks LattixAssetsPreloader::*part);

private:
    std::unordered_set<int64_t> _walked;
};

}  // namespace game
