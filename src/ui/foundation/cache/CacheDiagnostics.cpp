/*
 * Makes the work of the caches visible in two ways. The logger writes a line for an event, with
 * the key and the frame. The statistics element copies the figures of one image cache to its data
 * source: `Awake` sets the name and capacity once and subscribes to the figures that change.
 */
#include "ui/foundation/cache/CacheDiagnostics.h"

#include "base/CompositeFormat.h"
#include "engine/core/World.h"
#include "ui/foundation/cache/AsyncCaches.h"

namespace ui {

AsyncCacheConsoleLogger::AsyncCacheConsoleLogger(engine::LogType type, std::string prefix,
                                                 bool includeWarmEvents)
    : _type(type),
      _prefix(prefix.empty() ? "AsyncCache:" : std::move(prefix)),
      _includeWarmEvents(includeWarmEvents) {
    // `Write` puts no space between prefix and event. With the default prefix a line reads
    // "AsyncCache: CacheHit: hero on frame 12".
    if (!_prefix.ends_with(' ')) _prefix += ' ';
}

void AsyncCacheConsoleLogger::Write(const char* event, const std::string& key) const {
    engine::Log::Write(_type, base::CompositeFormat("{0}{1}: {2} on frame {3}", _prefix, event, key,
                                                    engine::Time().frame));
}

std::string AsyncImageCacheStats::FormatBytes(int64_t bytes) {
    if (bytes < 1024) return std::to_string(bytes) + " B";
    double value = static_cast<double>(bytes);
    std::string unit;
    // Divides until the value is below 1024, so 1536 becomes "1.5 KB" and 1048576 becomes "1 MB".
    // Larger sizes than the last unit covers stay in TB.
    for (const char* each : {"KB", "MB", "GB", "TB"}) {
        value /= 1024;
        unit = each;
        if (value < 1024) break;
    }
    return base::CompositeFormat("{0:0.#} {1}", value, unit);
}

void AsyncImageCacheStats::Awake() {
    // A data source that was set beforehand is kept and filled.
    if (!DataSourceOfType()) SetDataSource(std::make_shared<AsyncImageCacheStatsData>());
    AsyncImageCacheStatsData& data = *DataSourceOfType();
    // This doesn't count as a user of the cache. If the name is new, the cache is created here
    // with room for one unused image, and a later `SetupCache` won't change that.
    const AsyncImageCache& cache = AsyncImageCacheManager::Get().GetCache(CacheName);
    data.SetWarmCapacity(cache.WarmCapacity());
    data.SetCacheName(cache.CacheName());
    const auto follow = [&](const auto& figure, auto set) {
        Subs.Add(figure.Subscribe([this, set](auto value) {
            // Looks up the data source at each change, so figures reach the one that is set at
            // that time, and are dropped if there is none.
            if (auto* shown = DataSourceOfType()) (shown->*set)(value);
        }));
    };
    follow(cache.NumEntries(), &AsyncImageCacheStatsData::SetNumEntries);
    follow(cache.NumWarm(), &AsyncImageCacheStatsData::SetNumWarm);
    follow(cache.NumHits(), &AsyncImageCacheStatsData::SetNumHits);
    follow(cache.NumLoading(), &AsyncImageCacheStatsData::SetNumLoading);
    follow(cache.NumEvictions(), &AsyncImageCacheStatsData::SetNumEvictions);
    follow(cache.NumLoads(), &AsyncImageCacheStatsData::SetNumLoads);
    follow(cache.TotalSize().Select(FormatBytes), &AsyncImageCacheStatsData::SetTotalSize);
}

void AsyncImageCacheStats::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add<std::string>("cache-name", [](toolkit::Element& e, const std::string& name) {
        static_cast<AsyncImageCacheStats&>(e).CacheName = name;
    });
}

}  // namespace ui
