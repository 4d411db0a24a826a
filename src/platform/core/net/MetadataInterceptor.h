#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <vector>

#include "platform/core/Logger.h"
#include "platform/core/net/CallInvoker.h"
#include "platform/core/net/Interceptors.h"

namespace platform {

using IncomingInterceptors = std::vector<std::shared_ptr<IIncomingCallInterceptor>>;

/// Monitors every attempt of a unary call: counts it while it is in flight, logs and times it,
/// passes the reply headers to the interceptors, and converts a failure into the error that the
/// server described.
class MetadataInterceptor : public IQueryInflight, public IRequestTimingObservable {
public:
    /// `incoming` and `exceptionHandler` must outlive all monitored calls. When a call ends, it
    /// uses the interceptors that are in `incoming` at that time.
    MetadataInterceptor(std::string url, const IncomingInterceptors& incoming,
                        IExceptionHandler& exceptionHandler, std::shared_ptr<Logger> logger);

    /// Starts the call on `invoker` and monitors it.
    UnaryHandle StartUnary(CallInvoker& invoker, Method method, CallInvoker::ConstMessage request,
                           CallInvoker::MutableMessage reply, CallOptions options);

    /// Starts the call on `invoker`. Streams are logged but not monitored.
    std::shared_ptr<MessageStream> StartStream(CallInvoker& invoker, Method method,
                                               CallOptions options);

    int64_t RequestsInFlight() const override { return _inFlight; }
    base::Observable<RequestTiming> RequestTimings() const override { return _timings; }

private:
    base::Task<> Watch(UnaryHandle call, Method method, base::Ticks start);
    void Guard(Method method, const std::function<void()>& f) const;

    const std::string _url;
    const IncomingInterceptors& _incoming;
    IExceptionHandler& _exceptionHandler;
    const std::shared_ptr<Logger> _logger;
    const base::Subject<RequestTiming> _timings;
    std::atomic<int64_t> _inFlight = 0;
};

}  // namespace platform
