/*
 * Tests tooltips with simulated touches on a small panel. `Hint` is a minimal tooltip with one
 * label, and `HintedElement` an element that has such a tooltip built in. The fixture places a 100
 * by 100 target, `Pointer` sends a touch and runs a frame, and `Shown` reads the visible text.
 * Some tests attach a `TooltipDecorator` by hand and suppress the element's own tooltip; others
 * give the data to the element itself.
 */
#include <gtest/gtest.h>

#include "toolkit/controls/Label.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/foundation/tooltips/WithTooltip.h"

namespace ui {

struct HintData : TooltipData {
    std::string Text;
};

struct Hint : Tooltip<HintData> {
    void SetData(const HintData& data) override { Q<toolkit::Label>()->SetText(data.Text); }
    void Hide() override {
        if (!Slow) HideCompleted();
    }
    // Leaves the tooltip unfinished in `Hide`, as a running animation would, until the test calls
    // `HideCompleted`.
    bool Slow = false;
};

struct HintedElement : WithTooltip<Hint> {};

namespace {

class TooltipTest : public testing::Test {
protected:
    TooltipTest() {
        Test.Interface.Documents().Registry().Add<Hint>();
        Panel.Root().Add(Target);
        Target->InlineStyle().SetWidth(100);
        Target->InlineStyle().SetHeight(100);
        // Lets the layout run, so that the target has its size before the first touch.
        Test.Application.Run(1);
        Data->Text = "Hits twice";
    }
    void Pointer(toolkit::PointerInput::Kind what, toolkit::Vector2 at) {
        Test.Touch(Panel, what, at);
        // The tooltip is shown by a scheduled item, not by the event itself, so it needs a frame
        // to appear.
        Test.Application.Run(1);
    }
    std::string Shown() {
        const Hint* hint = Panel.Root().Q<Hint>();
        // An empty string means that no tooltip is in the panel.
        return hint ? const_cast<Hint*>(hint)->Q<toolkit::Label>()->Text() : "";
    }

