#pragma once

#include "social/assets/presence/common/presence.fwd.h"

namespace localserver {

class ListsService;
class Player;
class ProfileService;
class Server;

/// Tells friends of the platform's own lists who is online.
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
