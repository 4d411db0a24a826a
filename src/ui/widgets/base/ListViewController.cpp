/*
 * Looks up the layout for each new item and appends an instance to the parent, which stays
 * unchanged if there is no layout.
 */
#include "ui/widgets/base/ListViewController.h"

#include "ui/foundation/UserInterface.h"

namespace ui {

toolkit::ElementPtr AnyListViewController::AddInstance() {
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(_layoutAddress);
    if (!layout) return nullptr;
    toolkit::ElementPtr instance = layout->Instantiate();
    _parent.Add(instance);
    return instance;
}

}  // namespace ui
