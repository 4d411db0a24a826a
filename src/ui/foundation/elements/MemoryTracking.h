#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/UtcTime.h"

namespace ui {

/// Tells which objects of the interface have outlived their use. It keeps none alive.
namespace MemoryTracking {

struct TrackedObject {
    std::weak_ptr<const void> Ref;
    std::string Hint;
    base::UtcTime Timestamp;
};

/// An object is tracked once.
void Track(const std::shared_ptr<const void>& object, const std::string& hint);
void CleanupStaleReferences();
/// One line for each that passes, after a line with their number; empty when nothing was ever
/// tracked.
std::string LogTrackedObjects(const std::function<bool(const TrackedObject&)>& filter = {});

}  // namespace MemoryTracking
}  // namespace ui
