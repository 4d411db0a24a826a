#pragma once

#include <google/protobuf/message.h>
#include <grpcpp/impl/codegen/status_code_enum.h>

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <ranges>
#include <shared_mutex>
#include <string>
#include <type_traits>
#include <typeindex>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/Exception.h"
#include "localserver/Certificates.h"
#include "localserver/Method.h"
#include "localserver/Players.h"
#include "localserver/Stream.h"

namespace grpc {
class CallbackGenericService;
class Server;
}  // namespace grpc

namespace localserver {

/// Thrown by handlers to fail the call. Details added with `With` are sent in the rich status.
class Error : public base::Exception {
public:
    using Base = base::Exception;
    Error(grpc::StatusCode code, const std::string& message) : Exception(message), _code(code) {}

    Error& With(const google::protobuf::Message& detail);

    grpc::StatusCode Code() const { return _code; }
    /// Returns the serialized rich status, or an empty string if there are no details.
    std::string RichStatus() const;

private:
    grpc::StatusCode _code;
    std::vector<std::pair<std::string, std::string>> _details;
};

/// Returns the error for a request that the player can't make. It has details, because clients
/// retry calls that fail without any.
Error BadRequest(const std::string& reason);

/// One unary call as its handler sees it.
class Call {
public:
    std::multimap<std::string, std::string> Headers;
    std::vector<std::pair<std::string, std::string>> ReplyHeaders;
    std::vector<std::pair<std::string, std::string>> Trailers;
    /// The id of the calling player; empty if nobody is logged in.
    std::string PlayerId;
    bool IsFromThisMachine = true;

    /// Returns the value of a request header, or an empty string if it is missing.
    std::string Header(const std::string& key) const;

    /// Delays the answer until the returned function is called or the client gives up. The function
    /// may be called by any thread at any time.
    std::function<void()> Hold();

private:
    friend class Server;
    friend class UnaryReactor;
    struct Gate {
        std::mutex Lock;
        bool Held = false;
        bool Released = false;
        std::function<void()> Waiting;

        /// Runs `f` now or, if the gate is held, once it is released.
        void Then(std::function<void()> f);
        void Release();
    };
    std::shared_ptr<Gate> _gate = std::make_shared<Gate>();
};

/// A platform server for the local machine, which speaks gRPC over TLS. Used by tests and by the
/// program that developers start.
///
/// It answers unknown unary methods with an empty message, and adds its time to each reply.
/// Handlers run on gRPC's threads, several at a time, and must not block. If a method has several
/// handlers, the last one added is used.
class Server {
public:
    /// Starts serving; port 0 picks a free one. Other machines can connect only if `address` is the
    /// one by which they know this machine. The key of the server's certificate authority is kept
    /// in the file `authorityKey`, so that clients that trust one server also trust the next one
    /// with the same file. Without a file, each server has a new authority. `prepare` is called
    /// before the first call can arrive.
    explicit Server(int port = 0, const std::string& address = Loopback,
                    const std::filesystem::path& authorityKey = {},
                    const std::function<void(Server&)>& prepare = {});
    ~Server();

    std::string Url() const { return "https://" + Address(); }
    std::string Address() const { return "127.0.0.1:" + std::to_string(_port); }
    int Port() const { return _port; }
    /// The certificate of the authority that signed the server's certificate, as PEM text.
    const std::string& Authority() const { return _authority; }

    /// Returns the device's time, unless another clock has been set.
    base::UtcTime Now() const;
    void SetClock(std::function<base::UtcTime()> clock);

    /// The largest request in bytes that runs as a step of `Players`, because others may get a part
    /// of it.
    static constexpr size_t LargestRequest = 256 << 10;

    /// Adds a handler for a unary method. `handler` is either `Reply(const Request&, Player&)`,
    /// which runs as a step of `Players` and requires a logged-in player, or `Reply(const Request&,
    /// Call&)`.
    template <class Request, class Reply, class Handler>
    void Handle(const UnaryMethod<Request, Reply>& method, Handler handler) {
        HandleBytes(method, [this, handler](const std::string& bytes, Call& call) {
            return Answer<Reply>(handler, Parse<Request>(bytes), call);
        });
    }

    // For methods that aren't in any schema. Nothing checks their names.
    template <class Request, class Reply, class Handler>
    void Handle(const std::string& service, const std::string& method, Handler handler) {
        Handle(UnaryMethod<Request, Reply>{service.c_str(), method.c_str()}, std::move(handler));
    }
    template <class In, class Out, class Handler>
    void HandleDuplex(const std::string& service, const std::string& method, Handler handler) {
        HandleDuplex(StreamMethod<In, Out>{service.c_str(), method.c_str()}, std::move(handler));
    }
    template <class Request, class Out, class Handler>
    void HandlePush(const std::string& service, const std::string& method, Handler handler) {
        HandlePush(StreamMethod<Request, Out>{service.c_str(), method.c_str()}, std::move(handler));
    }
    std::function<void()> HoldNext(const std::string& service, const std::string& method) {
        return HoldNext(Method{service.c_str(), method.c_str()});
    }

