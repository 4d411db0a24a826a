#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "zek/assets/entity/common/entity.pb.h"

/// Ids of the platform's entities: 16 bytes, written as a GUID, that start with the creation time
/// and contain the type of the entity.
namespace platform {

std::string NewEntityId(zek::assets::entity::common::EntityType type);

/// Returns nullopt if the text isn't such an id.
std::optional<zek::assets::entity::common::EntityType> TryGetEntityType(std::string_view id);

}  // namespace platform
