#pragma once

#include "engine/core/Component.h"
#include "ui/foundation/tween/ContentParallaxer.h"

namespace ui {

/// Shifts elements of any screen when the device is tilted. There is one instance; others destroy
/// themselves.
class PreVizParallaxer final : public engine::Component {
public:
    /// Null until a scene has created the instance.
    static PreVizParallaxer* Instance();

    ContentParallaxer Content;

    void OnCreate() override;
    void OnDestroy() override;
    void Update() override { Content.Update(); }
};

}  // namespace ui
