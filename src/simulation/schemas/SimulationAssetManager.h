#pragma once

#include <optional>

#include "platform/data/PreloadedAssetContainerManager.h"

namespace simulation {

/// The base of managers whose config assets are the simulation's.
class SimulationAssetManager : public platform::PreloadedAssetContainerManager {
public:
    using PreloadedAssetContainerManager::PreloadedAssetContainerManager;
    void Init() override;
    base::Task<> Shut() override;

protected:
    const platform::AssetBehaviorSubject& AssetsSubject() const override { return *_assets; }
    /// Adds the types that only the derived manager has.
    virtual void AddAssetTypes(platform::AssetManager& assetManager) = 0;

private:
    std::optional<platform::AssetBehaviorSubject> _assets;
};

}  // namespace simulation
