#pragma once

#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

enum class SideDrawerStyle : int32_t { Light, Dark };
ENUM_NAMES(SideDrawerStyle, Light, Dark)

/// A tab of a side drawer: "icon-holder" with the `TrovImage` "icon" inside, and the button
/// "tab-button" on top.
class SideDrawerTab : public ButtonOfParts {
public:
    SideDrawerTab();

    /// Takes "left" or "right".
    void SetSide(const std::string& side);
    void SetStyle(SideDrawerStyle style);
    void SetIcon(const std::string& key);

private:
    Animation _pop{*this};
};

/// The tabs of a side drawer, one above the other in "tab-container" along the drawer's edge
/// "tabs-div". "tab-highlight" covers the selected tab, and shows its icon in the `TrovImage`
/// "tab-highlight-icon". A single tab isn't shown.
class SideDrawerTabs : public VisualElementWithSubscriptions {
public:
    static constexpr float TAB_SPACING = 47;

    std::function<void(int index)> OnTabSelectedCallback;

    SideDrawerTabs();

    void SetVisible(bool visible);
    /// Sets the style of the strip, and of tabs that are added afterward.
    void SetStyle(SideDrawerStyle style);
    /// Takes "left" or "right".
    void SetSide(const std::string& side);
    void ClearTabContainer();
    /// If there is a `callback`, a press calls it instead of selecting the tab.
    void AddTab(const std::string& icon, std::function<void(int index)> callback = {});
    void SelectTab(int index);

protected:
    void Bind() override;

private:
    struct Tab {
        SideDrawerTab* Element;
        std::string Icon;
    };
    void ShowTabs();
    void ShowHighlight();

    std::vector<Tab> _tabs;
    int _curTabIndex = 0;
    std::string _side = "right";
    SideDrawerStyle _style = SideDrawerStyle::Light;
    Animation _animHighlight{*this};
};

}  // namespace ui
