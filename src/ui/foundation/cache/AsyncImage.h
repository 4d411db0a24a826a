#pragma once

#include <set>

#include "ui/foundation/cache/ImageDownloadManager.h"
#include "ui/foundation/elements/Readiness.h"

namespace ui {

class AsyncImageCache;

/// Shows the picture of a key: an asset, out of an image cache, or a web address. It tells those
/// above it when it is there.
class AsyncImage : public toolkit::Element {
public:
    AsyncImage();

    const std::string& ImageKey() const { return _imageKey; }
    void SetImageKey(const std::string& key);
    /// The image cache's name, as of the next attach.
    std::string CacheName;
    ReadinessStatusEventEmitter& ReadinessStatus() { return _status; }
    bool IsLoading() const { return !_loadingKeys.empty(); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    /// The picture of the key that was set last is on show; none where it can't be had.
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
    std::string _backgroundKey;  // the one on show, which is held
    toolkit::ImagePtr _background;
    std::set<std::string> _loadingKeys;
    std::string _remoteKey;
    ImageDownloadManager::HandlePtr _remote;
};

}  // namespace ui
