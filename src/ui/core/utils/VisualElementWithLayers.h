#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

class UIDocument;

/// Can move to another document, above or below its own, and still follows its place in the layout:
/// an empty element of its size, named after it with "-placeholder", stands there.
class VisualElementWithLayers : public VisualElementWithSubscriptions {
public:
    void MoveToNewLayer(const UIDocument& document);
    void MoveToNewLayer(toolkit::Element& root);

private:
    void ReplaceElement();
};

}  // namespace ui
