/*
 * Gives the debug layer's panels their name, their lines of text and a scheduled task that
 * refreshes them while they can be seen.
 */
#include "devtools/debuglayer/DebugLayerPanel.h"

#include "toolkit/controls/Label.h"

namespace devtools {

namespace {

bool IsShown(const toolkit::Element* element) {
    for (; element; element = element->Parent()) {
        if (element->ResolvedStyle().Display == toolkit::Display::None) return false;
    }
    return true;
}

}  // namespace

DebugLayerPanel::DebugLayerPanel(std::string title, Heading heading)
    : DebugPanel(std::move(title), heading) {
    SetName(Title);
    Schedule([this](auto) {
        // Starts at the parent, so that a panel that has hidden itself is still refreshed and can
        // reappear.
        if (IsOpen() && IsShown(Parent())) Refresh();
    })->Every(0);
}

toolkit::Label& DebugLayerPanel::AddText(const std::string& text, toolkit::Atom className) {
    const auto label = std::make_shared<toolkit::Label>(text);
    if (!className.Empty()) label->AddClass(className);
    Container().Add(label);
    return *label;
}

}  // namespace devtools
