#pragma once

#include <exception>
#include <functional>
#include <memory>

#include "base/Task.h"
#include "engine/core/Object.h"

namespace engine {

class AssetOperation;

enum class AssetStatus { None, Succeeded, Failed };

/// What handles of all kinds of assets have in common.
class AnyAssetHandle {
public:
    AnyAssetHandle() = default;

    /// False before there is anything to hold, and after `Release`. An operation that isn't valid
    /// is neither done nor successful.
    bool Valid() const;
    explicit operator bool() const { return Valid(); }

    bool Done() const;
    AssetStatus Status() const;
    std::exception_ptr Error() const;
    float Percent() const;  ///< 0 to 1

    /// Blocks until it is done and calls what waits for its end. Nothing else that is queued for
    /// the main thread runs meanwhile.
    void Wait() const;

    /// Gives the asset back; it lives until all who hold it have done so. An operation that nobody
    /// holds any more is given up. Callbacks that haven't been called yet never are.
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

/// An asset, or anything else that an operation of the catalog gives, on its way or there. Copies
/// mean the same hold on it: releasing one releases all. One that is dropped without `Release`
/// keeps the asset for good; `DisposableOperationHandleWrapper` releases by itself. Main thread
/// only.
template <class T>
class AssetHandle : public AnyAssetHandle {
public:
    AssetHandle() = default;
    explicit AssetHandle(AnyAssetHandle handle) : AnyAssetHandle(std::move(handle)) {}

    /// Null until it has succeeded.
    T* Result() const { return dynamic_cast<T*>(Asset()); }

    /// Calls `callback` with the result, null after a failure: in the next frame when it is done
    /// already.
    void OnDone(std::function<void(T*)> callback) const {
        WhenDone([*this, callback = std::move(callback)] { callback(Result()); });
    }

    /// Gives the result, null after a failure. Ends with a `CancelledError` when the handle is
    /// released before.
    base::Task<T*> Task() const {
        const base::TaskCompletionSource<T*> source;
        WhenDone([*this, source] { source.SetResult(Result()); });
        return source.Task();
    }
};

/// Something that an owner gives back once.
class IAssetReferenceHandler {
public:
    virtual ~IAssetReferenceHandler() = default;
    virtual void Release() = 0;
};

/// Releases a handle at its own end, if that hasn't happened before. It can stand in a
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
