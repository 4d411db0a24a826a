#pragma once

namespace localserver {

class Server;

/// Shows the app review prompt when a client triggers it, until the player has acknowledged one.
/// After that, only requests that bypass the repeat delay show it.
class AppReviewService {
public:
    explicit AppReviewService(Server& server);
};

}  // namespace localserver
