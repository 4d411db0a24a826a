/*
 * Holds the connection to the server and sends each unary call over it once. `StartUnary` creates
 * a `ChannelCall`, whose coroutine enters the channel, lets `Prepare` fill the client context,
 * awaits gRPC's callback and stores the outcome before it completes or throws. A shared `Running`
 * object stands for work in progress: calls hold it, while `Close` gives up the channel's own
 * reference, cancels the calls and waits until the last holder has let go.
 */
#include "platform/core/net/Channel.h"

#include <grpcpp/create_channel.h>
#include <grpcpp/generic/generic_stub.h>
#include <grpcpp/impl/codegen/proto_utils.h>
#include <grpcpp/security/credentials.h>

#include "base/Clock.h"
#include "base/Text.h"
#include "base/TrustedRoots.h"
#include "base/WorkerPool.h"
#include "platform/core/Config.h"
#include "platform/core/Errors.h"
#include "platform/core/net/ChannelStream.h"
#include "platform/core/net/OutgoingCall.h"

namespace platform {

using google::protobuf::MessageLite;

// The destructor is the signal: the task completes when the last owner lets go, so the calls
// needn't be counted separately.
class Channel::Running {
public:
    ~Running() { _ended.TrySetResult(); }
    base::Task<> Ended() const { return _ended.Task(); }

private:
    base::TaskCompletionSource<> _ended;
};

Metadata ToMetadata(const std::multimap<grpc::string_ref, grpc::string_ref>& received) {
    std::vector<Metadata::Entry> entries;
    for (const auto& [key, value] : received) {
        // Copied by length, because gRPC's string references aren't necessarily null-terminated
        // and point to memory they don't own.
        entries.push_back({{key.data(), key.size()}, {value.data(), value.size()}});
    }
    return Metadata(std::move(entries));
}

bool Parse(grpc::ByteBuffer& bytes, MessageLite& message) {
    return grpc::SerializationTraits<MessageLite>::Deserialize(&bytes, &message).ok();
}

namespace {

/// Returns "host:port" for an https URI.
std::string ToTarget(std::string_view url) {
    constexpr std::string_view scheme = "https://";
    if (!base::EqualsIgnoreCase(url.substr(0, scheme.size()), scheme)) {
        throw base::ArgumentError("the platform's address isn't an https URI: " + std::string(url));
    }
    std::string_view host = url.substr(scheme.size());
    // Without a path, query or fragment, the search finds nothing and the whole rest is kept.
    host = host.substr(0, host.find_first_of("/?#"));
    // An IPv6 address contains colons itself, so the search for the port starts at its closing
    // bracket: "[::1]:8443" has port 8443, and "[::1]" gets 443.
    const size_t colon = host.find(':', host.rfind(']') == host.npos ? 0 : host.rfind(']'));
    const std::string_view port = colon == host.npos ? "443" : host.substr(colon + 1);
    if (host.substr(0, colon).empty() || !base::ParseNumber<uint16_t>(port)) {
        throw base::ArgumentError("the platform's address is malformed: " + std::string(url));
    }
    return std::string(host.substr(0, colon)) + ":" + std::string(port);
}

/// A unary call that is sent once, without retries.
class ChannelCall : public CallControl {
public:
    explicit ChannelCall(const Channel& channel) : _connection(channel.Connection()) {}

    // The frame owns `self` and `channel`, so the context that gRPC works with lives until the
    // call has ended, even if the caller drops its handle.
    static base::Task<> Run(std::shared_ptr<ChannelCall> self, std::shared_ptr<Channel> channel,
                            Method method, CallInvoker::ConstMessage request,
                            CallInvoker::MutableMessage reply, CallOptions options) {
        grpc::ClientContext& context = self->_context;
        const auto running = channel->Enter();
        // gRPC remembers a cancellation that comes before the call is sent, so one that arrives
        // during `Prepare` isn't lost.
        const auto cancel = [&context] { context.TryCancel(); };
        const base::Subscription onCancelled = options.Token.Register(cancel);
        const base::Subscription onClosing = channel->Closing().Register(cancel);

        // Noted now because `options` is moved away in the next step.
        const bool hasDeadline = options.Deadline.has_value();
        co_await channel->Prepare(method, std::move(options), context).Inline();
        if (!hasDeadline) {
            // The default time starts after the interceptors have finished, whereas a deadline set
            // by the caller includes the time they take.
            context.set_deadline(std::chrono::system_clock::now() + channel->AnswerTimeout());
        }
        grpc::ByteBuffer answer;
        const grpc::Status status =
            co_await Sending{self->_connection, context, method.FullName(), *request, answer};

        // gRPC reports success without checking the reply, which may be missing or malformed.
        const bool isDamaged = status.ok() && !Parse(answer, *reply);
        CallOutcome& outcome = self->_outcome;
        // A reply that can't be parsed counts as DATA_LOSS, although gRPC itself reported OK.
        outcome.Code = isDamaged ? grpc::DATA_LOSS : status.error_code();
        outcome.Detail = status.error_message();
        // gRPC asserts that initial metadata has arrived before it is read, and a failed call may
        // have received none.
        if (status.ok()) outcome.Headers = ToMetadata(context.GetServerInitialMetadata());
        outcome.Trailers = ToMetadata(context.GetServerTrailingMetadata());
        // Must follow the writes to the outcome, because `Outcome` reads it without a lock once
        // the flag is set. It also precedes the exceptions below, so the outcome of a failed call
        // can be queried too.
        self->_ended = true;
        if (!status.ok()) throw RpcException(outcome.Code, outcome.Detail, outcome.Trailers);
        if (isDamaged) throw base::FormatError("malformed " + reply->GetTypeName());
    }

