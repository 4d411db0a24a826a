/*
 * Serves gRPC over TLS through one generic service and keeps the handlers in a table by method
 * path. Features add their handlers to it, and replacing one is possible while calls run. Calls of
 * players run as steps of `Players` and pass through `Once`, which gives a repeated call its first
 * answer. A gate for each call can hold back the finished answer. `_lock` guards the routes, the
 * held gates and the clock.
 */
#include "localserver/Server.h"

#include <grpcpp/security/server_credentials.h>
#include <grpcpp/server.h>
#include <grpcpp/server_builder.h>

#include <algorithm>

#include "localserver/Certificates.h"
#include "localserver/Service.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace localserver {

void ParseInto(google::protobuf::MessageLite& message, const std::string& bytes) {
    if (!message.ParseFromString(bytes)) {
        throw Error(grpc::INVALID_ARGUMENT, "not a " + message.GetTypeName());
    }
}

// Returns the error itself, so that `throw Error(...).With(...)` works: the throw copies it before
// the temporary ends.
Error& Error::With(const google::protobuf::Message& detail) {
    _details.emplace_back("type.googleapis.com/" + detail.GetTypeName(),
                          detail.SerializeAsString());
    return *this;
}

std::string Error::RichStatus() const {
    if (_details.empty()) return "";
    zek::services::framework::common::Status status;
    status.set_code(_code);
    status.set_message(what());
    for (const auto& [type, value] : _details) {
        auto& any = *status.add_details();
        any.set_type_url_any(type);
        any.set_value(value);
    }
    return status.SerializeAsString();
}

Error BadRequest(const std::string& reason) {
    zek::services::errors::common::v1::InvalidArgumentErrorDetails details;
    details.set_reason(reason);
    return Error(grpc::INVALID_ARGUMENT, reason).With(details);
}

// A header that is present but empty looks like a missing one. If the key occurs several times,
// one of the values is returned.
std::string Call::Header(const std::string& key) const {
    const auto found = Headers.find(key);
    return found == Headers.end() ? "" : found->second;
}

// Sets `Held` without the lock, so it must be called before the answer reaches `Then`. The
// returned function shares the gate and may outlive the call.
std::function<void()> Call::Hold() {
    _gate->Held = true;
    return [gate = _gate] { gate->Release(); };
}

// `Release` may come first. Then `Released` is already set and `f` runs at once, as no second
// release would wake it. It runs outside the lock, so it may use the gate itself.
void Call::Gate::Then(std::function<void()> f) {
    {
        const std::lock_guard lock(Lock);
        if (Held && !Released) {
            Waiting = std::move(f);
            return;
        }
    }
    f();
}

void Call::Gate::Release() {
    std::function<void()> waiting;
    {
        const std::lock_guard lock(Lock);
        Released = true;
        waiting = std::exchange(Waiting, nullptr);
    }
    if (waiting) waiting();
}

Server::Server(int port, const std::string& address, const std::filesystem::path& authorityKey,
               const std::function<void(Server&)>& prepare)
    : _service(std::make_unique<Service>(*this)) {
    const Certificates certificates = MakeCertificates(address, authorityKey);
    _authority = certificates.Authority;

    grpc::SslServerCredentialsOptions options;
    options.pem_key_cert_pairs.push_back({certificates.Key, certificates.Server});
    grpc::ServerBuilder builder;
    const std::string listensAt = address == Loopback ? Loopback : "0.0.0.0";
    // The builder writes the real port to `_port` when it starts, and leaves 0 if it can't bind
    // one.
    builder.AddListeningPort(listensAt + ":" + std::to_string(port),
                             grpc::SslServerCredentials(options), &_port);
    // Otherwise a second server could share a port that is in use, instead of failing to start.
    builder.AddChannelArgument(GRPC_ARG_ALLOW_REUSEPORT, 0);
    // Allow clients to send keepalive pings as often as they like.
    builder.AddChannelArgument(GRPC_ARG_HTTP2_MIN_RECV_PING_INTERVAL_WITHOUT_DATA_MS, 0);
    builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PING_STRIKES, 0);
    // Notice within 40 s when a client's network has failed. Otherwise the opponent in a lobby
    // would wait for that player, and friends would see the player as online.
    builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIME_MS, 10'000);
    // A ping follows 10 s of silence, and the connection ends if 30 s more bring no reply, which
    // makes 40 s.
    builder.AddChannelArgument(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 30'000);
    // 0 lifts the limit on pings that are sent while a connection carries no data. With a limit, a
    // lost client on an idle connection could go unnoticed.
    builder.AddChannelArgument(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);
    builder.RegisterCallbackGenericService(_service.get());
    try {
        if (prepare) prepare(*this);
        _server = builder.BuildAndStart();
        if (!_server || _port == 0) {
            throw base::Exception("the local server cannot listen on port " + std::to_string(port));
        }
    } catch (...) {
        // The destructor doesn't run when the constructor throws, so features added by `prepare`
        // must end here.
        EndFeatures();
        throw;
    }
}

