/*
 * Keeps an element's background in step with its key. Attaching or changing the key leads to
 * `Update`, which clears the image, starts a download or loads through the cache. Cached images
 * arrive in `Take`, downloads in the callback within `LoadRemote`. Keys in `_loadingKeys` and
 * `_backgroundKey` are held in the cache and have to be released, which `Detached` does for
 * whatever is left.
 */
#include "ui/foundation/cache/AsyncImage.h"

#include "engine/core/Tween.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

AsyncImage::AsyncImage() {
    On<toolkit::AttachEvent>([this](auto&) { Update(); }).Keep();
    On<toolkit::DetachEvent>([this](auto&) { Detached(); }).Keep();
}

void AsyncImage::SetImageKey(const std::string& key) {
    if (key == _imageKey) return;
    _imageKey = key;
    // Without a panel the key is just stored, and the attach event starts the load.
    if (GetPanel()) Update();
}

AsyncImageCache& AsyncImage::Cache() {
    // The share is kept until detach, so keys go back to the cache they came from even if
    // `CacheName` changes or the manager drops that cache.
    if (!_cache) _cache = AsyncImageCacheManager::Get().GetCache(CacheName).shared_from_this();
    return *_cache;
}

void AsyncImage::Update() {
    // If the key goes from A to B and back to A while A is loading, the first load is still good,
    // and `Take` will show its image.
    if (_loadingKeys.contains(_imageKey)) return;
    if (_imageKey.empty()) {
        ReleaseBackground();
        ReleaseRemote();
        ClearBackgroundImage(*this);
        // There is nothing left to wait for.
        if (_status.Status() == ReadinessState::NotReady) _status.SetStatus(ReadinessState::Ready);
        return;
    }
    if (ImageDownloadManager::IsRemoteUrl(_imageKey)) return LoadRemote(_imageKey);
    ReleaseRemote();
    if (_imageKey == _backgroundKey) {  // the key has changed back before another image arrived
        _status.SetStatus(ReadinessState::Ready);
        return Loaded(_background);
    }
    // The key is added before the load starts because `Take` ignores keys that aren't in the set,
    // even if the callback runs at once.
    _loadingKeys.insert(_imageKey);
    _status.SetStatus(ReadinessState::NotReady);
    Cache().LoadImageForBackground(
        _imageKey,
        WhileAlive(*this, [this](const std::string& key, const auto& image) { Take(key, image); }));
}

void AsyncImage::Take(const std::string& key, const toolkit::ImagePtr& image) {
    // Ignore images that arrive after a detach.
    if (_loadingKeys.erase(key) == 0) return;
    _status.SetStatus(ReadinessState::Ready);
    // The key has changed in the meantime. This image won't be shown, so its hold on the cache
    // ends here.
    if (key != _imageKey) {
        Cache().ReleaseImage(key);
        return;
    }
    // The old image is released when its successor is there, so the element isn't blank during the
    // load.
    ReleaseBackground();
    SetBackgroundImage(*this, image);
    _backgroundKey = key;
    // The placeholder is visible, but `Loaded` gets null, so that subclasses can tell that the
    // load failed.
    _background = image == Cache().MissingTexture() ? nullptr : image;
    Loaded(_background);
}

void AsyncImage::LoadRemote(const std::string& url) {
    if (url == _remoteKey) return;
    ReleaseBackground();
    ReleaseRemote();
    // Set before the request, because a cached image calls back within `Request`, and the callback
    // compares this key.
    _remoteKey = url;
    _status.SetStatus(ReadinessState::NotReady);
    auto handle = ImageDownloadManager::Instance().Request(url, [this, url](const auto& image) {
        if (_remoteKey != url) return;
        _status.SetStatus(ReadinessState::Ready);
        SetBackgroundImage(*this, image);
        Loaded(image);
    });
    // `Loaded` may have changed the key during the request. The handle is then dropped, so it
    // can't replace that of a newer download.
    if (_remoteKey == url) _remote = std::move(handle);
}

// Keeps the image in the cache for a moment. If a list is built anew, its new elements show their
// images at once. Otherwise the images would vanish for some frames while they load again.
void AsyncImage::ReleaseBackground() {
    _background = nullptr;
    if (_backgroundKey.empty()) return;
    // The weak pointer keeps the delay from prolonging the cache's life. Emptying `_backgroundKey`
    // ensures that a second call doesn't release the key twice.
    engine::DelayedCall(
        0.05f, [cache = Cache().weak_from_this(), key = std::exchange(_backgroundKey, {})] {
            if (const auto held = cache.lock()) held->ReleaseImage(key);
        });
}

void AsyncImage::ReleaseRemote() {
    _remoteKey.clear();
    _remote = nullptr;
}

void AsyncImage::Detached() {
    ReleaseBackground();
    for (const std::string& key : std::exchange(_loadingKeys, {})) Cache().ReleaseImage(key);
    ReleaseRemote();
    // This comes last because the releases above need the cache that holds the keys. The next
    // attach looks up `CacheName` again.
    _cache = nullptr;
}

void AsyncImage::DeclareAttributes(toolkit::Attributes& attributes) const {
    Element::DeclareAttributes(attributes);
    attributes.Add("image-key", &AsyncImage::SetImageKey);
    attributes.Add<std::string>("cache-name", [](Element& element, const std::string& name) {
        static_cast<AsyncImage&>(element).CacheName = name;
    });
}

}  // namespace ui
