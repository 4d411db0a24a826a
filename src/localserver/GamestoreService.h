#pragma once

namespace localserver {

class Server;

/// Trades at the prices of the config data. What a line's context names, such as the gear that is
/// sold, reaches the brokers as extras.
class GamestoreService {
public:
    explicit GamestoreService(Server& server);
};

}  // namespace localserver
