#pragma once

#include <memory>

#include "platform/core/Authenticator.h"
#include "platform/core/Logger.h"

namespace game {

/// Logs in with the account that is signed in to the phone's games service.
class GooglePlayGamesAuthenticator : public platform::IAuthenticator {
public:
    static constexpr const char* AuthName = "gpg";

    explicit GooglePlayGamesAuthenticator(platform::Root& root);

    std::string Name() const override { return AuthName; }
    bool IsSilent() const override { return true; }
    base::Task<> Init(google::protobuf::Struct data) override;
    base::Task<std::string> Authenicate(bool silent) override;
    base::Task<> Logout() override;

private:
    const std::shared_ptr<platform::Logger> _logger;
};

}  // namespace game
