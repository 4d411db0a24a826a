#pragma once

#include <any>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Keychain.h"
#include "platform/core/Logger.h"
#include "platform/core/storage/Cache.h"
#include "platform/core/storage/Downloader.h"

namespace platform {

class IAuthenticator;
class Manager;
class Root;

/// Factory for `Config::ManagerTypes`, for example `CreateManager<ClockManager>`.
template <class T>
std::shared_ptr<Manager> CreateManager(Root& root) {
    return std::make_shared<T>(root);
}

/// The device services that a client uses. Copies share the services; copying replaces a null
/// service by its default.
struct ConfigServices {
    ConfigServices() = default;
    ConfigServices(ConfigServices&&) = default;
    ConfigServices(const ConfigServices& other) { *this = other; }
    ConfigServices& operator=(ConfigServices&&) = default;
    ConfigServices& operator=(const ConfigServices& other) {
        const ConfigServices defaults;
        LoggerFactory = other.LoggerFactory ? other.LoggerFactory : defaults.LoggerFactory;
        Keychain = other.Keychain ? other.Keychain : defaults.Keychain;
        Downloader = other.Downloader ? other.Downloader : defaults.Downloader;
        CacheFactory = other.CacheFactory ? other.CacheFactory : defaults.CacheFactory;
        return *this;
    }

    std::shared_ptr<platform::LoggerFactory> LoggerFactory = std::make_shared<NullLoggerFactory>();
    std::shared_ptr<IKeychain> Keychain = std::make_shared<MemoryKeychain>();
    std::shared_ptr<IDownloader> Downloader =
        std::make_shared<RetryDownloader>(std::make_shared<HttpDownloader>());
    std::shared_ptr<ICacheFactory> CacheFactory = std::make_shared<NullCacheFactory>();
};

/// Configures a platform client: the server's address, the trusted certificates, the managers to
/// create and the device services to use. The program fills it in and passes it to `Root::Create`.
struct Config : ConfigServices {
    /// An https URI.
    std::string URL;
    /// Trusted root certificates as PEM text. If empty, the system's certificates are used.
    std::string Cert;
    /// Timeout for the answer to a call without its own deadline, and for a sign of life on an idle
    /// connection.
    base::Ticks AnswerTimeout = std::chrono::seconds(30);
    std::string Namespace;
    std::string Signature;
    /// The app store that the build is for.
    std::string Store;
    std::string Country;
    std::string Language;
    /// Keeps the stored values of several clients on one device apart.
    std::string PrefStoreValuePrefix;
    /// Offset from UTC in seconds, overriding the device's time zone.
    std::optional<int32_t> LocalTimeOffset;
    /// The account snapshot to log in with.
    std::string SnapshotID;
    /// Seconds without focus after which the program logs in again.
    int32_t FocusRegloginTimeout = 60;

    LogLevel GlobalLogLevel = LogLevel::Disabled;
    std::map<std::string, LogLevel> ChannelLogLevels;

    /// Managers are created, initialized and updated in this order.
    std::vector<std::shared_ptr<Manager> (*)(Root&)> ManagerTypes;
    std::vector<std::shared_ptr<IAuthenticator> (*)(Root&)> AdditionalAuthenicatorTypes;

    /// Sent with every call.
    std::map<std::string, std::string> AdditionalHeaders;
    std::map<std::string, std::string> AdditionalPlatformIds;
    std::map<std::string, std::any> CustomData;
};

}  // namespace platform
