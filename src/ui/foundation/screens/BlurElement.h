#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// Shows a blurred image of the main camera's view behind an overlay. Hidden until `SetBlur` turns
/// it on, and turned off when it leaves the tree.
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
