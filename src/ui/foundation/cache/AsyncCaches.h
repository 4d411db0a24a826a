#pragma once

#include "base/SingletonWithObservable.h"
#include "toolkit/core/Data.h"
#include "ui/foundation/cache/StandardCache.h"

namespace ui {

/// Pictures for elements. An element that shows one holds it: giving the key back or emptying the
/// cache never takes a picture off the screen. Whoever holds keys holds the cache too, since its last
/// user may release it before. Made with `std::make_shared`.
class AsyncImageCache final : public StandardCache,
                              public std::enable_shared_from_this<AsyncImageCache> {
public:
    /// Stands for the picture that is shown where there is none.
    static constexpr const char* MissingTextureKey = "async-image-cache-missing-texture";
    using ImageLoaded = std::function<void(const std::string& key, const toolkit::ImagePtr& image)>;

    AsyncImageCache(std::string name, int warmCapacity, toolkit::ImagePtr missingTexture,
                    std::shared_ptr<IAsyncCacheLogger> logger = {});

    /// Gives the missing picture for what can't be loaded.
    void LoadImageForBackground(const std::string& key, ImageLoaded loaded);
    base::Subscription PreloadImage(const std::string& key);
    bool ReleaseImage(const std::string& key) { return Release(key); }
    bool IsNullRequest(const std::string& key) const override;
    const toolkit::ImagePtr& MissingTexture() const { return _missingTexture; }

protected:
    int64_t SizeOf(const engine::Object& asset) const override;

private:
    const toolkit::ImagePtr _missingTexture;
};

/// Layout documents.
class AsyncVisualTreeAssetCache final : public StandardCache {
public:
    using TemplateLoaded =
        std::function<void(const std::string& key, const toolkit::TemplatePtr& layout)>;
    using StandardCache::StandardCache;

    /// Gives none for what can't be loaded.
    void LoadLayoutTemplate(const std::string& key, TemplateLoaded loaded);
    bool ReleaseLayoutTemplate(const std::string& key) { return Release(key); }

protected:
    int64_t SizeOf(const engine::Object& asset) const override;
};

/// The image caches by name. Screens that show many pictures set one up while they are there:
/// "HeroCard", "GridMap", "InventoryItem" and "StatusBadge" with room for 100 unused pictures,
/// "HUD" and "SpecialMove" for 20. An empty name is the default cache, which is always there.
class AsyncImageCacheManager : public base::SingletonWithObservable<AsyncImageCacheManager> {
public:
    AsyncImageCacheManager();

    /// Made when there is none of that name, for one unused picture. Counts no user.
    AsyncImageCache& GetCache(const std::string& name);
    /// Counts a user until `ReleaseCache`. A cache that is there keeps its capacity and logger.
    AsyncImageCache& SetupCache(const std::string& name, int warmCapacity,
                                std::shared_ptr<IAsyncCacheLogger> logger = {});
    /// The last user's ends it.
    void ReleaseCache(const std::string& name);
    void ReleaseCache(const StandardCache& cache) { ReleaseCache(cache.CacheName()); }

    AsyncImageCache& DefaultCache() { return *_defaultCache; }
    const toolkit::ImagePtr& MissingTexture() const { return _missingTexture; }

private:
    struct TrackedCache {
        std::shared_ptr<AsyncImageCache> Cache;
        int RefCount = 0;
    };
    TrackedCache& Track(const std::string& name, int warmCapacity,
                        std::shared_ptr<IAsyncCacheLogger> logger);

    const toolkit::ImagePtr _missingTexture;
    std::map<std::string, TrackedCache> _caches;
    const std::shared_ptr<AsyncImageCache> _defaultCache;
};

class AsyncVisualTreeAssetCacheManager
    : public base::SingletonWithObservable<AsyncVisualTreeAssetCacheManager> {
public:
    /// The one there is.
    static AsyncVisualTreeAssetCache& GetCache() { return Get()._defaultCache; }

private:
    AsyncVisualTreeAssetCache _defaultCache{"Default", 1};
};

}  // namespace ui
