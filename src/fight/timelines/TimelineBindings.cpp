/*
 * Keeps the nodes in an array parallel to `Ids`, so that the index of a name is also that of its
 * node, and numbers the runs of timelines.
 */
#include "fight/timelines/TimelineBindings.h"

#include <algorithm>

#include "base/Exception.h"

namespace fight {

void TimelineBindingTable::Set(std::string_view id, engine::Node* node) {
    const auto found = std::find(Ids.begin(), Ids.end(), id);
    if (found == Ids.end()) throw base::ArgumentError("No timeline binding " + std::string(id));
    _bindings[found - Ids.begin()] = node;
}

engine::Node* TimelineBindingTable::Find(std::string_view id) const {
    const auto found = std::find(Ids.begin(), Ids.end(), id);
    return found == Ids.end() ? nullptr : _bindings[found - Ids.begin()].Get();
}

TimelineInstanceID TimelineInstanceID::GetNext(std::int32_t controller) {
    // Shared by all controllers. The first run gets 1, as 0 means none.
    static std::int32_t last = 0;
    return {controller, ++last};
}

}  // namespace fight
