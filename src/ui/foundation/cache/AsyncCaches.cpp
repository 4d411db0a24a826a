/*
 * Adds typed loading to `StandardCache`, which hands over assets by key as plain objects. The
 * callbacks cast the asset and pass on a picture or a layout template, with a fallback if the load
 * failed or the type is wrong. The image manager owns the image caches by name and counts the
 * users that set them up.
 */
#include "ui/foundation/cache/AsyncCaches.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"
#include "toolkit/look/Image.h"
#include "ui/foundation/UserInterface.h"

namespace ui {

AsyncImageCache::AsyncImageCache(std::string name, int warmCapacity,
                                 toolkit::ImagePtr missingTexture,
                                 std::shared_ptr<IAsyncCacheLogger> logger)
    : StandardCache(std::move(name), warmCapacity, std::move(logger)),
      _missingTexture(std::move(missingTexture)) {}

bool AsyncImageCache::IsNullRequest(const std::string& key) const {
    return key.empty() || key == MissingTextureKey;
}

void AsyncImageCache::LoadImageForBackground(const std::string& key, ImageLoaded loaded) {
    // The callback captures a bare `this`, so the caller must keep the cache alive while it waits.
    Load(key, [this, loaded = std::move(loaded)](const std::string& key, engine::Object* asset) {
        const auto* picture = dynamic_cast<engine::ImageAsset*>(asset);
        loaded(key, picture ? PictureOf(*picture) : _missingTexture);
    });
}

base::Subscription AsyncImageCache::PreloadImage(const std::string& key) {
    if (key.empty()) return {};
    Load(key, [](auto&, auto*) {});
    // The subscription owns a share of the cache, so the cache still exists when the key is
    // released.
    return base::Subscription([self = shared_from_this(), key] { self->Release(key); });
}

int64_t AsyncImageCache::SizeOf(const engine::Object& asset) const {
    const auto* picture = dynamic_cast<const engine::ImageAsset*>(&asset);
    if (!picture) return 0;
    // The size comes from the bitmap because `PictureOf` empties the asset's pixels. At 4 bytes
    // per pixel, a 100 by 50 image counts as 20000 bytes.
    const toolkit::Vector2 size = PictureOf(*picture)->Size();
    return static_cast<int64_t>(size.x * size.y * 4);
}

void AsyncVisualTreeAssetCache::LoadLayoutTemplate(const std::string& key, TemplateLoaded loaded) {
    Load(key, [loaded = std::move(loaded)](const std::string& key, engine::Object* asset) {
        const auto* document = dynamic_cast<engine::LayoutDocument*>(asset);
        // The loaded asset just proves that the document exists. The template itself comes from
        // `Documents`, so a `UserInterface` must exist by then.
        loaded(key, document ? UserInterface::Current().Documents().Layout(key) : nullptr);
    });
}

int64_t AsyncVisualTreeAssetCache::SizeOf(const engine::Object& asset) const {
    const auto* document = dynamic_cast<const engine::LayoutDocument*>(&asset);
    return document ? static_cast<int64_t>(document->Text.size()) : 0;
}

// The default cache isn't in `_caches`, so `ReleaseCache` with an empty name finds nothing and
// does no harm.
AsyncImageCacheManager::AsyncImageCacheManager()
    : _missingTexture(std::make_shared<toolkit::Bitmap>(engine::Image(1, 1))),
      _defaultCache(std::make_shared<AsyncImageCache>("", 1, _missingTexture)) {}

AsyncImageCacheManager::TrackedCache& AsyncImageCacheManager::Track(
    const std::string& name, int warmCapacity, std::shared_ptr<IAsyncCacheLogger> logger) {
    TrackedCache& tracked = _caches[name];
    if (!tracked.Cache) {
        tracked.Cache = std::make_shared<AsyncImageCache>(name, warmCapacity, _missingTexture,
                                                          std::move(logger));
    }
    return tracked;
}

AsyncImageCache& AsyncImageCacheManager::GetCache(const std::string& name) {
    return name.empty() ? *_defaultCache : *Track(name, 1, {}).Cache;
}

AsyncImageCache& AsyncImageCacheManager::SetupCache(const std::string& name, int warmCapacity,
                                                    std::shared_ptr<IAsyncCacheLogger> logger) {
    if (name.empty()) return *_defaultCache;
    TrackedCache& tracked = Track(name, warmCapacity, std::move(logger));
    ++tracked.RefCount;
    return *tracked.Cache;
}

void AsyncImageCacheManager::ReleaseCache(const std::string& name) {
    const auto found = _caches.find(name);
    // After two calls of `SetupCache`, the first release leaves a count of 1 and the second erases
    // the entry. Elements that still share the cache keep it alive until they let go.
    if (found != _caches.end() && --found->second.RefCount < 1) _caches.erase(found);
}

}  // namespace ui
