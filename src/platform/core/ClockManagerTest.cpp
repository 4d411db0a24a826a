/*
 * Checks how the server's time is derived from an offset to the device's clock. The first test
 * calls `AdjustOffset` with plain numbers; the second runs a local server and a `Root`, so that
 * `Sync` stores a real reply before the clock is read.
 */
#include "platform/core/ClockManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "localserver/ClockService.h"
#include "localserver/Server.h"
#include "platform/core/Root.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using base::Ticks;
using base::UtcTime;

TEST(ClockManager, GoesForwardAtOnceAndBackOnlyBeyondASecond) {
    const UtcTime device = UtcTime::FromDate(2024, 1, 1);
    // With an offset of 1min, a stamp 500ms behind the estimate leaves it at 1min, and so does
    // exactly 1s; 1500ms behind moves it to 58.5s.
    const std::pair<Ticks, Ticks> cases[] = {
        {1ms, 1ms}, {-500ms, 0ms}, {-1s, 0s}, {-1500ms, -1500ms}};
    for (const auto& [stampAhead, offsetMoves] : cases) {
        EXPECT_EQ(AdjustOffset(1min, device, device + 1min + stampAhead), 1min + offsetMoves);
    }
}

TEST(ClockManager, SynchronizesWithTheServersReplies) {
    base::TestClock device;
    localserver::Server server;
    server.Add<localserver::ClockService>();
    server.SetClock([] { return UtcTime::FromUnixMilliseconds(1900); });

    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.ManagerTypes = {CreateManager<ClockManager>};
    const auto root = Root::Create(config);

    auto& clock = root->MustGetManagerOfType<ClockManager>();
    EXPECT_EQ(clock.ServerNow(), base::Clock::Now());
    clock.Sync().Get();
    EXPECT_EQ(clock.ServerNow(), UtcTime::FromUnixMilliseconds(1900));
    // Unix seconds are rounded down: 1900ms gives 1.
    EXPECT_EQ(clock.ServerNowUnix(), 1);
    // Resetting the device's date by a day must not move server time; only elapsed time does, so
    // 1900ms becomes 2900ms below.
    device.SetNow(base::Clock::Now() + 24h);
    EXPECT_EQ(clock.ServerNowUnix(), 1);
    device.Advance(1s);
    EXPECT_EQ(clock.ServerNowUnix(), 2);
    root->Shutdown().Get();
}

}  // namespace
}  // namespace platform