    CallOutcome Outcome(const char* what) const override {
        if (_ended) return _outcome;
        throw base::InvalidOperationError(std::string("Get ") + what +
                                          " Called before call is complete!");
    }
    // Only requests the cancellation; `Response` still ends through gRPC's callback.
    void Dispose() override { _context.TryCancel(); }

private:
    /// Awaits the reply. The coroutine continues on the thread that delivers it.
    struct Sending {
        // The awaiter lives in the suspended frame of `Run`, which keeps these references and the
        // callback's `this` valid until the coroutine resumes.
        const std::shared_ptr<grpc::Channel>& connection;
        grpc::ClientContext& context;
        std::string path;
        const MessageLite& request;
        grpc::ByteBuffer& answer;
        grpc::Status status = {};

        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> frame) {
            grpc::TemplatedGenericStub<MessageLite, grpc::ByteBuffer> stub(connection);
            // Nothing may touch the awaiter after this statement: the callback may already have
            // resumed the coroutine on another thread and destroyed it.
            stub.UnaryCall(&context, path, {}, &request, &answer,
                           [this, frame](grpc::Status result) {
                               status = std::move(result);
                               frame.resume();
                           });
        }
        grpc::Status await_resume() { return std::move(status); }
    };

    // Must outlive `_context`, which refers to it.
    const std::shared_ptr<grpc::Channel> _connection;
    grpc::ClientContext _context;
    CallOutcome _outcome;
    std::atomic<bool> _ended = false;
};

std::shared_ptr<grpc::Channel> Connect(const Config& config) {
    grpc::SslCredentialsOptions tls;
    // A configured certificate replaces the general roots instead of adding to them.
    tls.pem_root_certs = config.Cert.empty() ? base::TrustedRoots() : config.Cert;

    grpc::ChannelArguments arguments;
    arguments.SetInt(GRPC_ARG_MAX_METADATA_SIZE, 1'048'576);
    arguments.SetMaxSendMessageSize(4'194'304);
    // gRPC takes -1 as no limit.
    arguments.SetMaxReceiveMessageSize(-1);
    // gRPC's own retries would drop the header that counts our attempts.
    arguments.SetInt(GRPC_ARG_ENABLE_RETRIES, 0);
    // On an idle stream, check now and then that the server is still there.
    const auto timeout = static_cast<int>(config.AnswerTimeout / std::chrono::milliseconds(1));
    // For example, an answer timeout of 30 s means a ping after 60 s without traffic and a broken
    // connection if it stays unanswered for 30 s. The reconnect waits below are then set to 1 s at
    // first and 2 s at most.
    arguments.SetInt(GRPC_ARG_KEEPALIVE_TIME_MS, 2 * timeout);
    arguments.SetInt(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, timeout);
    // Zero lifts the limit; otherwise gRPC would stop its pings after a few without data in
    // between.
    arguments.SetInt(GRPC_ARG_HTTP2_MAX_PINGS_WITHOUT_DATA, 0);
    // While the network is down, gRPC would wait longer and longer between its attempts to connect.
    // Limit the wait, so that a call that is retried until its deadline notices when the network is
    // back.
    arguments.SetInt(GRPC_ARG_INITIAL_RECONNECT_BACKOFF_MS, timeout / 30);
    arguments.SetInt(GRPC_ARG_MAX_RECONNECT_BACKOFF_MS, timeout / 15);
    auto channel =
        grpc::CreateCustomChannel(ToTarget(config.URL), grpc::SslCredentials(tls), arguments);

    // Destroying the last channel joins gRPC's threads. That must not happen on one of these
    // threads, where calls end.
    grpc::Channel* const borrowed = channel.get();
    // The deleter owns the real pointer. When the last user is gone, it moves the channel into a
    // job for the worker pool, where it is destroyed together with that job.
    return {borrowed, [channel = std::move(channel)](grpc::Channel*) mutable {
                base::WorkerPool::Post([channel = std::move(channel)] {});
            }};
}

Metadata ToMetadata(const std::map<std::string, std::string>& headers) {
    Metadata metadata;
    for (const auto& [key, value] : headers) metadata.Add(key, value);
    return metadata;
}

}  // namespace

