/*
 * Opens drawers as overlays and checks how they behave: opening and closing, tabs, content that
 * changes, and choices that are reported back. The fixture adds a few tiny documents and the
 * drawers declared here to a `ScreenTest`. Tests show a drawer, let time pass with
 * `Test.RunSeconds` so that animations can go on, and then read the elements. Failures such as
 * absent documents or sections that throw are part of the cases, and the drawers have to survive
 * them.
 */
#include <gtest/gtest.h>

#include "base/Exception.h"
#include "engine/device/Device.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/ScreenWithSideDrawer.h"
#include "ui/drawers/SetBonusDrawers.h"
#include "ui/drawers/SideDrawerBaseOverlay.h"
#include "ui/drawers/SideDrawerBuffs.h"
#include "ui/drawers/SideDrawerCustom.h"
#include "ui/drawers/SideDrawerHeader.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/gears/GearRow.h"
#include "ui/widgets/gears/GearTesting.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/items/BuffInfo.h"
#include "ui/widgets/texts/RuneSetBonusRow.h"

namespace ui {

// The using-declarations make these members of the frame public, so that tests can call them
// directly.
struct ShelfDrawer : ScreenWithSideDrawer<SideDrawerBaseData> {
    using SideDrawerFrame::AddTabSections;
    using SideDrawerFrame::Body;
    using SideDrawerFrame::SetTabSections;
};

struct ShelfOverlayData : SideDrawerBaseOverlayData {};
// Counts how often content was loaded, which tells a real load from a change that merely empties
// the body.
struct ShelfOverlay : SideDrawerBaseOverlay<ShelfOverlayData> {
    int Filled = 0;

protected:
    void OnSideDrawerContentLoaded() override { ++Filled; }
};

namespace {

// The tag `ShelfDrawer` is the type above. It gets the shared frame as its content, while
// "Bare.xml" uses the same type without any.
constexpr const char* Shelf = R"(<ui:Document>
    <ui:Template name="SideDrawerFrame" src="SideDrawerFrame"/>
    <ShelfDrawer><ui:Instance template="SideDrawerFrame" class="layer"/></ShelfDrawer>
    </ui:Document>)";
constexpr const char* Overlay = R"(<ui:Document>
    <ShelfOverlay><ui:Element name="drawer-content-container"/></ShelfOverlay></ui:Document>)";

class Drawers : public ScreenTest {
protected:
    Drawers()
        : ScreenTest({{"ShelfDrawer.xml", Shelf},
                      {"Bare.xml", "<ui:Document><ShelfDrawer/></ui:Document>"},
                      {"ShelfOverlay.xml", Overlay},
                      {"One.xml", "<ui:Document><ui:Label text=\"one\"/></ui:Document>"},
                      {"Two.xml", "<ui:Document><ui:Label text=\"two\"/></ui:Document>"}}) {
        // The types have to be registered before a document that uses them as tags is shown, so
        // the constructor does it.
        Test.Interface.Documents().Registry().Add<ShelfDrawer, ShelfOverlay>();
    }
    /// Returns the icon of the selected tab.
    static std::string ChosenTab(ScreenBase& drawer) {
        return drawer.Q<TrovImage>("tab-highlight-icon")->ImageKey();
    }
};

TEST_F(Drawers, OpenFromTheirSideAndCloseByATapOutside) {
    engine::Rect& safe = engine::Device::Current().SafeArea;
    // `safe` refers to the device's own state, which outlasts the test, so the old value is kept
    // and put back at the end. The area leaves 128 of 1280 free on each side, a tenth of the
    // width.
    const engine::Rect all = std::exchange(safe, {128, 0, 1024, 720});  // a notch on both sides
    int ready = 0;
    // The comparison adds 1 for each message that a drawer is ready and 0 for others. The
    // subscription has to stay in a variable to last through the loop.
    const auto listening = GameUIManager::OnUIMessage<TrovFteEventMessage>().Subscribe(
        [&](const auto& message) { ready += message.Type == FteEventType::SideDrawerReady; });
    for (const UIPosition side : {UIPosition::Left, UIPosition::Right}) {
        auto& drawer = ShowOverlay<ShelfDrawer>(std::make_shared<SideDrawerBaseData>(side));
        const toolkit::Rect panel = drawer.Q("DrawerAndTabs")->WorldBound();
        const float width = drawer.Layout().width;
        // The left drawer starts at the inner edge of the left notch, and the right one ends at
        // the inner edge of the right notch. Fractions are used because the layout's width may
        // differ from that of the screen.
        EXPECT_FLOAT_EQ(side == UIPosition::Left ? panel.x : panel.x + panel.width,
                        side == UIPosition::Left ? width / 10 : width * 9 / 10);
        // The second tap arrives while the drawer is already closing and must not disturb that.
        for (int tap = 0; tap < 2; ++tap) {
            drawer.Q("TapToCloseArea")->Send(toolkit::ClickEvent());
            Test.RunSeconds(0.05f);
        }
        Test.RunSeconds(0.5f);
        EXPECT_TRUE(Screens->OverlayScreens().empty());
    }
    EXPECT_EQ(ready, 2);
    safe = all;
}

