#pragma once

#include "simulation/model/Enums.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// Points at something, as an arrow or a hand, and bounces. Its part is "fte-arrow__container".
class FTEArrowPointer final : public TrovVisualElement {
public:
    void SetRotation(simulation::FERotationDirection rotation);
    void SetType(simulation::FEPointerStyle type);
    /// Shows how to drag: its document's instance goes there and comes back, again and again.
    void StartSimpleDragAnim(toolkit::Vector2 from, toolkit::Vector2 to);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;
    void AnimateIn() override;
    void Dispose() override;

private:
    simulation::FERotationDirection _rotation{};
    simulation::FEPointerStyle _type{};
    bool _isDragAnimation = false;
    Animation _bounce{*this}, _drag{*this};
};

/// A frame with a glow around an element, whose size it has unless it is given one. All its parts
/// may be missing: "fte-highlight__container", "…fill", "…frame-container", "…frame-glow",
/// "…frame-pulse" and an `FTEArrowPointer`.
class FTEHighlight final : public TrovVisualElement {
public:
    void SetShape(simulation::FEHighlightShape shape);
    void SetSize(simulation::FEHighlightSize size);
    /// The side from which the arrow points at it.
    void SetArrowPosition(simulation::FEAnchorPosition position);
    void SetShowArrow(bool show);
    void SetHighlightedElement(toolkit::ElementPtr element);
    float Delay = 0;  ///< seconds, before it comes

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;
    void AnimateSetup() override;
    void AnimateIn() override;

private:
    void Fit();
    void AmbientAnim();

    simulation::FEHighlightShape _shape = simulation::FEHighlightShape::Square;
    simulation::FEHighlightSize _size{};
    simulation::FEAnchorPosition _arrowPosition{};
    bool _showArrow = false;
    toolkit::ElementPtr _element;
    base::Subscription _resized;
    Animation _anim{*this};
};

}  // namespace ui
