#pragma once

#include <memory>
#include <string>

#include "base/Task.h"

namespace google::protobuf {
class Struct;
}

namespace platform {

class Root;

/// A way to prove the player's identity to the server. The login manager creates one instance of
/// each configured class and keeps it under its name.
class IAuthenticator {
public:
    virtual ~IAuthenticator() = default;

    /// The name under which the server knows this authenticator.
    virtual std::string Name() const = 0;
    /// True if this authenticator never prompts the player.
    virtual bool IsSilent() const = 0;
    /// Called at the start of each login with the server's data for this authenticator.
    virtual base::Task<> Init(google::protobuf::Struct data) = 0;
    /// Returns the credential for the server, or an empty string if there is none. Must not prompt
    /// the player if `silent` is true.
    virtual base::Task<std::string> Authenicate(bool silent) = 0;
    virtual base::Task<> Logout() = 0;
};

/// Factory for the configuration's list, for example `CreateAuthenticator<DeviceAuthenticator>`.
template <class T>
std::shared_ptr<IAuthenticator> CreateAuthenticator(Root& root) {
    return std::make_shared<T>(root);
}

}  // namespace platform
