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

/// The game's rules and assets, which all running simulations share. They are there for as long as
/// somebody holds them: the menus' simulation does so during a fight and after. Main thread.
class SimulationContent {
public:
    /// Reads the assets out of the catalog unless they are there.
    static base::Task<std::shared_ptr<SimulationContent>> Load();

    /// For a runner of that id, with the assets and the settings that all have.
    static simulation::SessionArguments ArgumentsFor(
        const std::shared_ptr<SimulationContent>& content, std::string runnerId);

    simulation::TrovRules Rules;
    simulation::AssetDatabase Assets{simulation::TrovAssetClasses(), Rules.Components()};
};

/// Makes assets before a simulation looks for them, without holding up the frames, and measures how
/// long that takes. Main thread.
class LattixAssetsPreloader {
public:
    int AssetsWalked = 0;
    base::Ticks PreloadElapsed{};
    /// The templates that show what has been walked, by their addresses.
    std::vector<std::string> Views;
    // Parts of the time.
    base::Ticks SimConfig{}, Characters{}, Scripts{};

    /// With all that they refer to. The time is added to `part` too.
    static base::Task<> PreloadFromRootsAsync(std::shared_ptr<LattixAssetsPreloader> self,
                                              std::shared_ptr<SimulationContent> content,
                                              std::vector<simulation::AssetGuid> roots,
                                              base::Ticks LattixAssetsPreloader::*part);

private:
    std::unordered_set<int64_t> _walked;
};

}  // namespace game
