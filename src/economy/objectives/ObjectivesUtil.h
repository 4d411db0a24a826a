#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>

#include "zek/assets/objectives/common/objectives.fwd.h"

namespace economy::objectives {

enum class ObjectiveActivationMode : int32_t {
    None,
    ScheduledBanked,
    ScheduledRotation,
    Immediate
};

/// Helpers for the ids of objectives. The id of a sub-objective consists of its parent's id, "#"
/// and its position counted from 1.
namespace ObjectivesUtil {

inline constexpr char SubObjectiveKeySeparator = '#';

std::string MakeObjectiveID(const std::string& category, const std::string& group,
                            const std::string& name);
/// Here and below, `position` counts from 0.
std::string MakeSubObjectiveID(const std::string& multiObjectiveID, int32_t position);
/// Returns true for the id of a sub-objective, even if its position can't be parsed.
bool IsSubObjectiveID(const std::string& id);
/// Returns the parent's id and the position, or nullopt if `id` has no valid position.
std::optional<std::pair<std::string, int32_t>> TrySplitSubObjectiveID(const std::string& id);

ObjectiveActivationMode GetActivationMode(zek::assets::objectives::common::ActivationMode mode);

}  // namespace ObjectivesUtil
}  // namespace economy::objectives
