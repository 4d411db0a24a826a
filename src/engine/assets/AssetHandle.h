#pragma once

#include <exception>
#include <functional>
#include <memory>

#include "base/Task.h"
#include "engine/core/Object.h"

namespace engine {

class AssetOperation;

enum class AssetStatus { None, Succeeded, Failed };

/// The part of an asset handle that doesn't depend on the asset's type.
class AnyAssetHandle {
public:
    AnyAssetHandle() = default;

    /// False for an empty handle and after `Release`. An invalid handle is neither done nor
    /// successful.
    bool Valid() const;
    explicit operator bool() const { return Valid(); }

    bool Done() const;
    AssetStatus Status() const;
    std::exception_ptr Error() const;
    float Percent() const;  ///< progress from 0 to 1

    /// Blocks until the operation is done, then runs its callbacks. No other jobs of the main
    /// thread run meanwhile.
    void Wait() const;

    /// Releases the asset, which lives until all its holders have released it. An operation without
    /// holders is abandoned. Callbacks of this handle that haven't been called yet never will be.
    void Release() const;

protected:
    friend class AssetOperation;
    struct Hold;
    explicit AnyAssetHandle(std::shared_ptr<Hold> hold) : _hold(std::move(hold)) {}

    Object* Asset() const;
    void WhenDone(std::function<void()> callback) const;

private:
    std::shared_ptr<Hold> _hold;
};

/// A handle to an asset, or to another result of the asset system, that is loading or loaded.
/// Copies of a handle count as one holder: releasing one of them releases all. If all copies are
/// dropped without `Release`, the asset stays loaded for good; `DisposableOperationHandleWrapper`
/// releases its handle automatically. Main thread only.
template <class T>
class AssetHandle : public AnyAssetHandle {
public:
    AssetHandle() = default;
    explicit AssetHandle(AnyAssetHandle handle) : AnyAssetHandle(std::move(handle)) {}

    /// Null until the operation has succeeded.
    T* Result() const { return dynamic_cast<T*>(Asset()); }

    /// Calls `callback` with the result, or with null after a failure. If the operation is already
    /// done, the call follows in the next frame.
    void OnDone(std::function<void(T*)> callback) const {
        WhenDone([*this, callback = std::move(callback)] { callback(Result()); });
    }

    /// Returns the result, or null after a failure. Throws `CancelledError` if the handle is
    /// released before the operation is done.
    base::Task<T*> Task() const {
        const base::TaskCompletionSource<T*> source;
        WhenDone([*this, source] { source.SetResult(Result()); });
        return source.Task();
    }
};

/// Something that its owner has to release once.
class IAssetReferenceHandler {
public:
    virtual ~IAssetReferenceHandler() = default;
    virtual void Release() = 0;
};

/// Releases its handle on destruction, if that hasn't happened before. It can be added to a
/// `DisposableCollection`.
template <class T>
class DisposableOperationHandleWrapper final : public IAssetReferenceHandler {
public:
    DisposableOperationHandleWrapper() = default;
    explicit DisposableOperationHandleWrapper(AssetHandle<T> handle) : _handle(std::move(handle)) {}
    DisposableOperationHandleWrapper(DisposableOperationHandleWrapper&& other) noexcept
        : _handle(std::exchange(other._handle, {})) {}
    DisposableOperationHandleWrapper& operator=(DisposableOperationHandleWrapper&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    ~DisposableOperationHandleWrapper() override { _handle.Release(); }

    void Release() override { _handle.Release(); }
    void Dispose() { Release(); }
    const AssetHandle<T>& Handle() const { return _handle; }
    base::Task<T*> Task() const { return _handle.Task(); }

private:
    AssetHandle<T> _handle;
};

/// Runs an action at its first `Release`.
class CustomAssetReferenceHandler final : public IAssetReferenceHandler {
public:
    explicit CustomAssetReferenceHandler(std::function<void()> release)
        : _release(std::move(release)) {}

    void Release() override {
        if (const auto release = std::exchange(_release, nullptr)) release();
    }

private:
    std::function<void()> _release;
};

}  // namespace engine
