#pragma once

namespace localserver {

class Server;

/// What developers' tools and tests ask for: heroes to be given and raised, and methods that fail,
/// stream or push on demand. A group of heroes is a list in the config, "debug-heroes/" and its
/// name.
class DiagnosticsService {
public:
    explicit DiagnosticsService(Server& server);

private:
    static void HandleHeroes(Server& server);
    static void HandleTests(Server& server);
};

}  // namespace localserver
