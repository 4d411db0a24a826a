/*
 * Turns each incoming gRPC call into a reactor that runs the handler found for its path, with
 * requests and replies kept as serialized bytes. CreateReactor refuses reserved methods from
 * elsewhere, then chooses a unary, stream or unknown-method reactor; an installed interceptor gets
 * the first say on calls that were not refused. Exceptions from handlers pass through Guard and
 * become the call's status. Reactors own themselves and let go in OnDone, which gRPC calls only
 * after a finish, so a call that never finishes keeps its reactor in memory.
 */
#include "localserver/Service.h"

#include <grpcpp/support/byte_buffer.h>

#include <algorithm>
#include <deque>

#include "base/Unhandled.h"
#include "localserver/Interceptor.h"

namespace localserver {

namespace {

std::string ToString(const grpc::ByteBuffer& buffer) {
    std::vector<grpc::Slice> slices;
    // A buffer may consist of several slices, which are joined here because handlers expect
    // contiguous bytes.
    buffer.Dump(&slices);
    std::string bytes;
    for (const grpc::Slice& slice : slices) {
        bytes.append(reinterpret_cast<const char*>(slice.begin()), slice.size());
    }
    return bytes;
}

grpc::ByteBuffer ToBuffer(const std::string& bytes) {
    const grpc::Slice slice(bytes);
    return {&slice, 1};
}

std::multimap<std::string, std::string> Headers(const grpc::CallbackServerContext& context) {
    std::multimap<std::string, std::string> headers;
    for (const auto& [key, value] : context.client_metadata()) {
        // Metadata values are views into the context without a terminating zero, so they are
        // copied by length. Keys may repeat, hence the multimap.
        headers.emplace(std::string(key.data(), key.size()),
                        std::string(value.data(), value.size()));
    }
    return headers;
}

/// Runs a part of a handler. An exception becomes the call's status.
template <class F>
grpc::Status Guard(grpc::CallbackServerContext& context, F&& f) {
    try {
        f();
        return grpc::Status::OK;
    } catch (const Error& error) {
        const std::string rich = error.RichStatus();
        // The "-bin" suffix tells gRPC that the value is binary; without it, arbitrary bytes would
        // not be valid metadata.
        if (!rich.empty()) context.AddTrailingMetadata("grpc-status-details-bin", rich);
        return {error.Code(), error.what()};
    } catch (const std::exception& error) {
        return {grpc::INTERNAL, error.what()};
    }
}

void StampTime(grpc::CallbackServerContext& context, const Server& server) {
    context.AddInitialMetadata("zek-time", std::to_string(server.Now().UnixMilliseconds()));
}

std::mutex interceptorLock;
struct Interception {
    Interceptor::Answer Answer;
    Interceptor::Loss IsLost;
};
// The lock guards only this pointer. Calls work on their own shared copy, so an interception stays
// alive for calls in progress after it has been replaced or removed.
std::shared_ptr<const Interception> interceptor;

std::shared_ptr<const Interception> CurrentInterceptor() {
    const std::lock_guard lock(interceptorLock);
    return interceptor;
}

bool IsFromThisMachine(const grpc::CallbackServerContext& context) {
    return context.peer().starts_with("ipv4:127.0.0.1:");
}

/// Answers an unknown method with an empty message, once the client has sent everything.
class UnknownReactor : public grpc::ServerGenericBidiReactor {
public:
    UnknownReactor() { StartRead(&_request); }

private:
    void OnReadDone(bool ok) override {
        if (ok) {
            StartRead(&_request);
        } else {
            // The reply is a member because gRPC reads the buffer after this method has returned.
            _reply = ToBuffer("");
            StartWriteAndFinish(&_reply, {}, grpc::Status::OK);
        }
    }
    void OnDone() override { delete this; }

    grpc::ByteBuffer _request;
    grpc::ByteBuffer _reply;
};

}  // namespace

// Answers a call that has one request and one reply. The constructor starts the read, OnReadDone
// runs the handler and keeps its result in `_buffer` and `_status`, and Answer sends that result
// once the gate lets it through.
class UnaryReactor : public grpc::ServerGenericBidiReactor {
public:
    UnaryReactor(grpc::GenericCallbackServerContext& context, Server& server,
                 std::function<std::string(const std::string&, Call&)> handler)
        : _context(context), _server(server), _handler(std::move(handler)) {
        // The gate must be in place before the read starts, because OnReadDone and OnCancel both
        // use it.
        _call._gate = server.TakeGate(context.method());
        _call.IsFromThisMachine = IsFromThisMachine(context);
        StartRead(&_buffer);
    }

    static bool IsHeld(const Call& call) { return call._gate->Held; }

private:
    void OnReadDone(bool ok) override {
        if (!ok) return Finish({grpc::INTERNAL, "no request"});
        _call.Headers = Headers(_context);
        _call.PlayerId = _server.Players.WhoSent(_call.Headers);
        // The request is copied to a string before the reply replaces it in the same buffer. If
        // the handler throws, the assignment doesn't happen and Answer sends only the status.
        _status = Guard(_context, [&] { _buffer = ToBuffer(_handler(ToString(_buffer), _call)); });
        _call._gate->Then([this] { Answer(); });
    }

