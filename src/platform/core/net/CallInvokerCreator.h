#pragma once

#include "platform/core/net/Channel.h"
#include "platform/core/net/MetadataInterceptor.h"
#include "platform/core/net/RetryCall.h"

namespace platform {

/// The way of all calls of the managers: a unary call gets a nonce, is repeated where that may help
/// and watched at each attempt; a streaming call goes straight to the channel.
class ChannelWithInterceptor : public CallInvoker,
                               public IQueryInflight,
                               public IRequestTimingObservable,
                               public std::enable_shared_from_this<ChannelWithInterceptor> {
public:
    ChannelWithInterceptor(std::shared_ptr<Channel> channel,
                           std::unique_ptr<MetadataInterceptor> interceptor,
                           std::shared_ptr<Logger> logger);

    UnaryHandle StartUnary(Method method, ConstMessage request, MutableMessage reply,
                           CallOptions options) override;
    std::shared_ptr<MessageStream> StartStream(Method method, CallOptions options) override;

    int64_t RequestsInFlight() const override { return _interceptor->RequestsInFlight(); }
    base::Observable<RequestTiming> RequestTimings() const override {
        return _interceptor->RequestTimings();
    }

    /// Who decides on the unary calls that get no answer; by default they fail, and so do those of
    /// callers with a nonce of their own, who can repeat the same call themselves. Any thread.
    void SetOnUnanswered(RetryCall::OnUnanswered onUnanswered);

    /// Whoever waits for a call is told at once, by `error`, that its player has logged out: what
    /// follows from a late answer would happen to the next player. Telemetry and calls without
    /// credentials go on. Any thread.
    void EndSession(std::exception_ptr error);

    /// Cancels what is under way; once the task has ended, no interceptor is called any more.
    base::Task<> Close() { return _channel->Close(); }

private:
    struct Session;
    static base::Task<> WhileLoggedIn(std::shared_ptr<const Session> session, UnaryHandle call);

    const std::shared_ptr<Channel> _channel;
    const std::unique_ptr<MetadataInterceptor> _interceptor;
    const std::shared_ptr<Logger> _logger;
    std::mutex _lock;  ///< of what follows
    RetryCall::OnUnanswered _onUnanswered;
    std::shared_ptr<Session> _session;
};

namespace CallInvokerCreator {

/// A connection of its own, for features that talk to the server before or outside login.
std::shared_ptr<Channel> CreateChannel(const Config& config,
                                       const OutgoingInterceptors* outgoing = nullptr);

/// The lists and the handler must live until the invoker is closed. Each call reads the
/// interceptors that the lists then hold.
std::shared_ptr<ChannelWithInterceptor> Create(const Config& config,
                                               const OutgoingInterceptors& outgoing,
                                               const IncomingInterceptors& incoming,
                                               std::shared_ptr<Logger> logger,
                                               IExceptionHandler& exceptionHandler);

}  // namespace CallInvokerCreator

}  // namespace platform
