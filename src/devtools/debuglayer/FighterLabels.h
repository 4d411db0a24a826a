#pragma once

#include "engine/assets/AssetHandle.h"
#include "engine/core/Component.h"

namespace engine {
class NodeAsset;
}
namespace fight {
class GameBehaviour;
}

namespace devtools {

/// Attaches a label to each fighter once the developer has enabled labels. Each label is destroyed
/// with its fighter.
class FighterLabels final : public engine::Component {
public:
    void LateUpdate() override;

private:
    engine::DisposableOperationHandleWrapper<engine::NodeAsset> _template;
    engine::Ref<fight::GameBehaviour> _labelled;
};

}  // namespace devtools
