/*
 * Ties handles to the operations behind them by counting holders. Copies of a handle share one
 * `Hold`, and each `Hold` made by `Acquire` counts once in its operation. `Start` enters the
 * operation in the held set, takes the first hold and executes it; `End` stores the result and
 * runs the callbacks. When the count reaches zero, `Abandon` removes the operation from the set
 * and calls `Destroy`.
 */
#include "engine/assets/AssetOperation.h"

#include <algorithm>
#include <unordered_set>
#include <utility>

#include "base/MainThread.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

/// Keeps all operations with holders alive. It is never destroyed, because assets may be held until
/// the program exits.
std::unordered_set<std::shared_ptr<AssetOperation>>& Held() {
    static auto& held = *new std::unordered_set<std::shared_ptr<AssetOperation>>;
    return held;
}

}  // namespace

struct AnyAssetHandle::Hold {
    std::shared_ptr<AssetOperation> Operation;  // null once released
};

bool AnyAssetHandle::Valid() const { return _hold && _hold->Operation; }

bool AnyAssetHandle::Done() const { return Status() != AssetStatus::None; }

AssetStatus AnyAssetHandle::Status() const {
    return Valid() ? _hold->Operation->_status : AssetStatus::None;
}

std::exception_ptr AnyAssetHandle::Error() const {
    return Valid() ? _hold->Operation->_error : nullptr;
}

float AnyAssetHandle::Percent() const {
    return !Valid() ? 0 : Done() ? 1 : _hold->Operation->Progress();
}

Object* AnyAssetHandle::Asset() const { return Valid() ? _hold->Operation->_asset : nullptr; }

void AnyAssetHandle::Wait() const {
    if (!Valid()) return;
    // The local pointer keeps the operation alive if a callback releases the last handle.
    // Callbacks already posted for the next frame run here instead, and the posted job then finds
    // an empty list.
    const auto operation = _hold->Operation;
    if (!operation->IsComplete()) operation->InvokeWaitForCompletion();
    operation->RunCallbacks();
}

void AnyAssetHandle::Release() const {
    if (!Valid()) return;
    const auto operation = std::exchange(_hold->Operation, nullptr);
    std::erase_if(operation->_callbacks, [&](const auto& each) { return each.Hold == _hold; });
    // With two holds, the first release leaves 1 and the operation goes on; the second leaves 0
    // and abandons it.
    if (--operation->_holds == 0) operation->Abandon();
}

void AnyAssetHandle::WhenDone(std::function<void()> callback) const {
    if (!Valid()) return;
    const auto operation = _hold->Operation;
    operation->_callbacks.push_back({_hold, std::move(callback)});
    // `End` has already run, so it won't pick up this callback. While the operation is still
    // running, `End` makes the call.
    if (operation->IsComplete()) base::MainThread::Post([operation] { operation->RunCallbacks(); });
}

AnyAssetHandle AssetOperation::Start(std::shared_ptr<AssetOperation> operation) {
    Held().insert(operation);
    const AnyAssetHandle handle = operation->Acquire();
    operation->Execute();
    return handle;
}

AnyAssetHandle AssetOperation::Acquire() {
    ++_holds;
    return AnyAssetHandle(
        std::make_shared<AnyAssetHandle::Hold>(AnyAssetHandle::Hold{shared_from_this()}));
}

void AssetOperation::Abandon() {
    if (std::exchange(_isDestroyed, true)) return;
    // Erasing the set's entry may drop the last other reference, but the members are still needed
    // below.
    const auto self = shared_from_this();
    Held().erase(self);
    _callbacks.clear();
    _asset = nullptr;
    Destroy();
}

void AssetOperation::AbandonAll() {
    while (!Held().empty()) (*Held().begin())->Abandon();
}

bool AssetOperation::IsAnyRunning() {
    return std::ranges::any_of(Held(), [](const auto& each) { return !each->IsComplete(); });
}

void AssetOperation::End(AssetStatus status, Object* asset, std::exception_ptr error) {
    // The first result stands, and one that arrives after abandonment is dropped.
    if (IsComplete() || _isDestroyed) return;
    _status = status;
    _asset = asset;
    _error = std::move(error);
    RunCallbacks();
}

void AssetOperation::RunCallbacks() {
    const auto self = shared_from_this();
    while (!_callbacks.empty()) {
        const Callback next = std::move(_callbacks.front());
        // Removed before the call, so that a callback that waits on the same operation doesn't run
        // itself again.
        _callbacks.erase(_callbacks.begin());
        try {
            next.Call();
        } catch (...) {
            Log::Exception(std::current_exception(), DebugName());
        }
    }
}

}  // namespace engine
