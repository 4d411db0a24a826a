/*
 * Finds and orders the active cameras and converts points between world space, the viewport and
 * pixels. The size in pixels gives the aspect, which shapes the projection; projection and view
 * together give the culling matrix. An override replaces its own step and thereby affects what is
 * computed from it. The matrices are computed on each call, so callers that need one often should
 * keep it.
 */
#include "engine/graphics/Camera.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/device/Device.h"

namespace engine {

Camera* Camera::Main() {
    for (Camera* camera : ActiveComponents()) {
        if (camera->SceneNode().Tag == "MainCamera") return camera;
    }
    // Also finds a camera that is enabled but not among the active components.
    const Node* node = World::Current().FindWithTag("MainCamera");
    Camera* waking = node ? node->GetComponent<Camera>() : nullptr;
    return waking && waking->Enabled() ? waking : nullptr;
}

const std::vector<Camera*>& Camera::All() {
    auto& cameras = Active();
    const auto isBefore = [](const Camera* a, const Camera* b) { return a->Depth < b->Depth; };
    // Insertion sort, because there are few cameras and they are nearly always in order. Cameras
    // with equal depths stay in the order in which they were enabled.
    for (auto next = cameras.begin(); next != cameras.end(); ++next) {
        // With depths 0, 2, 1, the last one moves before the first greater depth, which gives 0,
        // 1, 2. `upper_bound` puts it after equal depths, which keeps their order.
        std::rotate(std::upper_bound(cameras.begin(), next, *next, isBefore), next, next + 1);
    }
    return cameras;
}

int Camera::PixelWidth() const {
    const int width = Target ? Target->Width() : Device::Current().ScreenWidth;
    return static_cast<int>(static_cast<float>(width) * Viewport.width);
}

int Camera::PixelHeight() const {
    const int height = Target ? Target->Height() : Device::Current().ScreenHeight;
    return static_cast<int>(static_cast<float>(height) * Viewport.height);
}

float Camera::Aspect() const {
    return AspectOverride.value_or(static_cast<float>(PixelWidth()) /
                                   static_cast<float>(std::max(1, PixelHeight())));
}

Matrix4x4 Camera::View() const {
    if (ViewOverride) return *ViewOverride;
    // The camera looks along its node's positive z axis, but view space has negative z ahead,
    // hence the flip below.
    const Node& node = SceneNode();
    // A camera ignores its node's scale.
    return Matrix4x4::Scale({1, 1, -1}) *
           Matrix4x4::TRS(node.Position(), node.Rotation(), Vector3::One).Inverse();
}

Matrix4x4 Camera::Projection() const {
    if (ProjectionOverride) return *ProjectionOverride;
    if (!Orthographic) return Matrix4x4::Perspective(FieldOfView, Aspect(), NearClip, FarClip);
    // `OrthographicSize` is half the height: 5 with an aspect of 2 shows 20 by 10 units.
    const float width = OrthographicSize * Aspect();
    return Matrix4x4::Ortho(-width, width, -OrthographicSize, OrthographicSize, NearClip, FarClip);
}

Matrix4x4 Camera::Culling() const { return CullingOverride.value_or(Projection() * View()); }

Vector3 Camera::WorldToViewport(Vector3 world) const {
    const Vector3 view = View().MultiplyPoint3x4(world);
    const Vector3 clip = Projection().MultiplyPoint(view);
    // Maps -1 to 1 onto 0 to 1, so that 0.5 becomes 0.75; z is the distance in front of the
    // camera.
    return {(clip.x + 1) / 2, (clip.y + 1) / 2, -view.z};
}

Vector3 Camera::ViewportToWorld(Vector3 viewport) const {
    const Matrix4x4 projection = Projection();
    // Projects a point straight ahead at the wanted distance to learn its depth in clip space,
    // which the inverse projection needs.
    const Vector4 depth = projection * Vector4{0, 0, -viewport.z, 1};
    const Vector3 view = projection.Inverse().MultiplyPoint(
        {viewport.x * 2 - 1, viewport.y * 2 - 1, depth.z / depth.w});
    return View().Inverse().MultiplyPoint3x4(view);
}

Vector3 Camera::ToPixels(Vector3 v) const {
    const auto width = static_cast<float>(PixelWidth());
    const auto height = static_cast<float>(PixelHeight());
    // The offset is divided by the viewport's size because `width` already contains that factor.
    // With x and width of 0.5 on 1280 pixels, v.x = 0 gives (0 + 1) * 640 = 640.
    return {(v.x + Viewport.x / Viewport.width) * width,
            (v.y + Viewport.y / Viewport.height) * height, v.z};
}

Vector3 Camera::FromPixels(Vector3 s) const {
    const auto width = static_cast<float>(PixelWidth());
    const auto height = static_cast<float>(PixelHeight());
    return {s.x / width - Viewport.x / Viewport.width, s.y / height - Viewport.y / Viewport.height,
            s.z};
}

}  // namespace engine
