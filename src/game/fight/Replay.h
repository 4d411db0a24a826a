#pragma once

#include <filesystem>
#include <memory>

#include "simulation/session/ReplayRecord.h"

namespace game {

/// A fight to be looked at again, as a JSON file.
struct TrovReplayFile {
    simulation::ReplayRecord LattixReplay;
    // The fighters' prototypes; none for a bench that is empty.
    simulation::AssetGuid LeftMain, RightMain, LeftBench, RightBench;
    FIELDS(TrovReplayFile, LattixReplay, LeftMain, RightMain, LeftBench, RightBench)

    /// Throws an error that says which file and what is wrong with it.
    static std::shared_ptr<const TrovReplayFile> Load(const std::filesystem::path& path);
};

struct ReplayConfig {
    static std::filesystem::path DefaultReplaysPath();

    std::filesystem::path ReplayFilePath;
};

}  // namespace game
