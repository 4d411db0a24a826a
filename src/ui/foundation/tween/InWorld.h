#pragma once

#include "toolkit/core/Element.h"

namespace engine {
class Camera;
}

namespace ui {

/// Elements over a place in the world, as large as something there would look.
namespace InWorld {

inline int HealthBarPips = 8, ArmourBarPips = 6, HealthPerPip = 10, ArmourPerPip = 1;
inline bool BarsShowMaxPips = false;
/// The size in the world that an element's width stands for.
inline float UIPixelsToWorldSize = 1.4f;

/// Nothing without a main camera.
void MoveAndScaleToWorldPosition(toolkit::Element& element, toolkit::Vector3 world, float ratio,
                                 bool applyScaleToY);
/// The place in the panel, first with the size of `ratio` in the world, then with the element's.
std::pair<toolkit::Rect, toolkit::Rect> CameraTransformWorldToPanelRect(
    const toolkit::Element& element, toolkit::Vector3 world, float ratio,
    const engine::Camera& camera);

}  // namespace InWorld
}  // namespace ui
