/*
 * While installed, watches outgoing web requests and rewrites the URLs of those that match the
 * flags and the name filter, so that the server can't find the file.
 */
#include "game/downloads/DownloadRequestRedirect.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/assets/BundleNameUtils.h"
#include "engine/assets/WebRequest.h"
#include "engine/device/Log.h"

namespace game {

void DownloadRequestRedirect::Install() {
    _hook = engine::WebRequest::Sending().Subscribe(
        [this](const std::shared_ptr<engine::WebRequest>& request) { OnWebRequest(*request); });
}

void DownloadRequestRedirect::OnWebRequest(engine::WebRequest& request) const {
    const std::string file = engine::BundleNameUtils::RequestFileName(request.Url);
    const bool isForced = file.ends_with(".bundle") ? ForceNotFoundBundles : ForceNotFoundCatalog;
    if (!isForced ||
        base::ToLowerAscii(file).find(base::ToLowerAscii(FileNameFilter)) == file.npos) {
        return;
    }
    request.Url = ForceNotFound(request.Url);
    engine::Log::Warning("[DownloadRequestRedirect] Forcing 404 for " + file);
}

// Inserts the suffix where the file name ends: after a "path=" value in the query, otherwise
// before the '?' or at the end. "get?path=a.bundle&v=1" becomes "get?path=a.bundle.missing&v=1",
// and "a.bundle?v=1" becomes "a.bundle.missing?v=1".
std::string DownloadRequestRedirect::ForceNotFound(std::string url) {
    const size_t query = url.find('?');
    const size_t path = query == url.npos ? url.npos : url.find("path=", query);
    const size_t end = path == url.npos ? query : url.find('&', path);
    return url.insert(std::min(end, url.size()), ".missing");
}

}  // namespace game
