#pragma once

#include "base/UtcTime.h"

namespace base {

/// What a clock on the wall shows at that moment where the device is, written as if it were UTC.
UtcTime ToLocalTime(UtcTime time);

/// For tests: until its end local time is so far ahead of UTC. One at a time.
class TestZone {
public:
    explicit TestZone(Ticks ahead);
    TestZone(const TestZone&) = delete;
    TestZone& operator=(const TestZone&) = delete;
    ~TestZone();
};

}  // namespace base
