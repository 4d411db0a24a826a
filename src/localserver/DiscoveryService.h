#pragma once

namespace localserver {

class Server;

/// What developers choose before a login: config data, of which there is one namespace, and an
/// account to begin with. Such a snapshot is an `AccountSnapshotInfo` of the config; beyond what
/// all new players have, it gives the list "snapshot/" and its id.
class DiscoveryService {
public:
    explicit DiscoveryService(Server& server);
};

}  // namespace localserver
