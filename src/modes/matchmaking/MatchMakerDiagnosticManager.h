#pragma once

#include <cstdint>
#include <string>

#include "multiplayer/services/matchmaking/diagnostic/matchmaking_diagnostic.client.h"
#include "platform/core/Manager.h"

namespace modes {

/// For developers: makes the server look for matches at once. The game doesn't have it.
class MatchMakerDiagnosticManager : public platform::Manager {
public:
    explicit MatchMakerDiagnosticManager(platform::Root& root);

    /// How many matches it has made of those who search for that mode.
    base::Task<int32_t> InvokeMatchMaker(std::string gameMode);

private:
    const multiplayer::services::matchmaking::diagnostic::MatchMakingDiagnosticServiceClient
        _client;
};

}  // namespace modes
