/*
 * Keeps one login token per player in a map that a lock guards, because tokens may be redeemed on
 * other threads than the one that handles requests.
 */
#include "localserver/FerroxService.h"

#include <algorithm>

#include "base/Guid.h"
#include "localserver/Server.h"
#include "multiplayer/services/ferrox/game/v1/services.methods.h"

namespace localserver {

using namespace multiplayer::services::ferrox::game::v1;

FerroxService::FerroxService(Server& server) {
    server.Handle(FerroxServiceMethods::GetMultiplayerToken,
                  [this](const GetMultiplayerTokenRequest&, Player& player) {
                      GetMultiplayerTokenResponse response;
                      response.set_token(base::NewGuid());
                      const std::lock_guard lock(_lock);
                      // Overwriting the entry is what makes the player's earlier token invalid.
                      _tokens[player.Id()] = response.token();
                      return response;
                  });
}

std::string FerroxService::Redeem(const std::string& token) {
    const std::lock_guard lock(_lock);
    const auto found =
        std::ranges::find(_tokens, token, &std::pair<const std::string, std::string>::second);
    if (found == _tokens.end()) return "";
    // The id is copied before erase destroys the entry that holds it.
    std::string player = found->first;
    _tokens.erase(found);
    return player;
}

}  // namespace localserver
