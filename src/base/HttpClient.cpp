/*
 * Sends HTTP requests with libcurl and returns the replies as tasks. A Transfer holds one request
 * with its curl handle, settings and callbacks; Connections runs the transfers on one background
 * thread. SendHttp hands over a transfer and awaits its result, while cancelling just sets a flag
 * and wakes the thread, which alone works with the running handles. Exceptions in callbacks are
 * stored, stop the transfer and reach the caller through the result. A download goes to a
 * temporary file that gets its final name after success.
 */
#include "base/HttpClient.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <unordered_map>

#include "base/Files.h"
#include "base/Text.h"
#include "base/TrustedRoots.h"
#include "base/WorkerPool.h"

namespace base {

namespace {

// Applies to bodies kept in memory when the request sets no limit, including the error reply to a
// download into a file.
constexpr int64_t MaxInMemory = int64_t{64} << 20;

struct Deleter {
    void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};

/// A request in progress.
class Transfer {
public:
    // The request is moved into the member before Prepare, because curl keeps pointers to its body
    // and to this object. The file is created at once, so an unusable path fails before anything
    // is sent.
    explicit Transfer(HttpRequest request, bool connectOnly = false)
        : _request(std::move(request)), _connectOnly(connectOnly) {
        if (!_request.File.empty()) File.emplace(_request.File);
        Prepare();
    }
    ~Transfer() { Easy.reset(); }  // must go before the headers that it refers to
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    // A stored exception goes first, since curl only reports that a callback stopped the transfer,
    // not why. A connection test has no HTTP status and succeeds on the curl code alone. After
    // success the file stays unfinished for SendHttp.
    void Finish(CURLcode code) {
        long status = 0;
        curl_easy_getinfo(Easy.get(), CURLINFO_RESPONSE_CODE, &status);
        _reply.Status = static_cast<int>(status);
        const bool success = !_error && code == CURLE_OK && (_connectOnly || IsSuccess());
        if (!success) File.reset();  // delete the partial file before the caller is notified
        if (_error) {
            Result.TrySetError(_error);
        } else if (code != CURLE_OK) {
            Fail(HttpError(FailureOf(code), MessageOf(code), _reply.Status));
        } else if (!success) {
            Fail(HttpError(HttpFailure::Status,
                           "HTTP status " + std::to_string(status) + " " + _reason, _reply.Status,
                           _reason, std::move(_reply.Body)));
        } else {
            Result.TrySetResult(std::move(_reply));
        }
    }

    void Cancel() {
        File.reset();
        Result.TrySetCancelled();
    }

    /// Returns the part of the URL before the path.
    std::string Server() const { return _request.Url.substr(0, _request.Url.find('/', 8)); }

    std::unique_ptr<CURL, Deleter> Easy{curl_easy_init()};
    std::optional<NewFile> File;
    TaskCompletionSource<HttpReply> Result;
    // Set from whichever thread cancels and read by the transfer thread, hence atomic.
    std::atomic<bool> Cancelled = false;

private:
    template <typename Value>
    void Set(CURLoption option, Value value) {
        // The option takes its value as a variadic argument, so the type must match exactly; that
        // is why numbers are passed as 1L and not 1.
        const CURLcode code = curl_easy_setopt(Easy.get(), option, value);
        if (code != CURLE_OK) throw ArgumentError(curl_easy_strerror(code));
    }

    void AddHeader(const std::string& line) {
        curl_slist* const all = curl_slist_append(_headers.get(), line.c_str());
        if (!all) throw std::bad_alloc();
        // curl returns the head of the list, usually the same pointer as before. Without the
        // release, reset would free the list it has just been given. On failure above, the old
        // list is still owned.
        std::ignore = _headers.release();
        _headers.reset(all);
    }

