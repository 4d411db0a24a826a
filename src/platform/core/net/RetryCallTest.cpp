#include "platform/core/net/RetryCall.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Unhandled.h"
#include "platform/core/Errors.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;

constexpr Method method{"a.B", "C"};

/// Attempts that fail with the same error, save for one that succeeds.
struct Attempts {
    std::exception_ptr error;
    int succeeding = -1;
    std::atomic<int> made = 0;

    UnaryHandle Start(const CallOptions& options = {}, base::CancellationToken closing = {}) {
        const auto create = [this](int number, base::CancellationToken) -> UnaryHandle {
            ++made;
            const bool succeeds = number == succeeding;
            return {succeeds ? base::Task<>::FromResult() : base::Task<>::FromError(error),
                    nullptr};
        };
        return RetryCall::Start(create, method, options, closing, std::make_shared<NullLogger>());
    }
};

std::exception_ptr Generic(int code) {
    zek::services::framework::common::Status status;
    status.set_code(code);
    return std::make_exception_ptr(GenericErrorException(status, {}));
}

TEST(RetryCall, RepeatsWhatMayPass) {
    const auto plain = std::make_exception_ptr(std::runtime_error("no network"));
    const auto call = std::make_exception_ptr(RpcException(grpc::UNAUTHENTICATED, ""));
    const auto typed = std::make_exception_ptr(CustomException("no gold"));
    const auto damaged = std::make_exception_ptr(base::FormatError("malformed"));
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
            clock.WaitForTimers(1);
            clock.Advance(delay - 1ms);
            EXPECT_EQ(attempts.made, made);
            clock.Advance(1ms);
        }
        handle.Response.Wait();
        EXPECT_EQ(attempts.made, expected) << base::MessageOf(error);
        EXPECT_EQ(handle.Response.Error(), succeeding < 0 ? error : nullptr);
    }
}

grpc::StatusCode CodeOf(const UnaryHandle& handle) {
    try {
        handle.Response.Get();
        return grpc::OK;
    } catch (const RpcException& error) {
        return error.Code();
    }
}

TEST(RetryCall, EndsAtOnceWhenNobodyWaitsAnyMore) {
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
        clock.WaitForTimers(1);
        end(handle, token, closing);
        EXPECT_EQ(CodeOf(handle), grpc::CANCELLED);
        EXPECT_EQ(attempts.made, 1);
    }

    // The device's user may set the time back.
    Attempts late{failure};
    const UnaryHandle handle = late.Start({.Deadline = base::Clock::Uptime() + 1s});
    clock.SetNow(base::Clock::Now() - std::chrono::hours(1));
    for (const base::Ticks delay : {500ms, 1000ms}) {
        clock.WaitForTimers(1);
        clock.Advance(delay);
    }
    EXPECT_EQ(CodeOf(handle), grpc::UNAVAILABLE);
    EXPECT_EQ(late.made, 3);

    Attempts never{failure};
    base::CancellationSource cancelled;
    cancelled.Cancel();
    EXPECT_EQ(CodeOf(never.Start({.Token = cancelled.Token()})), grpc::CANCELLED);
    EXPECT_EQ(never.made, 0);
}

}  // namespace
}  // namespace platform
