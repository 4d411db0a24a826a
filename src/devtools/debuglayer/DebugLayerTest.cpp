/*
 * Tests the debug layer through its elements: which panels refresh, what survives a restart, how
 * frames are dragged and hold back touches, and how lines follow their text. A last test covers
 * the watermark. `Probe` counts what happens to it in a `Counts` that the fixture owns, so the
 * numbers can be read after the panel is gone. The fixture clears the preferences first, because
 * visibility saved by one test would otherwise change the next.
 */
#include "devtools/debuglayer/DebugLayer.h"

#include <gtest/gtest.h>

#include "devtools/debuglayer/Watermark.h"
#include "devtools/testing/RunningFight.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "fight/visuals/GameBehaviour.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/UIDocument.h"

namespace devtools {
namespace {

using toolkit::Vector2;

/// Counts its refreshes, presses and received events.
struct Probe : DebugLayerPanel {
    // Kept outside the probe, so that it outlasts the panel and a second probe can go on counting
    // in it.
    struct Counts {
        int Refreshed = 0, Pressed = 0;
        base::Subject<base::Unit> Source;
        int Heard = 0;
    };
    Probe(const std::string& name, Counts& counts) : DebugLayerPanel(name), Now(counts) {
        AddButton("Press", [this] { ++Now.Pressed; });
    }
    void OnAttach() override {
        Subs.Add(Now.Source.Subscribe([this](auto) { ++Now.Heard; }));
    }
    void Refresh() override { ++Now.Refreshed; }
    Counts& Now;
};

struct DebugLayerTest : testing::Test {
    DebugLayerTest() { engine::Preferences::DeleteAll(); }

    // Leaves the layer's visibility to the saved preference, which is off after the fixture's
    // reset. The place {1, 1} is the far corner, where the frame has to be pushed back to fit on
    // the screen.
    DebugLayer& Show() {
        DebugLayer& layer = DebugLayer::Create();
        layer.AddPanel(std::make_shared<Probe>("Probe", Counts), {1, 1});
        Document = layer.SceneNode().GetComponent<ui::UIDocument>();
        Test.Application.Run(2);
        return layer;
    }
    /// The probe's switch in the filter panel.
    toolkit::Toggle& Switch() { return *Document->Root()->Q<toolkit::Toggle>(); }
    // Asks for the class as well, because the panel inside the frame is also named "Probe".
    toolkit::Element& Frame() { return *Document->Root()->Q({"Probe"}, {"debug-layer-panel"}); }