    void Prepare() {
        Set(CURLOPT_URL, _request.Url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        const bool isSecret = ToLowerAscii(_request.Url).starts_with("https:");
        // A request that starts encrypted must not be redirected to plain HTTP.
        Set(CURLOPT_REDIR_PROTOCOLS_STR, isSecret ? "https" : "http,https");
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 20L);
        // Keeps curl from using signals for timeouts, which doesn't work well with several
        // threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_ERRORBUFFER, _message);
        const auto stallLimit =
            static_cast<long>(std::chrono::ceil<std::chrono::seconds>(_request.StallLimit).count());
        constexpr long speedWindow = 5;  // curl averages the speed over this many seconds
        Set(CURLOPT_CONNECTTIMEOUT, stallLimit);
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        // The averaging delays the detection, so it is deducted: a limit of 30 seconds gives 25. A
        // limit of 3 gives 1 rather than -2, and zero would switch the check off.
        Set(CURLOPT_LOW_SPEED_TIME, std::max(1L, stallLimit - speedWindow));
        if (_request.Timeout.count() > 0) {
            const auto milliseconds =
                std::chrono::ceil<std::chrono::milliseconds>(_request.Timeout);
            Set(CURLOPT_TIMEOUT_MS, static_cast<long>(milliseconds.count()));
        }
        if (isSecret) {
            std::string roots = TrustedRoots();
            // The text is local, so curl has to copy it.
            curl_blob blob{roots.data(), roots.size(), CURL_BLOB_COPY};
            Set(CURLOPT_CAINFO_BLOB, &blob);
        }

        if (_connectOnly) Set(CURLOPT_CONNECT_ONLY, 1L);
        const bool hasBody = _request.Method == "POST" || _request.Method == "PUT";
        if (hasBody) {
            // The explicit size allows zero bytes in the body and also sends an empty one. The
            // data itself isn't copied.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body.size()));
            Set(CURLOPT_POSTFIELDS, _request.Body.data());
        }
        // POSTFIELDS has turned the request into a POST, so PUT only replaces the method's name.
        // Methods without a body, such as DELETE, get theirs here too.
        if (_request.Method != "GET" && _request.Method != "POST") {
            Set(CURLOPT_CUSTOMREQUEST, _request.Method.c_str());
        }
        for (const auto& [name, value] : _request.Headers) {
            // Given as an option, this makes curl decode the body as well; as a plain header it
            // would leave it compressed.
            if (EqualsIgnoreCase(name, "Accept-Encoding")) {
                Set(CURLOPT_ACCEPT_ENCODING, value.c_str());
            } else {
                // A line break in a value would allow it to add further headers.
                if ((name + value).find_first_of("\r\n") != std::string::npos) {
                    throw ArgumentError("Line break in the header " + name);
                }
                // In curl's notation "Name;" sends a header with an empty value, while "Name:"
                // would remove it.
                AddHeader(name + (value.empty() ? ";" : ": ") + value);
            }
        }
        // Removes the header with which curl would wait for the server's consent before larger
        // uploads.
        AddHeader("Expect:");
        Set(CURLOPT_HTTPHEADER, _headers.get());

        Set(CURLOPT_HEADERFUNCTION, &OnHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &OnBody);
        Set(CURLOPT_WRITEDATA, this);
        if (_request.Progress) {
            Set(CURLOPT_NOPROGRESS, 0L);
            Set(CURLOPT_XFERINFOFUNCTION, &OnProgress);
            Set(CURLOPT_XFERINFODATA, this);
        }
    }

    bool IsSuccess() const { return _reply.Status >= 200 && _reply.Status < 300; }

    void Fail(HttpError error) { Result.TrySetError(std::make_exception_ptr(std::move(error))); }

    std::string MessageOf(CURLcode code) const {
        if (_connectOnly && code == CURLE_OPERATION_TIMEDOUT) {
            // The connect time stays zero until the TCP connection exists, so it tells which of
            // the two phases ran out of time.
            curl_off_t connected = 0;
            curl_easy_getinfo(Easy.get(), CURLINFO_CONNECT_TIME_T, &connected);
            return connected ? "SSL handshake timed out." : "The connection attempt timed out.";
        }
        return *_message ? _message : curl_easy_strerror(code);
    }

