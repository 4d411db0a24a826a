/*
 * Pins down the edges of UtcTime: where its range starts and ends, what extreme input turns into,
 * and how times and durations convert to messages and text. Many cases use negative or limiting
 * values, where a wrong rounding direction or an integer overflow would show.
 */
#include "base/UtcTime.h"

#include <google/protobuf/duration.pb.h>
#include <google/protobuf/timestamp.pb.h>
#include <gtest/gtest.h>

#include <limits>

#include "base/Exception.h"

namespace base {
namespace {

using namespace std::chrono_literals;

TEST(UtcTime, CountsFromTheYearOne) {
    EXPECT_EQ(UtcTime::FromDate(1, 1, 1), UtcTime());
    EXPECT_EQ(UtcTime::FromDate(1970, 1, 1), UtcTime::FromUnix(0));
    EXPECT_EQ(UtcTime::FromDate(2024, 2, 29, 12, 30, 15).UnixSeconds(), 1'709'209'815);
    // One tick before the epoch is -0.0001 milliseconds, which must round down to -1, not towards
    // 0.
    EXPECT_EQ((UtcTime::FromUnix(0) - Ticks(1)).UnixMilliseconds(), -1);
    EXPECT_EQ(UtcTime::Max() + Ticks(1), UtcTime::Max());
    // 3'652'059 days of 864'000'000'000 ticks each, less one tick.
    EXPECT_EQ(UtcTime::Max().SinceYearOne().count(), 3'155'378'975'999'999'999);
    EXPECT_EQ(UtcTime::Max().Date().year(), std::chrono::year(9999));
    EXPECT_THROW(UtcTime::FromDate(2023, 2, 29), ArgumentError);
}

TEST(UtcTime, ClampsOutOfRangeInput) {
    constexpr int64_t least = std::numeric_limits<int64_t>::min();
    constexpr int64_t most = std::numeric_limits<int64_t>::max();
    EXPECT_EQ(UtcTime::FromUnix(most, most), UtcTime::Max());
    EXPECT_EQ(UtcTime::FromUnix(least, least), UtcTime());
    EXPECT_EQ(UtcTime::FromUnixMilliseconds(least), UtcTime());
    EXPECT_EQ(UtcTime::Max() - Ticks::min(), UtcTime::Max());
    EXPECT_EQ(UtcTime() + Ticks::min(), UtcTime());
    google::protobuf::Duration duration;
    duration.set_seconds(least);
    // The saturated duration is about -29'000 years. The loose bound shows that the sign survived,
    // without repeating the exact limit.
    EXPECT_LT(ToTicks(duration), -Ticks(24h * 365 * 20'000));
}

TEST(UtcTime, SurvivesARoundTripThroughMessages) {
    // The nanoseconds are multiples of 100, since a tick can't hold anything finer and the
    // comparison is exact.
    const UtcTime times[] = {UtcTime(), UtcTime::FromUnix(-1, 300), UtcTime::FromUnix(5, 700),
                             UtcTime::Max()};
    for (const UtcTime time : times) {
        EXPECT_EQ(ToUtcTime(ToTimestamp(time)), time);
        EXPECT_GE(ToTimestamp(time).nanos(), 0);
    }
    for (const Ticks span : {Ticks(-1), Ticks(15'000'000), Ticks(-15'000'000)}) {
        EXPECT_EQ(ToTicks(ToDuration(span)), span);
    }
}

TEST(UtcTime, FormatsDurationsShortAndExact) {
    // The last case has a magnitude of 2^63 ticks, one more than a positive int64_t can hold.
    const std::pair<Ticks, std::string> cases[] = {
        {0s, "0s"},
        {90min, "1h 30m"},
        {8 * 24h, "1w 1d"},
        {1500ms, "1s 500ms"},
        {Ticks(1234), "123us 400ns"},
        {-90s, "-1m 30s"},
        {Ticks(-1), "-100ns"},
        {Ticks::min(), "-1525028w 3d 2h 48m 5s 477ms 580us 800ns"},
    };
    for (const auto& [span, text] : cases) {
        EXPECT_EQ(ToDurationString(span), text);
    }
}

}  // namespace
}  // namespace base
