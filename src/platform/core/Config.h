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

/// `CreateManager<ClockManager>`, an entry in the list of managers.
template <class T>
std::shared_ptr<Manager> CreateManager(Root& root) {
    return std::make_shared<T>(root);
}

/// The device's services for a client. Copies share them, and have the default in the place of one
/// that is null.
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

/// All that a platform client is told: where the server is, what to trust, which managers to make
/// and which services of the device to use. The program fills it and gives it to `Root::Create`.
struct Config : ConfigServices {
    /// An https URI.
    std::string URL;
    /// The trusted authorities as PEM text; empty means the system's.
    std::string Cert;
    /// How long the server may take to answer a call without a deadline of its own, or to give a
    /// sign of life on a quiet connection.
    base::Ticks AnswerTimeout = std::chrono::seconds(30);
    std::string Namespace;
    std::string Signature;
    /// The app store that the build is for.
    std::string Store;
    std::string Country;
    std::string Language;
    /// Keeps the stored values of several clients on one device apart.
    std::string PrefStoreValuePrefix;
    /// Seconds from UTC, in place of the device's own offset.
    std::optional<int32_t> LocalTimeOffset;
    /// The account snapshot to log in with.
    std::string SnapshotID;
    /// Seconds without focus after which the program logs in again.
    int32_t FocusRegloginTimeout = 60;

    LogLevel GlobalLogLevel = LogLevel::Disabled;
    std::map<std::string, LogLevel> ChannelLogLevels;

    /// They are made, initialised and updated in this order.
    std::vector<std::shared_ptr<Manager> (*)(Root&)> ManagerTypes;
    std::vector<std::shared_ptr<IAuthenticator> (*)(Root&)> AdditionalAuthenicatorTypes;

    /// Sent with every call.
    std::map<std::string, std::string> AdditionalHeaders;
    std::map<std::string, std::string> AdditionalPlatformIds;
    std::map<std::string, std::any> CustomData;
};

}  // namespace platform
