#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"

namespace game {

/// Stands in the boot scene and brings what the game needs before anything else: copies of the
/// named templates, which stay below its node for good.
class BootDependencies : public engine::Component {
public:
    std::vector<std::string> Dependencies;
    OBJECT_FIELDS(BootDependencies, Component, Dependencies)

    /// Also when some couldn't be loaded.
    bool AreDependenciesLoaded() const { return _dependenciesLoaded; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    engine::Routine Load();

    std::vector<engine::AssetHandle<engine::NodeAsset>> _handles;
    bool _dependenciesLoaded = false;
};

}  // namespace game
