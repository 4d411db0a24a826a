#pragma once

#include "engine/graphics/ScenePass.h"

namespace render {

/// Draws over the scene what fighters have for that, before the interface.
class MxOverlayPass final : public engine::ScenePass {
public:
    MxOverlayPass() : ScenePass("MxOverlay", engine::PassEvent::AfterRendering) {}
    void Execute(engine::CameraView& view) override;
};

}  // namespace render
