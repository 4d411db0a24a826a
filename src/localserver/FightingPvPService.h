#pragma once

namespace localserver {

class Server;

/// Stores which heroes defend a player's missions against other players.
class FightingPvPService {
public:
    explicit FightingPvPService(Server& server);
};

}  // namespace localserver
