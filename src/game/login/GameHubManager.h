#pragma once

#include <string>

#include "platform/core/Manager.h"
#include "trov/services/gamehub/game/v1/gamehub.client.h"

namespace game {

/// Gives addresses by which the player is logged in on the game's web site. No part of the game
/// makes it.
class GameHubManager : public platform::Manager {
public:
    explicit GameHubManager(platform::Root& root);

    /// `redirectPath` is where the player comes out on the site; it may be empty.
    base::Task<std::string> GetLoginUrl(std::string redirectPath = {});

private:
    const trov::services::gamehub::game::v1::GameHubServiceClient _client;
};

}  // namespace game
