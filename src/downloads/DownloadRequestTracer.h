#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/WebRequest.h"

namespace downloads {

/// Logs the asset system's web requests while it is installed. Main thread only.
class DownloadRequestTracer {
public:
    explicit DownloadRequestTracer(std::function<bool(const std::string& file)> isBundleFileCached)
        : _isBundleFileCached(std::move(isBundleFileCached)) {}

    void Install();
    void Uninstall();

    /// Logs the requests that have ended. Call once a frame.
    void Tick();

private:
    struct TrackedWebRequest {
        std::shared_ptr<engine::WebRequest> Request;
        const char* Kind;
        std::string Name;
        float StartTime;
    };

    void LogWebRequest(const std::shared_ptr<engine::WebRequest>& request);

    const std::function<bool(const std::string&)> _isBundleFileCached;
    std::vector<TrackedWebRequest> _tracked;
    base::Subscription _sending;
};

}  // namespace downloads
