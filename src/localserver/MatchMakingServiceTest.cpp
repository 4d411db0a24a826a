/*
 * Checks the renewal of a game mode and its leaderboard on a test clock, both for dates that are
 * overdue when the service starts and for those that come due while it runs.
 */
#include "localserver/MatchMakingService.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"

namespace localserver {
namespace {

TEST(MatchMakingService, GameModesWithAnEndReturnEveryYear) {
    using events::assets::leaderboards::client::Leaderboard;
    using multiplayer::assets::matchmaking::common::GameMode;
    using std::chrono::weeks;
    const auto start = base::UtcTime::FromDate(2027, 6, 1);
    const base::UtcTime end = start + weeks(13);
    GameMode mode;
    mode.set_id("cup");
    mode.set_leaderboard_id("board");
    *mode.mutable_start_time() = base::ToTimestamp(start);
    *mode.mutable_end_time() = base::ToTimestamp(end);
    Leaderboard board;
    *board.mutable_end_date() = mode.end_time();

    // Each server starts at one time and is still running later.
    const std::tuple<base::Ticks, base::Ticks, int> cases[] = {
        {weeks(3), {}, 0}, {weeks(3), weeks(1), 1}, {weeks(4), {}, 1}, {weeks(60), weeks(50), 3}};
    // Renewal is due 4 weeks after the end, and exactly 4 weeks counts. In the last case the start
    // at week 60 moves the dates by 2 years, and the renewal at week 108 adds the third before the
    // clock stops at week 110.
    for (const auto& [startsAfterEnd, runs, years] : cases) {
        base::TestClock clock(end + startsAfterEnd);
        Server server;
        auto& assets = server.Get<AssetsService>();
        // The service's constructor goes through the modes, so they must be in place before it is
        // requested.
        assets.Put("matchmaking", "cup", mode);
        assets.Put("leaderboards", "board", board);
        server.Get<MatchMakingService>();
        clock.Advance(runs);
        const auto now = assets.Find<GameMode>("cup");
        EXPECT_EQ(base::ToUtcTime(now->start_time()), start + years * weeks(52));
        EXPECT_EQ(base::ToUtcTime(now->end_time()), end + years * weeks(52));
        EXPECT_EQ(base::ToUtcTime(assets.Find<Leaderboard>("board")->end_date()),
                  base::ToUtcTime(now->end_time()));
    }
}

}  // namespace
}  // namespace localserver
