#pragma once

#include <google/protobuf/struct.pb.h>

#include <string>
#include <vector>

#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace localserver {

class AssetsService;
class Player;
class Server;

/// What players show of themselves to all others. Besides those who have logged in there are
/// made-up ones: the config data's assets of the type `PlayerProfile`, whose ids are the players'.
class ProfileService {
public:
    using PlayerProfile = zek::assets::profile::common::PlayerProfile;
    using Value = google::protobuf::Value;

    explicit ProfileService(Server& server);

    // Within a step.

    /// The ids of all players.
    std::vector<std::string> Ids() const;
    /// None if there is no such player.
    Player* Find(const std::string& id);
    PlayerProfile Of(Player& player) const;
    /// Empty if there is no such player.
    std::string NameOf(const std::string& id);
    /// Puts a detail into the profile, and tells the player's clients.
    void Set(Player& player, const std::string& key, Value value);
    void Set(Player& player, const std::string& key, const std::string& text);

private:
    Server& _server;
    AssetsService& _assets;
};

}  // namespace localserver
