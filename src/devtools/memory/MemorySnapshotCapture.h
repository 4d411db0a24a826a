#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "base/Task.h"
#include "devtools/memory/SnapshotContext.h"

namespace devtools {

/// Writes what the program holds in memory, by the call stacks that have asked for it. `jeprof`
/// shows such a file, and with `--base` what has come since an earlier one.
namespace MemoryProfiler {

/// False where the program runs without the allocator that can tell, or where that fails. `./run
/// --developer` starts it with that one.
bool TakeSnapshot(const std::filesystem::path& path);

}  // namespace MemoryProfiler

/// Takes memory snapshots of the running game, to compare them. Main thread.
namespace MemorySnapshotCaptureRuntime {

constexpr uint32_t DefaultFlags = static_cast<uint32_t>(CaptureFlags::ManagedObjects) |
                                  static_cast<uint32_t>(CaptureFlags::NativeObjects);

std::filesystem::path SnapshotsDir();
/// The label as a part of a file's name.
std::string Sanitize(std::string_view name);

/// The snapshot's path. Beside it comes its context. Fails with an `IoError` where there is no
/// snapshot. The iteration and the number within it are those of the scenario that asks.
base::Task<std::string> CaptureAsync(std::string label, uint32_t flags = DefaultFlags,
                                     std::string scenario = {}, int32_t iteration = 0,
                                     int32_t snapshotOrdinal = 0);

}  // namespace MemorySnapshotCaptureRuntime
}  // namespace devtools
