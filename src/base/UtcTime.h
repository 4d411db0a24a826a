#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <string>

namespace google::protobuf {
class Duration;
class Timestamp;
}  // namespace google::protobuf

namespace base {

/// A duration in units of 100 nanoseconds.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

/// A point in time between the years 1 and 9999, in UTC. Times outside this range are clamped to
/// it, so that unexpected external values can't break a calculation.
class UtcTime {
public:
    /// The start of the year 1, which means "never" in many records.
    constexpr UtcTime() = default;

    /// Throws if the date or the time of day doesn't exist.
    static UtcTime FromDate(int year, int month, int day, int hour = 0, int minute = 0,
                            int second = 0);
    static UtcTime FromUnix(int64_t seconds, int64_t nanoseconds = 0);
    static UtcTime FromUnixMilliseconds(int64_t milliseconds);
    /// `sinceYearOne` is counted from the start of the year 1.
    static UtcTime FromTicks(Ticks sinceYearOne);
    static UtcTime Max();

    Ticks SinceYearOne() const { return _ticks; }
    /// The whole seconds or milliseconds since 1970, rounded down.
    int64_t UnixSeconds() const;
    int64_t UnixMilliseconds() const;

    std::chrono::year_month_day Date() const;
    Ticks TimeOfDay() const;

    friend auto operator<=>(const UtcTime&, const UtcTime&) = default;
    friend UtcTime operator+(UtcTime time, Ticks span);
    friend UtcTime operator-(UtcTime time, Ticks span);
    friend Ticks operator-(UtcTime a, UtcTime b) { return a._ticks - b._ticks; }
    UtcTime& operator+=(Ticks span) { return *this = *this + span; }
    UtcTime& operator-=(Ticks span) { return *this = *this - span; }

private:
    Ticks _ticks{0};
};

/// Adds two durations. On overflow, returns the longest or the shortest possible duration.
Ticks AddSaturated(Ticks a, Ticks b);

/// Returns the exact duration, without parts that are zero: "1w 2d 3h 4m 5s 6ms 7us 800ns".
std::string ToDurationString(Ticks span);

UtcTime ToUtcTime(const google::protobuf::Timestamp& timestamp);
google::protobuf::Timestamp ToTimestamp(UtcTime time);
Ticks ToTicks(const google::protobuf::Duration& duration);
google::protobuf::Duration ToDuration(Ticks span);

}  // namespace base
