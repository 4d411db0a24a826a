#pragma once

#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// Words beside each other, one of which is highlighted: "container" with the words, and
/// "highlight" with a label, which lies over the one that is chosen.
class TopNav : public StillElement {
public:
    std::function<void(int sectionIndex)> OnTopNavPressedCallback;

    void ClearMenu();
    void AddMenuItem(const std::string& title, int sectionIndex);
    /// The place among the words; -1 for none.
    void HighlightMenu(int index);
    int CurIndex() const { return _curIndex; }

protected:
    void Bind() override;

private:
    int _curIndex = -1;
};

}  // namespace ui
