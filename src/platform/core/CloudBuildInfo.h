#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/Task.h"

namespace platform {

/// Which build of the program this is, as the build wrote it beside the content.
struct CloudBuildInfo {
    int32_t BuildNumber = 0;
    std::string Branch;
    std::string CommitSHA;
    std::string NorvuVersion;

    /// False for what no build server made.
    bool IsValid() const;
    /// The commit's first 7 digits; empty when invalid.
    std::string ShortCommitSHA() const { return IsValid() ? CommitSHA.substr(0, 7) : ""; }
    std::string ToString() const;

    /// None when it is missing or invalid.
    static base::Task<std::optional<CloudBuildInfo>> ParseFromResources(
        std::string path = "cloud_build_info");
};

}  // namespace platform