Channel::Channel(const Config& config, const OutgoingInterceptors* outgoing)
    : _connection(Connect(config)),
      _answerTimeout(config.AnswerTimeout),
      _outgoing(outgoing),
      _additionalHeaders(ToMetadata(config.AdditionalHeaders)),
      _running(std::make_shared<Running>()) {}

Channel::~Channel() = default;

UnaryHandle Channel::StartUnary(Method method, ConstMessage request, MutableMessage reply,
                                CallOptions options) {
    // A retried call brings the session in which it began, and that one is kept.
    if (options.Session.empty()) options.Session = CurrentSession();
    const auto call = std::make_shared<ChannelCall>(*this);
    return {ChannelCall::Run(call, shared_from_this(), method, std::move(request), std::move(reply),
                             std::move(options)),
            call};
}

std::shared_ptr<MessageStream> Channel::StartStream(Method method, CallOptions options) {
    options.Session = CurrentSession();
    return ChannelStream::Start(shared_from_this(), method, std::move(options));
}

std::string Channel::CurrentSession() const {
    // The first interceptor that reports a session decides.
    for (size_t i = 0; _outgoing && i < _outgoing->size(); ++i) {
        if (auto session = (*_outgoing)[i]->CurrentSession(); !session.empty()) return session;
    }
    return "";
}

std::shared_ptr<Channel::Running> Channel::Enter() {
    // `Close` takes the pointer under the same lock, so a call either enters before that and is
    // waited for, or is refused.
    const std::lock_guard lock(_lock);
    if (!_running) throw RpcException(grpc::CANCELLED, "the channel is closed");
    return _running;
}

base::Task<> Channel::Close() {
    // Keeps the channel alive while this coroutine is suspended.
    const auto self = shared_from_this();
    std::shared_ptr<Running> running;
    {
        const std::lock_guard lock(_lock);
        // A further call of `Close` finds null here and returns without waiting.
        running = std::exchange(_running, nullptr);
    }
    if (!running) co_return;
    const base::Task<> ended = running->Ended();
    // This reference has to go before the wait, or `Running` would never be destroyed and the task
    // never complete.
    running = nullptr;
    _closing.Cancel();
    co_await ended;
}

base::Task<> Channel::Prepare(Method method, CallOptions options, grpc::ClientContext& context) {
    Metadata credentials;
    // This header and the next one merely inform the interceptors; they are taken out again before
    // the credentials are copied to the context.
    if (options.SkipAuth) credentials.Set(OutgoingCall::SkipAuthHeader, "1");
    credentials.Set(OutgoingCall::SessionHeader, options.Session);
    // An index and a fresh look at the size, because the list may change while the coroutine is
    // suspended, which could invalidate an iterator.
    for (size_t i = 0; _outgoing && i < _outgoing->size(); ++i) {
        const auto interceptor = (*_outgoing)[i];
        co_await interceptor->InterceptOutgoing(method.Service, method.Name, credentials)
            .Anywhere();
    }
    credentials.RemoveAll(OutgoingCall::SkipAuthHeader);
    credentials.RemoveAll(OutgoingCall::SessionHeader);
    const Metadata* const all[] = {&options.Headers, &credentials, &_additionalHeaders};
    for (const Metadata* headers : all) {
        // gRPC adds entries without replacing earlier ones, so a key that occurs in several lists
        // is sent several times.
        for (const auto& [key, value] : *headers) context.AddMetadata(key, value);
    }
    // gRPC expects a wall-clock time, so the time left is added to the present: a deadline of 130
    // s at an uptime of 100 s leaves 30 s. A repeated attempt thus gets just the remainder, and a
    // deadline that has passed makes the call fail.
    if (options.Deadline) {
        context.set_deadline(std::chrono::system_clock::now() +
                             (*options.Deadline - base::Clock::Uptime()));
    }
}

}  // namespace platform
