#pragma once

namespace localserver {

class Server;

/// Asks players for a review when their client wants it, until they have answered once.
class AppReviewService {
public:
    explicit AppReviewService(Server& server);
};

}  // namespace localserver
