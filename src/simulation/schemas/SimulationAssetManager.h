#pragma once

#include <optional>

#include "platform/data/PreloadedAssetContainerManager.h"

namespace simulation {

/// The base class of managers that load config assets for the simulation.
class SimulationAssetManager : public platform::PreloadedAssetContainerManager {
public:
    using PreloadedAssetContainerManager::PreloadedAssetContainerManager;
    void Init() override;
    base::Task<> Shut() override;

protected:
    const platform::AssetBehaviorSubject& AssetsSubject() const override { return *_assets; }
    /// Adds the types that are specific to the derived manager.
    virtual void AddAssetTypes(platform::AssetManager& assetManager) = 0;

private:
    std::optional<platform::AssetBehaviorSubject> _assets;
};

}  // namespace simulation
