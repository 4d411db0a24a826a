/*
 * Converts between calendar dates, Unix times, protobuf messages and UtcTime, which counts ticks
 * of 100 nanoseconds. UtcTime's factories end in FromTicks, which clamps to the supported range.
 * Sums that could overflow on the way there saturate instead, so extreme input lands on the nearer
 * end of the range rather than wrapping to the other one.
 */
#include "base/UtcTime.h"

#include <google/protobuf/duration.pb.h>
#include <google/protobuf/timestamp.pb.h>

#include <algorithm>

#include "base/Exception.h"

namespace base {
namespace {

using namespace std::chrono_literals;
using std::chrono::days;
using std::chrono::floor;
using std::chrono::seconds;

// The days from the start of the year 1 to the start of 1970.
constexpr Ticks kUnixEpoch = days(719'162);
// Exclusive: this is the start of the year 10000, and the latest valid time is one tick earlier.
constexpr Ticks kEnd = days(3'652'059);
constexpr int64_t kNanosecondsInTick = 100;

/// Adds up seconds and nanoseconds. On overflow, returns the longest or the shortest duration.
Ticks Span(int64_t wholeSeconds, int64_t nanoseconds) {
    // Converting seconds to ticks multiplies by 10'000'000, which would overflow beyond about 922
    // billion seconds. Clamping first leaves only the addition to saturate. Nanoseconds are cut
    // off towards zero, so 250 become 2 ticks and -250 become -2.
    constexpr int64_t limit = std::chrono::duration_cast<seconds>(Ticks::max()).count();
    return AddSaturated(seconds(std::clamp(wholeSeconds, -limit, limit)),
                        Ticks(nanoseconds / kNanosecondsInTick));
}

}  // namespace

Ticks AddSaturated(Ticks a, Ticks b) {
    int64_t sum = 0;
    // A sum can only overflow if both operands have the same sign, so the sign of `b` tells the
    // direction.
    if (__builtin_add_overflow(a.count(), b.count(), &sum)) {
        return b.count() > 0 ? Ticks::max() : Ticks::min();
    }
    return Ticks(sum);
}

UtcTime UtcTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
    const std::chrono::year_month_day date{std::chrono::year(year),
                                           std::chrono::month(static_cast<unsigned>(month)),
                                           std::chrono::day(static_cast<unsigned>(day))};
    if (year < 1 || year > 9999 || !date.ok() || hour < 0 || hour > 23 || minute < 0 ||
        minute > 59 || second < 0 || second > 59) {
        throw ArgumentError("Invalid date or time of day");
    }
    return FromTicks(kUnixEpoch + std::chrono::sys_days(date).time_since_epoch() +
                     std::chrono::hours(hour) + std::chrono::minutes(minute) + seconds(second));
}

UtcTime UtcTime::FromUnix(int64_t seconds, int64_t nanoseconds) {
    return FromTicks(AddSaturated(Span(seconds, nanoseconds), kUnixEpoch));
}

UtcTime UtcTime::FromUnixMilliseconds(int64_t milliseconds) {
    // Quotient and remainder share the sign of the input: -1 gives 0 seconds and -1'000'000
    // nanoseconds, which Span adds up correctly.
    return FromUnix(milliseconds / 1000, milliseconds % 1000 * 1'000'000);
}

UtcTime UtcTime::FromTicks(Ticks sinceYearOne) {
    UtcTime time;
    time._ticks = std::clamp(sinceYearOne, Ticks(0), kEnd - Ticks(1));
    return time;
}

UtcTime UtcTime::Max() { return FromTicks(Ticks::max()); }

// Rounds down even before 1970: one tick before the epoch is second -1, whereas a plain cast would
// give 0.
int64_t UtcTime::UnixSeconds() const { return floor<seconds>(_ticks - kUnixEpoch).count(); }

int64_t UtcTime::UnixMilliseconds() const {
    return floor<std::chrono::milliseconds>(_ticks - kUnixEpoch).count();
}

std::chrono::year_month_day UtcTime::Date() const {
    return std::chrono::sys_days(floor<days>(_ticks - kUnixEpoch));
}

Ticks UtcTime::TimeOfDay() const { return _ticks % days(1); }

UtcTime operator+(UtcTime time, Ticks span) {
    return UtcTime::FromTicks(AddSaturated(time._ticks, span));
}

UtcTime operator-(UtcTime time, Ticks span) {
    // The shortest duration can't be negated. The longest one is a tick less than its exact
    // opposite, but the sum is clamped to the latest time either way.
    return time + (span == Ticks::min() ? Ticks::max() : -span);
}

std::string ToDurationString(Ticks span) {
    static constexpr std::pair<const char*, uint64_t> units[] = {{"w", 6'048'000'000'000},
                                                                 {"d", 864'000'000'000},
                                                                 {"h", 36'000'000'000},
                                                                 {"m", 600'000'000},
                                                                 {"s", 10'000'000},
                                                                 {"ms", 10'000},
                                                                 {"us", 10}};
    if (span == Ticks(0)) {
        return "0s";
    }
    std::string text;
    const auto add = [&](uint64_t count, const char* unit) {
        if (count != 0) {
            text += (text.empty() ? "" : " ") + std::to_string(count) + unit;
        }
    };
    // Unsigned, because the most negative duration has no positive counterpart.
    const auto ticks = static_cast<uint64_t>(span.count());
    uint64_t rest = span < Ticks(0) ? 0 - ticks : ticks;
    for (const auto& [name, length] : units) {
        add(rest / length, name);
        rest %= length;
    }
    add(rest * kNanosecondsInTick, "ns");
    // The sign applies to the whole text: -90 seconds read "-1m 30s".
    return span < Ticks(0) ? "-" + text : text;
}

UtcTime ToUtcTime(const google::protobuf::Timestamp& timestamp) {
    return UtcTime::FromUnix(timestamp.seconds(), timestamp.nanos());
}

google::protobuf::Timestamp ToTimestamp(UtcTime time) {
    google::protobuf::Timestamp timestamp;
    timestamp.set_seconds(time.UnixSeconds());
    // The time of day is never negative, and the seconds were rounded down, so the two fit
    // together before 1970 as well: a quarter of a second before the epoch becomes -1 seconds and
    // 750'000'000 nanoseconds.
    timestamp.set_nanos(
        static_cast<int32_t>((time.TimeOfDay() % seconds(1)).count() * kNanosecondsInTick));
    return timestamp;
}

Ticks ToTicks(const google::protobuf::Duration& duration) {
    return Span(duration.seconds(), duration.nanos());
}

google::protobuf::Duration ToDuration(Ticks span) {
    google::protobuf::Duration duration;
    // Unlike ToTimestamp, this rounds towards zero, because the seconds and nanoseconds of a
    // protobuf Duration must not differ in sign: -1.5 seconds become -1 and -500'000'000.
    duration.set_seconds(std::chrono::duration_cast<seconds>(span).count());
    duration.set_nanos(static_cast<int32_t>((span % seconds(1)).count() * kNanosecondsInTick));
    return duration;
}

}  // namespace base
