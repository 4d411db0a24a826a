/*
 * Announces download requests and carries them out over HTTP. `Create` publishes a request before
 * it returns it, so `Send` reads the URL that subscribers have left in it. `Send` turns HTTP
 * failures into a result, and stores the byte count and the outcome in atomics that other threads
 * can poll.
 */
#include "engine/assets/WebRequest.h"

#include "base/HttpClient.h"

namespace engine {

namespace {

const base::Subject<std::shared_ptr<WebRequest>>& SendingSubject() {
    // The subject is never deleted, so it stays usable while other static objects are destroyed at
    // exit.
    static const auto& subject = *new base::Subject<std::shared_ptr<WebRequest>>;
    return subject;
}

}  // namespace

const base::Observable<std::shared_ptr<WebRequest>>& WebRequest::Sending() {
    return SendingSubject();
}

std::shared_ptr<WebRequest> WebRequest::Create(std::string url, std::int64_t maxBytes) {
    auto request = std::make_shared<WebRequest>();
    request->Url = std::move(url);
    request->MaxBytes = maxBytes;
    SendingSubject().OnNext(request);
    return request;
}

base::Task<WebRequestResult> WebRequest::Send(std::shared_ptr<WebRequest> request,
                                              std::filesystem::path file,
                                              base::CancellationToken token) {
    // A failure counts as a connection error unless the handler below finds that a status was the
    // reason.
    WebRequestResult result{.Kind = WebRequestResults::ConnectionError, .Url = request->Url};
    try {
        base::HttpReply reply = co_await base::SendHttp(
            {.Url = request->Url,
             .StallLimit = std::chrono::seconds(10),
             .File = std::move(file),
             .MaxBytes = request->MaxBytes,
             .Progress = [request](std::int64_t done,
                                   std::int64_t) { request->_downloadedBytes = done; }},
            std::move(token));
        result.Kind = WebRequestResults::Success;
        result.ResponseCode = reply.Status;
        result.Body = std::move(reply.Body);
    } catch (const base::HttpError& error) {
        if (error.Failure == base::HttpFailure::Status) {
            result.Kind = WebRequestResults::ProtocolError;
        }
        result.ResponseCode = error.Status;
        result.Error = error.what();
    }
    // This comes after both outcomes, so `IsDone` turns true for a failed request too.
    request->_result = result.Kind;
    co_return result;
}

}  // namespace engine
