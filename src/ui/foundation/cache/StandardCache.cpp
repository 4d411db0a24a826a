/*
 * Counts the references to each asset and moves its entry between in use, warm and evicted. `Load`
 * adds or revives an entry, then answers from it or queues the callback for `Complete`. `Release`
 * gives back one reference; the last one puts the key at the front of the warm list, and `Evict`
 * removes entries from its back. A key is in `_warm` exactly while its entry has `IsWarm` set, so
 * both must change together.
 */
#include "ui/foundation/cache/StandardCache.h"

#include "base/Exception.h"
#include "base/Unhandled.h"
#include "engine/assets/AddressableManager.h"
#include "engine/device/Log.h"

namespace ui {

namespace {

void CountUp(const base::BehaviorSubject<int>& count) { count.OnNext(count.Value() + 1); }

}  // namespace

StandardCache::StandardCache(std::string name, int warmCapacity,
                             std::shared_ptr<IAsyncCacheLogger> logger)
    : _name(std::move(name)), _warmCapacity(warmCapacity), _logger(std::move(logger)) {}

// Releases the handles of all entries, also of those in use or still loading. Callbacks that are
// still queued are dropped without a call.
StandardCache::~StandardCache() {
    for (const auto& [key, entry] : _entries) {
        entry.Handle.Release();
        if (_logger) _logger->OnRemove(key);
    }
}

void StandardCache::Load(const std::string& key, Loaded loaded) {
    if (IsNullRequest(key)) return loaded(key, nullptr);
    const auto [at, isNew] = _entries.try_emplace(key);
    Entry& entry = at->second;
    if (isNew) _numEntries.OnNext(static_cast<int>(_entries.size()));
    // A warm entry must leave the list before it gains a reference, since `Evict` throws on an
    // entry in use.
    if (entry.IsWarm) {
        _warm.remove(key);
        entry.IsWarm = false;
        if (_logger) _logger->OnRemoveFromWarm(key);
        _numWarm.OnNext(static_cast<int>(_warm.size()));
    }

    ++entry.RefCount;
    if (entry.Completed) {
        CountUp(_numHits);
        if (_logger) _logger->OnCacheHit(key);
        return loaded(key, entry.Handle.Result());
    }
    entry.Pending.push_back(std::move(loaded));
    if (entry.Handle.Valid()) return;  // loading already
    CountUp(_numLoads);
    if (_logger) _logger->OnLoadStarted(key);
    entry.Handle = engine::AddressableManager::Instance().LoadAssetAsync<engine::Object>(key);
    Count();
    entry.Handle.OnDone([this, key](engine::Object*) { Complete(key); });
}

void StandardCache::Complete(const std::string& key) {
    Entry& entry = _entries.at(key);
    // Set before the callbacks run, so that one that requests the same key again is answered at
    // once. A failed load counts as completed too: later requests are hits that get null.
    entry.Completed = true;
    engine::Object* asset = entry.Handle.Result();
    if (asset) {
        entry.Size = SizeOf(*asset);
    } else {
        engine::Log::Error("Failed to load asset async with key (" + key +
                           ")! Exception: " + base::MessageOf(entry.Handle.Error()));
    }
    Count();
    if (_logger) _logger->OnLoadCompleted(key);
    // A callback may release the last reference to the asset.
    const engine::Ref<engine::Object> held(asset);
    for (const Loaded& loaded : std::exchange(entry.Pending, {})) {
        try {
            loaded(key, held.Get());
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "the callback for the asset " + key);
        }
    }
}

bool StandardCache::Release(const std::string& key) {
    const auto found = _entries.find(key);
    if (found == _entries.end()) return false;
    Entry& entry = found->second;
    // With two references, the first call stops here at 1. The second reaches 0 and makes the
    // entry warm, even if it is still loading.
    if (entry.RefCount > 0 && --entry.RefCount > 0) return true;
    if (entry.IsWarm) {
        engine::Log::Error("Trying to add CacheEntry with key " + key + " in cache " + _name +
                           " to LRU but it is already in an LRU.");
        return true;
    }
    entry.IsWarm = true;
    entry.Pending.clear();  // their requesters have all released the asset
    _warm.push_front(key);
    if (_logger) _logger->OnAddToWarm(key);
    Evict();
    _numWarm.OnNext(static_cast<int>(_warm.size()));
    return true;
}

void StandardCache::Evict() {
    // With a capacity of 1, releasing A and then B gives the list B, A, and A goes. With 0, the
    // entry just released goes at once.
    while (static_cast<int>(_warm.size()) > _warmCapacity) {
        // A copy, since `pop_back` destroys the string in the list while the key is still needed.
        const std::string key = _warm.back();
        const Entry& entry = _entries.at(key);
        if (entry.RefCount > 0) {
            throw base::InvalidOperationError("Warm LRU contained an in-use entry.");
        }
        entry.Handle.Release();
        _warm.pop_back();
        _entries.erase(key);
        if (_logger) _logger->OnRemove(key);
        _numEntries.OnNext(static_cast<int>(_entries.size()));
        CountUp(_numEvictions);
        Count();
        if (_logger) _logger->OnEvictFromWarm(key);
    }
}

// Sums up all entries anew, so one that is evicted while loading drops out of both numbers.
void StandardCache::Count() {
    int loading = 0;
    int64_t size = 0;
    for (const auto& [key, entry] : _entries) {
        loading += entry.Completed ? 0 : 1;
        size += entry.Size;
    }
    _numLoading.SetValue(loading);
    _totalSize.SetValue(size);
}

}  // namespace ui
