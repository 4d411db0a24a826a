#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/Task.h"

namespace platform {

/// Identifies the build of this program. The build server writes this information to a file next to
/// the content.
struct CloudBuildInfo {
    int32_t BuildNumber = 0;
    std::string Branch;
    std::string CommitSHA;
    std::string NorvuVersion;

    /// False for builds that weren't made by a build server.
    bool IsValid() const;
    /// The first 7 digits of the commit hash, or an empty string if the info is invalid.
    std::string ShortCommitSHA() const { return IsValid() ? CommitSHA.substr(0, 7) : ""; }
    std::string ToString() const;

    /// Returns nullopt if the file is missing or its info is invalid.
    static base::Task<std::optional<CloudBuildInfo>> ParseFromResources(
        std::string path = "cloud_build_info");
};

}  // namespace platform
