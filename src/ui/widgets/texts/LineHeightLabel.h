#pragma once

#include "toolkit/controls/Label.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A text with a fixed line height, whatever its lines contain.
class LineHeightLabel final : public TrovVisualElement {
public:
    LineHeightLabel();

    void SetLineHeight(int height);
    const std::string& Text() const { return _label->Text(); }
    void SetText(const std::string& text) { _label->SetText(text); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    const std::shared_ptr<toolkit::Label> _label = std::make_shared<toolkit::Label>();
};

class OutlinedLabelData : public VisualElementData {
    UI_PROP(std::string, LabelText)
};

/// Shows the text of its data in all labels of its document with the class "outlined-label". The
/// one that also has the class "outlined-label__label" is the text itself, in front of its outline.
/// Sizes that are set neither by the document nor by code come from the style sheets.
class OutlinedLabel final : public VisualElementWithEditorConfigSwitch<OutlinedLabelData> {
public:
    void SetLineHeight(int height);
    void SetFontSize(int size);
    void SetOutlineWidth(int width);
    void SetText(const std::string& text);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override { UpdateLabels(); }

private:
    void UpdateLabels();

    std::optional<int> _lineHeight, _fontSize, _outlineWidth;
};

}  // namespace ui
