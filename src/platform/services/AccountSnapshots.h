#pragma once

#include <exception>
#include <string>
#include <vector>

#include "base/Task.h"
#include "zek/services/entityexport/diagnostic/accountsnapshot.fwd.h"

/// Snapshots of accounts, stored by the server. A developer can log in with a snapshot: see
/// `Config::SnapshotID`.
namespace platform::AccountSnapshots {

struct SnapshotList {
    std::vector<zek::services::entityexport::diagnostic::AccountSnapshotInfo> Snapshots;
    std::exception_ptr Error;
};

/// Requests the list once, on a separate connection. Returns an empty list if `url` is empty. Never
/// fails: an error is returned in the result.
base::Task<SnapshotList> GetSnapshots(std::string url, std::string nameSpace, std::string language);

}  // namespace platform::AccountSnapshots
