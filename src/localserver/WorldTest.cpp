/*
 * Runs servers one after another on the same folder, under a clock that the tests control, and
 * compares their time with the expected one. The cases build on each other through the stored
 * time, so their order matters.
 */
#include "localserver/World.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/TestFolder.h"
#include "localserver/Server.h"

namespace localserver {
namespace {

using namespace std::chrono_literals;

TEST(World, ItsTimeNeverGoesBack) {
    const base::TestFolder folder;
    base::TestClock clock;
    const base::UtcTime begin = base::Clock::Now();
    // Each server runs for an hour. Meanwhile, the device's clock may be corrected.
    const struct {
        // All times are relative to the beginning: the device's clock at the start, its jump while
        // the server runs, and the server's expected time at the start. In the third case, the
        // previous server stopped at 2h with the device at -8759h, a lead of 8761h, so -8750h
        // becomes 11h.
        const char* Clock;
        base::Ticks Device, Correction, World;
    } cases[] = {{"right", 0h, 0h, 0h},
                 {"behind by a year", -8760h, 0h, 1h},
                 {"still behind at the next start", -8750h, 8760h, 11h},
                 {"right again", 24h, 0h, 24h},
                 {"ahead by ten days", 300h, -240h, 300h},
                 {"right at the next start", 70h, 0h, 310h},
                 {"behind by a year", -8700h, 0h, 311h},
                 {"right a few hours later", 75h, 0h, 312h + 7 * 24h},
                 {"later than the server's last time", 500h, 0h, 500h}};
    for (const auto& [name, device, correction, world] : cases) {
        clock.SetNow(begin + device);
        Server server;
        server.Get<World>().Open(folder.Path());
        EXPECT_EQ(server.Now(), begin + world) << name;
        clock.SetNow(begin + device + correction);
        clock.Advance(1h);
        EXPECT_EQ(server.Now(), begin + world + 1h) << name;
        server.Get<World>().StoreTime();
    }
}

// Nothing calls StoreTime here, so the third server can only start at 24h if Open itself stored
// the second one's time.
TEST(World, ItsTimeDoesNotGoBackIfTheServerCrashesAtOnce) {
    const base::TestFolder folder;
    base::TestClock clock;
    const base::UtcTime begin = base::Clock::Now();
    for (const auto& [device, world] : {std::pair(0h, 0h), {24h, 24h}, {1h, 24h}}) {
        clock.SetNow(begin + device);
        Server server;
        server.Get<World>().Open(folder.Path());
        EXPECT_EQ(server.Now(), begin + world);
    }
}

}  // namespace
}  // namespace localserver
