#pragma once

#include <optional>

#include "base/Subscription.h"
#include "devtools/debuglayer/DebugLayerPanel.h"
#include "devtools/framedata/FighterPhaseTintController.h"
#include "devtools/panels/FightShield.h"
#include "engine/core/Component.h"

namespace devtools {

/// An overlay that visualizes moves in training fights. It has a toolkit panel of its own, because
/// it changes with every tick. The `UIDocument` of its node contains the root element,
/// "training-mode-layer".
class TrainingModeLayer final : public engine::Component {
public:
    /// Null if there is none.
    static TrainingModeLayer* Instance();
    /// Creates a layer that persists across scene changes.
    static TrainingModeLayer& Create();

    /// True during a training fight.
    bool IsVisible() const { return _isShown; }
    /// Replaces an existing panel with the same name. `place` is the initial position, as a
    /// fraction of the screen's size.
    void AddPanel(std::shared_ptr<DebugLayerPanel> panel, toolkit::Vector2 place);

    void OnCreate() override;
    void OnEnable() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    std::optional<FighterPhaseTintController> _tint;
    base::Subscription _ticks;
    toolkit::Element* _root = nullptr;
    bool _isShown = false;
    FightShield _shield;
};

}  // namespace devtools
