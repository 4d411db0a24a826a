#pragma once

namespace localserver {

class Server;

/// Manages the players' accounts: other login methods, legal documents, marketing consent and
/// account deletion. Deletion requests are only recorded, with the end of their grace period. The
/// legal documents come from the config data.
class AccountService {
public:
    explicit AccountService(Server& server);
};

}  // namespace localserver
