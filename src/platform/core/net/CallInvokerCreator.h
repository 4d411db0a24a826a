#pragma once

#include "platform/core/net/Channel.h"
#include "platform/core/net/MetadataInterceptor.h"
#include "platform/core/net/RetryCall.h"

namespace platform {

/// Sends the calls of all managers. A unary call gets a nonce, is retried if that may help, and is
/// monitored at each attempt. Streaming calls go straight to the channel.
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

    /// Sets the callback that decides how to go on with unary calls that got no answer. Without a
    /// callback, and if the caller handles them itself, such calls fail. Thread-safe.
    void SetOnUnanswered(RetryCall::OnUnanswered onUnanswered);

    /// Fails all pending calls with `error` at once because the player has logged out; a late
    /// answer would affect the next player. Telemetry and calls without credentials continue.
    /// Thread-safe.
    void EndSession(std::exception_ptr error);

    /// Cancels all pending calls. Once the task has completed, no interceptor is called anymore.
    base::Task<> Close() { return _channel->Close(); }

private:
    struct Session;
    static base::Task<> WhileLoggedIn(std::shared_ptr<const Session> session, UnaryHandle call);

    const std::shared_ptr<Channel> _channel;
    const std::unique_ptr<MetadataInterceptor> _interceptor;
    const std::shared_ptr<Logger> _logger;
    std::mutex _lock;  ///< guards the next two members
    RetryCall::OnUnanswered _onUnanswered;
    std::shared_ptr<Session> _session;
};

namespace CallInvokerCreator {

/// Creates a separate connection, for features that talk to the server before or outside login.
std::shared_ptr<Channel> CreateChannel(const Config& config,
                                       const OutgoingInterceptors* outgoing = nullptr);

/// The lists and the handler must live until the invoker is closed. Each call uses the interceptors
/// that are in the lists at that time.
std::shared_ptr<ChannelWithInterceptor> Create(const Config& config,
                                               const OutgoingInterceptors& outgoing,
                                               const IncomingInterceptors& incoming,
                                               std::shared_ptr<Logger> logger,
                                               IExceptionHandler& exceptionHandler);

}  // namespace CallInvokerCreator

}  // namespace platform
