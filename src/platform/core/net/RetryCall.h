#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "platform/core/Logger.h"
#include "platform/core/net/CallInvoker.h"

namespace platform {

/// One unary call as a series of attempts, on workers: six at most, with waits of 0.5, 1, 2, 4 and
/// 8 s between them. An error that the server means ends it, and so do a damaged answer, its
/// cancellation and its deadline. Where there was no answer at all, its caller may want to go on.
class RetryCall : public CallControl {
public:
    /// Starts the attempt of this number, the first being 0, with these options; it must end soon
    /// after their token is cancelled.
    using CreateCall = std::function<UnaryHandle(int number, CallOptions options)>;

    /// Hears of a call that got no answer: nobody knows whether the server has done it. Ends well
    /// if there shall be as many attempts again. Else it fails, as the call then does: with `error`
    /// or with another one. Called by workers.
    using OnUnanswered = std::function<base::Task<>(Method method, std::exception_ptr error)>;

    /// `closing` cancels the call too.
    static UnaryHandle Start(CreateCall createCall, Method method, CallOptions options,
                             base::CancellationToken closing, std::shared_ptr<Logger> logger,
                             OnUnanswered onUnanswered = {});

    /// Whether another attempt may help after an error of this gRPC code.
    static bool CanRetry(int code);

    RetryCall(Method method, std::shared_ptr<Logger> logger, base::CancellationToken token,
              base::CancellationToken closing, OnUnanswered onUnanswered);
    CallOutcome Outcome(const char* what) const override;
    void Dispose() override;

private:
    static base::Task<> Run(std::shared_ptr<RetryCall> self, CreateCall createCall,
                            CallOptions options);
    /// Whether another attempt may help, be there one or not.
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
