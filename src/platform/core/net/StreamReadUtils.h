#pragma once

#include <atomic>

#include "base/Operators.h"
#include "base/WorkerPool.h"
#include "platform/core/net/ServiceClient.h"

namespace platform::StreamReadUtils {

template <class Request, class Reply>
base::Task<> ReadAll(StreamCall<Request, Reply> call, base::CancellationToken token,
                     base::Subject<Reply> subject) {
    co_await base::SwitchToWorker();
    std::exception_ptr error;
    try {
        const auto cancel = token.Register([call] { call.Dispose(); });
        while (const auto message = co_await call.Next()) subject.OnNext(*message);
    } catch (...) {
        error = std::current_exception();
    }
    error ? subject.OnError(error) : subject.OnCompleted();
}

/// Publishes the messages that the server sends on a stream, on worker threads. Reading starts with
/// the first subscription, which therefore misses nothing. Cancelling the token ends the call.
template <class Request, class Reply>
base::Observable<Reply> Observe(StreamCall<Request, Reply> call,
                                base::CancellationToken token = {}) {
    const auto started = std::make_shared<std::atomic<bool>>(false);
    return base::Create<Reply>(
        [=, subject = base::Subject<Reply>()](base::Observer<Reply> observer) {
            auto subscription = subject.Subscribe(
                [observer](const Reply& reply) { observer.OnNext(reply); },
                [observer](const std::exception_ptr& error) { observer.OnError(error); },
                [observer] { observer.OnCompleted(); });
            if (!started->exchange(true)) (void)ReadAll(call, token, subject);
            return subscription;
        });
}

}  // namespace platform::StreamReadUtils
