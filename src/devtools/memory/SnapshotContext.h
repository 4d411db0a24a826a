#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "base/Fields.h"

namespace devtools {

/// What the engine's memory profiler puts into a snapshot: one bit each.
enum class CaptureFlags : uint32_t {
    ManagedObjects = 1,
    NativeObjects = 2,
    NativeAllocations = 4,
    NativeAllocationSites = 8,
    NativeStackTraces = 16,
};
ENUM_NAMES(CaptureFlags, ManagedObjects, NativeObjects, NativeAllocations, NativeAllocationSites,
           NativeStackTraces)

/// When and in what state of the game a memory snapshot was taken: the file beside it, which the
/// developers' report tools read too.
struct SnapshotContext {
    static constexpr int32_t CurrentMethodologyVersion = 2;

    std::optional<std::string> scenario;  ///< who asked for it
    int32_t iteration = 0;
    int32_t snapshotOrdinal = 0;          ///< within the iteration
    std::optional<std::string> wallTime;  ///< UTC
    float secondsInPlayMode = 0;          ///< since the program started
    bool playMode = false;
    std::string currentGameState;
    std::string currentScreen;
    std::optional<std::string> addressablesPlayMode;  ///< how the game's content is served
    std::optional<int32_t> fightsCompletedThisSession;
    std::optional<std::string> captureFlags;
    bool preSnapshotGCRan = false;  ///< what nobody used was let go of first
    bool preSnapshotReactiveCacheCleared = false;
    int32_t methodologyVersion = 0;
    std::optional<std::string> engineVersion;
    std::optional<std::string> buildTarget;
    bool isDevelopmentBuild = false;
    std::optional<std::vector<std::string>> editorWindowsOpen;  ///< of tools outside the game
    FIELDS(SnapshotContext, scenario, iteration, snapshotOrdinal, wallTime, secondsInPlayMode,
           playMode, currentGameState, currentScreen, addressablesPlayMode,
           fightsCompletedThisSession, captureFlags, preSnapshotGCRan,
           preSnapshotReactiveCacheCleared, methodologyVersion, engineVersion, buildTarget,
           isDevelopmentBuild, editorWindowsOpen)

    /// As it is right now.
    static SnapshotContext Capture(uint32_t flags, bool preGcRan);
    static std::string FlagsToString(uint32_t flags, const char* between = "|");

    static std::filesystem::path SidecarPathForSnapshot(const std::filesystem::path& snapshot);
    /// That of a folder that the report tools have made of snapshots.
    static std::filesystem::path SidecarPathForDistillation(const std::filesystem::path& folder);

    void WriteJson(const std::filesystem::path& path) const;
    /// None where there is no such file. Of a damaged one it reads each line that is whole.
    static std::optional<SnapshotContext> ReadJson(const std::filesystem::path& path);
};

}  // namespace devtools
