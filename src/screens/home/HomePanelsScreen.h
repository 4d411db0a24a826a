#pragma once

#include "engagement/home/HomeLayout.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class ScrollView;
}

namespace ui {

class HomeScreenPanelBase;

class HomePanelsScreenData : public ScreenData {
public:
    explicit HomePanelsScreenData(std::string panelCategory = "home");

    /// ID of the layout section to show.
    std::string PanelCategory;
};

/// A wall of tiles that scrolls horizontally: the columns of one section of the home layout, in
/// "home-panel-screen__panel-container" of the scroll view "home-panel-screen__scroll-view". Each
/// type of tile has its own document.
class HomePanelsScreen : public Screen<HomePanelsScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;

private:
    void ShowLayout(const engagement::Layout* layout);
    void AddColumn(const engagement::Column& column);
    /// Hides the tiles without data, so that they leave no gap.
    static void CloseGaps(Element& column);
    void PopIn();
    /// Updates the parallax effect of the tiles, and loads the pictures of those near the viewport.
    void UpdatePanels();

    toolkit::ScrollView* _scrollView = nullptr;
    Element* _panelContainer = nullptr;
    std::vector<HomeScreenPanelBase*> _panels;
    std::string _tiles;  // identifies the tiles on the wall, but not their data
    float _startScale = 1;
    Animation _animShowHide{*this}, _animShowPanels{*this};
};

}  // namespace ui
