#pragma once

#include <memory>
#include <string>

#include "engine/core/DataAsset.h"

namespace game {

inline constexpr std::string_view PackedDataExtension = ".data.json";

/// Settings that came with the program, by their path without the ending, whose class is known to
/// `DataAssetClasses`. Null when there is no such file.
std::shared_ptr<engine::DataAsset> LoadPackedData(const std::string& path);

}  // namespace game
