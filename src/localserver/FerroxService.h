#pragma once

#include <map>
#include <mutex>
#include <string>

namespace localserver {

class Server;

/// Gives players the tokens with which the realtime relay lets them in.
class FerroxService {
public:
    explicit FerroxService(Server& server);

    /// Whose token it is; empty for nobody's. It counts once, and only a player's newest. Any
    /// thread.
    std::string Redeem(const std::string& token);

private:
    std::mutex _lock;
    std::map<std::string, std::string> _tokens;  // by player
};

}  // namespace localserver
