#pragma once

namespace localserver {

class Server;

/// Who defends players' missions against other players.
class FightingPvPService {
public:
    explicit FightingPvPService(Server& server);
};

}  // namespace localserver
