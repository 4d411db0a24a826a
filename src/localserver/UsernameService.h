#pragma once

#include <string>

#include "player/services/username/game/v1/username.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class ProfileService;
class Server;

/// Lets players edit their profiles and find each other by name. A name must have 3 to 15
/// characters, be unique, and contain none of the words restricted by the config data's
/// `NameRules`.
class UsernameService {
public:
    explicit UsernameService(Server& server);

private:
    using SearchRequest = player::services::username::game::v1::SearchRequest;
    using SearchResponse = player::services::username::game::v1::SearchResponse;

    /// Throws if the player can't have this name.
    void Check(Player& player, const std::string& name);
    SearchResponse Search(const Player& player, const SearchRequest& request);

    AssetsService& _assets;
    ProfileService& _profiles;
};

}  // namespace localserver
