#include "platform/core/storage/Cache.h"

#include "base/Crypto.h"
#include "base/WorkerPool.h"

namespace platform {

base::Task<std::optional<std::string>> NullCache::Get(std::string) { co_return std::nullopt; }
base::Task<> NullCache::Set(std::string, std::string) { co_return; }
base::Task<> NullCache::Delete(std::string) { co_return; }

std::shared_ptr<ICache> NullCacheFactory::CreateCache(const std::string&, const std::string&) {
    return std::make_shared<NullCache>();
}

namespace {

// Free functions, because the cache may be destroyed before these coroutines end.

base::Task<std::optional<std::string>> GetDecrypted(std::shared_ptr<ICache> inner, std::string key,
                                                    std::string encryptionKey) {
    const std::optional<std::string> stored = co_await inner->Get(std::move(key));
    if (!stored) co_return std::nullopt;
    co_return co_await base::RunOnWorker([&] { return base::DecryptAes(*stored, encryptionKey); });
}

base::Task<> SetEncrypted(std::shared_ptr<ICache> inner, std::string key, std::string value,
                          std::string encryptionKey) {
    std::string stored =
        co_await base::RunOnWorker([&] { return base::EncryptAes(value, encryptionKey); });
    co_await inner->Set(std::move(key), std::move(stored));
}

}  // namespace

base::Task<std::optional<std::string>> EncryptedCache::Get(std::string key) {
    return GetDecrypted(_inner, std::move(key), _encryptionKey);
}
base::Task<> EncryptedCache::Set(std::string key, std::string value) {
    return SetEncrypted(_inner, std::move(key), std::move(value), _encryptionKey);
}
base::Task<> EncryptedCache::Delete(std::string key) { return _inner->Delete(std::move(key)); }

}  // namespace platform
