/*
 * Drives `RetryCall` with scripted attempts and a test clock, so that delays of many seconds pass
 * at once. `Attempts` supplies the errors and counts how often it is asked. The tests compare that
 * count and the final error with what the retry rules demand, first for a single series, then for
 * cancellation and deadlines, and last for further series that a listener permits.
 */
#include "platform/core/net/RetryCall.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Unhandled.h"
#include "base/testing/Waiting.h"
#include "platform/core/Errors.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr Method method{"a.B", "C"};

/// Attempts that fail with the same error, except the one with the number `succeeding`.
struct Attempts {
    std::exception_ptr error;
    int succeeding = -1;
    std::atomic<int> made = 0;
    // Initialized from `error`, so it must be declared after it. It differs only in tests where a
    // later attempt fails in another way than the first.
    std::exception_ptr second = error;  // the second attempt's error

    UnaryHandle Start(const CallOptions& options = {}, base::CancellationToken closing = {},
                      RetryCall::OnUnanswered onUnanswered = {}) {
        // The lambda refers to this object, which therefore has to outlive the call.
        const auto create = [this](int number, const CallOptions&) -> UnaryHandle {
            ++made;
            const bool succeeds = number == succeeding;
            // There is no control object, as these tests never ask for headers, trailers or a
            // status.
            return {succeeds ? base::Task<>::FromResult()
                             : base::Task<>::FromError(number == 1 ? second : error),
                    nullptr};
        };
        return RetryCall::Start(create, method, options, closing, std::make_shared<NullLogger>(),
                                std::move(onUnanswered));
    }
};

// Makes an error with details, the kind for which `MayPass` looks at the status code.
std::exception_ptr Generic(int code) {
    zek::services::framework::common::Status status;
    status.set_code(code);
    return std::make_exception_ptr(GenericErrorException(status, {}));
}

TEST(RetryCall, RetriesTemporaryErrors) {
    const auto plain = std::make_exception_ptr(std::runtime_error("no network"));
    // Although `CanRetry` refuses this code, all six attempts are made, because the error has no
    // details and is treated like any other exception.
    const auto call = std::make_exception_ptr(RpcException(grpc::UNAUTHENTICATED, ""));
    const auto typed = std::make_exception_ptr(CustomException("no gold"));
    const auto damaged = std::make_exception_ptr(base::FormatError("malformed"));
    // `succeeding` counts from 0, so 3 means that the fourth attempt succeeds, and -1 that none
    // does.
    const struct {
        std::exception_ptr error;
        int succeeding;
        int attempts;
    } cases[] = {
        {Generic(grpc::UNAVAILABLE), -1, 6},
        {Generic(grpc::NOT_FOUND), -1, 1},
        {typed, -1, 1},
        {damaged, -1, 1},
        {plain, -1, 6},
        {call, -1, 6},
        {plain, 3, 4},
    };
    for (const auto& [error, succeeding, expected] : cases) {
        base::TestClock clock;
        Attempts attempts{error, succeeding};
        const UnaryHandle handle = attempts.Start();
        base::Ticks delay = 500ms;
        for (int made = 1; made < expected; ++made, delay *= 2) {
            // The attempts run on worker threads. Advancing the clock before the delay has begun
            // would leave the call waiting.
            clock.WaitForTimers(1);
            // Stopping 1 ms early proves that the next attempt doesn't come too soon.
            clock.Advance(delay - 1ms);
            EXPECT_EQ(attempts.made, made);
            clock.Advance(1ms);
        }
        handle.Response.Wait();
        EXPECT_EQ(attempts.made, expected) << base::MessageOf(error);
        // Comparing the pointers shows that the caller gets the original error and not a copy or a
        // wrapper.
        EXPECT_EQ(handle.Response.Error(), succeeding < 0 ? error : nullptr);
    }
}

// Errors of other types leave this function and fail the test.
grpc::StatusCode CodeOf(const UnaryHandle& handle) {
    try {
        handle.Response.Get();
        return grpc::OK;
    } catch (const RpcException& error) {
        return error.Code();
    }
}

