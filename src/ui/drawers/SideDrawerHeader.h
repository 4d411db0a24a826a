#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

class StandardButtonRow;

/// The header of a drawer, with the labels "Title", "Subtitle" and "Description". Labels without a
/// text are hidden. The setters take texts or text ids.
class SideDrawerHeader : public toolkit::Element {
public:
    void SetVisible(bool visible) { ui::SetVisible(this, visible); }
    void SetTitles(const std::string& title, const std::string& subtitle);
    void SetDescription(const std::string& description);
    /// Hides the header if all three texts are empty.
    void SetText(const std::string& title, const std::string& subtitle,
                 const std::string& description);
};

/// The footer of a drawer: "FooterContent" with buttons and a description, aligned to the drawer's
/// side.
class SideDrawerFooter : public toolkit::Element {
public:
    Element* Content() { return Q("FooterContent"); }
    /// Hidden until `SetButtonRowVisible` shows it.
    StandardButtonRow* ButtonRow();

    void SetVisible(bool visible) { ui::SetVisible(this, visible); }
    void SetButtonRowVisible(bool visible);
    /// Hides the description if the text is empty.
    void SetDescriptionText(const std::string& description);
    void SetSide(UIPosition side);
};

/// Shows the icons of modifiers in "modifiers-list", and the number of further ones in
/// "extra-modifiers".
class SideDrawerFooterModifiers : public toolkit::Element {
public:
    /// Hides the title if the text is empty.
    void SetTitleText(const std::string& text);
    /// Replaces the modifiers shown before.
    void SetModifiersContent(const std::vector<std::string>& icons, int extraModifiers);
};

}  // namespace ui
