#pragma once

#include <functional>

#include "engine/assets/AssetOperation.h"

namespace engine {

/// Loads an asset. As long as one of its bundles can't be fetched, it retries after increasing
/// delays. A synchronous wait makes at most three attempts, without delays.
class RetryingLoadAssetOperation final : public AssetOperation {
public:
    static constexpr int BaseRetryDelayMs = 1000;
    static constexpr int MaxRetryDelayMs = 30000;
    static constexpr int MaxSyncAttempts = 3;

    using AttemptFailed =
        std::function<void(const std::string& key, const std::exception_ptr& error, int attempt)>;
    /// `accepts` returns whether an asset has the requested type.
    RetryingLoadAssetOperation(std::string key, bool (*accepts)(const Object&),
                               AttemptFailed attemptFailed)
        : _key(std::move(key)), _accepts(accepts), _attemptFailed(std::move(attemptFailed)) {}

    std::string DebugName() const override { return "RetryingLoadAsset(" + _key + ")"; }

protected:
    void Execute() override { StartAttempt(); }
    void Destroy() override;
    float Progress() const override { return _inner.Percent(); }
    void InvokeWaitForCompletion() override;

private:
    void StartAttempt();
    void OnAttemptDone();
    /// Returns the error of the last attempt, or null. An asset of the wrong type is an error too.
    std::exception_ptr AttemptError() const;
    static base::Task<> RetryLater(std::weak_ptr<AssetOperation> self, int attempt, int delayMs);

    const std::string _key;
    bool (*const _accepts)(const Object&);
    const AttemptFailed _attemptFailed;

    AssetHandle<Object> _inner;  // invalid between attempts
    bool _destroyed = false;
    int _attempt = 0;
    int _syncAttempt = 0;  // number of the attempt during a synchronous wait, otherwise 0
};

}  // namespace engine
