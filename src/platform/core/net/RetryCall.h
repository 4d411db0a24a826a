#pragma once

#include <functional>
#include <memory>
#include <mutex>

#include "platform/core/Logger.h"
#include "platform/core/net/CallInvoker.h"

namespace platform {

/// One unary call as a series of attempts, on workers: six at most, with waits of 0.5, 1, 2, 4 and
/// 8 s between them. An error that the server means ends it, and so do a damaged answer, its
/// cancellation and its deadline.
class RetryCall : public CallControl {
public:
    /// Starts the attempt of this number, the first being 0; it must end soon after the token is
    /// cancelled.
    using CreateCall = std::function<UnaryHandle(int number, base::CancellationToken token)>;

    /// Of the options, only the token and the deadline count here. `closing` cancels the call too.
    static UnaryHandle Start(CreateCall createCall, Method method, const CallOptions& options,
                             base::CancellationToken closing, std::shared_ptr<Logger> logger);

    /// Whether another attempt may help after an error of this gRPC code.
    static bool CanRetry(int code);

    RetryCall(Method method, std::shared_ptr<Logger> logger, base::CancellationToken token,
              base::CancellationToken closing);
    CallOutcome Outcome(const char* what) const override;
    void Dispose() override;

private:
    static base::Task<> Run(std::shared_ptr<RetryCall> self, CreateCall createCall,
                            std::optional<base::Ticks> deadline);
    bool ShouldRetry(const std::exception_ptr& error, int number) const;
    [[noreturn]] void ThrowCancelled() const;

    const std::string _method;
    const std::shared_ptr<Logger> _logger;
    base::CancellationSource _cancelled;

    mutable std::mutex _lock;
    std::shared_ptr<CallControl> _current;
    bool _disposed = false;
};

}  // namespace platform
