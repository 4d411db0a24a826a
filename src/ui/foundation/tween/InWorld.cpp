#include "ui/foundation/tween/InWorld.h"

#include "engine/graphics/Camera.h"
#include "toolkit/core/Panel.h"

using toolkit::Rect;
using toolkit::Vector2;
using toolkit::Vector3;

namespace ui::InWorld {

std::pair<Rect, Rect> CameraTransformWorldToPanelRect(const toolkit::Element& element,
                                                      Vector3 world, float ratio,
                                                      const engine::Camera& camera) {
    const toolkit::Panel& panel = *element.GetPanel();
    const auto inPanel = [&](Vector3 at) {
        return panel.ViewportToPanel(Vector2(camera.WorldToViewport(at)));
    };
    const Vector2 at = inPanel(world);
    const Vector2 size = inPanel(world + camera.View().MultiplyVector({ratio, -1, 0})) - at;
    const Rect& layout = element.Layout();
    return {{at.x, at.y, size.x, size.y}, {at.x, at.y, layout.width, layout.height}};
}

void MoveAndScaleToWorldPosition(toolkit::Element& element, Vector3 world, float ratio,
                                 bool applyScaleToY) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !element.GetPanel()) return;
    const auto [seen, own] = CameraTransformWorldToPanelRect(element, world, ratio, *camera);
    const bool isPlaced = own.width > 0 && own.height > 0;
    const float scale = isPlaced ? seen.width / own.width : 0.00001f;
    const float width = isPlaced ? own.width : 0, height = isPlaced ? own.height : 0;
    const float y = applyScaleToY ? own.y - seen.height / 2 - height * scale : own.y - height / 2;
    element.SetTransformPosition({own.x - width / 2, y, 0});
    element.SetTransformScale({scale, scale, 1});
}

}  // namespace ui::InWorld
