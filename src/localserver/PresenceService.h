#pragma once

#include "social/assets/presence/common/presence.fwd.h"

namespace localserver {

class ListsService;
class Player;
class ProfileService;
class Server;

/// Tells players which of their friends are online. Friends are those in `ListsService`, not on
/// Discord.
class PresenceService {
public:
    explicit PresenceService(Server& server);

private:
    using RichPresence = social::assets::presence::common::RichPresence;

    void Set(Player& player, int status, const RichPresence& richPresence);

    Server& _server;
    ListsService& _lists;
    ProfileService& _profiles;
};

}  // namespace localserver
