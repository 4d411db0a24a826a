#pragma once

#include "ui/drawers/SideDrawerData.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

class SideDrawerFooter;
class SideDrawerHeader;

/// What all side drawers do, whatever their data: they slide in from an edge, a tap beside them
/// closes them, and their tabs go with the scrolling of their body. A base of such a screen.
///
/// Its parts are "DrawerAndTabs", which slides, and in it a `SideDrawerTabs`, a `SideDrawerHeader`,
/// a `SideDrawerFooter`, the scroll view of the body, "side-drawer__content-container" for what
/// doesn't scroll, and "side-drawer__tray-content" in "side-drawer__tray-container"; beside it
/// "TapToCloseArea". Any of them may be missing. What a drawer's own document has in "drawer-body"
/// and "drawer-fixed", beside all that, moves into its place.
class SideDrawerFrame {
public:
    bool IsOpen() const { return _isOpen; }
    UIPosition CurrentSide() const { return _side; }
    /// Body, tabs and what doesn't scroll.
    void ClearDrawerContent();
    /// Adds the layout document of that name to the body, and a tab for it. None where there is no
    /// such document.
    toolkit::Element* AddRow(const std::string& icon, const std::string& document);

protected:
    explicit SideDrawerFrame(ScreenBase& screen)
        : _screen(screen), _animShowHide(screen), _animScroll(screen) {}

    void ApplyData(const SideDrawerBaseData& data);
    void Follow(base::DisposableCollection& subs);
    MarbolenTween::Sequence Open(std::function<void()> done);
    MarbolenTween::Sequence Close(std::function<void()> done);

    void SetDrawerSide(UIPosition side);
    void SetDrawerStyle(SideDrawerStyle style);
    void SetHasTray(bool hasTray);

    /// Their elements stand in the body already. Without any there are no tabs.
    void SetTabSections(const std::vector<SideDrawerTabSection>& sections);
    void AddTabSections(const std::vector<SideDrawerTabSection>& sections);

    // At the end, or at an index. None is ignored.
    void AddToScrollView(toolkit::ElementPtr element, std::optional<int> index = {});
    void AddToContentContainer(toolkit::ElementPtr element, std::optional<int> index = {});
    void AddToTray(toolkit::ElementPtr element, std::optional<int> index = {});
    // But those to keep.
    using Kept = std::vector<toolkit::ElementPtr>;
    void ClearScrollView(const Kept& kept = {});
    void ClearContentContainer(const Kept& kept = {});
    void ClearTray(const Kept& kept = {});

    SideDrawerHeader* Header() const;
    SideDrawerFooter* Footer() const;
    SideDrawerTabs* Tabs() const;
    toolkit::ScrollView* Body() const;

private:
    void ScrollToRow(int index);
    void FollowScrolling();
    float TopOf(const toolkit::Element& row) const;
    void UpdateBody();

    ScreenBase& _screen;
    UIPosition _side = UIPosition::Left;
    bool _isOpen = false;
    std::vector<toolkit::ElementPtr> _rows;  // one for each tab
    Animation _animShowHide, _animScroll;
};

}  // namespace ui