    // Separates answers that arrived but can't be used from everything else, including timeouts
    // and failed name lookups, which counts as no connection.
    static HttpFailure FailureOf(CURLcode code) {
        switch (code) {
            case CURLE_PARTIAL_FILE:
            case CURLE_BAD_CONTENT_ENCODING:
            case CURLE_WEIRD_SERVER_REPLY:
            case CURLE_UNSUPPORTED_PROTOCOL:
            case CURLE_TOO_MANY_REDIRECTS:
            case CURLE_HTTP2:
            case CURLE_HTTP2_STREAM:
                return HttpFailure::BadData;
            default:
                return HttpFailure::NoConnection;
        }
    }

    /// Runs `f`. An exception is stored and ends the transfer; it must not propagate into curl.
    template <typename F>
    bool Guard(F f) {
        try {
            f();
            return true;
        } catch (...) {
            // Finish picks this up once curl has ended the transfer.
            _error = std::current_exception();
            return false;
        }
    }

    static size_t OnHeader(char* data, size_t, size_t size, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        const std::string_view line = Trim({data, size});
        const bool ok = transfer.Guard([&] {
            // Each response in a chain of redirects has its own status line, and the latest one
            // replaces the earlier. "HTTP/1.1 404 Not Found" gives 404 and "Not Found".
            if (!line.starts_with("HTTP/")) return;
            const std::vector<std::string_view> parts = Split(line, ' ');
            transfer._reply.Status = parts.size() > 1 ? ParseNumber<int>(parts[1]).value_or(0) : 0;
            // A status line may have no reason, as in "HTTP/2 200"; the minimum keeps the start
            // within the parts.
            transfer._reason =
                Join(std::span(parts).subspan(std::min<size_t>(2, parts.size())), " ");
        });
        // Any count other than the given size makes curl abort.
        return ok ? size : 0;
    }

    static size_t OnBody(char* data, size_t, size_t size, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        const bool ok = transfer.Guard([&] {
            // The body of an error reply goes into memory for the HttpError, never into the file.
            const bool intoFile = transfer.File && transfer.IsSuccess();
            const int64_t own = transfer._request.MaxBytes;
            const int64_t most = own > 0 ? own : intoFile ? INT64_MAX : MaxInMemory;
            if ((transfer._received += static_cast<int64_t>(size)) > most) {
                throw HttpError(HttpFailure::BadData, "The response is too large",
                                transfer._reply.Status);
            }
            if (intoFile) {
                transfer.File->Write({data, size});
            } else {
                transfer._reply.Body.append(data, size);
            }
        });
        return ok ? size : 0;
    }

    // curl calls this often without any change, so equal counts are skipped, including the initial
    // zero. With a request body the upload is reported, otherwise the download. Returning 1 aborts
    // the transfer.
    static int OnProgress(void* self, curl_off_t receiving, curl_off_t received, curl_off_t sending,
                          curl_off_t sent) {
        auto& transfer = *static_cast<Transfer*>(self);
        const bool sends = !transfer._request.Body.empty();
        const int64_t done = sends ? sent : received;
        if (done == transfer._done) return 0;
        transfer._done = done;
        return transfer.Guard(
                   [&] { transfer._request.Progress(done, sends ? sending : receiving); })
                   ? 0
                   : 1;
    }

    const HttpRequest _request;
    const bool _connectOnly;
    HttpReply _reply;
    std::string _reason;
    std::exception_ptr _error;
    int64_t _done = 0, _received = 0;
    char _message[CURL_ERROR_SIZE] = "";
    std::unique_ptr<curl_slist, Deleter> _headers;
};

/// Runs all transfers on a single thread, so that requests to the same server share connections.
class Connections {
public:
    /// Never destroyed, because its thread may run until the process ends.
    static Connections& All() {
        static Connections& all = *new Connections;
        return all;
    }

    void Start(std::shared_ptr<Transfer> transfer) {
        {
            // Only the list is touched here. The thread adds the handle to curl itself, because a
            // multi handle must not be used by two threads at once.
            const std::lock_guard lock(_mutex);
            _new.push_back(std::move(transfer));
        }
        Wake();
    }

    // This curl function may be called from other threads. A wake-up just before the poll isn't
    // lost: the next poll returns at once.
    void Wake() { curl_multi_wakeup(_multi); }

private:
    Connections() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        _multi = curl_multi_init();
        curl_multi_setopt(_multi, CURLMOPT_MAXCONNECTS, MostPerServer);  // idle ones that stay open
        std::thread([this] { Run(); }).detach();
    }

