#pragma once

#include <memory>
#include <string>

#include "engine/core/DataAsset.h"

namespace game {

inline constexpr std::string_view PackedDataExtension = ".data.json";

/// Loads a data asset that was packed with the program. `path` has no extension, and the asset's
/// class must be registered with `DataAssetClasses`. Returns null if the file doesn't exist.
std::shared_ptr<engine::DataAsset> LoadPackedData(const std::string& path);

}  // namespace game
