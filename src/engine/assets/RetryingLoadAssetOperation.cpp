/*
 * Loads an asset through an inner handle and starts again when a bundle couldn't be fetched. Each
 * attempt ends in `OnAttemptDone`, which completes or fails the operation, or releases the handle
 * for another attempt. That one is started by the timer in `RetryLater` or, during a synchronous
 * wait, by the loop in `InvokeWaitForCompletion`; `_syncAttempt` tells which of them is in charge.
 */
#include "engine/assets/RetryingLoadAssetOperation.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Unhandled.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/AssetSystem.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

// The fetch failure may be wrapped in other exceptions, so this follows the chain of inner ones
// until it finds it or the chain ends.
bool IsFetchFailure(std::exception_ptr error) {
    while (error) {
        try {
            std::rethrow_exception(error);
        } catch (const RemoteProviderException&) {
            return true;
        } catch (const base::Exception& other) {
            error = other.Inner();
        } catch (...) {
            return false;
        }
    }
    return false;
}

}  // namespace

void RetryingLoadAssetOperation::Destroy() {
    _destroyed = true;
    _inner.Release();
}

void RetryingLoadAssetOperation::StartAttempt() {
    ++_attempt;
    _inner = AssetSystem::Current().Load(_key);
    _inner.OnDone([this](Object*) { OnAttemptDone(); });
}

std::exception_ptr RetryingLoadAssetOperation::AttemptError() const {
    if (_inner.Error() || _accepts(*_inner.Result())) return _inner.Error();
    return std::make_exception_ptr(
        ProviderException(_key + " is an asset of another type", nullptr));
}

void RetryingLoadAssetOperation::OnAttemptDone() {
    // A subscriber may drop the last reference to the operation, so this one keeps it alive until
    // the method returns.
    const auto self = shared_from_this();
    const auto error = AttemptError();
    if (!error) return Complete(_inner.Result());

    _attemptFailed(_key, error, _attempt);
    if (_destroyed) return;  // a subscriber has released the operation
    if (!IsFetchFailure(error) || _syncAttempt == MaxSyncAttempts) return Fail(error);
    // The delays are 1000, 2000, 4000, 8000 and 16000 ms, then 32000 cut to 30000. Limiting the
    // shift to 5 keeps it from overflowing after many attempts.
    const int delay = std::min(BaseRetryDelayMs << std::min(_attempt - 1, 5), MaxRetryDelayMs);
    if (_attempt < 4 || _attempt % 10 == 0) {
        Log::Warning(
            base::CompositeFormat("[Corvane] Load of '{0}' failed fetching a bundle "
                                  "(attempt {1}), retrying in {2} ms: {3}",
                                  _key, _attempt, delay, base::MessageOf(error)));
    }
    _inner.Release();
    if (_syncAttempt == 0) base::FireAndForget(RetryLater(weak_from_this(), _attempt, delay));
}

base::Task<> RetryingLoadAssetOperation::RetryLater(std::weak_ptr<AssetOperation> self, int attempt,
                                                    int delayMs) {
    co_await base::Delay(std::chrono::milliseconds(delayMs));
    const auto operation = self.lock();
    if (!operation) co_return;
    auto& retrying = static_cast<RetryingLoadAssetOperation&>(*operation);
    // A synchronous wait may have made further attempts during the delay. The attempt number then
    // differs, and this timer must not start another one.
    const bool isDue = !retrying._destroyed && !retrying.IsComplete() &&
                       retrying._attempt == attempt && !retrying._inner.Valid();
    if (isDue) retrying.StartAttempt();
}

void RetryingLoadAssetOperation::InvokeWaitForCompletion() {
    // An attempt that is already running counts as the first.
    for (_syncAttempt = 1; !_destroyed && !IsComplete(); ++_syncAttempt) {
        if (!_inner.Valid()) StartAttempt();
        _inner.Wait();  // calls OnAttemptDone
    }
    _syncAttempt = 0;
}

}  // namespace engine
