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
    ConnectionError,      ///< no response, or an incomplete one
    ProtocolError,        ///< a response with an error status
    DataProcessingError,  ///< a response with unexpected contents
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

/// A request of the asset system for a catalog or a bundle. Its creator drops it when it isn't
/// needed any more.
class WebRequest {
public:
    /// Publishes each request on the main thread before it is sent. Subscribers may change its URL.
    static const base::Observable<std::shared_ptr<WebRequest>>& Sending();

    /// Creates a request and publishes it to `Sending`. Main thread only.
    static std::shared_ptr<WebRequest> Create(std::string url, std::int64_t maxBytes);

    std::string Url;
    std::int64_t MaxBytes = 0;  ///< longer responses are aborted

    // Any thread.
    bool IsDone() const { return Result() != WebRequestResults::InProgress; }
    WebRequestResults Result() const { return _result; }
    std::int64_t DownloadedBytes() const { return _downloadedBytes; }

    /// Downloads to `file`, which is written completely or not at all, or to the result's body if
    /// `file` is empty. Throws only `CancelledError`, and `IoError` if the file can't be written.
    /// Call this on a worker thread.
    static base::Task<WebRequestResult> Send(std::shared_ptr<WebRequest> request,
                                             std::filesystem::path file,
                                             base::CancellationToken token);

private:
    std::atomic<WebRequestResults> _result = WebRequestResults::InProgress;
    std::atomic<std::int64_t> _downloadedBytes = 0;
};

}  // namespace engine
