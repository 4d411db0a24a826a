#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/Task.h"

namespace platform {

/// Keeps binary values under text keys for later runs, as long as there is room. Thread-safe.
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

    /// Entries aren't encrypted if `encryptionKey` is empty.
    virtual std::shared_ptr<ICache> CreateCache(const std::string& name,
                                                const std::string& encryptionKey) = 0;
};

/// Stores nothing.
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

/// Encrypts values before they are stored in another cache.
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
