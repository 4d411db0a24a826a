#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"

namespace engine {

/// Base class of the operations behind `AssetHandle`s. An operation lives as long as it has a
/// holder. Main thread only.
class AssetOperation : public std::enable_shared_from_this<AssetOperation> {
public:
    virtual ~AssetOperation() = default;
    virtual std::string DebugName() const = 0;

    /// Starts the operation and returns its first handle.
    static AnyAssetHandle Start(std::shared_ptr<AssetOperation> operation);
    /// Returns another handle to an operation that has been started.
    AnyAssetHandle Acquire();

    /// False once the operation has failed or has been abandoned.
    bool CanBeShared() const { return !_isDestroyed && _status != AssetStatus::Failed; }

    /// Abandons the operation even if it still has holders. Its result becomes invalid.
    void Abandon();
    static void AbandonAll();
    /// Returns whether any operation that has holders is still running.
    static bool IsAnyRunning();

protected:
    virtual void Execute() = 0;
    /// Called when the operation is abandoned, usually because its last holder has released it.
    virtual void Destroy() {}
    virtual float Progress() const { return 0; }
    /// Blocks until the operation is complete. Must not run the main thread's jobs.
    virtual void InvokeWaitForCompletion() = 0;

    /// `Complete` and `Fail` end the operation. The asset must live until `Destroy`.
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
