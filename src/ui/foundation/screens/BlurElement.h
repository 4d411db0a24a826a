#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Shows the main camera's picture behind an overlay, blurred. Hidden until it is switched on, and
/// again when it leaves the tree.
class BlurElement : public VisualElementWithSubscriptions {
public:
    BlurElement();
    void SetBlur(bool on);

    void Draw(toolkit::DrawContext& context) override;

protected:
    void OnDestroy() override { SetBlur(false); }

private:
    toolkit::ImagePtr _picture;
};

}  // namespace ui
