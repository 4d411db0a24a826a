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

/// Fetches pictures of other servers: four at a time, each address once for all who ask for it. The
/// 128 used last are kept, and all that are in use. There is one, made on first use. Main thread.
class ImageDownloadManager {
public:
    using Loaded = std::function<void(const toolkit::ImagePtr& image)>;

    static ImageDownloadManager& Instance();
    static bool IsRemoteUrl(const std::string& key);

    /// A hold on a picture, or on its download: dropped, the callback never comes.
    class Handle;
    using HandlePtr = std::shared_ptr<Handle>;

    /// Calls back with the picture, or none when it can't be had: before this returns if it is
    /// there already.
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
    std::list<std::string> _leastUsed;         // the next to go first
    std::map<std::string, Waiting> _inFlight;  // queued or running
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
