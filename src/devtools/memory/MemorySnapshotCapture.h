#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "base/Task.h"
#include "devtools/memory/SnapshotContext.h"

namespace devtools {

/// Writes the program's allocated memory by call stack. View such a file with `jeprof`; its option
/// `--base` shows only what was allocated since an earlier snapshot.
namespace MemoryProfiler {

/// Returns false if writing fails, or if the program doesn't run with the profiling allocator.
/// `./run --developer` starts it with that allocator.
bool TakeSnapshot(const std::filesystem::path& path);

}  // namespace MemoryProfiler

/// Takes memory snapshots of the running game for comparison. Main thread.
namespace MemorySnapshotCaptureRuntime {

constexpr uint32_t DefaultFlags = static_cast<uint32_t>(CaptureFlags::ManagedObjects) |
                                  static_cast<uint32_t>(CaptureFlags::NativeObjects);

std::filesystem::path SnapshotsDir();
/// Returns the name with only the characters that are safe in file names.
std::string Sanitize(std::string_view name);

/// Takes a snapshot, writes its context beside it, and returns the snapshot's path. Fails with an
/// `IoError` if no snapshot could be taken. `iteration` and `snapshotOrdinal`, the number within
/// the iteration, are those of the calling scenario.
base::Task<std::string> CaptureAsync(std::string label, uint32_t flags = DefaultFlags,
                                     std::string scenario = {}, int32_t iteration = 0,
                                     int32_t snapshotOrdinal = 0);

}  // namespace MemorySnapshotCaptureRuntime
}  // namespace devtools
