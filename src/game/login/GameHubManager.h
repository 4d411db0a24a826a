#pragma once

#include <string>

#include "platform/core/Manager.h"
#include "trov/services/gamehub/game/v1/gamehub.client.h"

namespace game {

/// Provides URLs that log the player in on the game's web site. The game itself doesn't create this
/// manager.
class GameHubManager : public platform::Manager {
public:
    explicit GameHubManager(platform::Root& root);

    /// `redirectPath` is the page to open after the login; it may be empty.
    base::Task<std::string> GetLoginUrl(std::string redirectPath = {});

private:
    const trov::services::gamehub::game::v1::GameHubServiceClient _client;
};

}  // namespace game
