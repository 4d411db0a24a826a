#pragma once

namespace localserver {

class Server;

/// The players' support: the id by which it knows a player, and the tickets that players write,
/// which are only kept.
class SupportService {
public:
    explicit SupportService(Server& server);
};

}  // namespace localserver
