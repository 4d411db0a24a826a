#pragma once

#include <string>

#include "engine/core/DataAsset.h"

namespace game {

/// What developers pack with a build that is to play only with itself.
class FerroxPrivateAppVersionSO : public engine::DataAsset {
public:
    std::string AppIdOverride;
    std::string Value;
    OBJECT_FIELDS(FerroxPrivateAppVersionSO, DataAsset, AppIdOverride, Value)
};

/// Both are empty in a build without such an asset.
namespace MultiplayerUtil {

/// Goes before the relay's id that the platform names.
std::string AppIdOverride();
/// The private part of the version by which players find each other.
std::string AppVersion();

}  // namespace MultiplayerUtil
}  // namespace game
