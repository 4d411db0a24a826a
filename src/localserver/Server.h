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

/// A handler throws it to fail the call. Details added with `With` travel in the rich status.
class Error : public base::Exception {
public:
    using Base = base::Exception;
    Error(grpc::StatusCode code, const std::string& message) : Exception(message), _code(code) {}

    Error& With(const google::protobuf::Message& detail);

    grpc::StatusCode Code() const { return _code; }
    /// The serialised rich status; empty when there are no details.
    std::string RichStatus() const;

private:
    grpc::StatusCode _code;
    std::vector<std::pair<std::string, std::string>> _details;
};

/// The player can't do this. Clients repeat a call that failed without details.
Error BadRequest(const std::string& reason);

/// One unary call as its handler sees it.
class Call {
public:
    std::multimap<std::string, std::string> Headers;
    std::vector<std::pair<std::string, std::string>> ReplyHeaders;
    std::vector<std::pair<std::string, std::string>> Trailers;
    /// Who calls; empty when nobody is logged in.
    std::string PlayerId;

    /// The value of a request header, empty when there is none.
    std::string Header(const std::string& key) const;

    /// Keeps the answer back until the returned function is called (by any thread, at any time) or
    /// the client gives up.
    std::function<void()> Hold();

private:
    friend class Server;
    friend class UnaryReactor;
    struct Gate {
        std::mutex Lock;
        bool Held = false;
        bool Released = false;
        std::function<void()> Waiting;

        /// Runs `f` now, or once the gate is released when it is held.
        void Then(std::function<void()> f);
        void Release();
    };
    std::shared_ptr<Gate> _gate = std::make_shared<Gate>();
};

/// A platform server of the machine's own: gRPC over TLS, for tests and for the program that a
/// developer starts. Its certificate authority lives as long as the object does.
///
/// It answers unknown unary methods with an empty message and stamps each reply with its time.
/// Handlers run on gRPC's threads, several at once, and must not block; the last one added for a
/// method counts.
class Server {
public:
    /// Serves from now on; port 0 picks a free one. Other machines reach it only if it is given the
    /// address by which they know this one. Who trusts it trusts the next one with the same file
    /// for the authority's key, too.
    explicit Server(int port = 0, const std::string& address = Loopback,
                    const std::filesystem::path& authorityKey = {});
    ~Server();

    std::string Url() const { return "https://" + Address(); }
    std::string Address() const { return "127.0.0.1:" + std::to_string(_port); }
    int Port() const { return _port; }
    /// The authority that signed the server's certificate, as PEM text.
    const std::string& Authority() const { return _authority; }

    /// The device's time until a test sets another clock.
    base::UtcTime Now() const;
    void SetClock(std::function<base::UtcTime()> clock);

    /// `handler` is `Reply(const Request&, Player&)`, a step of `Players` that needs somebody
    /// logged in, or `Reply(const Request&, Call&)`.
    template <class Request, class Reply, class Handler>
    void Handle(const UnaryMethod<Request, Reply>& method, Handler handler) {
        HandleBytes(method, [this, handler](const std::string& bytes, Call& call) {
            return Answer<Reply>(handler, Parse<Request>(bytes), call);
        });
    }

    // By names that nobody checks: for methods that stand in no schema.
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

    /// Keeps the next answer of this method back until the returned function is called.
    std::function<void()> HoldNext(const Method& method);

    /// `handler` is `void(std::shared_ptr<Stream<In, Out>>)` and is called when a client opens the
    /// stream. The stream ends when the client ends its side.
    template <class In, class Out, class Handler>
    void HandleDuplex(const StreamMethod<In, Out>& method, Handler handler) {
        HandleStream(method, true, [handler](std::shared_ptr<ByteStream> stream) {
            handler(std::make_shared<Stream<In, Out>>(std::move(stream)));
        });
    }

    /// As `HandleDuplex`, but the server ends the stream, however early the client has said all.
    template <class Request, class Out, class Handler>
    void HandlePush(const StreamMethod<Request, Out>& method, Handler handler) {
        HandleStream(method, false, [handler](std::shared_ptr<ByteStream> stream) {
            handler(std::make_shared<Stream<Request, Out>>(std::move(stream)));
        });
    }

    /// Makes a feature, an object whose constructor takes the server and adds its handlers, and
    /// keeps it as long as calls may reach them.
    template <class Feature, class... Args>
    Feature& Add(Args&&... args) {
        auto feature = std::make_shared<Feature>(*this, std::forward<Args>(args)...);
        _features.emplace_back(typeid(Feature), feature);
        return *feature;
    }

    /// The feature of that class, the last one added, made when there is none yet. So features find
    /// each other, in their constructors.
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

    void HandleBytes(const Method& method, UnaryHandler handler);
    void HandleStream(const Method& method, bool endsWithClient, StreamHandler handler);
    template <class Reply, class Request, class Handler>
    std::string Answer(const Handler& handler, const Request& request, Call& call) {
        if constexpr (std::is_invocable_v<const Handler&, const Request&, Call&>) {
            const Reply reply = handler(request, call);
            return reply.SerializeAsString();
        } else {
            CheckPlayer(call);
            return Players.Run(call.PlayerId, [&](Player& player) -> std::string {
                return Once(call, player, [&] {
                    const Reply reply = handler(request, player);
                    return reply.SerializeAsString();
                });
            });
        }
    }
    /// Within a step: the answer that an earlier attempt of the same call has got, or a new one. A
    /// client whose answer was lost asks again, with the same nonce.
    std::string Once(const Call& call, Player& player, const std::function<std::string()>& answer);
    /// Fails the call when nobody is logged in.
    static void CheckPlayer(const Call& call);
    void SetRoute(const Method& method, Route route);
    std::shared_ptr<const Route> FindRoute(const std::string& path) const;
    /// What holds the next answer of the path back, if anything does.
    std::shared_ptr<Call::Gate> TakeGate(const std::string& path);

    mutable std::shared_mutex _lock;
    std::map<std::string, std::shared_ptr<const Route>> _routes;
    std::map<std::string, std::shared_ptr<Call::Gate>> _heldNext;  ///< by paths
    std::function<base::UtcTime()> _clock = base::Clock::Now;
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> _features;
    struct Answered {
        std::string Call;  ///< its player and nonce
        std::string Bytes;
        base::Ticks At;
    };
    std::deque<Answered> _answers;  ///< the oldest first; belongs to the steps of `Players`
    std::string _authority;
    int _port = 0;
    std::unique_ptr<grpc::CallbackGenericService> _service;
    std::unique_ptr<grpc::Server> _server;
};

}  // namespace localserver
