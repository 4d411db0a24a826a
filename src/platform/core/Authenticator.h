#pragma once

#include <memory>
#include <string>

#include "base/Task.h"

namespace google::protobuf {
class Struct;
}

namespace platform {

class Root;

/// One way to prove who the player is. The login manager makes one of each configured class, gives
/// it the root, and keeps it under its name.
class IAuthenticator {
public:
    virtual ~IAuthenticator() = default;

    /// The authenticator's name, by which the server knows it, too.
    virtual std::string Name() const = 0;
    /// Whether it never asks the player anything.
    virtual bool IsSilent() const = 0;
    /// At the start of each login, with what the server has for this authenticator.
    virtual base::Task<> Init(google::protobuf::Struct data) = 0;
    /// The credential for the server; empty when there is none. `silent` forbids to ask the player.
    virtual base::Task<std::string> Authenicate(bool silent) = 0;
    virtual base::Task<> Logout() = 0;
};

/// For the configuration's list: `CreateAuthenticator<DeviceAuthenticator>`.
template <class T>
std::shared_ptr<IAuthenticator> CreateAuthenticator(Root& root) {
    return std::make_shared<T>(root);
}

}  // namespace platform
