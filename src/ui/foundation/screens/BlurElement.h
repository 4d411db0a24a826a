#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Veils what lies behind an overlay, in the looks that the style sheet gives it. Hidden until it
/// is switched on, and again when it leaves the tree.
class BlurElement : public VisualElementWithSubscriptions {
public:
    BlurElement();
    void SetBlur(bool on);

protected:
    void OnDestroy() override { SetBlur(false); }
};

}  // namespace ui
