#pragma once

namespace localserver {

class Server;

/// What players do with their accounts: other ways to log in, legal documents, the consent to
/// marketing and the end of the account, which comes after a grace period. The documents are those
/// of the config data, by their ids.
class AccountService {
public:
    explicit AccountService(Server& server);
};

}  // namespace localserver
