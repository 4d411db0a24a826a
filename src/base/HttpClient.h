#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "base/Cancellation.h"
#include "base/Exception.h"
#include "base/Task.h"
#include "base/UtcTime.h"

namespace base {

enum class HttpFailure {
    NoConnection,  ///< no response: server unreachable, not trusted, or timed out
    BadData,       ///< the response is truncated or malformed
    Status,        ///< the response has an error status
};

class HttpError : public IoError {
public:
    using Base = IoError;
    HttpError(HttpFailure failure, std::string message, int status = 0, std::string reason = {},
              std::string body = {})
        : IoError(std::move(message)),
          Failure(failure),
          Status(status),
          Reason(std::move(reason)),
          Body(std::move(body)) {}

    const HttpFailure Failure;
    const int Status;  ///< 0 if there was no response
    const std::string Reason;
    const std::string Body;
};

struct HttpRequest {
    std::string Url;
    std::string Method = "GET";
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;

    /// The time limit for the whole exchange; 0 means no limit.
    Ticks Timeout{0};

    /// How long the connection may be inactive. Rounded up to whole seconds.
    Ticks StallLimit = std::chrono::seconds(30);

    /// If set, the response body is written to this file, completely or not at all, instead of to
    /// `HttpReply::Body`.
    std::filesystem::path File;

    /// The maximum size of the decompressed response body. Larger ones fail with `BadData`. 0 means
    /// 64 MB, or no limit if the body is written to a file.
    int64_t MaxBytes = 0;

    /// Called with the number of bytes transferred so far and the total, which is 0 while it is
    /// unknown. Counts the sent bytes if the request has a body, otherwise the received ones. Runs
    /// on the network thread, so it must be short.
    std::function<void(int64_t done, int64_t all)> Progress;
};

struct HttpReply {
    int Status = 0;
    std::string Body;
};

/// Sends a request and returns the response. Follows redirects, except from https to http. Fails
/// with an `HttpError`, an `IoError` if the file can't be written, or a `CancelledError`. If the
/// request has an "Accept-Encoding" header, the response is decompressed.
Task<HttpReply> SendHttp(HttpRequest request, CancellationToken token = {});

/// Connects to the server of an https URL and verifies its certificate, without sending a request.
/// Fails like `SendHttp`.
Task<> TestConnection(std::string url, Ticks timeout = Ticks{0});

}  // namespace base
