/*
 * Replaces the engine's view of the first two shadow cascades with one that follows the character
 * light and the camera. `BeginCamera` must run first for each camera, as it fills the `config`
 * that `ApplyCascade` reads for each slice. A culling override, if there is one, then replaces the
 * sphere that selects the casters.
 */
#include "render/pipeline/MxShadowController.h"

#include <cmath>

#include "engine/core/Node.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxRendererWorldContext.h"

namespace render {

using engine::Quaternion, engine::ShadowSlice;

namespace {

/// Makes a single sphere decide which objects cast shadows.
void CullBySphere(ShadowSlice::Split& split, Vector3 center, float radius) {
    split.NearPlane = 0;
    split.PlaneCount = 0;
    split.CullingMatrix = Matrix4x4::Scale({0, 0, 0});
    split.Sphere = {center.x, center.y, center.z, radius};
    split.BlendCullingFactor = 0;
}

}  // namespace

void MxShadowControllerImpl::BeginCamera(
    const engine::Camera& camera, const MxMainLight& characterMainLight,
    const std::optional<MxShadowCullingOverride>& cullingOverride) {
    MxShadowControllerConfig& shared = MxRenderingConfig::Instance.shadowControllerConfig;
    if (shared.enableRenderingOverrides) {
        // While overrides are on, the shared settings drive the shadows. Otherwise the computed
        // values are copied there, so that switching overrides on starts from the latest ones.
        config = shared;
    } else {
        config.cameraPos = camera.SceneNode().Position();
        config.cameraDir = camera.SceneNode().Forward();
        config.cascade0 = config.cascade1 = {.enabled = true, .mainLight = characterMainLight};
        shared = config;
        // `config` may still hold true from a time when overrides were on, and the copy above
        // would switch them on again.
        shared.enableRenderingOverrides = false;
    }
    config.cullingOverride = cullingOverride;
}

void MxShadowControllerImpl::ApplyCascade(int index, ShadowSlice& slice) {
    ++MxRendererWorldContext::ShadowCascadeAskedCount;
    if (index == 0) RebuildViewMatrix(config.cascade0, slice);
    if (index == 1) RebuildViewMatrix(config.cascade1, slice);
    // Comes last because rebuilding also sets the culling sphere. Slices other than 0 and 1 keep
    // the engine's view but still get the override.
    ApplyCullingOverride(slice);
}

void MxShadowControllerImpl::RebuildViewMatrix(const MxShadowControllerCascadeConfig& cascade,
                                               ShadowSlice& slice) const {
    if (!cascade.enabled) return;
    const float radius = slice.SplitData.Sphere.w;
    float near = 0, far = 0;
    MxValkMatrix::TryGetNearFarFromProjection(slice.Projection, near, far);
    // With a radius of 10, the focus lies 7 units in front of the camera.
    const Vector3 focus = config.cameraPos + config.cameraDir * (0.7f * radius);
    const Quaternion turn =
        Quaternion::FromToRotation(cascade.mainLight.Direction(), Vector3::Forward);
    // Place the focus on the view's axis, halfway between the near and far planes.
    Matrix4x4 view = Matrix4x4::Scale({1, 1, -1}) * Matrix4x4::Translate({0, 0, (near + far) / 2}) *
                     Matrix4x4::TRS({}, turn, Vector3::One) * Matrix4x4::Translate(-focus);
    MxValkMatrix::SnapViewToTexel(view, slice.Projection, slice.Resolution, slice.Resolution);
    // Swaps the old view inside the combined transform for the new one, so it must run before
    // `slice.View` is overwritten.
    slice.ShadowTransform = slice.ShadowTransform * slice.View.Inverse() * view;
    slice.View = view;
    CullBySphere(slice.SplitData, focus, radius);
}

void MxShadowControllerImpl::ApplyCullingOverride(ShadowSlice& slice) const {
    if (!config.cullingOverride) return;
    ++MxRendererWorldContext::ShadowCullingOverrideAppliedCount;
    CullBySphere(slice.SplitData, config.cullingOverride->Center, config.cullingOverride->Radius);
}

bool MxValkMatrix::TryGetNearFarFromProjection(const Matrix4x4& p, float& near, float& far) {
    near = far = 0;
    if (std::min(std::abs(p(2, 2) + p(3, 2)), std::abs(p(2, 2) - p(3, 2))) < 1e-6f) return false;
    // Works for perspective and orthographic matrices. With p(2,2) = −0.2, p(2,3) = −1.2, p(3,2) =
    // 0 and p(3,3) = 1, near is −0.2 / −0.2 = 1 and far is −2.2 / −0.2 = 11. A reversed depth
    // range gives them in the opposite order, hence the swap.
    near = (p(3, 3) + p(2, 3)) / (p(2, 2) + p(3, 2));
    far = -(p(3, 3) - p(2, 3)) / (p(2, 2) - p(3, 2));
    if (far < near) std::swap(near, far);
    return true;
}

void MxValkMatrix::SnapViewToTexel(Matrix4x4& view, const Matrix4x4& projection, int width,
                                   int height) {
    const auto shift = [](float origin, float scale, int pixels) {
        // Clip space is 2 wide, so a scale of 0.1 and 1000 pixels make a texel 0.02 units. An
        // origin at 0.037 is 1.85 texels and moves by 0.003 to 0.04. Moving in whole texels keeps
        // shadow edges from shimmering as the camera moves.
        const float texel = 2 / (scale * static_cast<float>(pixels));
        return std::nearbyint(origin / texel) * texel - origin;  // rounds halves to even
    };
    view = Matrix4x4::Translate({shift(view(0, 3), projection(0, 0), width),
                                 shift(view(1, 3), projection(1, 1), height), 0}) *
           view;
}

}  // namespace render
