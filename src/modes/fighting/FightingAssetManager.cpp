/*
 * Registers the config types of fights and creates the subject that serves character stats.
 */
#include "modes/fighting/FightingAssetManager.h"

namespace modes {

void FightingAssetManager::AddAssetTypes(platform::AssetManager& assetManager) {
    assetManager.AddTypes(*CharacterStats::descriptor()->file());
    _characterStats.emplace(*this);
}

}  // namespace modes