    void Answer() {
        const auto isTime = [](const auto& header) { return header.first == "zek-time"; };
        // A handler may set its own time; stamping as well would send the header twice.
        if (std::ranges::none_of(_call.ReplyHeaders, isTime)) StampTime(_context, _server);
        for (const auto& [key, value] : _call.ReplyHeaders) _context.AddInitialMetadata(key, value);
        for (const auto& [key, value] : _call.Trailers) _context.AddTrailingMetadata(key, value);
        if (_status.ok()) {
            StartWriteAndFinish(&_buffer, {}, _status);
        } else {
            Finish(_status);
        }
    }

    // An answer still held back at the gate would delay the finish, and with it OnDone, so
    // cancelling releases the gate.
    void OnCancel() override { _call._gate->Release(); }
    void OnDone() override { delete this; }

    grpc::CallbackServerContext& _context;
    const Server& _server;
    std::function<std::string(const std::string&, Call&)> _handler;
    grpc::ByteBuffer _buffer;
    grpc::Status _status;
    Call _call;
};

/// Keeps itself alive until gRPC is done with it.
class StreamReactor : public ByteStream,
                      public grpc::ServerGenericBidiReactor,
                      public std::enable_shared_from_this<StreamReactor> {
public:
    StreamReactor(grpc::CallbackServerContext& context, const Server& server, bool endsWithClient)
        : _context(context), _endsWithClient(endsWithClient) {
        // The qualification is needed because the inherited member `Headers` hides the function of
        // that name.
        ByteStream::Headers = localserver::Headers(context);
        PlayerId = server.Players.WhoSent(ByteStream::Headers);
    }

    void Start(const std::function<void(std::shared_ptr<ByteStream>)>& handler) {
        // This can't be done in the constructor: shared_from_this works only once a shared_ptr
        // owns the object. The reference to itself lasts until OnDone.
        _self = shared_from_this();
        // Initial metadata leaves here, so anything to be added to it must be added before Start.
        StartSendInitialMetadata();
        const grpc::Status status = Guard(_context, [&] { handler(_self); });
        if (!status.ok()) Close(status);
        // Reading begins after the handler has returned, so its callbacks are set before the first
        // message arrives.
        StartRead(&_in);
    }

    bool Send(std::string bytes) override {
        std::unique_lock lock(_lock);
        if (_closing) return false;
        if (_queueSize + bytes.size() > LargestQueue) {  // the client doesn't read its messages
            // Cancelling can lead to OnCancel, which takes the same non-recursive mutex, so it is
            // unlocked first.
            lock.unlock();
            _context.TryCancel();
            return false;
        }
        _queueSize += bytes.size();
        _queue.push_back(std::move(bytes));
        Advance(std::move(lock));
        return true;
    }

    void Close(grpc::StatusCode code, std::string message) override {
        Close(grpc::Status(code, message));
    }

private:
    static constexpr size_t LargestQueue = 64 << 20;

    void Close(const grpc::Status& status) {
        std::unique_lock lock(_lock);
        // The first close wins, and later ones can't change its status. Messages already queued
        // are still written before it takes effect.
        if (_closing) return;
        _closing = true;
        _status = status;
        Advance(std::move(lock));
    }

    /// Starts the next write, or ends the stream when all is written. gRPC takes one write at a
    /// time, and the reactor lives at least until `Finish`, so both are called without the lock.
    void Advance(std::unique_lock<std::mutex> lock) {
        // During a write, OnWriteDone will call this again. With three quick sends, the first
        // starts a write and the other two wait, each started by the completion before it.
        // `_finished` prevents a second Finish.
        if (_writing || _finished) return;
        if (!_queue.empty()) {
            _out = ToBuffer(_queue.front());
            // A message stops counting towards the limit when its write starts, so 64 MiB bounds
            // only what is waiting.
            _queueSize -= _queue.front().size();
            _queue.pop_front();
            _writing = true;
            lock.unlock();
            StartWrite(&_out);
        } else if (_closing) {
            _finished = true;
            lock.unlock();
            Finish(_status);
        }
    }

    void OnWriteDone(bool ok) override {
        std::unique_lock lock(_lock);
        _writing = false;
        if (!ok) {
            // After a failed write no later one can succeed, so the rest is dropped and Advance
            // goes straight to Finish.
            _queue.clear();
            _closing = true;
        }
        Advance(std::move(lock));
    }

    void OnReadDone(bool ok) override {
        if (!ok) {
            const grpc::Status status = Guard(_context, [&] {
                // Reads also fail when the call is cancelled, which must not pass for the client
                // having sent everything.
                if (OnComplete && !_context.IsCancelled()) OnComplete();
            });
            // Closing waits for the queue, so what OnComplete has just sent still goes out.
            // Without `_endsWithClient` the stream stays open for the server to send more.
            if (_endsWithClient || !status.ok()) Close(status);
            return;
        }
        const grpc::Status status = Guard(_context, [&] {
            if (OnMessage) OnMessage(ToString(_in));
        });
        if (!status.ok()) return Close(status);
        // The next read starts only after OnMessage has returned, so messages are handled one at a
        // time, in order, and `_in` isn't overwritten while in use.
        StartRead(&_in);
    }

    void OnCancel() override {
        std::unique_lock lock(_lock);
        _queue.clear();
        _closing = true;
        Advance(std::move(lock));
    }

    void OnDone() override {
        // The local reference keeps the object alive to the end of this method. The callbacks are
        // cleared because they may hold the stream, and such a cycle would never be freed.
        const std::shared_ptr<StreamReactor> self = std::move(_self);
        OnMessage = nullptr;
        OnComplete = nullptr;
        try {
            if (const auto onEnd = std::exchange(OnEnd, nullptr)) onEnd();
        } catch (...) {
            base::ReportUnhandled(std::current_exception(), "the end of a stream");
        }
    }

    grpc::CallbackServerContext& _context;
    const bool _endsWithClient;
    std::shared_ptr<StreamReactor> _self;
    std::mutex _lock;
    std::deque<std::string> _queue;
    size_t _queueSize = 0;  ///< in bytes
    grpc::ByteBuffer _in;
    grpc::ByteBuffer _out;
    grpc::Status _status;
    bool _writing = false;
    bool _closing = false;
    bool _finished = false;
};

/// True for calls from other machines that only this one may use: developer calls, because they
/// grant anything, and payments, because no store confirms them.
static bool IsRefused(const grpc::GenericCallbackServerContext& context) {
    const std::string& path = context.method();
    const bool isReserved = path.find(".diagnostic.") != path.npos ||
                            path.starts_with("/zek.services.test.") ||
                            path.ends_with("/CompletePurchaseIntent");
    return isReserved && !IsFromThisMachine(context);
}

/// Returns false if the stream's own handler should answer.
static bool IsIntercepted(const Interceptor::Answer& first, const std::string& path,
                          ByteStream& stream) {
    Call call;
    call.Headers = stream.Headers;
    call.PlayerId = stream.PlayerId;
    try {
        auto answer = first(path, call);
        if (answer) stream.Send(*std::move(answer));
        // A held call counts as intercepted even without an answer, so the stream's own handler is
        // skipped. The same goes for an Error below; if the call isn't held, Guard turns that
        // Error into the closing status.
        return answer || UnaryReactor::IsHeld(call);
    } catch (const Error&) {
        if (UnaryReactor::IsHeld(call)) return true;
        throw;
    }
}

Interceptor::Interceptor(Answer answer, Loss isLost) {
    const std::lock_guard lock(interceptorLock);
    interceptor =
        std::make_shared<const Interception>(Interception{std::move(answer), std::move(isLost)});
}

Interceptor::~Interceptor() {
    const std::lock_guard lock(interceptorLock);
    // This clears the slot whichever interceptor filled it, so the lifetimes of two interceptors
    // should not overlap.
    interceptor = nullptr;
}

grpc::ServerGenericBidiReactor* Service::CreateReactor(
    grpc::GenericCallbackServerContext* context) {
    if (IsRefused(*context)) {
        return new UnaryReactor(*context, _server, [](const auto&, Call&) -> std::string {
            throw Error(grpc::PERMISSION_DENIED,
                        "this method is only available on the server's machine");
        });
    }
    const auto route = _server.FindRoute(context->method());
    const auto first = CurrentInterceptor();
    if (first && !(route && route->Stream)) {
        // The captures are copies, since the reactor runs this after CreateReactor has returned.
        const auto answer = [first, path = context->method(), route](const std::string& request,
                                                                     Call& call) -> std::string {
            if (auto other = first->Answer(path, call)) return *std::move(other);
            std::string reply = route ? route->Unary(request, call) : "";
            // The handler has already run at this point, so its effects remain although the client
            // sees a failure.
            if (first->IsLost && first->IsLost(path, call)) {
                throw Error(grpc::UNAVAILABLE, "the response was dropped");
            }
            return reply;
        };
        return new UnaryReactor(*context, _server, answer);
    }
    if (route && route->Unary) return new UnaryReactor(*context, _server, route->Unary);
    // UnaryReactor stamps the time in Answer; the other two kinds need it now, before Start sends
    // the metadata.
    StampTime(*context, _server);
    if (!route) return new UnknownReactor;
    const auto reactor = std::make_shared<StreamReactor>(*context, _server, route->EndsWithClient);
    // Capturing by reference is fine because Start calls this before it returns.
    reactor->Start([&](const std::shared_ptr<ByteStream>& stream) {
        if (!first || !IsIntercepted(first->Answer, context->method(), *stream))
            route->Stream(stream);
    });
    return reactor.get();
}

}  // namespace localserver
