#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>

#include "base/Observable.h"
#include "engine/assets/AssetHandle.h"

namespace ui {

/// Hears what a cache does with its keys.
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

/// Assets of the catalog by key. All who ask for a key share one load; each gives the key back with
/// one `Release`. An asset that nobody uses stays loaded while it is among the `WarmCapacity` that
/// were released last. Main thread.
class StandardCache {
public:
    /// The asset is none when it can't be had.
    using Loaded = std::function<void(const std::string& key, engine::Object* asset)>;

    StandardCache(std::string name, int warmCapacity,
                  std::shared_ptr<IAsyncCacheLogger> logger = {});
    StandardCache(const StandardCache&) = delete;
    virtual ~StandardCache();

    /// Calls back once the asset is there, at once if it is.
    void Load(const std::string& key, Loaded loaded);
    /// False for a key that isn't in the cache.
    bool Release(const std::string& key);
    /// Keys that are never loaded; they give no asset.
    virtual bool IsNullRequest(const std::string& key) const { return key.empty(); }

    const std::string& CacheName() const { return _name; }
    int WarmCapacity() const { return _warmCapacity; }
    base::Observable<int> NumEntries() const { return _numEntries; }
    base::Observable<int> NumWarm() const { return _numWarm; }
    /// Requests for what was loaded already.
    base::Observable<int> NumHits() const { return _numHits; }
    base::Observable<int> NumLoads() const { return _numLoads; }
    base::Observable<int> NumEvictions() const { return _numEvictions; }
    base::Observable<int> NumLoading() const { return _numLoading; }
    /// What the assets take in memory, in bytes.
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
    /// Publishes how many are loading, and the size of all.
    void Count();

    const std::string _name;
    const int _warmCapacity;
    const std::shared_ptr<IAsyncCacheLogger> _logger;
    std::map<std::string, Entry> _entries;
    std::list<std::string> _warm;  // the one released last first

    base::BehaviorSubject<int> _numEntries, _numWarm, _numHits, _numLoads, _numEvictions,
        _numLoading;
    base::BehaviorSubject<int64_t> _totalSize;
};

}  // namespace ui
