/*
 * Serves images from a cache or downloads them. `Request` answers from `_cache` or adds the handle
 * to the URL's waiting list in `_inFlight`, and `Pump` starts queued downloads while slots are
 * free. `Download` fetches and decodes off the main thread, then returns to it for `Deliver`,
 * which fills the cache, calls the waiting handles and evicts. An entry's `RefCount` is the number
 * of living handles that hold its image, and it can't be evicted above 0.
 */
#include "ui/foundation/cache/ImageDownloadManager.h"

#include <algorithm>

#include "base/HttpClient.h"
#include "base/MainThread.h"
#include "base/ScopeGuard.h"
#include "base/Unhandled.h"
#include "base/WorkerPool.h"
#include "engine/device/Log.h"
#include "engine/graphics/Image.h"
#include "toolkit/look/Image.h"

namespace ui {

namespace {

// 16 times 2^20, which is 16777216 bytes.
constexpr int64_t MaxBytes = int64_t{16} << 20;

}  // namespace

ImageDownloadManager& ImageDownloadManager::Instance() {
    // The instance is deliberately not destroyed, so handles that go away while the program exits
    // can still call `Release`.
    static ImageDownloadManager& instance = *new ImageDownloadManager();
    return instance;
}

bool ImageDownloadManager::IsRemoteUrl(const std::string& key) {
    return key.starts_with("https://") || key.starts_with("http://");
}

ImageDownloadManager::HandlePtr ImageDownloadManager::Request(const std::string& url,
                                                              Loaded loaded) {
    const auto handle = std::make_shared<Handle>(url, std::move(loaded));
    if (const auto cached = _cache.find(url); cached != _cache.end()) {
        Entry& entry = cached->second;
        ++entry.RefCount;
        handle->_holdsImage = true;
        // Moves the URL to the end as the most recently used. Splicing keeps `Place` valid.
        _leastUsed.splice(_leastUsed.end(), _leastUsed, entry.Place);
        // Emptying `_loaded` first ensures that the callback runs once and that its captures are
        // freed afterwards.
        std::exchange(handle->_loaded, nullptr)(entry.Image);
        return handle;
    }
    // The first request for a URL queues it, and later ones just join the list. The list holds
    // weak pointers, so a caller cancels by dropping its handle.
    const auto [waiting, isNew] = _inFlight.try_emplace(url);
    waiting->second.push_back(handle);
    if (isNew) {
        _queue.push_back(url);
        Pump();
    }
    return handle;
}

void ImageDownloadManager::Pump() {
    while (_activeCount < MaxConcurrentDownloads && !_queue.empty()) {
        const std::string url = _queue.front();
        _queue.pop_front();
        const Waiting& waiting = _inFlight.at(url);
        if (std::all_of(waiting.begin(), waiting.end(),
                        [](const auto& h) { return h.expired(); })) {
            // Nobody waits any more, so the download is skipped. The entry must go too, or a later
            // request would join it without being queued.
            _inFlight.erase(url);
            continue;
        }
        ++_activeCount;
        base::FireAndForget(Download(url));
    }
}

base::Task<> ImageDownloadManager::Download(std::string url) {
    // Make sure that the callback never runs within `Request`, however fast the server is.
    co_await base::SwitchToWorker();
    std::optional<engine::Image> decoded;
    {
        // This also runs if the main thread discards the coroutine instead of resuming it.
        const base::ScopeGuard end([this] { --_activeCount; });
        try {
            const base::HttpReply reply =
                co_await base::SendHttp({.Url = url,
                                         .Headers = {{"Accept", "image/png,image/jpeg"},
                                                     {"Accept-Encoding", "gzip, deflate"}},
                                         .MaxBytes = MaxBytes});
            decoded = engine::DecodeImage(reply.Body);
        } catch (const std::exception& error) {
            engine::Log::Error("Image download failed " + url + ", " + error.what());
        }
        // Runs after success and failure alike, and stands here because `co_await` isn't allowed
        // in a catch block. The guard then frees the slot on the main thread, before `Pump` looks
        // for one.
        co_await base::SwitchToMainThread();
    }
    Deliver(url, decoded ? std::make_shared<toolkit::Bitmap>(*decoded) : nullptr);
    Pump();
}

void ImageDownloadManager::Deliver(const std::string& url, const toolkit::ImagePtr& image) {
    // Taken out before the callbacks run, so a callback can request the same URL again without
    // changing the list that is being walked.
    const Waiting waiting = std::move(_inFlight.extract(url).mapped());
    if (image) {
        _leastUsed.push_back(url);
        _cache[url] = {image, 0, std::prev(_leastUsed.end())};
    }
    for (const auto& weak : waiting) {
        const HandlePtr handle = weak.lock();
        if (!handle) continue;
        if (image) {
            handle->_holdsImage = true;
            // Counted before the callback, which may lead to the handle's release. The entry is
            // still there, even at 0, because eviction waits until after the loop.
            ++_cache.at(url).RefCount;
        }
        // An exception from one callback must not keep the others from getting their image.
        try {
            std::exchange(handle->_loaded, nullptr)(image);
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "the callback for the image " + url);
        }
    }
    Evict();
}

void ImageDownloadManager::Release(const std::string& url) {
    // The image stays in the cache at 0, for reuse, until an eviction needs the room.
    if (const auto cached = _cache.find(url); cached != _cache.end()) --cached->second.RefCount;
}

void ImageDownloadManager::Evict() {
    // Starts with the least recently used. With 130 images of which the oldest is in use, that one
    // is skipped and the next two unused ones go. If all are in use, the cache stays above its
    // limit.
    for (auto url = _leastUsed.begin();
         url != _leastUsed.end() && _cache.size() > MaxCachedTextures;) {
        const auto cached = _cache.find(*url);
        if (cached->second.RefCount == 0) {
            _cache.erase(cached);
            url = _leastUsed.erase(url);
        } else {
            ++url;
        }
    }
}

ImageDownloadManager::Handle::~Handle() {
    // A handle that didn't receive an image was not counted, so it has nothing to give back.
    if (_holdsImage) Instance().Release(_url);
}

}  // namespace ui
