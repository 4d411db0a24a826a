#pragma once

#include "base/SingletonWithObservable.h"
#include "toolkit/core/Data.h"
#include "ui/foundation/cache/StandardCache.h"

namespace ui {

/// A cache of images for elements. An element that shows an image keeps it alive, so releasing the
/// key or destroying the cache never removes an image from the screen. Whoever holds a key must
/// also hold the cache, which is destroyed when its last user releases it. Always create it with
/// `std::make_shared`.
class AsyncImageCache final : public StandardCache,
                              public std::enable_shared_from_this<AsyncImageCache> {
public:
    /// The key of the image that is shown in place of missing ones.
    static constexpr const char* MissingTextureKey = "async-image-cache-missing-texture";
    using ImageLoaded = std::function<void(const std::string& key, const toolkit::ImagePtr& image)>;

    AsyncImageCache(std::string name, int warmCapacity, toolkit::ImagePtr missingTexture,
                    std::shared_ptr<IAsyncCacheLogger> logger = {});

    /// Calls back with `MissingTexture` if the image can't be loaded.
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

/// A cache of layout documents.
class AsyncVisualTreeAssetCache final : public StandardCache {
public:
    using TemplateLoaded =
        std::function<void(const std::string& key, const toolkit::TemplatePtr& layout)>;
    using StandardCache::StandardCache;

    /// Calls back with null if the document can't be loaded.
    void LoadLayoutTemplate(const std::string& key, TemplateLoaded loaded);
    bool ReleaseLayoutTemplate(const std::string& key) { return Release(key); }

protected:
    int64_t SizeOf(const engine::Object& asset) const override;
};

/// Manages the image caches by name. Screens with many images set up a cache while they are open:
/// "HeroCard", "GridMap", "InventoryItem" and "StatusBadge" with room for 100 unused images, "HUD"
/// and "SpecialMove" with room for 20. The empty name is that of the default cache, which always
/// exists.
class AsyncImageCacheManager : public base::SingletonWithObservable<AsyncImageCacheManager> {
public:
    AsyncImageCacheManager();

    /// Returns the cache. If there is none with that name, creates it with room for one unused
    /// image. Doesn't add a user.
    AsyncImageCache& GetCache(const std::string& name);
    /// Returns the cache and adds a user, until `ReleaseCache`. If the cache exists, it keeps its
    /// capacity and logger.
    AsyncImageCache& SetupCache(const std::string& name, int warmCapacity,
                                std::shared_ptr<IAsyncCacheLogger> logger = {});
    /// Removes a user. The cache is destroyed with its last user.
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
    /// Returns the only cache.
    static AsyncVisualTreeAssetCache& GetCache() { return Get()._defaultCache; }

private:
    AsyncVisualTreeAssetCache _defaultCache{"Default", 1};
};

}  // namespace ui
