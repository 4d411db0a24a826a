#pragma once

#include <deque>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>

#include "base/Cancellation.h"
#include "base/Task.h"
#include "toolkit/look/StyleTypes.h"

namespace ui {

/// Downloads images from the web, up to four at a time. Requests for the same URL share one
/// download. Keeps up to 128 images. Beyond that, the least recently used ones are discarded,
/// except for those in use. There is one instance, created on first use. Main thread.
class ImageDownloadManager {
public:
    using Loaded = std::function<void(const toolkit::ImagePtr& image)>;

    static ImageDownloadManager& Instance();
    static bool IsRemoteUrl(const std::string& key);

    /// A reference to an image or its download. If it is destroyed before the image has arrived,
    /// the callback isn't called.
    class Handle;
    using HandlePtr = std::shared_ptr<Handle>;

    /// Calls back with the image, or with null if it can't be loaded. If the image is in the cache,
    /// the callback runs before this function returns.
    HandlePtr Request(const std::string& url, Loaded loaded);

private:
    static constexpr int MaxConcurrentDownloads = 4;
    static constexpr size_t MaxCachedTextures = 128;

    struct Entry {
        toolkit::ImagePtr Image;
        int RefCount = 0;
        std::list<std::string>::iterator Place;
    };
    using Waiting = std::vector<std::weak_ptr<Handle>>;

    void Pump();
    base::Task<> Download(std::string url);
    void Deliver(const std::string& url, const toolkit::ImagePtr& image);
    void Release(const std::string& url);
    void Evict();

    std::map<std::string, Entry> _cache;
    std::list<std::string> _leastUsed;         // the next one to discard is first
    std::map<std::string, Waiting> _inFlight;  // waiting or running
    std::deque<std::string> _queue;
    int _activeCount = 0;
};

class ImageDownloadManager::Handle {
public:
    explicit Handle(std::string url, Loaded loaded)
        : _url(std::move(url)), _loaded(std::move(loaded)) {}
    ~Handle();
    Handle(const Handle&) = delete;

private:
    friend class ImageDownloadManager;

    const std::string _url;
    Loaded _loaded;
    bool _holdsImage = false;
};

}  // namespace ui
