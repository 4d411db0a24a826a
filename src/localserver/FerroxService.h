#pragma once

namespace localserver {

class Server;

/// Gives out tokens for the relay. The relay of one's own machine doesn't ask for them.
class FerroxService {
public:
    explicit FerroxService(Server& server);
};

}  // namespace localserver
