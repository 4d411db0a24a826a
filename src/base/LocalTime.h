#pragma once

#include "base/UtcTime.h"

namespace base {

/// Returns the device's local time. The result holds local date and time as if they were UTC.
UtcTime ToLocalTime(UtcTime time);

/// For tests: sets the local time to this far ahead of UTC until the destructor runs. Only one may
/// exist at a time.
class TestZone {
public:
    explicit TestZone(Ticks ahead);
    TestZone(const TestZone&) = delete;
    TestZone& operator=(const TestZone&) = delete;
    ~TestZone();
};

}  // namespace base
