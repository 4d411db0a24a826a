#pragma once

namespace localserver {

class Server;

/// Stores the players' wishlists. The config data defines what players can choose.
class WishlistsService {
public:
    explicit WishlistsService(Server& server);
};

}  // namespace localserver
