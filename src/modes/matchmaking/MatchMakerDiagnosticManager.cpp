/*
 * Asks the server's matchmaker to run for one game mode and hands back the match count from its
 * reply, keeping no state between calls.
 */
#include "modes/matchmaking/MatchMakerDiagnosticManager.h"

#include "multiplayer/services/matchmaking/diagnostic/matchmaking_diagnostic.pb.h"
#include "platform/core/Root.h"

namespace modes {

using multiplayer::services::matchmaking::diagnostic::InvokeMatchMakerRequest;

MatchMakerDiagnosticManager::MatchMakerDiagnosticManager(platform::Root& root)
    : Manager(root, "matchmaking_diagnostics"), _client{root.CallInvoker()} {}

base::Task<int32_t> MatchMakerDiagnosticManager::InvokeMatchMaker(std::string gameMode) {
    InvokeMatchMakerRequest request;
    request.set_game_mode(std::move(gameMode));
    // The namespace comes from the app's config, so callers choose only the game mode.
    request.set_namespace_(Root().Config().Namespace);
    const auto reply = co_await _client.InvokeMatchMaker(std::move(request));
    co_return reply.number_of_matches();
}

}  // namespace modes
