#pragma once

#include "simulation/model/Enums.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A bouncing arrow or hand that points at an element. Its document contains
/// "fte-arrow__container".
class FTEArrowPointer final : public TrovVisualElement {
public:
    void SetRotation(simulation::FERotationDirection rotation);
    void SetType(simulation::FEPointerStyle type);
    /// Shows how to drag: moves the parent, which is the document's instance, from `from` to `to`
    /// and back in an endless loop.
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

/// A glowing frame around an element. It has the element's size unless a size is set. Its document
/// may contain "fte-highlight__container", "…fill", "…frame-container", "…frame-glow",
/// "…frame-pulse" and an `FTEArrowPointer`, all of them optional.
class FTEHighlight final : public TrovVisualElement {
public:
    void SetShape(simulation::FEHighlightShape shape);
    void SetSize(simulation::FEHighlightSize size);
    /// Sets the side of the element from which the arrow points at it.
    void SetArrowPosition(simulation::FEAnchorPosition position);
    void SetShowArrow(bool show);
    void SetHighlightedElement(toolkit::ElementPtr element);
    float Delay = 0;  ///< seconds until the highlight appears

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
    toolkit::ItemPtr _fitting;
    Animation _anim{*this};
};

}  // namespace ui
