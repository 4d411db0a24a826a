/*
 * Implements two text elements whose sizes can be set by code or by document attributes. The first
 * passes them on to a single label that it creates itself. The second remembers its sizes and
 * writes them as inline styles to the labels of its document; a size set before these labels exist
 * is applied by the next Bind.
 */
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

using toolkit::Length;

LineHeightLabel::LineHeightLabel() {
    _label->AddClass("line-height-label");
    _label->SetPicking(toolkit::Picking::Ignore);
    Add(_label);
    SetLineHeight(18);
}

void LineHeightLabel::SetLineHeight(int height) {
    _label->InlineStyle().SetLineHeight(Length(static_cast<float>(height)));
}

void LineHeightLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("line-height", &LineHeightLabel::SetLineHeight);
    attributes.Add("text", &LineHeightLabel::SetText);
}

void OutlinedLabel::SetLineHeight(int height) {
    _lineHeight = height;
    UpdateLabels();
}

void OutlinedLabel::SetFontSize(int size) {
    _fontSize = size;
    UpdateLabels();
}

void OutlinedLabel::SetOutlineWidth(int width) {
    _outlineWidth = width;
    UpdateLabels();
}

void OutlinedLabel::SetText(const std::string& text) {
    // Existing data is changed in place, so whoever shares it sees the new text as well. Only an
    // element without data gets a new object.
    if (auto* const data = DataSourceOfType()) {
        data->SetLabelText(text);
        return;
    }
    const auto data = std::make_shared<OutlinedLabelData>();
    data->SetLabelText(text);
    SetDataSource(data);
}

void OutlinedLabel::UpdateLabels() {
    for (auto* const label : All<toolkit::Label>({}, "outlined-label")) {
        toolkit::Style& style = label->InlineStyle();
        // A size that was never set is skipped rather than written as 0, which would override the
        // style sheet.
        if (_lineHeight) style.SetLineHeight(Length(static_cast<float>(*_lineHeight)));
        if (_fontSize) style.SetFontSize(static_cast<float>(*_fontSize));
        // The front label is left out, so only the labels behind it get the outline width.
        if (_outlineWidth && !label->HasClass("outlined-label__label")) {
            style.SetOutlineWidth(static_cast<float>(*_outlineWidth));
        }
    }
}

void OutlinedLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithEditorConfigSwitch::DeclareAttributes(attributes);
    attributes.Add("line-height", &OutlinedLabel::SetLineHeight);
    attributes.Add("font-size", &OutlinedLabel::SetFontSize);
    attributes.Add("outline-width", &OutlinedLabel::SetOutlineWidth);
}

}  // namespace ui
