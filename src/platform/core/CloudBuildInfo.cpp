/*
 * Loads a JSON description of the build from the content folder and rejects those that don't
 * identify a real build. A missing file and an invalid description both give nullopt, while a
 * malformed one throws.
 */
#include "platform/core/CloudBuildInfo.h"

#include "base/CompositeFormat.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/MainThread.h"
#include "base/WorkerPool.h"
#include "engine/device/Device.h"

namespace platform {

bool CloudBuildInfo::IsValid() const {
    // Only the hash's length is checked, not its digits. The hash below has the right length too,
    // so it must be excluded by name.
    return BuildNumber != 0 && CommitSHA.size() == 40 &&
           CommitSHA != "1234567890abcdef1234567890abcdef12345678";
}

std::string CloudBuildInfo::ToString() const {
    return base::CompositeFormat("Build Number: {0}\nCommit: {1}\nNorvu Version: {2}\n",
                                 BuildNumber, CommitSHA, NorvuVersion);
}

base::Task<std::optional<CloudBuildInfo>> CloudBuildInfo::ParseFromResources(std::string path) {
    if (path.empty()) path = "cloud_build_info";
    co_await base::SwitchToMainThread();
    // The device is read here, on the main thread; the worker gets only a copy of the finished
    // path.
    const std::filesystem::path file = engine::Device::Current().ContentPath / (path + ".json");
    const auto text = co_await base::RunOnWorker([file] { return base::ReadFileIfThere(file); });
    if (!text) co_return std::nullopt;

    const base::Json json = base::ParseJson(*text);
    CloudBuildInfo info;
    try {
        // A missing key yields the default, which `IsValid` then rejects for the number and the
        // hash. A value of the wrong type, or a document that isn't an object, throws instead.
        info.BuildNumber = json.value("build_number", 0);
        info.Branch = json.value("branch", "");
        info.CommitSHA = json.value("commit_sha", "");
        info.NorvuVersion = json.value("norvu_version", "");
    } catch (const base::Json::exception&) {
        throw base::FormatError(file.string() + " isn't a valid build description");
    }
    co_return info.IsValid() ? std::optional(info) : std::nullopt;
}

}  // namespace platform
