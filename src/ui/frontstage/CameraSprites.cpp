/*
 * Fits sprites to a camera's view: one kind fills the view, the other lies along its top or bottom
 * edge. Enabled sprites register in a shared list, and `PlaceAll` places each of them anew from
 * the camera's current position, so it has to run again after the camera or a setting such as
 * `HidePercent` changes.
 */
#include "ui/frontstage/CameraSprites.h"

#include "engine/core/Node.h"
#include "ui/frontstage/BackgroundAnimator.h"

namespace ui {

using engine::Camera, engine::Vector2, engine::Vector3;

namespace {

// A sprite's own camera comes first, then the animator's, then the main camera.
Camera* CameraOf(const engine::Ref<Camera>& own) {
    if (own) return own.Get();
    const auto* const animator = BackgroundAnimator::Instance();
    return animator && animator->TargetCamera ? animator->TargetCamera.Get() : Camera::Main();
}

// Returns zero if there is no sprite.
Vector2 SizeOf(const engine::Component& beside) {
    const auto* const shown = beside.SceneNode().GetComponent<engine::SpriteRenderer>();
    return shown && shown->Sprite ? shown->Sprite->Size() : Vector2();
}

std::vector<CameraSprite*>& Sprites() {
    static std::vector<CameraSprite*> sprites;
    return sprites;
}

}  // namespace

void CameraSprite::OnEnable() { Sprites().push_back(this); }
void CameraSprite::OnDisable() { std::erase(Sprites(), this); }

void CameraSprite::PlaceAll() {
    // `Place` must not enable or disable such sprites, as that would change the list during the
    // loop.
    for (CameraSprite* const sprite : Sprites()) sprite->Place();
}

void FullScreenBgSprite::Place() {
    const Camera* const camera = CameraOf(Cam);
    const Vector2 size = SizeOf(*this);
    if (!camera || size.x <= 0 || size.y <= 0) return;
    const engine::Node& view = camera->SceneNode();
    engine::Node& node = SceneNode();
    node.SetPosition(view.Position() + view.Forward() * Depth);
    node.SetRotation(view.Rotation());
    // The visible height at that depth: a field of view of 60 degrees and a depth of 10 give about
    // 11.5. The lower bound keeps the scale above zero.
    const float high = 2 * std::tan(camera->FieldOfView * engine::DegToRad / 2) *
                       std::max(std::abs(Depth), 0.001f);
    // The larger ratio covers the view in both directions and lets the rest stick out: a 4 by 4
    // sprite in a 16 by 9 view is scaled by 4, not 2.25.
    const float scale =
        (1 + BleedPercent) * std::max(high * camera->Aspect() / size.x, high / size.y);
    node.SetLocalScale({scale, scale, 1});
}

// Switches only the renderer, so a hidden bar is still placed.
void WorldEdgeAnchor::SetVisible(bool visible) {
    if (auto* const shown = SceneNode().GetComponent<engine::SpriteRenderer>()) {
        shown->SetEnabled(visible);
    }
}

void WorldEdgeAnchor::Place() {
    const Camera* const camera = CameraOf(Cam);
    const Vector2 size = SizeOf(*this);
    if (!camera || size.x <= 0) return;
    const auto at = [&](float x, float y) { return camera->ViewportToWorld({x, y, Depth}); };
    const float scale = Distance(at(0, 0), at(1, 0)) / size.x * (1 + BleedPercent);
    const float high = size.y * scale;
    const bool isTop = Edge == ViewEdge::Top;
    const engine::Node& view = camera->SceneNode();
    const Vector3 inwards = isTop ? -view.Up() : view.Up();
    engine::Node& node = SceneNode();
    // The position is the sprite's center. With a height of 2, a `HidePercent` of 0 puts it 1
    // inside the edge, so the bar is flush; 1 puts it 1 outside, just out of view.
    node.SetPosition(at(0.5f, isTop ? 1 : 0) + inwards * (high / 2 - high * HidePercent));
    node.SetRotation(view.Rotation());
    node.SetLocalScale({scale, scale, 1});
}

}  // namespace ui
