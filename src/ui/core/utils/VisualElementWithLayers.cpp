/*
 * Moves an element under another parent and leaves a placeholder in its old one, whose layout
 * events keep the element's position up to date.
 */
#include "ui/core/utils/VisualElementWithLayers.h"

#include "ui/foundation/UIDocument.h"

namespace ui {

void VisualElementWithLayers::MoveToNewLayer(const UIDocument& document) {
    MoveToNewLayer(*document.Root());
}

void VisualElementWithLayers::MoveToNewLayer(toolkit::Element& root) {
    // Leaving the old parent may drop the last other reference to this element, so `hold` keeps it
    // alive until the new parent has it.
    const auto hold = shared_from_this();
    ReplaceElement();
    root.Add(hold);
    InlineStyle().SetPosition(toolkit::Position::Absolute);
}

void VisualElementWithLayers::ReplaceElement() {
    const auto placeholder = std::make_shared<toolkit::Element>();
    placeholder->SetName(Name() + "-placeholder");
    // Only the inline size is copied. A size that comes from a style sheet doesn't reach the
    // placeholder.
    placeholder->InlineStyle().SetWidth(InlineStyle().Width());
    placeholder->InlineStyle().SetHeight(InlineStyle().Height());
    // The placeholder can outlive the element, hence the weak pointer.
    placeholder
        ->On<toolkit::GeometryEvent>(
            [weak = weak_from_this(), place = placeholder.get()](toolkit::GeometryEvent&) {
                const auto element = weak.lock();
                if (!element) return;
                const toolkit::Rect bound = place->WorldBound();
                element->InlineStyle().SetLeft(bound.x);
                element->InlineStyle().SetTop(bound.y);
            })
        .Keep();
    toolkit::Element& parent = *Parent();
    // The index has to be read before the removal. The element must have a parent at this point.
    const int index = parent.IndexOf(*this);
    RemoveFromHierarchy();
    parent.Insert(index, placeholder);
}

}  // namespace ui