    ui::TestInterface Test;
    Probe::Counts Counts;
    ui::UIDocument* Document = nullptr;
};

TEST_F(DebugLayerTest, RefreshesOnlyVisiblePanels) {
    DebugLayer& layer = Show();
    // Tells whether the count still grows, rather than expecting a fixed number of refreshes. The
    // first two frames keep a refresh from before the change out of the result.
    const auto refreshes = [&] {
        Test.Application.Run(2);  // a change takes effect in the next frame
        const int before = Counts.Refreshed;
        Test.Application.Run(3);
        return Counts.Refreshed > before;
    };
    EXPECT_FALSE(refreshes());
    layer.SetShow(true);
    EXPECT_TRUE(refreshes());
    Switch().SetValue(false);
    EXPECT_FALSE(refreshes());
    EXPECT_FALSE(layer.IsShowing("Probe"));
    Switch().SetValue(true);
    EXPECT_TRUE(refreshes());

    // Replaces the first probe, since the name is the same. As a fight panel, it has to wait for
    // the `RunningFight` below, although its switch is on.
    layer.AddFightPanel(std::make_shared<Probe>("Probe", Counts), {1, 1});
    EXPECT_FALSE(refreshes());
    const RunningFight fight;
    EXPECT_TRUE(refreshes());

    // Two probes have subscribed to this source by now. Removal ended the first one's subscription
    // and destroying the layer ends the second's, so two events give a count of 1.
    Counts.Source.OnNext({});
    engine::DestroyNow(layer.SceneNode());
    Counts.Source.OnNext({});
    EXPECT_EQ(Counts.Heard, 1);
    EXPECT_FALSE(refreshes());
}

TEST_F(DebugLayerTest, RemembersVisiblePanelsAfterARestart) {
    DebugLayer& before = Show();
    before.SetShow(true);
    Switch().SetValue(false);
    // Stands in for a restart: the layer is gone, and only the preferences carry its state over.
    engine::DestroyNow(before.SceneNode());

    DebugLayer& layer = Show();
    EXPECT_TRUE(layer.IsVisible());
    EXPECT_FALSE(layer.IsShowing("Probe"));
    EXPECT_FALSE(Switch().Value());
    // Turns the layer off, so that the saved value has been seen both on and off after a restart.
    layer.ToggleDebugLayer();
    engine::DestroyNow(layer.SceneNode());
    EXPECT_FALSE(Show().IsVisible());
}

TEST_F(DebugLayerTest, PanelsCantBeDraggedOffTheScreen) {
    Show().SetShow(true);
    Test.Application.Run(3);
    toolkit::Panel& panel = Document->Panel();
    const toolkit::Rect screen = panel.Root().WorldBound();
    // The bottom right corner is what meets the screen's edge when a frame is pushed too far.
    const auto corner = [&] {
        const toolkit::Rect place = Frame().WorldBound();
        return Vector2{place.x + place.width, place.y + place.height};
    };
    EXPECT_LE(corner().x, screen.width);
    EXPECT_LE(corner().y, screen.height);

    // Measures the frame anew for each drag, since the one before has moved it, and grabs it in
    // the middle.
    const auto drag = [&](Vector2 by) {
        const toolkit::Rect place = Frame().WorldBound();
        const Vector2 from{place.x + place.width / 2, place.y + place.height / 2};
        using Kind = toolkit::PointerInput;
        Test.Touch(panel, Kind::Down, from);
        Test.Touch(panel, Kind::Move, from + by);
        Test.Touch(panel, Kind::Up, from + by);
    };
    const Vector2 before = corner();
    drag({-100, -50});
    EXPECT_NEAR(corner().x, before.x - 100, 0.1);
    EXPECT_NEAR(corner().y, before.y - 50, 0.1);
    // Aims far outside the screen, so the frame must stop with its corner in the screen's corner.
    drag({5000, 5000});
    EXPECT_NEAR(corner().x, screen.width, 0.1);
    EXPECT_NEAR(corner().y, screen.height, 0.1);

    // The drags must not count as presses of the button inside the frame.
    EXPECT_EQ(Counts.Pressed, 0);
    Test.Tap(*Frame().Q<toolkit::Button>());
    EXPECT_EQ(Counts.Pressed, 1);

    // The panels keep these touches from the fight below.
    const auto& fight = engine::Node::Create("Fight").AddComponent<ui::UIManager>();
    Test.Application.Run(1);
    // `IsOverUI` takes a point counted from the bottom, whereas the panel counts from the top, so
    // y is flipped. On a screen 720 pixels high, a y of 20 becomes 700.
    const auto isKept = [&](Vector2 point) {
        const Vector2 pixel = panel.PanelToScreen(point);
        return fight.IsOverUI({pixel.x, engine::Device::Current().ScreenHeight - pixel.y});
    };
    // A point 20 units inside the corner lies on the frame, while the middle of the screen is
    // free.
    EXPECT_TRUE(isKept(corner() - Vector2{20, 20}));
    EXPECT_FALSE(isKept({screen.width / 2, screen.height / 2}));
}

TEST_F(DebugLayerTest, LinesInSectionsFollowTheirObservable) {
    DebugLayer& layer = Show();
    layer.SetShow(true);
    const base::Subject<std::string> text;
    layer.AddToSection(text, DebugLayerSections::BRight);
    text.OnNext("42 ms");
    Test.Application.Run(3);
    const toolkit::Element& section = *Document->Root()->Q("BRight");
    EXPECT_EQ(dynamic_cast<toolkit::Label&>(*section.Children().front()).Text(), "42 ms");
    const toolkit::Rect screen = Document->Panel().Root().WorldBound();
    const toolkit::Rect place = section.WorldBound();
    // The sections form a grid of three by three, so the last one starts at two thirds of each
    // side. A screen of 1200 by 720 would put it at 800 and 480.
    EXPECT_NEAR(place.x, screen.width * 2 / 3, 1);
    EXPECT_NEAR(place.y, screen.height * 2 / 3, 1);
}

TEST(Watermark, IsHiddenAtTheStartOfEachFight) {
    ui::TestInterface test;
    const auto isShown = [] {
        // Checks the one document that the search returns, so this relies on no other document
        // being found first.
        const auto* const node = engine::World::Current().Find<ui::UIDocument>();
        return node && node->Name() == "Watermark";
    };
    // Without a fight, the toggle must show nothing.
    ToggleWatermark();
    EXPECT_FALSE(isShown());
    // The first fight ends with its watermark on, so the second round proves that this doesn't
    // carry over.
    for (int fight = 0; fight < 2; ++fight) {
        engine::Node& root = engine::Node::Create("Fight");
        root.AddComponent<fight::GameBehaviour>();
        EXPECT_FALSE(isShown());
        ToggleWatermark();
        EXPECT_TRUE(isShown());
        engine::DestroyNow(root);
    }
}

}  // namespace
}  // namespace devtools
