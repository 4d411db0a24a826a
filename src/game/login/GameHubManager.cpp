/*
 * Asks the game hub service for a login URL over the root's call invoker and passes on only the
 * URL from its response.
 */
#include "game/login/GameHubManager.h"

#include "platform/core/Root.h"
#include "trov/services/gamehub/game/v1/gamehub.pb.h"

namespace game {

GameHubManager::GameHubManager(platform::Root& root)
    : Manager(root, "gamehub"), _client{root.CallInvoker()} {}

base::Task<std::string> GameHubManager::GetLoginUrl(std::string redirectPath) {
    trov::services::gamehub::game::v1::GetLoginUrlRequest request;
    request.set_redirect_path(redirectPath);
    co_return (co_await _client.GetLoginUrl(request)).url();
}

}  // namespace game
