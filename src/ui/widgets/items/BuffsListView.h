#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/items/BuffItemData.h"

namespace ui {

/// Shows the icons of the first buffs, and how many more there are. Its parts are "modifiers-list"
/// and "extra-modifiers" with the label "overflow-label".
class BuffsListView : public VisualElementWithSubscriptions {
public:
    void SetModifiersContent(const std::vector<BuffItemData>& buffs, int visibleItemCap = 3,
                             bool hideWhenEmpty = true);
    /// `icons` are image keys.
    void SetModifiersContent(const std::vector<std::string>& icons, int extraModifiersNumber = 0);

private:
    std::vector<toolkit::ElementPtr> _iconElements;
};

}  // namespace ui
