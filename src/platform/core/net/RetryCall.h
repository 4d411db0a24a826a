#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "platform/core/Errors.h"
#include "platform/core/Logger.h"
#include "platform/core/net/CallInvoker.h"

namespace platform {

/// The server is closed and refuses all calls without processing them. Such a call isn't retried,
/// but an earlier attempt may have been processed.
class ClosedException : public CustomException {
public:
    using Base = CustomException;
    using CustomException::CustomException;
};

/// A unary call that is retried if necessary, on worker threads. There are up to six attempts, with
/// delays of 0.5, 1, 2, 4 and 8 s between them. The call ends early after an error that the server
/// reported on purpose, after a malformed reply, when it is cancelled and at its deadline. If no
/// attempt got an answer, `OnUnanswered` may start another series.
class RetryCall : public CallControl {
public:
    /// Starts an attempt with these options. `number` counts from 0. The attempt must end soon
    /// after the options' token is cancelled.
    using CreateCall = std::function<UnaryHandle(int number, CallOptions options)>;

    /// Called on a worker thread after the last attempt got no answer, so that nobody knows whether
    /// the server has processed the call. If the task succeeds, the call gets the same number of
    /// attempts again. If it fails, with `error` or with another error, the call fails with that
    /// error.
    using OnUnanswered = std::function<base::Task<>(Method method, std::exception_ptr error)>;

    /// The call is also cancelled by `closing`.
    static UnaryHandle Start(CreateCall createCall, Method method, CallOptions options,
                             base::CancellationToken closing, std::shared_ptr<Logger> logger,
                             OnUnanswered onUnanswered = {});

    /// True if another attempt may help after an error with this gRPC status code.
    static bool CanRetry(int code);

    RetryCall(Method method, std::shared_ptr<Logger> logger, base::CancellationToken token,
              base::CancellationToken closing, OnUnanswered onUnanswered);
    CallOutcome Outcome(const char* what) const override;
    void Dispose() override;

private:
    static base::Task<> Run(std::shared_ptr<RetryCall> self, CreateCall createCall,
                            CallOptions options);
    /// True if another attempt may help, even if this was the last one.
    bool MayPass(const std::exception_ptr& error, int number, bool isLast) const;
    static base::Task<> AskWhetherToGoOn(std::shared_ptr<RetryCall> self, std::exception_ptr error);
    [[noreturn]] void ThrowCancelled() const;

    const Method _called;
    const std::string _method;
    const std::shared_ptr<Logger> _logger;
    const OnUnanswered _onUnanswered;
    base::CancellationSource _cancelled;

    mutable std::mutex _lock;
    std::shared_ptr<CallControl> _current;
    bool _disposed = false;
};

}  // namespace platform
