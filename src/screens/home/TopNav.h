#pragma once

#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// A row of menu items, one of which is highlighted. Its document contains "container" for the
/// items, and "highlight" with a label, which covers the selected item.
class TopNav : public StillElement {
public:
    std::function<void(int sectionIndex)> OnTopNavPressedCallback;

    void ClearMenu();
    void AddMenuItem(const std::string& title, int sectionIndex);
    /// Highlights the item with that index, or none for -1.
    void HighlightMenu(int index);
    int CurIndex() const { return _curIndex; }

protected:
    void Bind() override;

private:
    int _curIndex = -1;
};

}  // namespace ui
