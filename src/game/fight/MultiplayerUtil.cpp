/*
 * Each call asks for the packed asset anew and casts it to the expected class, so that an asset of
 * another class gives an empty string, as a missing one does.
 */
#include "game/fight/MultiplayerUtil.h"

#include "game/config/PackedData.h"

namespace game {

static std::shared_ptr<const FerroxPrivateAppVersionSO> Private() {
    engine::DataAssetClasses::Add<FerroxPrivateAppVersionSO>();
    return std::dynamic_pointer_cast<const FerroxPrivateAppVersionSO>(
        LoadPackedData("Core/Multiplayer/FerroxPrivateAppVersion"));
}

std::string MultiplayerUtil::AppIdOverride() {
    const auto asset = Private();
    return asset ? asset->AppIdOverride : "";
}

std::string MultiplayerUtil::AppVersion() {
    const auto asset = Private();
    return asset ? asset->Value : "";
}

}  // namespace game
