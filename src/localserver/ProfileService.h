#pragma once

#include <google/protobuf/struct.pb.h>

#include <string>
#include <vector>

#include "zek/assets/profile/common/playerprofile.fwd.h"

namespace localserver {

class AssetsService;
class NotificationsService;
class Player;
class Server;

/// Manages the players' public profiles. Besides the players who have logged in, there are
/// fictional ones: the config data's assets of the type `PlayerProfile`, whose ids are the players'
/// ids.
class ProfileService {
public:
    using PlayerProfile = zek::assets::profile::common::PlayerProfile;
    using Value = google::protobuf::Value;

    explicit ProfileService(Server& server);

    // Call the following only within a step.

    /// Returns the ids of all players, including the fictional ones.
    std::vector<std::string> Ids() const;
    /// Returns null if there is no such player.
    Player* Find(const std::string& id);
    PlayerProfile Of(Player& player) const;
    /// Returns an empty string if there is no such player.
    std::string NameOf(const std::string& id);
    /// Sets a detail of the profile and notifies all clients, because they keep the profiles of
    /// other players, too.
    void Set(Player& player, const std::string& key, Value value);
    void Set(Player& player, const std::string& key, const std::string& text);

private:
    Server& _server;
    AssetsService& _assets;
    NotificationsService& _notifications;
};

}  // namespace localserver
