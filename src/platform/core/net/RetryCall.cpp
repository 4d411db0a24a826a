/*
 * Runs a unary call as one coroutine that makes attempts until one succeeds or an error is final.
 * `Start` creates an object that is both the caller's control and the coroutine's state. After a
 * failure, `Run` has `MayPass` judge the error, then either waits and tries again or, at the end
 * of a series, lets `AskWhetherToGoOn` decide about another. `_lock` guards the current attempt
 * and the disposed flag, which callers may use from other threads, and `_cancelled` joins all the
 * ways to cancel.
 */
#include "platform/core/net/RetryCall.h"

#include "base/Clock.h"
#include "base/WorkerPool.h"
#include "platform/core/Errors.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {

using namespace std::chrono_literals;

// Counted without the first attempt, so a series has at most six.
static constexpr int retries = 5;

UnaryHandle RetryCall::Start(CreateCall createCall, Method method, CallOptions options,
                             base::CancellationToken closing, std::shared_ptr<Logger> logger,
                             OnUnanswered onUnanswered) {
    auto call = std::make_shared<RetryCall>(method, std::move(logger), options.Token,
                                            std::move(closing), std::move(onUnanswered));
    // The coroutine holds its own reference, so the call goes on if the caller drops the handle.
    return {Run(call, std::move(createCall), std::move(options)), call};
}

bool RetryCall::CanRetry(int code) {
    return code == grpc::UNKNOWN || code == grpc::DEADLINE_EXCEEDED || code == grpc::INTERNAL ||
           code == grpc::UNAVAILABLE;
}

RetryCall::RetryCall(Method method, std::shared_ptr<Logger> logger, base::CancellationToken token,
                     base::CancellationToken closing, OnUnanswered onUnanswered)
    : _called(method),
      _method(method.FullName()),
      _logger(std::move(logger)),
      _onUnanswered(std::move(onUnanswered)),
      _cancelled{token, closing} {}

namespace {

/// True if the server hasn't processed this attempt and won't process another one soon.
bool IsFutile(const std::exception_ptr& error) {
    // Rethrowing lets the catch clauses sort the error by its type.
    try {
        std::rethrow_exception(error);
    } catch (const UnsentException&) {
        return true;
    } catch (const ClosedException&) {
        return true;
    } catch (...) {
        return false;
    }
}

/// True if the server hasn't answered. A status code that can't be retried counts as an answer,
/// even without error details.
bool IsUnanswered(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const RpcException& e) {
        return RetryCall::CanRetry(e.Code());
    } catch (...) {
        return true;
    }
}

}  // namespace

base::Task<> RetryCall::Run(std::shared_ptr<RetryCall> self, CreateCall createCall,
                            CallOptions options) {
    const base::Ticks start = base::Clock::Uptime();
    // The length of the time limit is kept because each further series gets it in full. It is
    // measured before the switch to a worker, so waiting for a thread doesn't shorten it.
    const base::Ticks patience = options.Deadline.value_or(start) - start;
    co_await base::SwitchToWorker();
    // Attempts get the joint token in place of the caller's, so that `Dispose` and `closing` end
    // them too.
    const base::CancellationToken token = options.Token = self->_cancelled.Token();
    // `number` runs on through all series, while `first` is where the current one began. Both the
    // delays and the limit depend on the difference.
    for (int number = 0, first = 0;; ++number) {
        if (token.IsCancelled()) self->ThrowCancelled();
        const UnaryHandle attempt = createCall(number, options);
        {
            const std::lock_guard lock(self->_lock);
            self->_current = attempt.Control;
        }
        std::exception_ptr error;
        try {
            co_await attempt.Response.Inline();
            co_return;
        } catch (...) {
            // The error is carried out of the handler because `co_await` isn't allowed inside one.
            error = std::current_exception();
        }

        // Checked before the error is judged, so a cancelled call ends with `CANCELLED` whatever
        // its attempt reported.
        if (token.IsCancelled()) {
            self->_logger->Logf(LogLevel::Info, "({0}) cancelled, not retrying", self->_method);
            self->ThrowCancelled();
        }
        const bool isLate = options.Deadline && base::Clock::Uptime() >= *options.Deadline;
        // In a second series that starts at number 6, the last attempt is number 11, as 11 - 6 =
        // 5.
        const bool isLast = isLate || number - first == retries || IsFutile(error);
        if (!self->MayPass(error, number, isLast)) std::rethrow_exception(error);
        if (isLast) {
            co_await AskWhetherToGoOn(self, error);
            first = number + 1;
            // Without this, a series that ended at the deadline would be followed by one whose
            // first failure is already too late.
            if (options.Deadline) options.Deadline = base::Clock::Uptime() + patience;
            continue;
        }

        // The delay doubles within a series: 500 ms * 1 after its first attempt, 500 ms * 16 = 8 s
        // after its fifth.
        const base::Ticks delay = 500ms * (1 << (number - first));
        self->_logger->Logf(LogLevel::Info, "({0}) retrying in {1:0.0} seconds", self->_method,
                            std::chrono::duration<double>(delay).count());
        // Cancellation cuts the wait short, and the check at the top of the loop then ends the
        // call.
        co_await base::Delay(delay, token).Ended();
    }
}

