#pragma once

#include "screens/fte/FTEElementsOverlay.h"
#include "screens/fte/TargetElementOverlay.h"
#include "simulation/scripts/frontend/FrontEndData.h"

/// Shows what tutorials' scripts are authored with.
namespace ui::FTEOverlayHelpers {

using OverlayPtr = std::shared_ptr<FTEElementsOverlay>;
template <class T>
using List = std::vector<T>;

/// Along a path of names with blanks between them, on all screens or in the fight's HUD.
List<toolkit::ElementPtr> Find(const std::string& names, bool isInHud = false);

/// Null while no element is there to be highlighted.
OverlayPtr BuildHighlightOverlay(const List<simulation::PresentElementHighlightNodeData>& data);
OverlayPtr BuildPointerOverlay(const List<simulation::PresentPointerStateNodeData>& data);
OverlayPtr BuildAnimatedPointerOverlay(const simulation::PresentAnimatedPointerStateNodeData& data);
OverlayPtr BuildPortraitOverlay(const simulation::PresentPortraitStateNodeData& data);
OverlayPtr BuildLabeledElementOverlay(
    const List<simulation::PresentLabeledElementStateNodeData>& data);
OverlayPtr BuildComicLabelOverlay(const List<simulation::PresentComicLabelNodeData>& data);
OverlayPtr BuildIconOverlay(const List<simulation::PresentIconStateNodeData>& data);
/// Null where there is nothing to touch.
std::shared_ptr<TargetElementOverlay> BuildInteractionOverlay(
    const List<simulation::ElementInteractionOverlayNodeData>& data,
    std::function<void()> interacted);

/// A document's instance all over the layer, which takes no touches. Null if there is none.
toolkit::ElementPtr ShowInLayer(const std::string& document);

}  // namespace ui::FTEOverlayHelpers
