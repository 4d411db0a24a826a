/*
 * Loads assets and scenes in steps that start and finish on the main thread. LoadAssetOperation
 * loads its references and fetches its bundle side by side, has a worker read and prepare the
 * data, and completes in Step once all of these are done. LoadSceneOperation loads a node tree as
 * an asset and enters a scene with a copy of it.
 */
#include "engine/assets/LoadOperations.h"

#include <algorithm>
#include <future>

#include "base/MainThread.h"
#include "base/Unhandled.h"
#include "base/WorkerPool.h"
#include "engine/assets/AssetErrors.h"
#include "engine/assets/Bundle.h"
#include "engine/core/Scene.h"
#include "engine/core/World.h"

namespace engine {
namespace {

/// Returns null if the file is damaged on the device, and deletes the bundle from the cache. If
/// `anew` is set, the bundle has already been replaced once, and the error is thrown instead.
base::Task<std::unique_ptr<PreparedAsset>> Prepare(base::Task<std::shared_ptr<const Bundle>> opened,
                                                   LocationPtr location, BundleCache cache,
                                                   std::string file, bool anew) {
    // Reading and preparing are kept off the main thread. The coroutine gets its parameters by
    // value and never touches the operation, which may be gone before it ends.
    co_await base::SwitchToWorker();
    std::string bytes;
    try {
        const auto bundle = co_await opened;
        bytes = bundle->Read(file);
    } catch (const base::FormatError&) {
        // A bundle that came with the app can't be fetched again, and a second damaged copy must
        // not start an endless loop of downloads.
        if (anew || !location->IsRemote()) throw;
        cache.RemoveDamaged(*location->Options);
        co_return nullptr;
    }
    // Outside the try block, so that an asset that can't be prepared fails the load without
    // removing its bundle from the cache.
    co_return std::make_unique<PreparedAsset>(PrepareAsset(file, std::move(bytes)));
}

/// Unlike `Task::Wait`, this doesn't run the main thread's jobs while it waits.
void Block(const base::AnyTask& task) {
    std::promise<void> done;
    const base::Subscription waiting = task.OnDone([&] { done.set_value(); });
    done.get_future().wait();
}

}  // namespace

void LoadAssetOperation::Execute() {
    AssetSystem& system = AssetSystem::Current();
    for (const AssetLocation* reference : _location->References) {
        // The pointer shares ownership with _location, which keeps the catalog alive for the
        // reference too.
        _references.push_back(system.Load(LocationPtr(_location, reference)));
        _references.back().OnDone([this](Object*) { Step(); });
    }
    FetchBundle();
}

void LoadAssetOperation::FetchBundle() {
    AssetSystem& system = AssetSystem::Current();
    const LocationPtr bundle(_location, _location->Dependencies.front());
    _bundle = system.Fetch(bundle);
    _prepared = Prepare(_bundle->Opened, bundle, system.Cache(), _location->InternalId,
                        std::exchange(_isAnew, true));
    // The task can end on a worker, but Step belongs on the main thread. The weak pointer lets the
    // operation go away before the posted job runs, and lock keeps it alive during Step.
    _waiting = _prepared.OnDone([self = weak_from_this()] {
        base::MainThread::Post([self] {
            if (const auto operation = self.lock()) {
                static_cast<LoadAssetOperation&>(*operation).Step();
            }
        });
    });
}

void LoadAssetOperation::Destroy() {
    _waiting.End();
    // The asset goes before its references, since Finish gave it raw pointers to their objects.
    _asset.reset();
    for (const auto& reference : _references) reference.Release();
    _bundle.reset();
}

float LoadAssetOperation::Progress() const {
    float sum = 0;
    if (_bundle->Request) {
        const auto size = _location->Dependencies.front()->Options->BundleSize;
        sum = static_cast<float>(_bundle->Request->DownloadedBytes()) /
              static_cast<float>(std::max<std::int64_t>(size, 1));
    }
    for (const auto& reference : _references) sum += reference.Percent();
    return sum / static_cast<float>(1 + _references.size());
}

void LoadAssetOperation::InvokeWaitForCompletion() {
    for (const auto& reference : _references) reference.Wait();
    // Step can find a damaged bundle and start a new fetch, which needs another round. It is
    // called directly because the job that would call it can't run while this thread is blocked.
    while (!IsComplete()) {
        Block(_prepared);
        Step();
    }
}

void LoadAssetOperation::Step() {
    // _bundle is null until Execute reaches FetchBundle and again after Destroy, so calls at those
    // times do nothing.
    if (IsComplete() || !_bundle || !_prepared.IsDone()) return;
    for (const auto& reference : _references) {
        if (!reference.Done()) return;
    }
    // Drop the task, whose result holds a second copy of the asset's data.
    const auto done = std::exchange(_prepared, {});
    _waiting.End();
    try {
        const std::unique_ptr<PreparedAsset> prepared = done.Get();
        // Null means that the damaged bundle was removed, so the fetch starts over and a later
        // Step finishes the load.
        if (!prepared) return FetchBundle();
        Finish(std::move(*prepared));
    } catch (...) {
        // Errors from the fetch, the preparation and the references all arrive here and are
        // wrapped with the asset's key.
        const auto error = std::current_exception();
        Fail(std::make_exception_ptr(ProviderException(
            "Unable to load " + _location->PrimaryKey() + ": " + base::MessageOf(error), _location,
            error)));
        return;
    }
    // Stays outside the try block, so that an exception from here isn't reported as a failed load.
    Complete(_asset.get());
}

void LoadAssetOperation::Finish(PreparedAsset prepared) {
    // Keys that aren't in the list of references are resolved to null.
    _asset = FinishAsset(_location->InternalId, std::move(prepared), [&](std::string_view key) {
        for (size_t i = 0; i < _references.size(); ++i) {
            const auto& keys = _location->References[i]->Keys;
            if (std::find(keys.begin(), keys.end(), key) == keys.end()) continue;
            // A failed reference fails this asset only if the asset asks for it. Both lists share
            // the index because Execute fills _references in the order of References.
            if (_references[i].Error()) std::rethrow_exception(_references[i].Error());
            return _references[i].Result();
        }
        // The cast gives both return statements of the lambda the same type.
        return static_cast<Object*>(nullptr);
    });
}

void LoadSceneOperation::Execute() {
    _template = AssetHandle<NodeAsset>(AssetSystem::Current().Load(_key));
    _template.OnDone([this](NodeAsset*) { Enter(); });
}

void LoadSceneOperation::Enter() {
    if (_template.Error()) return Fail(_template.Error());
    const NodeAsset* asset = _template.Result();
    // The load succeeded here, but without giving a NodeAsset.
    if (!asset) {
        return Fail(std::make_exception_ptr(ProviderException(_key + " is no scene", nullptr)));
    }
    // The scene gets its own copy, so that changes to it don't reach the loaded asset.
    auto content = CloneTree(asset->Tree());
    content->SetName(asset->Tree().Name());
    Scene& scene = World::Current().EnterScene(std::move(content), _key, _additive);
    // The captured pointer keeps this operation alive for as long as the scene holds the
    // subscription; when that ends, the operation is abandoned. It is in place before Complete
    // tells others about the scene.
    scene.Subs->Add(base::Subscription([self = shared_from_this()] { self->Abandon(); }));
    Complete(&scene);
}

}  // namespace engine
