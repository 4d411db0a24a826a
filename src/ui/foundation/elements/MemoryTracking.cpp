/*
 * Keeps one global list of weak references, so tracking doesn't prolong an object's life. Entries
 * of destroyed objects stay in the list and are reported as dead until CleanupStaleReferences
 * removes them.
 */
#include "ui/foundation/elements/MemoryTracking.h"

#include <vector>

#include "base/Clock.h"
#include "base/CompositeFormat.h"

namespace ui::MemoryTracking {

namespace {
std::vector<TrackedObject>& TrackedObjects() {
    static std::vector<TrackedObject> objects;
    return objects;
}
}  // namespace

void Track(const std::shared_ptr<const void>& object, const std::string& hint) {
    if (!object) return;
    for (const TrackedObject& tracked : TrackedObjects()) {
        // A dead entry locks to null and so can't equal `object`, which isn't null here.
        if (tracked.Ref.lock() == object) return;
    }
    TrackedObjects().push_back({object, hint, base::Clock::Now()});
}

void CleanupStaleReferences() {
    std::erase_if(TrackedObjects(), [](const TrackedObject& o) { return o.Ref.expired(); });
}

std::string LogTrackedObjects(const std::function<bool(const TrackedObject&)>& filter) {
    if (TrackedObjects().empty()) return {};
    int alive = 0, dead = 0;
    std::string lines;
    for (const TrackedObject& tracked : TrackedObjects()) {
        if (filter && !filter(tracked)) continue;
        const bool isDead = tracked.Ref.expired();
        ++(isDead ? dead : alive);
        lines += std::string(isDead ? "(DEAD) " : "(ALIVE) ") + tracked.Hint + "\n";
    }
    // The first number counts the whole list, even entries that the filter rejects: with 5 tracked
    // and 2 accepted, alive and dead add up to 2.
    return base::CompositeFormat("Tracked Objects: {0} - alive: {1} dead: {2}\n",
                                 TrackedObjects().size(), alive, dead) +
           lines;
}

}  // namespace ui::MemoryTracking
