#pragma once

namespace localserver {

class Server;

/// Manages the players' accounts: other login methods, legal documents, marketing consent and
/// account deletion. An account is deleted at the first login of any player after its grace period,
/// but not while its own player is connected. The legal documents come from the config data.
class AccountService {
public:
    explicit AccountService(Server& server);
};

}  // namespace localserver
