#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>

#include "base/Cancellation.h"
#include "base/Fields.h"
#include "base/Observable.h"
#include "base/Task.h"

namespace engine {

enum class WebRequestResults {
    InProgress,
    Success,
    ConnectionError,      ///< no answer, or one that was cut off
    ProtocolError,        ///< an answer whose status is no success
    DataProcessingError,  ///< an answer that isn't what was asked for
};
ENUM_NAMES(WebRequestResults, InProgress, Success, ConnectionError, ProtocolError,
           DataProcessingError)

struct WebRequestResult {
    WebRequestResults Kind = WebRequestResults::InProgress;
    std::string Url;
    int ResponseCode = 0;
    std::string Error;
    std::string Body;
};

/// A request of the asset system for a catalog or a bundle. Whoever made it drops it once it has no
/// use for it any more.
class WebRequest {
public:
    /// Each request on the main thread before it is sent; its URL may still be changed.
    static const base::Observable<std::shared_ptr<WebRequest>>& Sending();

    /// Shows it to those observers. Main thread.
    static std::shared_ptr<WebRequest> Create(std::string url, std::int64_t maxBytes);

    std::string Url;
    std::int64_t MaxBytes = 0;  ///< a longer answer is given up

    // Any thread.
    bool IsDone() const { return Result() != WebRequestResults::InProgress; }
    WebRequestResults Result() const { return _result; }
    std::int64_t DownloadedBytes() const { return _downloadedBytes; }

    /// Fetches into `file`, whole or not at all; without one into the result's body. Fails only
    /// with a `CancelledError`, or with an `IoError` for the file. To be called on a worker.
    static base::Task<WebRequestResult> Send(std::shared_ptr<WebRequest> request,
                                             std::filesystem::path file,
                                             base::CancellationToken token);

private:
    std::atomic<WebRequestResults> _result = WebRequestResults::InProgress;
    std::atomic<std::int64_t> _downloadedBytes = 0;
};

}  // namespace engine
