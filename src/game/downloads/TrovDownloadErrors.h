#pragma once

#include <string>

namespace game {

class ErrorOperator;

namespace TrovDownloadErrors {

void RegisterHandlers(ErrorOperator& errors);

/// Shows the failure to the player and offers to retry. `failureKind` is that of the job's stats.
void OpenDownloadErrorModal(const std::string& failureKind, const std::string& downloadInstanceId);

}  // namespace TrovDownloadErrors
}  // namespace game
