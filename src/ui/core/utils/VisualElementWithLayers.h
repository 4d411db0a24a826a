#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

class UIDocument;

/// An element that can move to another document, above or below its own, and still follows its
/// original place in the layout. An empty element of the same size takes its place there, with its
/// name and "-placeholder".
class VisualElementWithLayers : public VisualElementWithSubscriptions {
public:
    void MoveToNewLayer(const UIDocument& document);
    void MoveToNewLayer(toolkit::Element& root);

private:
    void ReplaceElement();
};

}  // namespace ui
