#pragma once

namespace localserver {

class Server;

/// Keeps the players' dropboxes. An entry of the type "ibox" makes one, whose goods are the list
/// "dropbox/<id>" of the config data, one in each slot; "pbox" gives the player the first that is
/// left.
class DropboxService {
public:
    explicit DropboxService(Server& server);
};

}  // namespace localserver
