#pragma once

namespace localserver {

class Server;

/// Takes the reports of duels that `DuelSetups` has made. Each player has a result of his own.
class DuelsService {
public:
    explicit DuelsService(Server& server);
};

}  // namespace localserver
