#pragma once

namespace localserver {

class Server;

/// Serves the options that developers have before a login: the namespace of the config data, of
/// which there is only one, and an account snapshot to start with. Snapshots are the
/// `AccountSnapshotInfo` assets in the config data. A player who starts with one receives the list
/// "snapshot/<id>" in addition to what all new players have.
class DiscoveryService {
public:
    explicit DiscoveryService(Server& server);
};

}  // namespace localserver
