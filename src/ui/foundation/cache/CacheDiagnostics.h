/*
 * Declares two independent tools for watching caches. A logger is handed to a cache at its
 * creation and is told of events, while the statistics element needs no logger and follows the
 * figures that an image cache publishes.
 */
#pragma once

#include "engine/device/Log.h"
#include "ui/foundation/cache/StandardCache.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

/// Logs the events of a cache.
class AsyncCacheConsoleLogger final : public IAsyncCacheLogger {
public:
    // An empty prefix stands for "AsyncCache:", and a space is added to a prefix that doesn't end
    // with one.
    explicit AsyncCacheConsoleLogger(engine::LogType type = engine::LogType::Information,
                                     std::string prefix = {}, bool includeWarmEvents = false);

    void OnLoadStarted(const std::string& key) override { Write("LoadStarted", key); }
    void OnLoadCompleted(const std::string& key) override { Write("LoadCompleted", key); }
    void OnCacheHit(const std::string& key) override { Write("CacheHit", key); }
    void OnRemove(const std::string& key) override { Write("Remove", key); }
    void OnAddToWarm(const std::string& key) override { WriteWarm("AddToWarm", key); }
    void OnRemoveFromWarm(const std::string& key) override { WriteWarm("OnRemoveFromWarm", key); }
    void OnEvictFromWarm(const std::string& key) override { WriteWarm("EvictFromWarm", key); }

private:
    void Write(const char* event, const std::string& key) const;
    // Warm entries are unused assets that the cache keeps for later. Their events are left out
    // unless asked for.
    void WriteWarm(const char* event, const std::string& key) const {
        if (_includeWarmEvents) Write(event, key);
    }

    engine::LogType _type;
    std::string _prefix;
    bool _includeWarmEvents;
};

// Holds what the descendants of `AsyncImageCacheStats` bind to. `TotalSize` is text because it is
// formatted before it is set.
class AsyncImageCacheStatsData : public VisualElementData {
    UI_PROP(std::string, CacheName)
    UI_PROP(int, WarmCapacity, 0)
    UI_PROP(int, NumEntries, 0)
    UI_PROP(std::string, TotalSize, "0 KB")
    UI_PROP(int, NumWarm, 0)
    UI_PROP(int, NumHits, 0)
    UI_PROP(int, NumLoads, 0)
    UI_PROP(int, NumEvictions, 0)
    UI_PROP(int, NumLoading, 0)
};

/// Shows the statistics of an image cache. Its descendants can bind to the properties of
/// `AsyncImageCacheStatsData`.
class AsyncImageCacheStats : public VisualElementWithEditorConfigSwitch<AsyncImageCacheStatsData> {
public:
    // Read in `Awake`, so a change after that doesn't move the subscriptions to another cache.
    std::string CacheName;  ///< empty for the default cache

    /// Formats a size, for example as "1.5 KB".
    static std::string FormatBytes(int64_t bytes);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Awake() override;
};

}  // namespace ui
