#pragma once

#include "engine/graphics/ScenePass.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {

/// Aims the main light's shadow maps at the area in front of the camera, in the direction of the
/// light that shines on characters.
class MxShadowControllerImpl final : public engine::ShadowController {
public:
    MxShadowControllerConfig config;

    void BeginCamera(const engine::Camera& camera, const MxMainLight& characterMainLight,
                     const std::optional<MxShadowCullingOverride>& cullingOverride);
    void ApplyCascade(int index, engine::ShadowSlice& slice) override;

private:
    void RebuildViewMatrix(const MxShadowControllerCascadeConfig& cascade,
                           engine::ShadowSlice& slice) const;
    void ApplyCullingOverride(engine::ShadowSlice& slice) const;
};

namespace MxValkMatrix {
/// Returns false and sets both to 0 if they can't be derived from the projection.
bool TryGetNearFarFromProjection(const engine::Matrix4x4& projection, float& near, float& far);
/// Moves the view so that the world's origin is exactly on a texel, which keeps shadows from
/// flickering.
void SnapViewToTexel(engine::Matrix4x4& view, const engine::Matrix4x4& projection, int width,
                     int height);
}  // namespace MxValkMatrix

}  // namespace render
