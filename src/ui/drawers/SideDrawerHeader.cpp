/*
 * Fills the header and footer of a drawer by writing texts into labels found by name and by
 * switching the visibility of parts. The header's setters pass their arguments through `TextOf`,
 * while the footer's write them as given. No text or element is stored here: each call looks up
 * its elements again.
 */
#include "ui/drawers/SideDrawerHeader.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

namespace {

// The argument is both the key of the lookup and the source of its English text, so callers
// needn't say whether they pass a text or an id.
std::string TextOf(const std::string& textOrId) {
    return StringsBase::GetString(textOrId, EnglishText(textOrId));
}

}  // namespace

void SideDrawerHeader::SetTitles(const std::string& title, const std::string& subtitle) {
    ShowText(*this, "Title", TextOf(title));
    ShowText(*this, "Subtitle", TextOf(subtitle));
}

void SideDrawerHeader::SetDescription(const std::string& description) {
    ShowText(*this, "Description", TextOf(description));
}

void SideDrawerHeader::SetText(const std::string& title, const std::string& subtitle,
                               const std::string& description) {
    // Judged by the raw arguments, before any lookup. `SetTitles` and `SetDescription` don't
    // change the header's own visibility, so calling them alone doesn't bring back a hidden
    // header.
    SetVisible(!(title.empty() && subtitle.empty() && description.empty()));
    SetTitles(title, subtitle);
    SetDescription(description);
}

StandardButtonRow* SideDrawerFooter::ButtonRow() { return Q<StandardButtonRow>(); }

void SideDrawerFooter::SetButtonRowVisible(bool visible) { ui::SetVisible(ButtonRow(), visible); }

void SideDrawerFooter::SetDescriptionText(const std::string& description) {
    ShowText(*this, "footer-description", description);
}

void SideDrawerFooter::SetSide(UIPosition side) {
    if (Element* const content = Content()) {
        content->EnableClass("footer-right", side == UIPosition::Right);
        // Any side but the right counts as left, so exactly one of the two classes is set.
        content->EnableClass("footer-left", side != UIPosition::Right);
    }
}

void SideDrawerFooterModifiers::SetTitleText(const std::string& text) {
    ShowText(*this, "modifiers-title", text);
}

void SideDrawerFooterModifiers::SetModifiersContent(const std::vector<std::string>& icons,
                                                    int extraModifiers) {
    Element* const content = Q("modifiers-list");
    if (!content) return;
    // Only images are removed; other children stay and end up behind the new icons, which are
    // inserted from index 0.
    for (TrovImage* const old : content->All<TrovImage>()) old->RemoveFromHierarchy();
    int at = 0;
    for (const std::string& icon : icons) {
        // An empty key doesn't advance `at`: "a", "", "b" puts "a" at 0 and "b" at 1.
        if (icon.empty()) continue;
        const auto image = std::make_shared<TrovImage>();
        image->SetName("iconModifier");
        image->AddClass("icon");
        image->SetImage(icon);
        content->Insert(at++, image);
    }
    ui::SetVisible(Q("extra-modifiers"), extraModifiers > 0);
    // Written even when the count is 0 and "extra-modifiers" is hidden; 3 gives "+3".
    WriteText(*this, "overflow-label", "+" + std::to_string(extraModifiers));
}

}  // namespace ui
