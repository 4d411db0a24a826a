#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "zek/assets/entity/common/entity.pb.h"

/// The platform's ids: 16 bytes, written as a GUID, that begin with the time of their making and
/// say what they stand for.
namespace platform {

std::string NewEntityId(zek::assets::entity::common::EntityType type);

/// None for a text that isn't such an id.
std::optional<zek::assets::entity::common::EntityType> TryGetEntityType(std::string_view id);

}  // namespace platform
