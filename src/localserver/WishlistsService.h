#pragma once

namespace localserver {

class Server;

/// Keeps what players wish for, out of the choices of the config data.
class WishlistsService {
public:
    explicit WishlistsService(Server& server);
};

}  // namespace localserver
