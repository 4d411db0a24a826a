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

/// How the ids of objectives are made. Those of sub-objectives are their parent's id, "#" and their
/// place, counted from 1.
namespace ObjectivesUtil {

inline constexpr char SubObjectiveKeySeparator = '#';

std::string MakeObjectiveID(const std::string& category, const std::string& group,
                            const std::string& name);
/// `position` counts from 0, here and below.
std::string MakeSubObjectiveID(const std::string& multiObjectiveID, int32_t position);
/// Whether it names a sub-objective, be it one whose place can't be read.
bool IsSubObjectiveID(const std::string& id);
/// The parent's id and the position.
std::optional<std::pair<std::string, int32_t>> TrySplitSubObjectiveID(const std::string& id);

ObjectiveActivationMode GetActivationMode(zek::assets::objectives::common::ActivationMode mode);

}  // namespace ObjectivesUtil
}  // namespace economy::objectives
