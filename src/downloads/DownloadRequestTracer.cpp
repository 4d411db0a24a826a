/*
 * Logs a line when a web request is sent and another when it has ended, with size, duration and
 * result. Install subscribes LogWebRequest to the send event, which adds requests to _tracked;
 * Tick polls that list and removes what has ended. Uninstall drops the subscription and the list,
 * so requests still running then get no closing line.
 */
#include "downloads/DownloadRequestTracer.h"

#include "base/CompositeFormat.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/BundleNameUtils.h"
#include "engine/device/Log.h"

namespace downloads {

using engine::WebRequest;

void DownloadRequestTracer::Install() {
    if (_sending) return;
    _sending = WebRequest::Sending().Subscribe(
        [this](const std::shared_ptr<WebRequest>& request) { LogWebRequest(request); });
}

void DownloadRequestTracer::Uninstall() {
    _sending.End();
    _tracked.clear();
}

void DownloadRequestTracer::LogWebRequest(const std::shared_ptr<WebRequest>& request) {
    const bool isBundle = request->Url.ends_with(".bundle");
    const char* const kind = isBundle ? "bundle" : "catalog";
    const std::string name = engine::BundleNameUtils::RequestFileName(request->Url);
    const std::string line = std::string("[DownloadManager] WebRequest (") + kind + ") " + name;
    // A bundle that the callback reports as cached gets only this line: it is not tracked, so Tick
    // has nothing to close.
    if (isBundle && _isBundleFileCached(name)) {
        engine::Log::Information(line + " — already cached");
        return;
    }
    engine::Log::Information(line);
    _tracked.push_back({request, kind, name, engine::DownloadClock::Now()});
}

void DownloadRequestTracer::Tick() {
    // Goes backwards because erasing entry i shifts only later entries, which have been visited
    // already.
    for (size_t i = _tracked.size(); i-- > 0;) {
        const TrackedWebRequest& tracked = _tracked[i];
        // A count of one means that only _tracked still holds the request.
        const bool isDisposed = tracked.Request.use_count() == 1;
        const bool isDone = tracked.Request->IsDone();
        if (!isDone && !isDisposed) continue;
        engine::Log::Information(base::CompositeFormat(
            "[DownloadManager] WebRequest done ({0}) {1} — {2:F2} MB in {3:F1}s ({4})",
            tracked.Kind, tracked.Name,
            static_cast<float>(tracked.Request->DownloadedBytes()) / (1 << 20),
            engine::DownloadClock::Now() - tracked.StartTime,
            isDone ? base::TextOf(tracked.Request->Result())
                   : "disposed before result was observed"));
        _tracked.erase(_tracked.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

}  // namespace downloads