    // Each round takes over new transfers, drops cancelled ones, fills free places, lets curl work
    // and reports what has ended. Then it sleeps until there is network activity, a timeout or a
    // wake-up.
    void Run() {
        for (;;) {
            {
                const std::lock_guard lock(_mutex);
                std::ranges::move(_new, std::back_inserter(_waiting));
                _new.clear();
            }
            std::erase_if(_running, [this](const auto& entry) {
                const auto& [easy, transfer] = entry;
                if (!transfer->Cancelled) return false;
                // The handle must leave the multi handle before the transfer, which may be
                // destroyed with this entry, cleans it up.
                curl_multi_remove_handle(_multi, easy);
                --_busy[transfer->Server()];
                transfer->Cancel();
                return true;
            });
            StartWaiting();

            int running = 0;
            curl_multi_perform(_multi, &running);
            int left = 0;
            bool hasEnded = false;
            while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                // Copied first, because removing the handle invalidates the message.
                const CURLcode code = message->data.result;
                // The extracted node keeps the transfer alive until its result is set.
                const auto node = _running.extract(message->easy_handle);
                curl_multi_remove_handle(_multi, node.key());
                --_busy[node.mapped()->Server()];
                node.mapped()->Finish(code);
                hasEnded = true;
            }
            // After an ending there may be a free place for a waiting transfer, so the loop starts
            // over without sleeping.
            if (!hasEnded) curl_multi_poll(_multi, nullptr, 0, 60'000, nullptr);
        }
    }

    /// Starts waiting transfers, up to the limit of each server. curl has an option for such a
    /// limit, but then it sometimes forgets transfers until the server closes a connection.
    void StartWaiting() {
        std::erase_if(_waiting, [this](const std::shared_ptr<Transfer>& transfer) {
            if (transfer->Cancelled) {
                // Ends here without ever having used a connection.
                transfer->Cancel();
                return true;
            }
            int& busy = _busy[transfer->Server()];
            // Stays in the list and is tried again in the next round; transfers to other servers
            // can pass it.
            if (busy == MostPerServer) return false;
            ++busy;
            curl_multi_add_handle(_multi, transfer->Easy.get());
            _running.emplace(transfer->Easy.get(), transfer);
            return true;
        });
    }

    /// Servers may limit the connections of each internet address, which several players can share.
    static constexpr long MostPerServer = 8;

    CURLM* _multi;
    std::mutex _mutex;
    std::vector<std::shared_ptr<Transfer>> _new;
    // Used only by the thread.
    std::vector<std::shared_ptr<Transfer>> _waiting;
    // Keyed by the handle, which is how curl names a finished transfer.
    std::unordered_map<CURL*, std::shared_ptr<Transfer>> _running;
    std::unordered_map<std::string, int> _busy;  ///< number of running transfers, by server
};

}  // namespace

Task<HttpReply> SendHttp(HttpRequest request, CancellationToken token) {
    token.ThrowIfCancelled();
    const auto transfer = std::make_shared<Transfer>(std::move(request));
    // Registered before the start. If the token is cancelled in between, the thread finds the flag
    // set and never starts the transfer.
    const Subscription cancelling = token.Register([transfer] {
        transfer->Cancelled = true;
        Connections::All().Wake();
    });
    Connections::All().Start(transfer);
    HttpReply reply = co_await transfer->Result.Task();
    if (transfer->File) {
        // Syncing to disk can take long, so it runs on a worker. The file is at its path once the
        // task completes; after a failure the await above has already thrown.
        co_await RunOnWorker([transfer] { transfer->File->Finish(); });
    }
    co_return reply;
}

// Only connects, including the TLS handshake for https, and sends no HTTP request. Failures are
// thrown by the await.
Task<> TestConnection(std::string url, Ticks timeout) {
    const auto transfer =
        std::make_shared<Transfer>(HttpRequest{.Url = std::move(url), .Timeout = timeout}, true);
    Connections::All().Start(transfer);
    co_await transfer->Result.Task();
}

}  // namespace base
