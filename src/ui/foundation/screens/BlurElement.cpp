#include "ui/foundation/screens/BlurElement.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

BlurElement::BlurElement() {
    InlineStyle().SetWidth(toolkit::Length::Percent(100));
    InlineStyle().SetHeight(toolkit::Length::Percent(100));
    SetBlur(false);
}

void BlurElement::SetBlur(bool on) { SetVisible(this, on); }

}  // namespace ui
