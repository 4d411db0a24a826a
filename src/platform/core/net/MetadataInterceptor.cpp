#include "platform/core/net/MetadataInterceptor.h"

#include "base/Clock.h"
#include "platform/core/Errors.h"

namespace platform {

MetadataInterceptor::MetadataInterceptor(std::string url, const IncomingInterceptors& incoming,
                                         IExceptionHandler& exceptionHandler,
                                         std::shared_ptr<Logger> logger)
    : _url(std::move(url)),
      _incoming(incoming),
      _exceptionHandler(exceptionHandler),
      _logger(std::move(logger)) {}

UnaryHandle MetadataInterceptor::StartUnary(CallInvoker& invoker, Method method,
                                            CallInvoker::ConstMessage request,
                                            CallInvoker::MutableMessage reply,
                                            CallOptions options) {
    const base::Ticks start = base::Clock::Uptime();
    const int64_t inFlight = ++_inFlight;
    _logger->Logf(LogLevel::Info, "-> {0}{1} {2}", _url, method.FullName(), inFlight);
    const UnaryHandle call =
        invoker.StartUnary(method, std::move(request), std::move(reply), std::move(options));
    return {Watch(call, method, start), call.Control};
}

std::shared_ptr<MessageStream> MetadataInterceptor::StartStream(CallInvoker& invoker, Method method,
                                                                CallOptions options) {
    _logger->Logf(LogLevel::Info, "DUPLEX {0}{1}", _url, method.FullName());
    return invoker.StartStream(method, std::move(options));
}

base::Task<> MetadataInterceptor::Watch(UnaryHandle call, Method method, base::Ticks start) {
    struct Counted {
        std::atomic<int64_t>& Count;
        ~Counted() { --Count; }
    } const counted{_inFlight};

    std::exception_ptr failure;
    try {
        co_await call.Response.Inline();
    } catch (const RpcException&) {
        failure = std::current_exception();
    }
    if (failure) std::rethrow_exception(_exceptionHandler.ConvertException(failure));

    const base::Ticks elapsed = base::Clock::Uptime() - start;
    _logger->Logf(LogLevel::Info, "<- {0}{1} {2} {3:0.0} ms", _url, method.FullName(),
                  NameOf(grpc::OK), std::chrono::duration<double, std::milli>(elapsed).count());

    // The server has processed the call. Later errors must not fail it, or it would be sent again.
    Guard(method, [&] { _timings.OnNext({method.Service, method.Name, elapsed}); });
    const Metadata headers = call.Control->Outcome("Headers").Headers;
    for (size_t i = 0; i < _incoming.size(); ++i) {
        Guard(method,
              [&] { _incoming[i]->InterceptIncoming(method.Service, method.Name, headers); });
    }
}

void MetadataInterceptor::Guard(Method method, const std::function<void()>& f) const {
    try {
        f();
    } catch (const std::exception& error) {
        _logger->Logf(LogLevel::Error, "{0}: the reply's headers were not understood: {1}",
                      method.FullName(), error);
    }
}

}  // namespace platform
