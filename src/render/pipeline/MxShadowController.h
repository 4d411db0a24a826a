#pragma once

#include "engine/graphics/ScenePass.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {

/// Aims the main light's shadow maps along the light of the characters, at what lies before the
/// camera.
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
/// False, and both 0, where the projection doesn't tell.
bool TryGetNearFarFromProjection(const engine::Matrix4x4& projection, float& near, float& far);
/// Moves the view so that the world's origin lies on a whole pixel: shadows don't flicker then.
void SnapViewToTexel(engine::Matrix4x4& view, const engine::Matrix4x4& projection, int width,
                     int height);
}  // namespace MxValkMatrix

}  // namespace render
