#pragma once

namespace localserver {

class Server;

/// Opens rifts to players, following the schedule "rifts" in "server-rifts".
class RiftsService {
public:
    explicit RiftsService(Server& server);
};

}  // namespace localserver
