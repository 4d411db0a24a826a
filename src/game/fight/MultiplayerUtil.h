#pragma once

#include <string>

#include "engine/core/DataAsset.h"

namespace game {

/// Packed by developers with builds that should only be matched with each other.
class FerroxPrivateAppVersionSO : public engine::DataAsset {
public:
    std::string AppIdOverride;
    std::string Value;
    OBJECT_FIELDS(FerroxPrivateAppVersionSO, DataAsset, AppIdOverride, Value)
};

/// Both functions return an empty string if the build has no such asset.
namespace MultiplayerUtil {

/// Returns the app id of the relay that overrides the platform's.
std::string AppIdOverride();
/// Returns the private suffix of the app version. Only players with the same version are matched.
std::string AppVersion();

}  // namespace MultiplayerUtil
}  // namespace game
