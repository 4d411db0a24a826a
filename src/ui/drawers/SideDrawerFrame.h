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

/// Implements what all side drawers have in common, whatever their data: they slide in from an
/// edge, a tap beside them closes them, and their tabs follow the scroll position of the body. It
/// is a second base class of the drawer's screen.
///
/// The screen can have the following elements, all of them optional:
/// - "DrawerAndTabs", the panel that slides and contains all of the others but the last
/// - a `SideDrawerTabs`, a `SideDrawerHeader` and a `SideDrawerFooter`
/// - the scroll view of the body
/// - "side-drawer__content-container" for content that doesn't scroll
/// - "side-drawer__tray-content" inside "side-drawer__tray-container"
/// - "TapToCloseArea", beside the panel
///
/// If the drawer's document also contains "drawer-body" or "drawer-fixed", these are moved into the
/// scroll view and the content container.
class SideDrawerFrame {
public:
    bool IsOpen() const { return _isOpen; }
    UIPosition CurrentSide() const { return _side; }
    /// Removes the body, the tabs and the content that doesn't scroll.
    void ClearDrawerContent();
    /// Adds an instance of the layout document to the body, and a tab that scrolls to it. Returns
    /// null if there is no such document.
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

    /// Replaces all tabs. The elements of the sections must already be in the body.
    void SetTabSections(const std::vector<SideDrawerTabSection>& sections);
    void AddTabSections(const std::vector<SideDrawerTabSection>& sections);

    // These add the element at `index`, or at the end without one. Null is ignored.
    void AddToScrollView(toolkit::ElementPtr element, std::optional<int> index = {});
    void AddToContentContainer(toolkit::ElementPtr element, std::optional<int> index = {});
    void AddToTray(toolkit::ElementPtr element, std::optional<int> index = {});
    // These remove all children except those in `kept`.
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