TEST(RetryCall, EndsImmediatelyWhenCancelled) {
    base::TestClock clock;
    const auto failure = std::make_exception_ptr(RpcException(grpc::UNAVAILABLE, ""));
    const std::function<void(const UnaryHandle&, base::CancellationSource&,
                             base::CancellationSource&)>
        ways[] = {[](const auto& handle, auto&, auto&) { handle.Control->Dispose(); },
                  [](const auto&, auto& token, auto&) { token.Cancel(); },
                  [](const auto&, auto&, auto& closing) { closing.Cancel(); }};
    for (const auto& end : ways) {
        Attempts attempts{failure};
        base::CancellationSource token, closing;
        const UnaryHandle handle = attempts.Start({.Token = token.Token()}, closing.Token());
        // Once a timer exists, the first attempt has failed and the call is in its first delay.
        // The clock then stands still, so only the cancellation can end it.
        clock.WaitForTimers(1);
        end(handle, token, closing);
        EXPECT_EQ(CodeOf(handle), grpc::CANCELLED);
        EXPECT_EQ(attempts.made, 1);
    }

    // The deadline applies even if the user sets the device's clock back.
    Attempts late{failure};
    const UnaryHandle handle = late.Start({.Deadline = base::Clock::Uptime() + 1s});
    clock.SetNow(base::Clock::Now() - std::chrono::hours(1));
    // Attempts are made at 0, 0.5 and 1.5 s. The third is the first to fail after the limit of 1
    // s, so its error is final.
    for (const base::Ticks delay : {500ms, 1000ms}) {
        clock.WaitForTimers(1);
        clock.Advance(delay);
    }
    EXPECT_EQ(CodeOf(handle), grpc::UNAVAILABLE);
    EXPECT_EQ(late.made, 3);

    Attempts never{failure};
    base::CancellationSource cancelled;
    // A token cancelled beforehand ends the call before its first attempt.
    cancelled.Cancel();
    EXPECT_EQ(CodeOf(never.Start({.Token = cancelled.Token()})), grpc::CANCELLED);
    EXPECT_EQ(never.made, 0);
}

TEST(RetryCall, RetriesWhileTheListenerAsksForIt) {
    base::TestClock clock;
    const auto declined = std::make_exception_ptr(base::CancelledError());
    const auto silence = std::make_exception_ptr(RpcException(grpc::UNAVAILABLE, ""));
    const auto refusal = std::make_exception_ptr(RpcException(grpc::NOT_FOUND, ""));
    const auto unsent = std::make_exception_ptr(UnsentException(grpc::UNAVAILABLE, ""));
    const auto closed = std::make_exception_ptr(ClosedException(""));
    // In the first case, numbers 0 to 5 and 6 to 11 fail, with a question after each series, and
    // number 13 succeeds as the 14th attempt. An unsent or refused call is only asked about if an
    // attempt came before it: with `unsent` as the second error, number 1 ends the series early,
    // the listener agrees and number 2 succeeds.
    const struct {
        std::exception_ptr error, second;
        int succeeding, wanted;  // how often the caller wants to go on
        int asked, attempts;
        std::exception_ptr outcome;
    } cases[] = {
        {silence, silence, 13, 9, 2, 14, nullptr}, {silence, silence, -1, 1, 2, 12, declined},
        {refusal, refusal, -1, 9, 0, 6, refusal},  {silence, unsent, 2, 9, 1, 3, nullptr},
        {unsent, unsent, -1, 9, 0, 1, unsent},     {silence, closed, 2, 9, 1, 3, nullptr},
        {closed, closed, -1, 9, 0, 1, closed},
    };
    for (const auto& expected : cases) {
        Attempts attempts{expected.error, expected.succeeding, 0, expected.second};
        std::atomic<int> asked = 0;
        const UnaryHandle handle = attempts.Start({}, {}, [&](Method, std::exception_ptr) {
            // With `wanted` at 1, the first question is answered with yes and the second with
            // `declined`, which becomes the outcome of the call.
            return ++asked <= expected.wanted ? base::Task<>::FromResult()
                                              : base::Task<>::FromError(declined);
        });
        // Small steps of the clock are repeated until the call ends, so the delays of each case
        // needn't be listed.
        base::RunFramesUntil([&] { return handle.Response.IsDone(); },
                             [&] { clock.Advance(500ms); });
        EXPECT_EQ(asked, expected.asked);
        EXPECT_EQ(attempts.made, expected.attempts);
        EXPECT_EQ(handle.Response.Error(), expected.outcome);
    }

    // Each series of attempts has the full time limit. The client shuts down while the player is
    // deciding.
    Attempts late{silence};
    std::atomic<int> asked = 0;
    // Never completed, so the second question stays open until the shutdown.
    const base::TaskCompletionSource<> answer;
    base::CancellationSource closing;
    const UnaryHandle handle = late.Start(
        {.Deadline = base::Clock::Uptime() + 1s}, closing.Token(), [&](Method, std::exception_ptr) {
            return ++asked == 1 ? base::Task<>::FromResult() : answer.Task();
        });
    // The first series fails for good at 1.5 s, which moves the deadline to 2.5 s. The second
    // makes its attempts at 1.5, 2 and 3 s, with delays that start again at 500 ms.
    for (const base::Ticks delay : {500ms, 1000ms, 500ms, 1000ms}) {
        clock.WaitForTimers(1);
        clock.Advance(delay);
    }
    // The listener is called on a worker thread, so the test has to wait for the second question
    // before it shuts down.
    base::RunFramesUntil([&] { return asked == 2; });
    EXPECT_EQ(late.made, 6);
    closing.Cancel();
    EXPECT_EQ(CodeOf(handle), grpc::CANCELLED);
}

}  // namespace
}  // namespace platform
