#pragma once

#include <cstdint>
#include <string>

#include "multiplayer/services/matchmaking/diagnostic/matchmaking_diagnostic.client.h"
#include "platform/core/Manager.h"

namespace modes {

/// Makes the server run its matchmaker immediately. Only for debugging and tests; the game doesn't
/// use it.
class MatchMakerDiagnosticManager : public platform::Manager {
public:
    explicit MatchMakerDiagnosticManager(platform::Root& root);

    /// Returns the number of matches that were made for this game mode.
    base::Task<int32_t> InvokeMatchMaker(std::string gameMode);

private:
    const multiplayer::services::matchmaking::diagnostic::MatchMakingDiagnosticServiceClient
        _client;
};

}  // namespace modes
