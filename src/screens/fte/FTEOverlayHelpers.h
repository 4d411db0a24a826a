#pragma once

#include "screens/fte/FTEElementsOverlay.h"
#include "screens/fte/TargetElementOverlay.h"
#include "simulation/scripts/frontend/FrontEndData.h"

/// Creates the overlays that tutorial scripts define.
namespace ui::FTEOverlayHelpers {

using OverlayPtr = std::shared_ptr<FTEElementsOverlay>;
template <class T>
using List = std::vector<T>;

/// Finds the elements that match a path of names separated by spaces, on all screens or in the
/// fight's HUD.
List<toolkit::ElementPtr> Find(const std::string& names, bool isInHud = false);

/// Returns null if there is no element to highlight.
OverlayPtr BuildHighlightOverlay(const List<simulation::PresentElementHighlightNodeData>& data);
OverlayPtr BuildPointerOverlay(const List<simulation::PresentPointerStateNodeData>& data);
OverlayPtr BuildAnimatedPointerOverlay(const simulation::PresentAnimatedPointerStateNodeData& data);
OverlayPtr BuildPortraitOverlay(const simulation::PresentPortraitStateNodeData& data);
OverlayPtr BuildLabeledElementOverlay(
    const List<simulation::PresentLabeledElementStateNodeData>& data);
OverlayPtr BuildComicLabelOverlay(const List<simulation::PresentComicLabelNodeData>& data);
OverlayPtr BuildIconOverlay(const List<simulation::PresentIconStateNodeData>& data);
/// Returns null if there is no element to interact with.
std::shared_ptr<TargetElementOverlay> BuildInteractionOverlay(
    const List<simulation::ElementInteractionOverlayNodeData>& data,
    std::function<void()> interacted);

/// Shows a document across the whole layer, without taking touches. Returns null if there is no
/// such document or no layer.
toolkit::ElementPtr ShowInLayer(const std::string& document);

}  // namespace ui::FTEOverlayHelpers
