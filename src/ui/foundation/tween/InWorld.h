#pragma once

#include "toolkit/core/Element.h"

namespace engine {
class Camera;
}

namespace ui {

/// Places elements at points in the 3D world, and scales them like objects there.
namespace InWorld {

inline int HealthBarPips = 8, ArmourBarPips = 6, HealthPerPip = 10, ArmourPerPip = 1;
inline bool BarsShowMaxPips = false;
/// The size in the world that corresponds to the element's width.
inline float UIPixelsToWorldSize = 1;

/// Does nothing without a main camera.
void MoveAndScaleToWorldPosition(toolkit::Element& element, toolkit::Vector3 world, float ratio,
                                 bool applyScaleToY);
/// Returns two rectangles in the panel at the position of `world`: one with the size of `ratio` in
/// the world, the other with the size of the element.
std::pair<toolkit::Rect, toolkit::Rect> CameraTransformWorldToPanelRect(
    const toolkit::Element& element, toolkit::Vector3 world, float ratio,
    const engine::Camera& camera);

}  // namespace InWorld
}  // namespace ui
