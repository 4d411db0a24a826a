#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/Task.h"

namespace platform {

/// Keeps bytes under text keys for a later run, for as long as there is room. Any thread.
class ICache {
public:
    virtual ~ICache() = default;

    virtual base::Task<std::optional<std::string>> Get(std::string key) = 0;
    virtual base::Task<> Set(std::string key, std::string value) = 0;
    virtual base::Task<> Delete(std::string key) = 0;
};

class ICacheFactory {
public:
    virtual ~ICacheFactory() = default;

    /// An empty key leaves the entries unencrypted.
    virtual std::shared_ptr<ICache> CreateCache(const std::string& name,
                                                const std::string& encryptionKey) = 0;
};

/// Forgets everything at once.
class NullCache : public ICache {
public:
    base::Task<std::optional<std::string>> Get(std::string key) override;
    base::Task<> Set(std::string key, std::string value) override;
    base::Task<> Delete(std::string key) override;
};

class NullCacheFactory : public ICacheFactory {
public:
    std::shared_ptr<ICache> CreateCache(const std::string& name,
                                        const std::string& encryptionKey) override;
};

/// Encrypts the values on their way into another cache.
class EncryptedCache : public ICache {
public:
    EncryptedCache(std::shared_ptr<ICache> inner, std::string encryptionKey)
        : _inner(std::move(inner)), _encryptionKey(std::move(encryptionKey)) {}

    base::Task<std::optional<std::string>> Get(std::string key) override;
    base::Task<> Set(std::string key, std::string value) override;
    base::Task<> Delete(std::string key) override;

private:
    const std::shared_ptr<ICache> _inner;
    const std::string _encryptionKey;
};

}  // namespace platform