    // The document is named after the class, which is the default key of a decorator.
    TestInterface Test{{{"Hint.xml", "<ui:Document><Hint><ui:Label/></Hint></ui:Document>"}}};
    toolkit::Panel& Panel = Test.Interface.PanelOf({.FixedScale = 1});
    std::shared_ptr<HintedElement> Target = std::make_shared<HintedElement>();
    std::shared_ptr<HintData> Data = std::make_shared<HintData>();
};

TEST_F(TooltipTest, ADecoratorsTooltipStaysUntilATapOrAMovement) {
    // Only the decorator's tooltip should react here.
    Target->SuppressTooltip(true);
    std::string dismissed;
    TooltipAnalytics::OnTooltipDismissed = [&](const auto&, const auto& id, double) {
        dismissed += id + " ";
    };
    TooltipDecorator<Hint> decorator(*Target, "hint", Data);
    using P = toolkit::PointerInput;
    Pointer(P::Down, {50, 50});
    Pointer(P::Up, {50, 50});
    EXPECT_EQ(Shown(), "Hits twice");
    // Far outside the target, so this tap lands on the fullscreen overlay.
    Pointer(P::Down, {500, 500});
    Pointer(P::Up, {500, 500});
    EXPECT_EQ(Shown(), "");

    Pointer(P::Down, {50, 50});
    EXPECT_EQ(Shown(), "Hits twice");
    // One unit is enough, because the decorator compares the exact place in every run of its
    // check.
    Target->SetTransformPosition({1, 0, 0});
    Test.Application.Run(2);
    EXPECT_EQ(Shown(), "");
    // One report for the tap and one for the movement.
    EXPECT_EQ(dismissed, "hint hint ");
    Pointer(P::Up, {50, 50});

    decorator.SetInMotion(true);
    Pointer(P::Down, {50, 50});
    EXPECT_EQ(Shown(), "");
    // The hook is global and refers to the local `dismissed`, so it must not outlast this test.
    TooltipAnalytics::OnTooltipDismissed = {};
}

TEST_F(TooltipTest, AListCanBeScrolledByAnElementWithATooltip) {
    const auto list = std::make_shared<toolkit::ScrollView>();
    list->InlineStyle().SetHeight(200);
    const auto row = std::make_shared<toolkit::Element>();
    row->InlineStyle().SetHeight(600);
    // Without this, the row could shrink to the 200 of the list, and there would be nothing to
    // scroll.
    row->InlineStyle().SetFlexShrink(0);
    list->Add(row);
    Target->RemoveFromHierarchy();
    Panel.Root().Add(list);
    Test.Application.Run(2);
    TooltipDecorator<Hint> decorator(*row, "hint", Data);
    using P = toolkit::PointerInput;
    Pointer(P::Down, {50, 150});
    Test.Application.Run(1);
    EXPECT_EQ(Shown(), "Hits twice");
    // The first step covers 30, more than the permitted 10, and closes the overlay; the later
    // moves can then scroll the list.
    for (const float y : {120.f, 90.f, 60.f}) Pointer(P::Move, {50, y});
    Test.Application.Run(1);
    EXPECT_GT(list->ScrollOffset().y, 0);
    EXPECT_EQ(Shown(), "");
    Pointer(P::Up, {50, 60});
}

TEST_F(TooltipTest, APressShowsAnInstantTooltipAgainOnceItIsNoLongerSuppressed) {
    Target->SuppressTooltip(true);
    TooltipDecorator<Hint> decorator(*Target, "hint", Data, {.ShowInstantly = true});
    Test.Application.Run(1);
    EXPECT_EQ(Shown(), "Hits twice");
    using P = toolkit::PointerInput;
    const auto tap = [this](toolkit::Vector2 at) {
        Pointer(P::Down, at);
        Pointer(P::Up, at);
        return Shown();
    };
    EXPECT_EQ(tap({500, 500}), "");
    // The tooltip was shown at once, which leaves the decorator suppressed, so a press on the
    // target does nothing yet.
    EXPECT_EQ(tap({50, 50}), "");
    decorator.SuppressTooltip(false);
    EXPECT_EQ(tap({50, 50}), "Hits twice");
}

TEST_F(TooltipTest, AnElementsTooltipAppearsDuringALongPress) {
    Data->ToolTipShowDurationInMS = 500;
    Target->UpdateTooltipData(Data);
    using P = toolkit::PointerInput;
    Pointer(P::Down, {50, 50});
    // After 0.3 seconds the 500 ms have not passed; after another 0.3 they have.
    Test.RunSeconds(0.3f);
    EXPECT_EQ(Shown(), "");
    Test.RunSeconds(0.3f);
    EXPECT_EQ(Shown(), "Hits twice");
    // Moving away doesn't close this tooltip, only lifting the finger does.
    Pointer(P::Move, {500, 500});
    EXPECT_EQ(Shown(), "Hits twice");
    Pointer(P::Up, {500, 500});
    EXPECT_EQ(Shown(), "");
}

TEST_F(TooltipTest, ClosesWhenTappedOrWhenItsElementIsRemoved) {
    Target->UpdateTooltipData(Data);
    using P = toolkit::PointerInput;
    Pointer(P::Down, {50, 50});
    Test.Application.Run(2);
    Hint* const hint = Panel.Root().Q<Hint>();
    ASSERT_TRUE(hint);
    hint->Slow = true;
    // The element goes away while its tooltip is still hiding. Completing that afterwards must
    // work without the element and take the tooltip out of the panel.
    Target->RemoveFromHierarchy();
    Target = std::make_shared<HintedElement>();
    hint->HideCompleted();
    EXPECT_EQ(Shown(), "");

    Panel.Root().Add(Target);
    Target->InlineStyle().SetHeight(100);
    Target->SuppressTooltip(true);
    TooltipDecorator<Hint> decorator(*Target, "hint", Data,
                                     {.ShowInstantly = true, .FullscreenOverlay = false});
    Test.Application.Run(2);
    // Without an overlay, a press at this point must leave the instant tooltip open; `Dispose`
    // then removes it.
    Pointer(P::Down, {10, 5});
    EXPECT_EQ(Shown(), "Hits twice");
    decorator.Dispose();
    EXPECT_EQ(Shown(), "");
}

}  // namespace
}  // namespace ui
