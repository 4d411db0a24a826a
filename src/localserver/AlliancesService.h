#pragma once

namespace localserver {

class Server;

/// Players found alliances, which the server takes for players of their own: with their tokens
/// clients call in their names.
class AlliancesService {
public:
    explicit AlliancesService(Server& server);
};

}  // namespace localserver
