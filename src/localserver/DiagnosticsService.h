#pragma once

namespace localserver {

class Server;

/// Handles the calls of developer tools and tests: granting and upgrading heroes, and methods that
/// fail, stream or push on demand. A group of heroes is the list "debug-heroes/<group>" in the
/// config data.
class DiagnosticsService {
public:
    explicit DiagnosticsService(Server& server);

private:
    static void HandleHeroes(Server& server);
    static void HandleTests(Server& server);
};

}  // namespace localserver
