/*
 * Writes heap profiles of the running game into the data folder, each with a JSON file that
 * describes the game's state. `CaptureAsync` waits a frame, picks an unused path, lets the
 * allocator write the profile and then adds the context. A missing profile is an error, but a
 * missing context is only logged.
 */
#include "devtools/memory/MemorySnapshotCapture.h"

#include <dlfcn.h>

#include <regex>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Files.h"
#include "base/LocalTime.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace devtools {

bool MemoryProfiler::TakeSnapshot(const std::filesystem::path& path) {
    using Control = int (*)(const char*, void*, size_t*, void*, size_t);
    // Looked up at run time, so the program also links and runs with an allocator that lacks
    // `mallctl`; the pointer is then null and the result false.
    const auto control = reinterpret_cast<Control>(dlsym(RTLD_DEFAULT, "mallctl"));
    const char* file = path.c_str();
    // `mallctl` takes the address and size of the new value. The value here is the pointer to the
    // path, hence `&file` and the size of a pointer, not the length of the text.
    return control && control("prof.dump", nullptr, nullptr, &file, sizeof(file)) == 0;
}

namespace MemorySnapshotCaptureRuntime {

namespace {

/// Returns an unused path. Snapshots with the same label and second are numbered.
std::filesystem::path NewPath(const std::string& label) {
    const std::string name =
        Sanitize(base::Trim(label).empty() ? "snap" : label) +
        base::CompositeFormat("_{0:yyyyMMdd-HHmmss}", base::ToLocalTime(base::Clock::Now()));
    // The suffix is appended to the text because a label may contain dots.
    // `SidecarPathForSnapshot` then replaces just ".snap".
    std::filesystem::path path = SnapshotsDir() / (name + ".snap");
    // The first file has no number, the second in the same second ends in "-2.snap", the third in
    // "-3.snap".
    for (int number = 2; std::filesystem::exists(path); ++number) {
        path = SnapshotsDir() / (name + "-" + std::to_string(number) + ".snap");
    }
    return path;
}

}  // namespace

std::filesystem::path SnapshotsDir() {
    return engine::Device::Current().DataPath / "MemoryReports" / "snapshots";
}

std::string Sanitize(std::string_view name) {
    static const std::regex others("[^A-Za-z0-9._-]+");
    const std::string clean = std::regex_replace(std::string(name), others, "_");
    const size_t begin = clean.find_first_not_of('_'), end = clean.find_last_not_of('_');
    return begin == std::string::npos ? "" : clean.substr(begin, end - begin + 1);
}

// The texts are taken by value because the coroutine outlives the call expression, and references
// to temporaries would dangle after the first wait.
base::Task<std::string> CaptureAsync(std::string label, uint32_t flags, std::string scenario,
                                     int32_t iteration, int32_t snapshotOrdinal) {
    // Released objects are destroyed at the end of the frame.
    co_await base::NextFrame();
    const std::filesystem::path path = NewPath(label);
    // Must precede the snapshot, which can't create its file in a folder that doesn't exist.
    base::CreateFolders(SnapshotsDir());
    engine::Log::Information(
        base::CompositeFormat("[MemoryReports] Runtime capture starting: {0} (flags={1})",
                              path.string(), SnapshotContext::FlagsToString(flags, ", ")));
    if (!MemoryProfiler::TakeSnapshot(path)) {
        throw base::IoError("MemoryProfiler.TakeSnapshot failed for " + path.string());
    }
    // The snapshot is already on disk and useful without its context, so a failure here must not
    // hide its path from the caller.
    try {
        SnapshotContext context = SnapshotContext::Capture(flags, true);
        // An empty scenario stays unset and is written as null.
        if (!scenario.empty()) context.scenario = scenario;
        context.iteration = iteration;
        context.snapshotOrdinal = snapshotOrdinal;
        context.WriteJson(SnapshotContext::SidecarPathForSnapshot(path));
    } catch (const std::exception& error) {
        engine::Log::Warning(std::string("[MemoryReports] Failed to write context sidecar: ") +
                             error.what());
    }
    engine::Log::Information("[MemoryReports] Runtime capture complete: " + path.string());
    co_return path.string();
}

}  // namespace MemorySnapshotCaptureRuntime
}  // namespace devtools
