/*
 * Computes the server's time as an uptime-based local clock plus an atomic offset. The offset
 * starts so that the sum equals the device's time; the zek-time header of a reply then goes
 * through AdjustOffset, which decides whether to replace it.
 */
#include "platform/core/ClockManager.h"

#include "base/Clock.h"
#include "base/Text.h"
#include "platform/core/Root.h"
#include "zek/services/clock/common/v1/clock.pb.h"

namespace platform {

namespace {

/// Returns a time that goes on evenly even if the device's time is changed while the program runs.
base::UtcTime LocalNow() { return base::UtcTime::FromTicks(base::Clock::UptimeWithSleep()); }

}  // namespace

ClockManager::ClockManager(platform::Root& root)
    : Manager(root, "clock"),
      _client{root.CallInvoker()},
      _localOffset(base::Clock::Now() - LocalNow()) {}

base::UtcTime ClockManager::ServerNow() const { return LocalNow() + _localOffset.load(); }

base::Task<> ClockManager::Sync() { co_await _client.GetNow({}); }

void ClockManager::InterceptIncoming(const std::string&, const std::string&,
                                     const Metadata& headers) {
    // A reply without the stamp leaves the offset as it is, but a stamp that isn't a number
    // throws.
    const std::string* const stamp = headers.Find("zek-time");
    if (!stamp) return;
    const auto milliseconds = base::ParseNumber<int64_t>(*stamp);
    if (!milliseconds) throw base::FormatError("not a time: " + *stamp);

    const base::Ticks known = _localOffset;
    const base::Ticks offset =
        AdjustOffset(known, LocalNow(), base::UtcTime::FromUnixMilliseconds(*milliseconds));
    if (offset == known) return;
    _localOffset = offset;
    Logger().Logf(LogLevel::Info, "Updated server time is {0}, offset: {1}", ServerNow(),
                  std::chrono::duration<double>(ServerNow() - base::Clock::Now()).count());
}

base::Ticks AdjustOffset(base::Ticks offset, base::UtcTime deviceTime, base::UtcTime serverTime) {
    // If the clock shows 10.0 s, a stamp of 10.3 moves it forward, 9.4 leaves it, as it is only
    // 0.6 s ahead, and 8.5 moves it back.
    const base::Ticks ahead = serverTime - (deviceTime + offset);
    const bool moves = ahead > base::Ticks(0) || ahead < -std::chrono::seconds(1);
    return moves ? serverTime - deviceTime : offset;
}

}  // namespace platform
