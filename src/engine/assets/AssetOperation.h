#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"

namespace engine {

/// The base of all that is behind an `AssetHandle`. It lives for as long as somebody holds it.
/// Main thread only.
class AssetOperation : public std::enable_shared_from_this<AssetOperation> {
public:
    virtual ~AssetOperation() = default;
    virtual std::string DebugName() const = 0;

    /// Starts the operation; the handle is the first hold on it.
    static AnyAssetHandle Start(std::shared_ptr<AssetOperation> operation);
    /// One more hold on an operation that has been started.
    AnyAssetHandle Acquire();

    /// False once it has failed or nobody holds it any more.
    bool CanBeShared() const { return !_isDestroyed && _status != AssetStatus::Failed; }

    /// Gives the operation up, whoever holds it: what it gave is gone.
    void Abandon();
    static void AbandonAll();
    /// Whether anything that somebody holds is still on its way.
    static bool IsAnyRunning();

protected:
    virtual void Execute() = 0;
    /// Nobody holds it any more.
    virtual void Destroy() {}
    virtual float Progress() const { return 0; }
    /// Blocks until the operation is complete. Mustn't run the main thread's jobs.
    virtual void InvokeWaitForCompletion() = 0;

    /// One of these ends the operation. The object must live until `Destroy`.
    void Complete(Object* asset) { End(AssetStatus::Succeeded, asset, nullptr); }
    void Fail(std::exception_ptr error) { End(AssetStatus::Failed, nullptr, std::move(error)); }
    bool IsComplete() const { return _status != AssetStatus::None; }

private:
    friend class AnyAssetHandle;
    struct Callback {
        std::shared_ptr<AnyAssetHandle::Hold> Hold;
        std::function<void()> Call;
    };

    void End(AssetStatus status, Object* asset, std::exception_ptr error);
    void RunCallbacks();

    int _holds = 0;
    bool _isDestroyed = false;
    AssetStatus _status = AssetStatus::None;
    Object* _asset = nullptr;
    std::exception_ptr _error;
    std::vector<Callback> _callbacks;
};

}  // namespace engine
