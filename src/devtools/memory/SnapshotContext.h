#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.h"

namespace devtools {

/// What the engine's memory profiler includes in a snapshot. These are bit flags.
enum class CaptureFlags : uint32_t {
    ManagedObjects = 1,
    NativeObjects = 2,
    NativeAllocations = 4,
    NativeAllocationSites = 8,
    NativeStackTraces = 16,
};
ENUM_NAMES(CaptureFlags, ManagedObjects, NativeObjects, NativeAllocations, NativeAllocationSites,
           NativeStackTraces)

/// The time of a memory snapshot and the state of the game at that time. Saved in a file beside the
/// snapshot, which the developers' report tools also read.
struct SnapshotContext {
    static constexpr int32_t CurrentMethodologyVersion = 2;

    std::optional<std::string> scenario;  ///< that requested the snapshot
    int32_t iteration = 0;
    int32_t snapshotOrdinal = 0;          ///< within the iteration
    std::optional<std::string> wallTime;  ///< UTC
    float secondsInPlayMode = 0;          ///< since the program started
    bool playMode = false;
    std::string currentGameState;
    std::string currentScreen;
    std::optional<std::string> addressablesPlayMode;  ///< how the game's content is loaded
    std::optional<int32_t> fightsCompletedThisSession;
    std::optional<std::string> captureFlags;
    bool preSnapshotGCRan = false;  ///< whether unused objects were released first
    bool preSnapshotReactiveCacheCleared = false;
    int32_t methodologyVersion = 0;
    std::optional<std::string> engineVersion;
    std::optional<std::string> buildTarget;
    bool isDevelopmentBuild = false;
    /// Windows of tools outside the game.
    std::optional<std::vector<std::string>> editorWindowsOpen;
    FIELDS(SnapshotContext, scenario, iteration, snapshotOrdinal, wallTime, secondsInPlayMode,
           playMode, currentGameState, currentScreen, addressablesPlayMode,
           fightsCompletedThisSession, captureFlags, preSnapshotGCRan,
           preSnapshotReactiveCacheCleared, methodologyVersion, engineVersion, buildTarget,
           isDevelopmentBuild, editorWindowsOpen)

    /// Returns the context for the current state of the game.
    static SnapshotContext Capture(uint32_t flags, bool preGcRan);
    static std::string FlagsToString(uint32_t flags, const char* between = "|");

    static std::filesystem::path SidecarPathForSnapshot(const std::filesystem::path& snapshot);
    /// Returns the path for a folder that the report tools have generated from snapshots.
    static std::filesystem::path SidecarPathForDistillation(const std::filesystem::path& folder);

    void WriteJson(const std::filesystem::path& path) const;
    /// Returns nothing if the file doesn't exist. Reads every intact line of a damaged file.
    static std::optional<SnapshotContext> ReadJson(const std::filesystem::path& path);
};

}  // namespace devtools