/// Waits for the player's decision without a time limit, but no longer than until the call is
/// cancelled or the client shuts down.
base::Task<> RetryCall::AskWhetherToGoOn(std::shared_ptr<RetryCall> self,
                                         std::exception_ptr error) {
    // A bare `NOT_FOUND`, for example, is retried to the end of the series, but then it is thrown
    // without asking.
    if (!self->_onUnanswered || !IsUnanswered(error)) std::rethrow_exception(error);
    const base::TaskCompletionSource<> cancelled;
    const base::Subscription onCancelled =
        self->_cancelled.Token().Register([cancelled] { cancelled.TrySetResult(); });
    const base::Task<> asked = self->_onUnanswered(self->_called, error);
    co_await base::WhenAny(asked, cancelled.Task());
    // Cancellation wins even if the decision arrives at the same time.
    if (self->_cancelled.IsCancelled()) self->ThrowCancelled();
    // The decision has been made by now. If it is a failure, this throws it, which ends `Run` as
    // well.
    co_await asked;
}

bool RetryCall::MayPass(const std::exception_ptr& error, int number, bool isLast) const {
    try {
        std::rethrow_exception(error);
    } catch (const GenericErrorException& e) {
        const int code = e.ErrorStatus().code();
        const std::string name = NameOf(static_cast<grpc::StatusCode>(code));
        if (!CanRetry(code)) {
            _logger->Logf(LogLevel::Warn,
                          "({0}) failed: GenericErrorException '{1}', code: {2}, not retrying",
                          _method, e, name);
            return false;
        }
        // Returns before the message below, which announces a retry that won't follow directly.
        if (isLast) return true;
        _logger->Logf(LogLevel::Warn,
                      "({0}) failed: GenericErrorException '{1}', code: {2}, retrying #{3}",
                      _method, e, name, number);
    } catch (const ClosedException& e) {
        // `ClosedException` derives from `CustomException`, so its clause must come first, or the
        // call would fail without asking even after earlier attempts.
        _logger->Logf(LogLevel::Warn, "({0}) was refused: {1}, not retrying", _method, e);
        return number > 0;  // an earlier attempt may have been processed
    } catch (const CustomException& e) {
        _logger->Logf(LogLevel::Warn, "({0}) failed: CustomException '{1}', not retrying #{2}",
                      _method, e, number);
        return false;
    } catch (const UnsentException& e) {
        _logger->Logf(LogLevel::Warn, "({0}) couldn't be sent: {1}, not retrying", _method, e);
        // On the first attempt the error goes straight to the caller. Later, true leads to the
        // question, since `IsFutile` has already made this attempt the last.
        return number > 0;  // an earlier attempt may have reached the server
    } catch (const base::FormatError& e) {
        // The server has processed the call.
        _logger->Logf(LogLevel::Error, "({0}) returned an invalid response: {1}, not retrying",
                      _method, e);
        return false;
    } catch (const std::exception& e) {
        if (isLast) return true;
        _logger->Logf(LogLevel::Warn, "({0}) failed: Sytem.Exception {1}, retrying #{2}", _method,
                      e, number);
    }
    return true;
}

void RetryCall::ThrowCancelled() const {
    throw RpcException(grpc::CANCELLED,
                       "(" + _method + ") call was disposed or cancelled before it completed");
}

CallOutcome RetryCall::Outcome(const char* what) const {
    const std::lock_guard lock(_lock);
    // A disposed call reports its cancellation even if an attempt has already finished.
    if (_disposed) ThrowCancelled();
    if (!_current) {
        throw base::InvalidOperationError(std::string("Get ") + what +
                                          " Called before call is complete!");
    }
    // The most recent attempt answers for the whole call.
    return _current->Outcome(what);
}

void RetryCall::Dispose() {
    {
        const std::lock_guard lock(_lock);
        _disposed = true;
    }
    // The flag is set first, and the lock is released so that code set off by the cancellation can
    // take it.
    _cancelled.Cancel();
}

}  // namespace platform
