#pragma once

namespace localserver {

class Server;

/// Stores the players' dropboxes. A brokerage entry of the type "ibox" creates one that contains
/// the config list "dropbox/<id>", one item in each slot; an entry of the type "pbox" gives the
/// player the first remaining item.
class DropboxService {
public:
    explicit DropboxService(Server& server);
};

}  // namespace localserver
