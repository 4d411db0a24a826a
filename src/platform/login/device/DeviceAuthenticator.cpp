#include "platform/login/device/DeviceAuthenticator.h"

#include "base/Clock.h"
#include "base/Encoding.h"
#include "base/Guid.h"
#include "base/Json.h"
#include "base/MainThread.h"
#include "base/WorkerPool.h"
#include "engine/device/Device.h"
#include "platform/core/ClockManager.h"
#include "platform/core/CloudBuildInfo.h"
#include "platform/core/Root.h"
#include "platform/login/device/EntityId.h"
#include "zek/assets/device/common/device.pb.h"

namespace platform {

using namespace std::chrono_literals;
using base::Json;
using zek::assets::entity::common::ENTITY_TYPE_ANONDEVICE;

namespace {

constexpr const char* accountKeychainKey = "account_key";
constexpr const char* deviceKeychainKey = "device_key";
constexpr const char* deviceInstanceKeychainKey = "device_instance_id";

/// Returns an empty string if the device has no advertising id or doesn't provide it within three
/// seconds.
base::Task<std::string> GetAdvertisingId() {
    const auto& ask = engine::Device::Current().GetAdvertisingId;
    if (!ask) co_return "";
    const base::Task<std::string> answer = ask();
    base::CancellationSource waiting;
    const size_t first = co_await base::WhenAny(
        std::vector<base::AnyTask>{answer, base::Delay(3s, waiting.Token())});
    waiting.Cancel();
    if (first != 0 || answer.Error()) co_return "";
    co_return co_await answer;
}

base::Task<> SetKeyAside(std::shared_ptr<IKeychain> keychain, std::string damaged) {
    for (const auto& [name, scope] : {std::pair(accountKeychainKey, KeychainScope::Account),
                                      std::pair(deviceKeychainKey, KeychainScope::Device)}) {
        // Another process may already have set the key aside and created a new one.
        if (co_await keychain->Read(name, scope) != damaged) continue;
        const std::string aside = std::string(name) + "_damaged_" + base::NewGuid();
        co_await keychain->Write(aside, damaged, scope);
        co_await keychain->Delete(name, scope);
    }
}

void AddId(zek::assets::device::common::DeviceInstance& instance, const std::string& id,
           const std::string& value) {
    auto& entry = *instance.add_ids();
    entry.set_id(id);
    entry.set_value(value);
}

}  // namespace

zek::assets::device::common::Platform PlatformUtils::GetPlatform() {
    return zek::assets::device::common::PLATFORM_ANDROID;
}

base::Task<> DeviceAuthenticator::Init(google::protobuf::Struct) { co_return; }
base::Task<> DeviceAuthenticator::Logout() { co_return; }

base::Task<std::string> DeviceAuthenticator::Authenicate(bool) {
    co_await InitKeyPair();
    co_return Sign(co_await GetDeviceJWT());
}

base::Task<> DeviceAuthenticator::InitKeyPair() {
    if (_key) co_return;
    const auto keychain = _root.Config().Keychain;
    auto blob = co_await keychain->Read(accountKeychainKey, KeychainScope::Account);
    if (!blob || blob->empty()) {
        blob = co_await keychain->Read(deviceKeychainKey, KeychainScope::Device);
        if (!blob || blob->empty()) {
            blob = co_await base::RunOnWorker([] { return DeviceKey::Generate().Blob(); });
        }
        // Another process may have stored a key in the meantime. `Add` then returns that key.
        blob = co_await keychain->Add(accountKeychainKey, *std::move(blob), KeychainScope::Account);
    }
    try {
        _key.emplace(*blob);
    } catch (const base::FormatError& error) {
        throw DamagedKeychainException(
            std::string("the account's key is damaged: ") + error.what(),
            [keychain, damaged = *blob] { return SetKeyAside(keychain, damaged); });
    }
    co_await InitDeviceInstanceId();
}

base::Task<> DeviceAuthenticator::InitDeviceInstanceId() {
    const auto keychain = _root.Config().Keychain;
    const auto stored = co_await keychain->Read(deviceInstanceKeychainKey, KeychainScope::Device);
    if (stored && TryGetEntityType(*stored) == ENTITY_TYPE_ANONDEVICE) {
        _deviceInstanceId = *stored;
        co_return;
    }
    const std::string id = NewEntityId(ENTITY_TYPE_ANONDEVICE);
    if (!stored || stored->empty()) {
        _deviceInstanceId =
            co_await keychain->Add(deviceInstanceKeychainKey, id, KeychainScope::Device);
    } else {
        co_await keychain->Write(deviceInstanceKeychainKey, id, KeychainScope::Device);
        _deviceInstanceId = id;
    }
}

base::Task<DeviceAuthenticator::DeviceJWT> DeviceAuthenticator::GetDeviceJWT() {
    DeviceJWT claims;
    claims.set_ver(1);
    if (_key) claims.set_pub(base::ToBase64(_key->PublicKey()));
    *claims.mutable_exp() =
        base::ToTimestamp(_root.MustGetManagerOfType<ClockManager>().ServerNow() + 5min);
    *claims.mutable_dev() = co_await GetDevice();
    *claims.mutable_inst() = co_await GetInstance();
    co_return claims;
}

base::Task<DeviceAuthenticator::Device> DeviceAuthenticator::GetDevice() {
    co_await base::SwitchToMainThread();
    const engine::Device& current = engine::Device::Current();
    Device device;
    device.set_pla(PlatformUtils::GetPlatform());
    device.set_mod(current.Model);
    device.set_nam(current.Name);
    device.set_cpu(current.Processor);
    device.set_gpu(current.GraphicsName);
    device.set_mem(static_cast<float>(current.SystemMemory / 1024));
    co_return device;
}

base::Task<DeviceAuthenticator::DeviceInstance> DeviceAuthenticator::GetInstance() {
    if (_deviceInstanceId.empty()) co_await InitDeviceInstanceId();
    co_await base::SwitchToMainThread();
    const engine::Device& device = engine::Device::Current();
    DeviceInstance instance;
    instance.set_id(_deviceInstanceId);
    instance.set_gv(device.AppVersion);
    instance.set_osv(device.OperatingSystem);
    instance.set_bun(device.AppId);

    const auto build = co_await CloudBuildInfo::ParseFromResources();
    instance.set_bn(build ? build->BuildNumber : 1);
    instance.set_bh(build ? build->ShortCommitSHA() : "dev");

    const auto& additional = _root.Config().AdditionalPlatformIds;
    const auto add = [&](const std::string& id, const std::string& value) {
        if (!additional.contains(id)) AddId(instance, id, value);
    };
    add("sdk", "norvu");
    add("uid", device.UniqueId);
    const std::string advertisingId = co_await GetAdvertisingId();
    if (!advertisingId.empty()) add("aid", advertisingId);
    for (const auto& [id, value] : additional) AddId(instance, id, value);
    co_return instance;
}

std::string DeviceAuthenticator::Sign(const DeviceJWT& claims) const {
    const DeviceInstance& instance = claims.inst();
    const Device& device = claims.dev();
    Json ids = Json::array();
    for (const auto& id : instance.ids()) ids.push_back({{"Id", id.id()}, {"Value", id.value()}});
    const Json header = {{"alg", "RS256"}, {"typ", "JWT"}};
    const Json payload = {
        {"Ver", claims.ver()},
        {"Pub", claims.pub()},
        {"Inst",
         {{"Gv", instance.gv()},
          {"Osv", instance.osv()},
          {"Bun", instance.bun()},
          {"Ids", ids},
          {"Bn", instance.bn()},
          {"Bh", instance.bh()},
          {"Id", instance.id()}}},
        {"Dev",
         {{"Mod", device.mod()},
          {"Nam", device.nam()},
          {"Pla", static_cast<int>(device.pla())},
          {"Cpu", device.cpu()},
          {"Gpu", device.gpu()},
          {"Mem", device.mem()},
          {"Caps", nullptr}}},
        {"Exp", {{"Seconds", claims.exp().seconds()}, {"Nanos", claims.exp().nanos()}}}};
    const std::string signedText = base::ToBase64Url(base::WriteJson(header)) + "." +
                                   base::ToBase64Url(base::WriteJson(payload));
    return signedText + "." + base::ToBase64Url(_key->Sign(signedText));
}

}  // namespace platform
