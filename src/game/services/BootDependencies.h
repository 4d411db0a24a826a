#pragma once

#include <string>
#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"

namespace game {

/// Component of the boot scene that loads what the game needs first. It instantiates the given node
/// assets below its own node, where they stay.
class BootDependencies : public engine::Component {
public:
    std::vector<std::string> Dependencies;
    OBJECT_FIELDS(BootDependencies, Component, Dependencies)

    /// Returns true as soon as all loads have ended, even if some have failed.
    bool AreDependenciesLoaded() const { return _dependenciesLoaded; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    engine::Routine Load();

    std::vector<engine::AssetHandle<engine::NodeAsset>> _handles;
    bool _dependenciesLoaded = false;
};

}  // namespace game