Server::~Server() {
    // The deadline is now, so calls still running are cancelled. The features may end only after
    // `Wait`, because handlers refer to them.
    _server->Shutdown(std::chrono::system_clock::now());
    _server->Wait();
    EndFeatures();
}

void Server::EndFeatures() {
    Players.EndTimers();
    while (!_features.empty()) _features.pop_back();  // the later ones use the earlier ones
}

base::UtcTime Server::Now() const {
    const std::shared_lock lock(_lock);
    return _clock();
}

void Server::SetClock(std::function<base::UtcTime()> clock) {
    const std::lock_guard lock(_lock);
    _clock = std::move(clock);
}

void Server::HandleBytes(const Method& method, UnaryHandler handler) {
    SetRoute(method, {.Unary = std::move(handler)});
}

void Server::HandleStream(const Method& method, bool endsWithClient, StreamHandler handler) {
    SetRoute(method, {.Stream = std::move(handler), .EndsWithClient = endsWithClient});
}

std::function<void()> Server::HoldNext(const Method& method) {
    const auto gate = std::make_shared<Call::Gate>();
    gate->Held = true;
    const std::lock_guard lock(_lock);
    _heldNext[method.Path()] = gate;
    return [gate] { gate->Release(); };
}

std::shared_ptr<Call::Gate> Server::TakeGate(const std::string& path) {
    const std::lock_guard lock(_lock);
    // Taking the gate out of the map makes one `HoldNext` delay one call. Later calls get a new,
    // open gate.
    const auto held = _heldNext.extract(path);
    return held ? held.mapped() : std::make_shared<Call::Gate>();
}

void Server::CheckPlayer(const Call& call) {
    if (call.PlayerId.empty()) throw Error(grpc::UNAUTHENTICATED, "nobody is logged in");
}

std::string Server::Once(const Call& call, Player& player,
                         const std::function<std::string()>& answer) {
    const std::string nonce = call.Header("zek-nonce");
    if (nonce.empty()) return answer();
    const std::string key = call.PlayerId + " " + nonce;
    const auto known = std::ranges::find(_answers, key, &Answered::Call);
    if (known != _answers.end()) return known->Bytes;
    // The player's own state also knows answers from before a restart of the server.
    if (auto earlier = player.AnswerTo(nonce)) return *std::move(earlier);
    const auto bytes = std::make_shared<std::string>();
    // Remember the answer once the step is stored: not earlier, because the client may retry if
    // storing fails, and not later, because other functions queued by the step may fail, too.
    Players.Then([this, key, bytes] {
        // Longer than any client repeats a call.
        constexpr auto kept = std::chrono::minutes(5);
        const base::Ticks now = base::Clock::Uptime();
        while (!_answers.empty() && now - _answers.front().At > kept) _answers.pop_front();
        _answers.push_back({key, *bytes, now});
    });
    *bytes = answer();
    player.Answer(nonce, *bytes);
    return *bytes;
}

void Server::SetRoute(const Method& method, Route route) {
    const std::lock_guard lock(_lock);
    // A call that has already found the former route shares its ownership and can finish with it.
    _routes[method.Path()] = std::make_shared<const Route>(std::move(route));
}

std::shared_ptr<const Server::Route> Server::FindRoute(const std::string& path) const {
    const std::shared_lock lock(_lock);
    const auto found = _routes.find(path);
    return found == _routes.end() ? nullptr : found->second;
}

}  // namespace localserver
