#pragma once

#include "ui/core/store/UIPosition.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

class StandardButtonRow;

/// What a drawer is about: the labels "Title", "Subtitle" and "Description". Those without a text
/// aren't shown. Each takes a text or its id.
class SideDrawerHeader : public toolkit::Element {
public:
    void SetVisible(bool visible) { ui::SetVisible(this, visible); }
    void SetTitles(const std::string& title, const std::string& subtitle);
    void SetDescription(const std::string& description);
    /// Without any of them the header isn't shown.
    void SetText(const std::string& title, const std::string& subtitle,
                 const std::string& description);
};

/// A drawer's buttons and a line about them, in "FooterContent", from the drawer's edge on.
class SideDrawerFooter : public toolkit::Element {
public:
    Element* Content() { return Q("FooterContent"); }
    /// Not shown until it is asked for.
    StandardButtonRow* ButtonRow();

    void SetVisible(bool visible) { ui::SetVisible(this, visible); }
    void SetButtonRowVisible(bool visible);
    /// Without a text it isn't shown.
    void SetDescriptionText(const std::string& description);
    void SetSide(UIPosition side);
};

/// Icons of modifiers in "modifiers-list", and in "extra-modifiers" how many more there are.
class SideDrawerFooterModifiers : public toolkit::Element {
public:
    /// Without a text it isn't shown.
    void SetTitleText(const std::string& text);
    /// In the place of earlier ones.
    void SetModifiersContent(const std::vector<std::string>& icons, int extraModifiers);
};

}  // namespace ui
