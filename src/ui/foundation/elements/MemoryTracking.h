#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/UtcTime.h"

namespace ui {

/// Helps to find leaks: tracks objects of the interface by weak references, and lists those that
/// are still alive.
namespace MemoryTracking {

struct TrackedObject {
    std::weak_ptr<const void> Ref;
    std::string Hint;
    base::UtcTime Timestamp;
};

/// Starts to track an object. Does nothing if it is tracked already.
void Track(const std::shared_ptr<const void>& object, const std::string& hint);
void CleanupStaleReferences();
/// Returns a line with the totals, and one for each tracked object that `filter` accepts. Empty if
/// nothing is tracked.
std::string LogTrackedObjects(const std::function<bool(const TrackedObject&)>& filter = {});

}  // namespace MemoryTracking
}  // namespace ui