    /// Fails the call if nobody is logged in.
    static void CheckPlayer(const Call& call);

    /// Delays the next answer of this method until the returned function is called.
    std::function<void()> HoldNext(const Method& method);

    /// Adds a handler for a duplex stream. `handler` is `void(std::shared_ptr<Stream<In, Out>>)`
    /// and is called when a client opens the stream. The stream ends when the client ends its side.
    template <class In, class Out, class Handler>
    void HandleDuplex(const StreamMethod<In, Out>& method, Handler handler) {
        HandleStream(method, true, [handler](std::shared_ptr<ByteStream> stream) {
            handler(std::make_shared<Stream<In, Out>>(std::move(stream)));
        });
    }

    /// Like `HandleDuplex`, but only the server ends the stream, even if the client has already
    /// sent everything.
    template <class Request, class Out, class Handler>
    void HandlePush(const StreamMethod<Request, Out>& method, Handler handler) {
        HandleStream(method, false, [handler](std::shared_ptr<ByteStream> stream) {
            handler(std::make_shared<Stream<Request, Out>>(std::move(stream)));
        });
    }

    /// Creates a feature and keeps it for as long as calls may reach it. A feature is an object
    /// whose constructor takes the server and adds its handlers.
    template <class Feature, class... Args>
    Feature& Add(Args&&... args) {
        auto feature = std::make_shared<Feature>(*this, std::forward<Args>(args)...);
        _features.emplace_back(typeid(Feature), feature);
        return *feature;
    }

    /// Returns the feature of this class that was added last, or creates it if there is none.
    /// Features use this in their constructors to find each other.
    template <class Feature>
    Feature& Get() {
        for (const auto& [type, feature] : std::views::reverse(_features)) {
            if (type == typeid(Feature)) return *static_cast<Feature*>(feature.get());
        }
        return Add<Feature>();
    }

    localserver::Players Players;

private:
    friend class Service;
    friend class UnaryReactor;
    using UnaryHandler = std::function<std::string(const std::string&, Call&)>;
    using StreamHandler = std::function<void(std::shared_ptr<ByteStream>)>;
    struct Route {
        UnaryHandler Unary;
        StreamHandler Stream;
        bool EndsWithClient = true;
    };

    void EndFeatures();
    void HandleBytes(const Method& method, UnaryHandler handler);
    void HandleStream(const Method& method, bool endsWithClient, StreamHandler handler);
    template <class Reply, class Request, class Handler>
    std::string Answer(const Handler& handler, const Request& request, Call& call) {
        if constexpr (std::is_invocable_v<const Handler&, const Request&, Call&>) {
            const Reply reply = handler(request, call);
            return reply.SerializeAsString();
        } else {
            CheckPlayer(call);
            if (request.ByteSizeLong() > LargestRequest) throw BadRequest("this is too much data");
            return Players.Run(call.PlayerId, [&](Player& player) -> std::string {
                return Once(call, player, [&] {
                    const Reply reply = handler(request, player);
                    return reply.SerializeAsString();
                });
            });
        }
    }
    /// Returns the answer to an earlier attempt of the same call, if there was one, or else a new
    /// answer. A client that has lost an answer repeats the call with the same nonce. Call within a
    /// step.
    std::string Once(const Call& call, Player& player, const std::function<std::string()>& answer);
    void SetRoute(const Method& method, Route route);
    std::shared_ptr<const Route> FindRoute(const std::string& path) const;
    /// Returns the gate that delays the next answer of this path. It is open unless `HoldNext` was
    /// called.
    std::shared_ptr<Call::Gate> TakeGate(const std::string& path);

    mutable std::shared_mutex _lock;
    std::map<std::string, std::shared_ptr<const Route>> _routes;
    std::map<std::string, std::shared_ptr<Call::Gate>> _heldNext;  ///< by path
    std::function<base::UtcTime()> _clock = base::Clock::Now;
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> _features;
    struct Answered {
        std::string Call;  ///< player id and nonce
        std::string Bytes;
        base::Ticks At;
    };
    std::deque<Answered> _answers;  ///< oldest first; used only within steps of `Players`
    std::string _authority;
    int _port = 0;
    std::unique_ptr<grpc::CallbackGenericService> _service;
    std::unique_ptr<grpc::Server> _server;
};

}  // namespace localserver
