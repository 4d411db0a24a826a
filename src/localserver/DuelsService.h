#pragma once

namespace localserver {

class Server;

/// Processes the results of duels created by `DuelSetups`. Each player reports their own result.
class DuelsService {
public:
    explicit DuelsService(Server& server);
};

}  // namespace localserver
