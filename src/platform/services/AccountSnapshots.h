#pragma once

#include <exception>
#include <string>
#include <vector>

#include "base/Task.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.fwd.h"

/// States of accounts that the server keeps, with which a developer may log in: see
/// `Config::SnapshotID`.
namespace platform::AccountSnapshots {

struct SnapshotList {
    std::vector<zek::services::entityexport::diagnostic::AccountSnapshotInfo> Snapshots;
    std::exception_ptr Error;
};

/// Asks once, on a connection of its own; doesn't ask without a URL. Never fails.
base::Task<SnapshotList> GetSnapshots(std::string url, std::string nameSpace, std::string language);

}  // namespace platform::AccountSnapshots
