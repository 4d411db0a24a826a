/*
 * Shows a layout document in a panel for as long as the component is enabled. Each `OnEnable`
 * creates a new tree of elements and `OnDisable` drops it, so changes to the elements don't
 * survive.
 */
#include "ui/foundation/UIDocument.h"

#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

toolkit::Panel& UIDocument::Panel() const {
    return UserInterface::Current().PanelOf(PanelSettings);
}

void UIDocument::OnEnable() {
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(Layout);
    if (!layout) {
        engine::Log::Error(Name() + ": there is no layout document \"" + Layout + "\"");
        return;
    }
    _root = layout->Instantiate();
    AbsoluteFill(*_root);
    Panel().AddDocument(_root, SortOrder);
}

void UIDocument::OnDisable() {
    // The root is null if the layout wasn't found.
    if (_root) _root->RemoveFromHierarchy();
    _root = nullptr;
}

}  // namespace ui
