#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>

#include "base/Observable.h"
#include "engine/assets/AssetHandle.h"

namespace ui {

/// Receives the events of a cache.
class IAsyncCacheLogger {
public:
    virtual ~IAsyncCacheLogger() = default;
    virtual void OnLoadStarted(const std::string& key) = 0;
    virtual void OnLoadCompleted(const std::string& key) = 0;
    virtual void OnCacheHit(const std::string& key) = 0;
    virtual void OnRemove(const std::string& key) = 0;
    virtual void OnAddToWarm(const std::string& key) = 0;
    virtual void OnRemoveFromWarm(const std::string& key) = 0;
    virtual void OnEvictFromWarm(const std::string& key) = 0;
};

/// A cache of catalog assets by key. Concurrent requests for a key share one load; each of them
/// needs its own `Release`. An unused ("warm") asset stays in memory while it is among the
/// `WarmCapacity` assets released last. Main thread.
class StandardCache {
public:
    /// `asset` is null if it can't be loaded.
    using Loaded = std::function<void(const std::string& key, engine::Object* asset)>;

    StandardCache(std::string name, int warmCapacity,
                  std::shared_ptr<IAsyncCacheLogger> logger = {});
    StandardCache(const StandardCache&) = delete;
    virtual ~StandardCache();

    /// Calls back once the asset has been loaded; immediately if it is in the cache.
    void Load(const std::string& key, Loaded loaded);
    /// Returns false if the key isn't in the cache.
    bool Release(const std::string& key);
    /// Returns true for keys that are never loaded and give no asset.
    virtual bool IsNullRequest(const std::string& key) const { return key.empty(); }

    const std::string& CacheName() const { return _name; }
    int WarmCapacity() const { return _warmCapacity; }
    base::Observable<int> NumEntries() const { return _numEntries; }
    base::Observable<int> NumWarm() const { return _numWarm; }
    /// The number of requests for assets that had already been loaded.
    base::Observable<int> NumHits() const { return _numHits; }
    base::Observable<int> NumLoads() const { return _numLoads; }
    base::Observable<int> NumEvictions() const { return _numEvictions; }
    base::Observable<int> NumLoading() const { return _numLoading; }
    /// The memory that the assets take, in bytes.
    base::Observable<int64_t> TotalSize() const { return _totalSize; }

protected:
    virtual int64_t SizeOf(const engine::Object& asset) const { return 0; }

private:
    struct Entry {
        engine::AssetHandle<engine::Object> Handle;
        int RefCount = 0;
        bool Completed = false;
        bool IsWarm = false;
        int64_t Size = 0;
        std::vector<Loaded> Pending;
    };

    void Complete(const std::string& key);
    void Evict();
    /// Publishes the number of assets being loaded and the total size.
    void Count();

    const std::string _name;
    const int _warmCapacity;
    const std::shared_ptr<IAsyncCacheLogger> _logger;
    std::map<std::string, Entry> _entries;
    std::list<std::string> _warm;  // the one released last is first

    base::BehaviorSubject<int> _numEntries, _numWarm, _numHits, _numLoads, _numEvictions,
        _numLoading;
    base::BehaviorSubject<int64_t> _totalSize;
};

}  // namespace ui
