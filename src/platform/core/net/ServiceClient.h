#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "platform/core/net/CallInvoker.h"

/// The building blocks of service clients. The build generates a client for each service of a
/// schema in "<schema>.client.h". Usage: `co_await
/// ClockServiceClient{root.CallInvoker()}.GetNow({})`.
namespace platform {

/// A unary call in progress; `co_await` it to get the reply. The call continues if the handle is
/// dropped.
template <class Reply>
class UnaryCall {
public:
    UnaryCall(UnaryHandle handle, std::shared_ptr<Reply> reply)
        : _response(Receive(std::move(handle.Response), std::move(reply))),
          _control(std::move(handle.Control)) {}

    auto operator co_await() && { return std::move(_response).operator co_await(); }
    auto operator co_await() const& { return _response.operator co_await(); }

    const base::Task<Reply>& Response() const { return _response; }
    /// These three functions throw until the call has ended.
    Metadata GetHeaders() const { return _control->Outcome("Headers").Headers; }
    Metadata GetTrailers() const { return _control->Outcome("Trailers").Trailers; }
    grpc::StatusCode GetStatus() const { return _control->Outcome("Status").Code; }
    void Dispose() const { _control->Dispose(); }

private:
    static base::Task<Reply> Receive(base::Task<> response, std::shared_ptr<Reply> reply) {
        co_await response.Inline();
        co_return std::move(*reply);
    }

    base::Task<Reply> _response;
    std::shared_ptr<CallControl> _control;
};

template <class Request, class Reply>
class UnaryMethod {
public:
    UnaryMethod(std::shared_ptr<CallInvoker> invoker, Method method)
        : _invoker(std::move(invoker)), _method(method) {}

    UnaryCall<Reply> operator()(Request request, CallOptions options = {}) const {
        auto reply = std::make_shared<Reply>();
        return {_invoker->StartUnary(_method, std::make_shared<Request>(std::move(request)), reply,
                                     std::move(options)),
                reply};
    }

private:
    std::shared_ptr<CallInvoker> _invoker;
    Method _method;
};

/// A streaming call in progress. It is cancelled when the last handle is dropped. Only one write
/// and one read may be pending at a time.
template <class Request, class Reply>
class StreamCall {
public:
    StreamCall() = default;
    explicit StreamCall(std::shared_ptr<MessageStream> stream) : _stream(std::move(stream)) {}

    explicit operator bool() const { return _stream != nullptr; }

    base::Task<> Write(Request message) const {
        return _stream->Write(std::make_shared<Request>(std::move(message)));
    }
    base::Task<> CompleteWriting() const { return _stream->CompleteWriting(); }

    /// Returns the next reply, or nullopt at the end of the stream. If the server sends a single
    /// reply, this returns it.
    base::Task<std::optional<Reply>> Next() const { return Next(_stream); }
    void Dispose() const { _stream->Dispose(); }

private:
    static base::Task<std::optional<Reply>> Next(std::shared_ptr<MessageStream> stream) {
        std::optional<Reply> result;
        auto reply = std::make_shared<Reply>();
        if (co_await stream->Read(reply).Inline()) result = std::move(*reply);
        co_return result;
    }

    std::shared_ptr<MessageStream> _stream;
};

/// A method to which the client sends a stream of requests. The server may answer with one reply or
/// with a stream.
template <class Request, class Reply>
class StreamMethod {
public:
    StreamMethod(std::shared_ptr<CallInvoker> invoker, Method method)
        : _invoker(std::move(invoker)), _method(method) {}

    StreamCall<Request, Reply> operator()(CallOptions options = {}) const {
        return StreamCall<Request, Reply>(_invoker->StartStream(_method, std::move(options)));
    }

private:
    std::shared_ptr<CallInvoker> _invoker;
    Method _method;
};

/// A method that answers one request with a stream of replies.
template <class Request, class Reply>
class ServerStreamMethod {
public:
    ServerStreamMethod(std::shared_ptr<CallInvoker> invoker, Method method)
        : _call(std::move(invoker), method) {}

    StreamCall<Request, Reply> operator()(Request request, CallOptions options = {}) const {
        auto call = _call(std::move(options));
        (void)Send(call, std::move(request));
        return call;
    }

private:
    static base::Task<> Send(StreamCall<Request, Reply> call, Request request) {
        try {
            co_await call.Write(std::move(request)).Inline();
            co_await call.CompleteWriting().Inline();
        } catch (const base::Exception&) {
            // The call has failed. Whoever reads the replies receives the error.
        }
    }

    StreamMethod<Request, Reply> _call;
};

}  // namespace platform
