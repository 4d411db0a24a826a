#pragma once

#include <filesystem>
#include <memory>

#include "simulation/session/ReplayRecord.h"

namespace game {

/// A replay of a fight, stored as a JSON file.
struct TrovReplayFile {
    simulation::ReplayRecord LattixReplay;
    // The fighters' prototypes; invalid for an empty bench.
    simulation::AssetGuid LeftMain, RightMain, LeftBench, RightBench;
    FIELDS(TrovReplayFile, LattixReplay, LeftMain, RightMain, LeftBench, RightBench)

    /// Throws an error with the path and the problem if the file can't be read.
    static std::shared_ptr<const TrovReplayFile> Load(const std::filesystem::path& path);
};

struct ReplayConfig {
    static std::filesystem::path DefaultReplaysPath();

    std::filesystem::path ReplayFilePath;
};

}  // namespace game
