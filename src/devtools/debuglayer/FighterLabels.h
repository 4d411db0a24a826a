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

/// Hangs a label on each fighter once developers want to see them. A label goes with its fighter.
class FighterLabels final : public engine::Component {
public:
    void LateUpdate() override;

private:
    engine::DisposableOperationHandleWrapper<engine::NodeAsset> _template;
    engine::Ref<fight::GameBehaviour> _labelled;
};

}  // namespace devtools