// "Bare.xml" has neither a panel to slide nor an area to tap, so the drawer is closed through
// `Screens`. Opening and closing must still come to an end without these elements.
TEST_F(Drawers, CanCloseEvenIfTheirDocumentLacksElements) {
    Screens->ShowOverlay("Bare", std::make_shared<SideDrawerBaseData>());
    Test.RunSeconds(0.5f);
    ASSERT_EQ(Screens->OverlayScreens().size(), 1u);
    Screens->CloseOverlay("Bare");
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

TEST_F(Drawers, TabsScrollTheBodyAndFollowIt) {
    auto& drawer = ShowOverlay<ShelfDrawer>(std::make_shared<SideDrawerBaseData>(UIPosition::Left));
    std::vector<SideDrawerTabSection> sections;
    for (const char* const icon : {"icon-hero", "icon-gear", "icon-star", "icon-flag"}) {
        const auto row = std::make_shared<toolkit::Element>();
        row->InlineStyle().SetHeight(toolkit::Length(300));
        // Without this the layout could shrink the rows to fit, and there would be nothing to
        // scroll.
        row->InlineStyle().SetFlexShrink(0);
        sections.push_back({icon, row});
    }
    drawer.AddTabSections(sections);
    Test.RunSeconds(0.1f);
    const auto offset = [&] { return drawer.Body()->ScrollOffset().y; };
    const auto tabs = drawer.All<SideDrawerTab>();
    ASSERT_EQ(tabs.size(), 4u);
    // The second tab is pressed while the body is still scrolling to the fourth. The offset ends
    // at 300, the top of the second row, as the rows are 300 high.
    tabs[3]->ButtonCallback();
    Test.RunSeconds(0.1f);
    tabs[1]->ButtonCallback();
    Test.RunSeconds(0.5f);
    EXPECT_FLOAT_EQ(offset(), 300) << "the last one wins";
    EXPECT_EQ(ChosenTab(drawer), "icon-gear");
    // The third row starts at 600. At 590 the second one still reaches into the body by 10, yet
    // the third tab is already chosen.
    drawer.Body()->SetScrollOffset({0, 590});
    Test.RunSeconds(0.1f);
    EXPECT_EQ(ChosenTab(drawer), "icon-star");
    // The fourth row starts at 900 of 1200, and the body would have to scroll that far to bring it
    // to the top. The tab that was pressed stays chosen even though the scrolling stops earlier.
    tabs[3]->ButtonCallback();
    Test.RunSeconds(0.5f);
    EXPECT_EQ(ChosenTab(drawer), "icon-flag") << "although the row can't scroll to the top";

    const auto elsewhere = std::make_shared<toolkit::Element>();
    drawer.SetTabSections({{"icon-x", elsewhere}});
    EXPECT_EQ(drawer.All<SideDrawerTab>().size(), 4u) << "sections outside of the body have no tab";
}

TEST_F(Drawers, TheBodyFollowsTheData) {
    const auto data = std::make_shared<ShelfOverlayData>();
    data->SetContentAddressable("One");
    auto& drawer = ShowOverlay<ShelfOverlay>(data);
    // There is no label when the body is empty, so a null is read as an empty text.
    const auto body = [&] {
        auto* const label = drawer.Q<toolkit::Label>();
        return label ? label->Text() : "";
    };
    EXPECT_EQ(body(), "one");
    data->SetContentAddressable("Two");
    EXPECT_EQ(body(), "two");
    data->SetContentAddressable("");
    EXPECT_EQ(body(), "");
    // A document that can't be found leaves the body empty, just like an empty name. Neither
    // counts as loaded, so `Filled` stays at 2, for "One" and "Two".
    data->SetContentAddressable("NoSuchDocument");
    EXPECT_EQ(body(), "");
    EXPECT_EQ(drawer.Filled, 2);
    Screens->CloseOverlay<ShelfOverlay>();
    Test.RunSeconds(0.5f);
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

TEST_F(Drawers, HeadersAndFootersHideEmptyElements) {
    const auto document = Test.Interface.Documents().Layout("SideDrawerHeader")->Instantiate();
    Test.Interface.PanelOf({}).Root().Add(document);
    auto& header = *document->Q<SideDrawerHeader>();
    const auto shown = [&] {
        std::string text;
        // A label's own display doesn't change when its parent is hidden, so the header has to be
        // checked first.
        if (header.ResolvedStyle().Display == toolkit::Display::None) return text;
        for (auto* const label : document->All<toolkit::Label>()) {
            if (label->ResolvedStyle().Display == toolkit::Display::Flex) {
                text += label->Text() + "|";
            }
        }
        return text;
    };
    header.SetText("", "", "");
    EXPECT_EQ(shown(), "");
    // The first text is the key of a translation and is shown translated, while "why" is no key
    // and appears as it is. The empty text in between hides its label.
    header.SetText("ID_COMMON_WIDGETS_BASE_ACHIEVEMENT", "", "why");
    EXPECT_EQ(shown(), "Achievement|why|");
}

// Fills a label with a word, or throws if the word is empty, to act as a section that fails while
// it is being filled.
struct WordRenderer : SideDrawerComponentRenderer<toolkit::Label> {
    WordRenderer(const char* document, const char* word)
        : SideDrawerComponentRenderer(document), Word(word) {}
    void InitializeElement(toolkit::Label& label) override {
        if (Word.empty()) throw base::IoError("no word");
        label.SetText(Word);
    }
    const std::string Word;
};

TEST_F(Drawers, AFailingSectionDoesNotAffectTheOthers) {
    const auto data = std::make_shared<SideDrawerCustomData>(UIPosition::Right);
    // The second section fails because its document doesn't exist, and the third because its
    // renderer throws. The first and the last still appear in their order, which gives "ac".
    data->AddComponentRenderer(std::make_shared<WordRenderer>("One", "a"))
        .AddComponentRenderer(std::make_shared<WordRenderer>("Missing", "b"))
        .AddComponentRenderer(std::make_shared<WordRenderer>("One", ""))
        .AddComponentRenderer(std::make_shared<WordRenderer>("Two", "c"));
    auto& drawer = ShowOverlay<SideDrawerCustom>(data);
    std::string words;
    for (auto* const label : drawer.Q<toolkit::ScrollView>()->All<toolkit::Label>()) {
        words += label->Text();
    }
    EXPECT_EQ(words, "ac");
}

TEST_F(Drawers, BuffsAreGroupedInSectionsWithTabs) {
    using Section = SideDrawerBuffsData::BuffSection;
    const auto data = std::make_shared<SideDrawerBuffsData>(std::vector<Section>{
        {"Mission", "icon-flag", "", "", {{.Name = "a"}, {.Name = "b"}, {.Name = "c"}}},
        {"Empty", "icon-star", "", "", {}},
        {"Fight", "icon-burst", "", "", {{.Name = "d"}, {.Name = "e"}}}});
    auto& drawer = ShowOverlay<SideDrawerBuffs>(data);
    // The sections hold 3, 0 and 2 buffs, so there are 5 in all, and the label shows this total.
    // The section without buffs adds no rows but still has a tab.
    EXPECT_EQ(drawer.Q<toolkit::ScrollView>()->All<BuffInfo>().size(), 5u);
    EXPECT_EQ(drawer.All<SideDrawerTab>().size(), 3u);
    EXPECT_EQ(drawer.Q<toolkit::Label>("BuffsCountLabel")->Text(), "5");
}

TEST_F(Drawers, SetBonusesAreListedAsActiveOrInactive) {
    trov::assets::gears::common::GearSet set;
    // The bonuses need 2 and 4 pieces. With three runes the first is reached and the second isn't,
    // so each list gets one bonus.
    for (const int pieces : {2, 4}) set.add_tiers()->set_pieces(pieces);
    const auto shared = std::make_shared<const decltype(set)>(set);
    // The list holds one rune three times. Both bonuses show all three, whether they are active or
    // not.
    const std::vector<heroes::GearPtr> runes(3, MakeRune("Tide", "m", Rarity::T2));
    const auto data = std::make_shared<ActiveInactiveSetBonusDrawerData>(
        std::vector<ActiveInactiveSetBonusDrawerData::SetBonusData>{{shared, 0, runes},
                                                                    {shared, 1, runes}});
    auto& drawer = ShowOverlay<ActiveInactiveSetBonusDrawer>(data);
    for (const char* const list : {"active-bonuses-container", "inactive-bonuses-container"}) {
        EXPECT_EQ(drawer.Q(list)->All<RuneSetBonusRow>().size(), 1u) << list;
        EXPECT_EQ(drawer.Q(list)->All<GearRow>().size(), 3u) << list;
    }
    // The subtitle starts with the number of pieces, which confirms that the bonus for 2 is the
    // active one.
    EXPECT_TRUE(drawer.Q("active-bonuses-container")
                    ->Q<RuneSetBonusRow>()
                    ->Q<toolkit::Label>("subtitle")
                    ->Text()
                    .starts_with("2"));
    EXPECT_FALSE(drawer.HasClass("no-active-bonuses"));
}

TEST_F(Drawers, FiltersReportOnlyThePlayersChoices) {
    std::string told;
    const auto item = [&](const std::string& name, bool value = false) {
        // The name is captured by value, as the reference may be to a temporary string that is
        // gone when the item is chosen.
        return FilterItem{name, [&told, name] { told += name + " "; }, value};
    };
    const base::BehaviorSubject<bool> descending(false);
    const auto data = std::make_shared<FilterDrawerData>();
    data->SortData = {{"Order", {item("rarity", true), item("level")}},
                      {"Direction", {item("up", true), item("down")}}};
    // The last item, "down", follows this subject, which lets the test change a choice without the
    // player.
    data->SortData->back().FilterItems.back().Subject = base::Observable<bool>(descending);
    data->FilterData = {{"Rarity", {item("epic", true), item("rare")}}};
    data->TagData = {item("wind")};
    data->ResetCallback = [&] { told += "reset "; };
    data->UpdateResultsCallback = [&] { told += "results "; };
    Screens->ShowOverlay<SideDrawerInventoryFilters>(data);
    Test.RunSeconds(1);
    toolkit::Element& drawer = *Screens->OverlayScreens().back();
    // Lists the choices first and the tags after them, with a 1 for each that is selected. At the
    // start "1010100" stands for rarity, up and epic, and the final 0 is the tag "wind".
    const auto chosen = [&] {
        std::string all;
        for (const auto* const each : drawer.All<ChoiceControl>())
            all += each->IsActive() ? '1' : '0';
        for (const auto* const each : drawer.All<Tag>()) all += each->Selected() ? '1' : '0';
        return all;
    };
    EXPECT_EQ(chosen(), "1010100");
    // The change comes from the data and not from a tap, so no callback may run.
    descending.OnNext(true);
    EXPECT_EQ(told, "");
    // The second checkbox is "rare". It and the tag report themselves in the order of the taps.
    Tap(*drawer.All<Checkbox>()[1]);
    Tap(*drawer.Q<Tag>());
    EXPECT_EQ(std::exchange(told, ""), "rare wind ");
    const auto& buttons = drawer.Q<StandardButtonRow>()->GetButtons();
    // The first button clears every choice but calls just `ResetCallback`; the items don't report
    // that they were switched off.
    Tap(*buttons[0]);
    EXPECT_EQ(chosen(), "0000000");
    EXPECT_EQ(std::exchange(told, ""), "reset ");
    // The second button reports the results and also closes the drawer, which takes some time to
    // disappear.
    Tap(*buttons[1]);
    Test.RunSeconds(1);
    EXPECT_EQ(told, "results ");
    EXPECT_TRUE(Screens->OverlayScreens().empty());
}

}  // namespace
}  // namespace ui
