#pragma once

#include <string>

#include "player/services/username/game/v1/username.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class ProfileService;
class Server;

/// Lets players change what their profiles show, and find each other by name. Names have 3 to 15
/// characters, no word of the config's `NameRules`, and one player each.
class UsernameService {
public:
    explicit UsernameService(Server& server);

private:
    using SearchRequest = player::services::username::game::v1::SearchRequest;
    using SearchResponse = player::services::username::game::v1::SearchResponse;

    /// Fails for a name that the player can't have.
    void Check(Player& player, const std::string& name);
    SearchResponse Search(const Player& player, const SearchRequest& request);

    AssetsService& _assets;
    ProfileService& _profiles;
};

}  // namespace localserver
