#pragma once

#include <set>

#include "ui/foundation/cache/ImageDownloadManager.h"
#include "ui/foundation/elements/Readiness.h"

namespace ui {

class AsyncImageCache;

/// Shows the image with a given key, which is either that of an asset, loaded through an image
/// cache, or a URL. Sends a `ReadinessChangedEvent` when loading begins and ends.
class AsyncImage : public toolkit::Element {
public:
    AsyncImage();

    const std::string& ImageKey() const { return _imageKey; }
    void SetImageKey(const std::string& key);
    /// The name of the image cache. A change takes effect at the next attach.
    std::string CacheName;
    ReadinessStatusEventEmitter& ReadinessStatus() { return _status; }
    bool IsLoading() const { return !_loadingKeys.empty(); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    /// Called when the image of the current key has been loaded. `image` is null if that failed.
    virtual void Loaded(const toolkit::ImagePtr& image) {}

private:
    void Update();
    void Take(const std::string& key, const toolkit::ImagePtr& image);
    void LoadRemote(const std::string& url);
    void ReleaseBackground();
    void ReleaseRemote();
    void Detached();
    AsyncImageCache& Cache();

    std::string _imageKey;
    ReadinessStatusEventEmitter _status{*this};
    std::shared_ptr<AsyncImageCache> _cache;
    std::string _backgroundKey;  // the key of the visible image, held in the cache
    toolkit::ImagePtr _background;
    std::set<std::string> _loadingKeys;
    std::string _remoteKey;
    ImageDownloadManager::HandlePtr _remote;
};

}  // namespace ui
