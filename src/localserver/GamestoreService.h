#pragma once

namespace localserver {

class Server;

/// Buys and sells at the prices in the config data. The context of a purchase or sale, such as
/// which gear is sold, is passed to the brokers as extras.
class GamestoreService {
public:
    explicit GamestoreService(Server& server);
};

}  // namespace localserver
