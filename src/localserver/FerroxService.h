#pragma once

#include <map>
#include <mutex>
#include <string>

namespace localserver {

class Server;

/// Issues the tokens with which players log in to the realtime relay.
class FerroxService {
public:
    explicit FerroxService(Server& server);

    /// Returns the id of the player whom the token was issued to, or an empty string if it is
    /// invalid. Each token works only once, and only a player's latest one is valid. Thread-safe.
    std::string Redeem(const std::string& token);

private:
    std::mutex _lock;
    std::map<std::string, std::string> _tokens;  // by player
};

}  // namespace localserver
