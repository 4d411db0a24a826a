/*
 * Sends unary calls through `RetryCall` and the interceptor to the channel, and ties most of them
 * to the player's login session. `StartUnary` completes the options once and then passes on a
 * function that starts a single attempt. Calls share the session object that was current when they
 * started; `EndSession` puts a new one in its place under the lock and then cancels the old one,
 * which fails the calls waiting in it. Streams take part in neither retries nor sessions.
 */
#include "platform/core/net/CallInvokerCreator.h"

#include "base/Clock.h"
#include "base/Guid.h"
#include "platform/core/Config.h"

namespace platform {

// Shared with the calls that depend on it, so they can still read it after `_session` has been
// replaced.
struct ChannelWithInterceptor::Session {
    base::CancellationSource End;
    std::exception_ptr Error;  ///< set once the session has ended
};

ChannelWithInterceptor::ChannelWithInterceptor(std::shared_ptr<Channel> channel,
                                               std::unique_ptr<MetadataInterceptor> interceptor,
                                               std::shared_ptr<Logger> logger)
    : _channel(std::move(channel)),
      _interceptor(std::move(interceptor)),
      _logger(std::move(logger)),
      _session(std::make_shared<Session>()) {}

/// True for telemetry: its reports stay valid after a logout, and no player sees the reply.
static bool OutlastsSession(const Method& method) {
    return std::string_view(method.Service) ==
           "zek.services.telemetry.common.v1.ClientTelemetryService";
}

UnaryHandle ChannelWithInterceptor::StartUnary(Method method, ConstMessage request,
                                               MutableMessage reply, CallOptions options) {
    // Chosen before the first attempt, so that all attempts carry the same nonce. One set by the
    // caller is kept.
    if (!options.Headers.ContainsKey("zek-nonce")) {
        options.Headers.Add("zek-nonce", base::NewGuid());
    }
    // One deadline for all attempts together, because somebody may be waiting for the reply.
    if (!options.Deadline) options.Deadline = base::Clock::Uptime() + _channel->AnswerTimeout();
    options.Session = _channel->CurrentSession();
    // `running` marks the channel as busy for as long as this function exists, also between
    // attempts, so `Close` waits for calls that are being retried. `Enter` throws here if the
    // channel is already closed.
    const auto createCall = [self = shared_from_this(), running = _channel->Enter(), method,
                             request = std::move(request),
                             reply = std::move(reply)](int number, CallOptions attempt) {
        // The first attempt has number 0 and carries no such header; the third one sends "2".
        if (number > 0) {
            attempt.Headers.Set("grpc-previous-rpc-attempts", std::to_string(number));
        }
        return self->_interceptor->StartUnary(*self->_channel, method, request, reply,
                                              std::move(attempt));
    };
    RetryCall::OnUnanswered onUnanswered;
    std::shared_ptr<const Session> session;
    {
        const std::lock_guard lock(_lock);
        if (!options.HandlesNoResponse) onUnanswered = _onUnanswered;
        if (!options.SkipAuth && !OutlastsSession(method)) session = _session;
    }
    const UnaryHandle call =
        RetryCall::Start(createCall, method, std::move(options), _channel->Closing(), _logger,
                         std::move(onUnanswered));
    if (!session) return call;
    return {WhileLoggedIn(std::move(session), call), call.Control};
}

// Static and with parameters by value, because the coroutine's frame has to own what it uses after
// `StartUnary` has returned.
base::Task<> ChannelWithInterceptor::WhileLoggedIn(std::shared_ptr<const Session> session,
                                                   UnaryHandle call) {
    const base::Subscription onEnd =
        session->End.Token().Register([control = call.Control] { control->Dispose(); });
    // Waits for the end without looking at the result yet. The session's error takes precedence,
    // even over a reply that arrived successfully.
    co_await call.Response.Ended(base::Resume::Inline);
    if (session->End.IsCancelled()) std::rethrow_exception(session->Error);
    call.Response.Get();
}

void ChannelWithInterceptor::EndSession(std::exception_ptr error) {
    std::shared_ptr<Session> ended = std::make_shared<Session>();
    {
        const std::lock_guard lock(_lock);
        ended.swap(_session);
    }
    // The error must be in place before the cancellation, since a waiting call reads it as soon as
    // it finds the session cancelled. The lock is no longer held, so callbacks that cancelling
    // sets off can't block on it.
    ended->Error = std::move(error);
    ended->End.Cancel();
}

void ChannelWithInterceptor::SetOnUnanswered(RetryCall::OnUnanswered onUnanswered) {
    const std::lock_guard lock(_lock);
    _onUnanswered = std::move(onUnanswered);
}

std::shared_ptr<MessageStream> ChannelWithInterceptor::StartStream(Method method,
                                                                   CallOptions options) {
    return _interceptor->StartStream(*_channel, method, std::move(options));
}

namespace CallInvokerCreator {

// With a null `outgoing`, no interceptor adds credentials and the current session is empty.
std::shared_ptr<Channel> CreateChannel(const Config& config, const OutgoingInterceptors* outgoing) {
    return std::make_shared<Channel>(config, outgoing);
}

std::shared_ptr<ChannelWithInterceptor> Create(const Config& config,
                                               const OutgoingInterceptors& outgoing,
                                               const IncomingInterceptors& incoming,
                                               std::shared_ptr<Logger> logger,
                                               IExceptionHandler& exceptionHandler) {
    return std::make_shared<ChannelWithInterceptor>(
        CreateChannel(config, &outgoing),
        std::make_unique<MetadataInterceptor>(config.URL, incoming, exceptionHandler, logger),
        logger);
}

}  // namespace CallInvokerCreator

}  // namespace platform
