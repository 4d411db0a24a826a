/*
 * Builds and splits the ids of objectives and maps the activation mode of the assets to the game's
 * enum, with MakeSubObjectiveID() and TrySplitSubObjectiveID() shifting the position by one in
 * opposite directions.
 */
#include "economy/objectives/ObjectivesUtil.h"

#include <charconv>

#include "zek/assets/objectives/common/objectives.pb.h"

namespace economy::objectives::ObjectivesUtil {

std::string MakeObjectiveID(const std::string& category, const std::string& group,
                            const std::string& name) {
    // Without a group its slash is dropped too: "a", "b", "c" give "a/b/c", while "a", "", "c"
    // give "a/c".
    return group.empty() ? category + "/" + name : category + "/" + group + "/" + name;
}

std::string MakeSubObjectiveID(const std::string& multiObjectiveID, int32_t position) {
    return multiObjectiveID + SubObjectiveKeySeparator + std::to_string(position + 1);
}

bool IsSubObjectiveID(const std::string& id) {
    return id.find(SubObjectiveKeySeparator) != std::string::npos;
}

std::optional<std::pair<std::string, int32_t>> TrySplitSubObjectiveID(const std::string& id) {
    // The last separator counts, so "a/c#2#3" splits into "a/c#2" and position 2.
    const size_t separator = id.rfind(SubObjectiveKeySeparator);
    if (separator == std::string::npos) return std::nullopt;
    int32_t place = 0;
    const char* const end = id.data() + id.size();
    const auto read = std::from_chars(id.data() + separator + 1, end, place);
    // The number must reach the end of the id and be at least 1. This rejects "a#", "a#2x", "a#0"
    // and numbers too large for int32_t.
    if (read.ec != std::errc() || read.ptr != end || place < 1) return std::nullopt;
    return std::pair(id.substr(0, separator), place - 1);
}

ObjectiveActivationMode GetActivationMode(zek::assets::objectives::common::ActivationMode mode) {
    switch (mode) {
        case zek::assets::objectives::common::ACTIVATION_MODE_IMMEDIATE:
            return ObjectiveActivationMode::Immediate;
        case zek::assets::objectives::common::ACTIVATION_MODE_SCHEDULED_BANKED:
            return ObjectiveActivationMode::ScheduledBanked;
        case zek::assets::objectives::common::ACTIVATION_MODE_SCHEDULED_ROTATION:
            return ObjectiveActivationMode::ScheduledRotation;
        default:
            return ObjectiveActivationMode::None;
    }
}

}  // namespace economy::objectives::ObjectivesUtil
