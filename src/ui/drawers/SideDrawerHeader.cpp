#include "ui/drawers/SideDrawerHeader.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/Text.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

namespace {

void Write(toolkit::Label* label, const std::string& text) {
    if (label) label->SetText(text);
    SetVisible(label, !text.empty());
}

std::string TextOf(const std::string& textOrId) {
    return StringsBase::GetString(textOrId, EnglishText(textOrId));
}

}  // namespace

void SideDrawerHeader::SetTitles(const std::string& title, const std::string& subtitle) {
    Write(Q<toolkit::Label>("Title"), TextOf(title));
    Write(Q<toolkit::Label>("Subtitle"), TextOf(subtitle));
}

void SideDrawerHeader::SetDescription(const std::string& description) {
    Write(Q<toolkit::Label>("Description"), TextOf(description));
}

void SideDrawerHeader::SetText(const std::string& title, const std::string& subtitle,
                               const std::string& description) {
    SetVisible(!(title.empty() && subtitle.empty() && description.empty()));
    SetTitles(title, subtitle);
    SetDescription(description);
}

StandardButtonRow* SideDrawerFooter::ButtonRow() { return Q<StandardButtonRow>(); }

void SideDrawerFooter::SetButtonRowVisible(bool visible) { ui::SetVisible(ButtonRow(), visible); }

void SideDrawerFooter::SetDescriptionText(const std::string& description) {
    Write(Q<toolkit::Label>("footer-description"), description);
}

void SideDrawerFooter::SetSide(UIPosition side) {
    if (Element* const content = Content()) {
        content->EnableClass("footer-right", side == UIPosition::Right);
        content->EnableClass("footer-left", side != UIPosition::Right);
    }
}

void SideDrawerFooterModifiers::SetTitleText(const std::string& text) {
    Write(Q<toolkit::Label>("modifiers-title"), text);
}

void SideDrawerFooterModifiers::SetModifiersContent(const std::vector<std::string>& icons,
                                                    int extraModifiers) {
    Element* const content = Q("modifiers-list");
    if (!content) return;
    for (TrovImage* const old : content->All<TrovImage>()) old->RemoveFromHierarchy();
    int at = 0;
    for (const std::string& icon : icons) {
        if (icon.empty()) continue;
        const auto image = std::make_shared<TrovImage>();
        image->SetName("iconModifier");
        image->AddClass("icon");
        image->SetImage(icon);
        content->Insert(at++, image);
    }
    ui::SetVisible(Q("extra-modifiers"), extraModifiers > 0);
    if (auto* const label = Q<toolkit::Label>("overflow-label")) {
        label->SetText("+" + std::to_string(extraModifiers));
    }
}

}  // namespace ui
