#pragma once

#include <optional>

#include "platform/core/Authenticator.h"
#include "platform/login/device/DeviceKey.h"
#include "zek/assets/device/common/device.fwd.h"

namespace platform {

class Root;

/// Authenticates guests. A key pair identifies the device and an id identifies the installation.
/// Both are stored in the keychain, and the key signs a description of both. Only one operation may
/// run at a time.
class DeviceAuthenticator : public IAuthenticator {
public:
    using Device = zek::assets::device::common::Device;
    using DeviceInstance = zek::assets::device::common::DeviceInstance;
    using DeviceJWT = zek::assets::device::common::DeviceJWT;

    explicit DeviceAuthenticator(platform::Root& root) : _root(root) {}

    std::string Name() const override { return "guest"; }
    bool IsSilent() const override { return true; }
    base::Task<> Init(google::protobuf::Struct data) override;
    /// Returns a new signed token, which is valid for five minutes.
    base::Task<std::string> Authenicate(bool silent) override;
    base::Task<> Logout() override;

    /// Returns the contents of the token. The public key is missing before the first `Authenicate`.
    base::Task<DeviceJWT> GetDeviceJWT();
    static base::Task<Device> GetDevice();

private:
    base::Task<> InitKeyPair();
    base::Task<> InitDeviceInstanceId();
    base::Task<DeviceInstance> GetInstance();
    std::string Sign(const DeviceJWT& claims) const;

    platform::Root& _root;
    std::optional<DeviceKey> _key;
    std::string _deviceInstanceId;
};

namespace PlatformUtils {

/// The platform that the build is for.
zek::assets::device::common::Platform GetPlatform();

}  // namespace PlatformUtils

}  // namespace platform
