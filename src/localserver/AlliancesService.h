#pragma once

namespace localserver {

class Server;

/// Lets players create alliances. The server treats an alliance as a player of its own, so that
/// clients can make calls on its behalf with the alliance's token.
class AlliancesService {
public:
    explicit AlliancesService(Server& server);
};

}  // namespace localserver
