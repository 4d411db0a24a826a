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
    NoConnection,  ///< no answer: no way to the server, no trust in it, or no sign of it in time
    BadData,       ///< an answer that is cut off or garbled
    Status,        ///< an answer whose status is no success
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
    const int Status;  ///< 0 where no answer came
    const std::string Reason;
    const std::string Body;
};

struct HttpRequest {
    std::string Url;
    std::string Method = "GET";
    std::vector<std::pair<std::string, std::string>> Headers;
    std::string Body;

    /// The time for the whole exchange; 0 is without a limit.
    Ticks Timeout{0};

    /// How long the connection may stand still, to the second.
    Ticks StallLimit = std::chrono::seconds(30);

    /// Takes the answer's body in place of `HttpReply::Body`, whole or not at all.
    std::filesystem::path File;

    /// An answer with more, unpacked, is given up as `BadData`. 0 means 64 MB, or any in a file.
    int64_t MaxBytes = 0;

    /// Hears the number of bytes sent (where there is a body to send) or received so far, and of
    /// all, 0 while that is unknown. Runs on the connections' own thread: it must be short.
    std::function<void(int64_t done, int64_t all)> Progress;
};

struct HttpReply {
    int Status = 0;
    std::string Body;
};

/// Sends a request and gives the answer, redirects followed, but not from https to http; fails with an `HttpError`, an
/// `IoError` for the file, or a `CancelledError`. An "Accept-Encoding" header also has the answer
/// unpacked.
Task<HttpReply> SendHttp(HttpRequest request, CancellationToken token = {});

/// Connects to the server of an https address, checks that the device trusts it, and says no more.
/// Fails as `SendHttp` does.
Task<> TestConnection(std::string url, Ticks timeout = Ticks{0});

}  // namespace base
