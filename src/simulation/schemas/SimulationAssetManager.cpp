/*
 * Sets up the asset container of a manager and tells the asset manager which message types to
 * know. Init() first adds the types common to the derived managers, then lets the derived manager
 * add its own; Shut() drops the container.
 */
#include "simulation/schemas/SimulationAssetManager.h"

#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "simulation/assets/abilities/common/abilities.pb.h"
#include "simulation/assets/abilities/common/visual.pb.h"
#include "simulation/assets/attributes/common/attributes.pb.h"
#include "simulation/assets/core/common/assets.pb.h"
#include "simulation/assets/core/common/blueprint.pb.h"
#include "simulation/assets/core/common/tags.pb.h"

namespace simulation {

void SimulationAssetManager::Init() {
    // Comes first because AssetsSubject() dereferences the optional, so it may be called only
    // between Init() and Shut().
    _assets.emplace(*this);
    auto& assetManager = Root().MustGetManagerOfType<platform::AssetManager>();
    // Each of these types stands for the whole file that defines it.
    for (const google::protobuf::Descriptor* type :
         {assets::abilities::common::TargetingFilter::descriptor(),
          assets::abilities::common::EffectVisualization::descriptor(),
          assets::attributes::common::AttributeData::descriptor(),
          assets::core::common::AssetRef::descriptor(),
          assets::core::common::BlueprintRef::descriptor(),
          assets::core::common::TagContainer::descriptor()}) {
        assetManager.AddTypes(*type->file());
    }
    AddAssetTypes(assetManager);
}

base::Task<> SimulationAssetManager::Shut() {
    _assets.reset();
    co_return;
}

}  // namespace simulation
