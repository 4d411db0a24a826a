#pragma once

namespace localserver {

class Server;

/// Manages the players' accounts: other login methods, legal documents, marketing consent and
/// account deletion. An account is deleted at the first login after its grace period. The legal
/// documents come from the config data.
class AccountService {
public:
    explicit AccountService(Server& server);
};

}  // namespace localserver
