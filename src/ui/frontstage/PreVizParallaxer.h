#pragma once

#include "engine/core/Component.h"
#include "ui/foundation/tween/ContentParallaxer.h"

namespace ui {

/// Moves elements of any screens with the tilt of the device. There is one; others take themselves
/// away.
class PreVizParallaxer final : public engine::Component {
public:
    /// None before a scene has brought one.
    static PreVizParallaxer* Instance();

    ContentParallaxer Content;

    void OnCreate() override;
    void OnDestroy() override;
    void Update() override { Content.Update(); }
};

}  // namespace ui
