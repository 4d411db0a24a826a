#pragma once

#include <string>

namespace game {

class ErrorOperator;

namespace TrovDownloadErrors {

void RegisterHandlers(ErrorOperator& errors);

/// Tells the player of the failure and offers to try again. `failureKind` is the job's.
void OpenDownloadErrorModal(const std::string& failureKind, const std::string& downloadInstanceId);

}  // namespace TrovDownloadErrors
}  // namespace game
