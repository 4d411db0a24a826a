/*
 * Builds a horizontally scrolling wall of tiles from one section of the home layout in the store,
 * and keeps it in step with later layouts. After Bind, each published layout goes to ShowLayout,
 * which rebuilds the columns only if a text key of their tiles has changed. Scroll and geometry
 * events lead to UpdatePanels, which shifts the parallax and starts picture loading. Tiles report
 * through OnData, and CloseGaps then rearranges their column. The raw pointers in _panels point
 * into the tree under _panelContainer, so both are cleared together.
 */
#include "screens/home/HomePanelsScreen.h"

#include "screens/home/HomeScreenPanelBase.h"
#include "screens/home/PopTweens.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

/// Distance from the viewport within which a tile's pictures are loaded.
constexpr float NearView = 200;

const char* DocumentOf(const std::string& panelType) {
    static constexpr std::pair<std::string_view, const char*> documents[] = {
        {"blank", "PanelBlank"},
        {"large", "PanelLarge"},
        {"tall", "PanelTall"},
        {"wide", "PanelWide"}};
    for (const auto& [type, document] : documents) {
        if (type == panelType) return document;
    }
    // A type missing from the table, even an empty one, gets this document, so the caller has one
    // to ask for in either case.
    return "PanelXSmall";
}

}  // namespace

HomePanelsScreenData::HomePanelsScreenData(std::string panelCategory)
    : PanelCategory(std::move(panelCategory)) {
    BgType = TrovBackgroundType::HOME;
}

void HomePanelsScreen::Bind() {
    _panelContainer = Q("home-panel-screen__panel-container");
    _scrollView = Q<toolkit::ScrollView>("home-panel-screen__scroll-view");
    // Nothing is subscribed without both elements, so ShowLayout and UpdatePanels can use the two
    // pointers unchecked.
    if (!_scrollView || !_panelContainer) return;
    _scrollView->Viewport().InlineStyle().SetOverflow(toolkit::Overflow::Visible);
    AddSubscription(_scrollView->HorizontalScroller().On<toolkit::ChangeEvent<float>>(
        [this](auto&) { UpdatePanels(); }));
    // The positions of the tiles aren't known before their layout.
    AddSubscription(_panelContainer->On<toolkit::GeometryEvent>([this](auto&) { UpdatePanels(); }));
    AddSubscription(
        GameUIManager::Instance()
            .Store.Select(RootSelectors::SelectHomeScreenLayout)
            .Subscribe([this](const engagement::LayoutPtr& layout) { ShowLayout(layout.get()); }));
}

void HomePanelsScreen::ShowLayout(const engagement::Layout* layout) {
    std::vector<const engagement::Column*> columns;
    std::string tiles;
    // Stands in for a null layout: the key stays empty, and a wall that had tiles is cleared.
    static const engagement::Layout none;
    for (const engagement::Section& section : (layout ? *layout : none).Sections) {
        if (section.ID != Data()->PanelCategory) continue;
        for (const engagement::Column& column : section.Columns) {
            columns.push_back(&column);
            // Marks the start of a column, so that moving a tile to the neighbouring column
            // changes the key even if the order of the tiles stays the same.
            tiles += "column\n";
            for (const auto& place : column.Panels) {
                tiles +=
                    place->PanelType() + " " + place->PanelID() + " " + place->RedDotKey() + "\n";
            }
        }
    }
    // The layout is published often, even while the player touches a tile. Rebuild the wall only if
    // its tiles have changed.
    if (tiles == _tiles) return;
    _tiles = std::move(tiles);
    _animShowPanels.End();
    _panels.clear();
    _panelContainer->Clear();
    for (const engagement::Column* const column : columns) AddColumn(*column);
    PopIn();
}

void HomePanelsScreen::AddColumn(const engagement::Column& column) {
    const auto element = std::make_shared<Element>();
    element->AddClass("home-panel-screen__panel");
    _panelContainer->Add(element);
    for (const auto& place : column.Panels) {
        const std::string document = DocumentOf(place->PanelType());
        const auto instance = UserInterface::Current().Documents().Instantiate(document);
        if (!instance) continue;
        std::string name = place->PanelID();
        // A panel ID such as "a/b" gives the element name "a-b".
        std::ranges::replace(name, '/', '-');
        instance->SetName(name);
        instance->AddClass(document);
        if (auto* const panel = instance->Q<HomeScreenPanelBase>()) {
            // The load info and OnData are set before the tile joins the tree below, because its
            // Bind subscribes to nothing without load info.
            panel->SetPanelLoadInfo(place);
            // The raw pointer avoids a cycle: the column owns the tile, and the tile owns this
            // callback.
            panel->OnData = [column = element.get()] { CloseGaps(*column); };
            _panels.push_back(panel);
        }
        element->Add(instance);
    }
    CloseGaps(*element);
}

void HomePanelsScreen::CloseGaps(Element& column) {
    Element* last = nullptr;
    for (const auto& tile : column.Children()) {
        const auto* const panel = tile->Q<HomeScreenPanelBase>();
        // An instance without a HomeScreenPanelBase has no data to wait for, so it is shown at
        // once.
        const bool isShown = !panel || panel->HasData();
        SetVisible(tile.get(), isShown);
        if (isShown) last = tile.get();
    }
    // This needs a second pass, since the last shown tile is known only after the first. If the
    // lower of two tiles has no data, the upper one gets "panel-col-margin", and loses it when the
    // data arrives.
    for (const auto& tile : column.Children()) {
        tile->EnableClass("panel-col-margin", tile.get() == last);
        tile->EnableClass("panel-row-margin", tile.get() != last);
    }
    SetVisible(&column, last);
}

void HomePanelsScreen::PopIn() {
    const auto sequence = _animShowPanels.Begin();
    for (HomeScreenPanelBase* const panel : _panels) {
        PopTweens::Show(*sequence, 0, *panel->Parent(), _startScale);
    }
}

void HomePanelsScreen::UpdatePanels() {
    const toolkit::Rect view = _scrollView->WorldBound();
    for (HomeScreenPanelBase* const panel : _panels) {
        const toolkit::Rect place = panel->WorldBound();
        const float fromMiddle = place.Center().x - view.Center().x;
        const float width = panel->Layout().width;  // `place` is smaller while the tile pops in
        // With a view 1000 wide and a tile 200 wide, a tile just past the right edge is 600 from
        // the middle: -2 * 600 / 1200 = -1. In the middle it gets 0.
        panel->SetParallaxPosition(std::clamp(-2 * fromMiddle / (view.width + width), -1.f, 1.f));
        if (place.x < view.Right() + NearView && place.Right() > view.x - NearView) {
            panel->LoadImages();
        }
    }
}

std::shared_ptr<engine::Sequence> HomePanelsScreen::ShowSequence(Callback done,
                                                                 Direction direction) {
    // Going back, the tiles shrink from 1.25 into place, otherwise they grow from 0; HideSequence
    // mirrors this. The value is kept, so a later rebuild in ShowLayout pops in the same way.
    _startScale = direction == ScreenDirection::Backward ? 1.25f : 0;
    PopIn();
    // The tiles pop in on _animShowPanels instead, so a rebuild can restart them without touching
    // the sequence that carries `done`.
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    return sequence;
}

std::shared_ptr<engine::Sequence> HomePanelsScreen::HideSequence(Callback done,
                                                                 Direction direction) {
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    const float to = direction == ScreenDirection::Backward ? 0 : 1.25f;
    for (HomeScreenPanelBase* const panel : _panels) {
        PopTweens::Hide(*sequence, 0, *panel->Parent(), to);
    }
    return sequence;
}

}  // namespace ui
