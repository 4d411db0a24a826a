/*
 * Declares the requests with which developers change tutorial progress, as tasks that finish when
 * the server has answered. The manager has no copy of the progress: its client is its only field,
 * so results aren't applied here. The two exception types reuse the `TutorialsException` template
 * with the details of the diagnostic service.
 */
#pragma once

#include "platform/core/Manager.h"
#include "pursuits/services/tutorials/diagnostic/errors.fwd.h"
#include "pursuits/services/tutorials/diagnostic/tutorials.client.h"
#include "pursuits/services/tutorials/diagnostic/tutorials.pb.h"
#include "pursuits/tutorials/TutorialsManager.h"

namespace pursuits {

using DebugTutorialsException_DebugResetAllTutorialsError =
    TutorialsException<services::tutorials::diagnostic::DebugResetAllTutorialsError>;
using DebugTutorialsException_DebugTutorialAPIError =
    TutorialsException<services::tutorials::diagnostic::DebugTutorialAPIError>;

/// Lets developers change the player's progress in tutorials on the server, which pushes the
/// result.
class DebugTutorialsManager : public platform::Manager {
public:
    /// The prerequisites that the server couldn't undo.
    using FailedRollbacks =
        std::vector<services::tutorials::diagnostic::FailedPrerequisiteRollback>;

    explicit DebugTutorialsManager(platform::Root& root);
    void Init() override;

    base::Task<FailedRollbacks> Debug_ResetAllTutorials();
    base::Task<FailedRollbacks> Debug_ResetTutorial(TutorialAssetID id);
    // The indexes are sent as given, and null client data sends none.
    base::Task<FailedRollbacks> Debug_SetTutorialProgressToStep(
        TutorialAssetID id, uint32_t stageIdx, uint32_t stepIdx,
        TutorialsManager::ClientData clientData = nullptr);
    // The only request here that reports no failed rollbacks.
    base::Task<> Debug_CompleteTutorial(TutorialAssetID id);

private:
    const services::tutorials::diagnostic::DebugTutorialsServiceClient _client;
};

}  // namespace pursuits
