#pragma once

#include "engine/graphics/ScenePass.h"

namespace render {

/// Draws the overlay passes of fighters, over the scene and below the interface.
class MxOverlayPass final : public engine::ScenePass {
public:
    MxOverlayPass() : ScenePass("MxOverlay", engine::PassEvent::AfterRendering) {}
    void Execute(engine::CameraView& view) override;
};

}  // namespace render
