/*
 * Fills the prototype panels by looking up child elements by name and writing the given data into
 * them, and fades a scrim in and out. The scrim keeps its wanted state in a flag, which binding
 * applies again, and one animation handle serves both directions.
 */
#include "screens/prototype/GreyboxPanels.h"

#include "screens/prototype/GreyboxButtons.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void GreyboxScrim::Bind() { SetVisible(this, _isShown); }

void GreyboxScrim::Show() {
    _isShown = true;
    SetVisible(this, true);
    SetPicking(toolkit::Picking::Position);
    _animShowHide.Begin()->Insert(0, MarbolenTween::FadeFromTo(*this, 0, 1, 0.25f));
}

// Input passes through as soon as the fade starts, but the element stays visible until the
// callback at the end of the sequence. Hiding it at once would cut the 0.2 second fade off.
void GreyboxScrim::Hide() {
    _isShown = false;
    SetPicking(toolkit::Picking::Ignore);
    const auto hide = _animShowHide.Begin();
    hide->Insert(0, MarbolenTween::Fade(*this, 0, 0.2f, engine::Ease::InCirc));
    hide->AppendCallback([this] { SetVisible(this, false); });
}

void GreyboxModal::OnInit() {
    WriteText(*this, "header", Data()->ModalTitle);
    WriteText(*this, "modal-text", Data()->ModalText);
    SetVisible(Q("button-holder"), !Data()->ButtonLabel.empty());
    if (auto* const button = Q<GreyboxButtonSolid>()) {
        button->SetLabel(Data()->ButtonLabel);
        button->SetCallback([this] {
            // Calls a copy, so the callback may replace the stored function while it runs.
            if (const auto pressed = Data()->OnButtonPressCallback) pressed();
            OnClose();
        });
    }
}

void Modal::SetTitle(const std::string& title) { WriteText(*this, "header", title); }

void Modal::ClearContent() {
    if (Element* const content = Q("content")) content->Clear();
}

void Modal::AddContent(const toolkit::ElementPtr& row) {
    Element* const content = Q("content");
    if (!content) return;
    row->AddClass("row");
    content->Add(row);
}

void GreyboxTooltipButton::SetTooltipData(const std::string& header, const std::string& description,
                                          UIPosition position) {
    const auto data = std::make_shared<TrovTooltipData>();
    data->Title = header;
    data->Description = description;
    data->Position = position;
    UpdateTooltipData(data);
}

}  // namespace ui
