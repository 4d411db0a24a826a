/*
 * Writes a caption and its position straight to the label's inline style, storing nothing, so
 * calls without a label have no effect.
 */
#include "ui/widgets/texts/ComicLabel.h"

#include "base/Text.h"
#include "toolkit/controls/Label.h"

namespace ui {

using toolkit::Length;

void ComicLabel::SetText(const std::string& text) {
    auto* const label = Q<toolkit::Label>("label");
    if (!label) return;
    label->SetText(text);
    // Characters are counted: 59 still get a width of 180, and 60 get 208.
    label->InlineStyle().SetMaxWidth(Length(base::CountCharacters(text) < 60 ? 180 : 208));
}

void ComicLabel::SetOffset(float x, float y) {
    auto* const label = Q("label");
    if (!label) return;
    label->InlineStyle().SetLeft(Length(x));
    label->InlineStyle().SetTop(Length(y));
}

}  // namespace ui
