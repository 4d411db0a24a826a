#pragma once

namespace localserver {

class Server;

/// Tells the server's time.
class ClockService {
public:
    explicit ClockService(Server& server);
};

}  // namespace localserver
