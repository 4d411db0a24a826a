#include "base/LocalTime.h"

#include <ctime>
#include <optional>

namespace base {

namespace {
std::optional<Ticks> testZone;
}

UtcTime ToLocalTime(UtcTime time) {
    if (testZone) return time + *testZone;
    const time_t seconds = time.UnixSeconds();
    tm local{};
    tzset();  // unlike `localtime_r`, it notices that the device has moved to another time zone
    localtime_r(&seconds, &local);
    return time + std::chrono::seconds(local.tm_gmtoff);
}

TestZone::TestZone(Ticks ahead) { testZone = ahead; }

TestZone::~TestZone() { testZone.reset(); }

}  // namespace base
