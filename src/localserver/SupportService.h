#pragma once

namespace localserver {

class Server;

/// Customer support: gives players the id by which support knows them, and stores the tickets that
/// they write.
class SupportService {
public:
    explicit SupportService(Server& server);
};

}  // namespace localserver
