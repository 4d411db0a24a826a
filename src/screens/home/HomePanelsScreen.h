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

    /// The id of the layout's section that is shown.
    std::string PanelCategory;
};

/// A wall of tiles that scrolls sideways: the columns of one section of the home layout, in
/// "home-panel-screen__panel-container" of the scroll view "home-panel-screen__scroll-view". Each
/// kind of tile has a document of its own.
class HomePanelsScreen : public Screen<HomePanelsScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;

private:
    void ShowLayout(const engagement::Layout* layout);
    void AddColumn(const engagement::Column& column);
    /// Only tiles with data take room.
    static void CloseGaps(Element& column);
    void PopIn();
    /// Moves the pictures in their tiles, and loads those that come near.
    void UpdatePanels();

    toolkit::ScrollView* _scrollView = nullptr;
    Element* _panelContainer = nullptr;
    std::vector<HomeScreenPanelBase*> _panels;
    std::string _tiles;  // which there are; each follows its own data
    float _startScale = 1;
    Animation _animShowHide{*this}, _animShowPanels{*this};
};

}  // namespace ui
