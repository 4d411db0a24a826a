/*
 * Serves the character stats from the game's config; the subject behind them exists only after
 * `AddAssetTypes` has filled the optional member.
 */
#pragma once

#include "simulation/schemas/SimulationAssetManager.h"
#include "trov/assets/fighting/common/lattix.pb.h"

namespace modes {

/// The config assets of fights. `PreloadAll` loads them before a fight begins.
class FightingAssetManager : public simulation::SimulationAssetManager {
public:
    using CharacterStats = trov::assets::fighting::common::CharacterStats;

    explicit FightingAssetManager(platform::Root& root)
        : SimulationAssetManager(root, "fighting") {}

    base::Observable<std::vector<std::shared_ptr<const CharacterStats>>> ObserveAllCharacterStats()
        const {
        // Dereferences the optional without a check, so `AddAssetTypes` has to run before the
        // first call.
        return _characterStats->AllValues();
    }

protected:
    void AddAssetTypes(platform::AssetManager& assetManager) override;

private:
    std::optional<platform::TypedAssetBehaviorSubject<CharacterStats>> _characterStats;
};

}  // namespace modes
