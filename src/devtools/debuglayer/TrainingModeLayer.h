#pragma once

#include <optional>

#include "base/Subscription.h"
#include "devtools/debuglayer/DebugLayerPanel.h"
#include "devtools/framedata/FighterPhaseTintController.h"
#include "devtools/panels/FightShield.h"
#include "engine/core/Component.h"

namespace devtools {

/// Lies over a training fight and shows what moves do there. It has a panel of the toolkit to
/// itself, since it changes with every tick. The `UIDocument` of its node has its root,
/// "training-mode-layer".
class TrainingModeLayer final : public engine::Component {
public:
    /// Null where there is none.
    static TrainingModeLayer* Instance();
    /// Makes one that outlives all scenes.
    static TrainingModeLayer& Create();

    /// Whether a training fight goes on.
    bool IsVisible() const { return _isShown; }
    /// In the place of an earlier one of that name. Where it stands at first is given as a share of
    /// the screen's width and height.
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
