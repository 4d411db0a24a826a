/*
 * Tests the tutorial overlays on a small page with two elements, "missions" and "store". The
 * fixture lays out the page under the real screen stack, and its Tap method sends a press and a
 * release and returns a log of what reacted. The gate tests compare that log with expected
 * strings, and the other tests read layout values, classes or a picture of the screen. Most waits
 * exist to let layout, timers or animations catch up before a value is read.
 */
#include "engine/device/Device.h"
#include "engine/graphics/PictureTesting.h"
#include "screens/fte/FTEGameplayPips.h"
#include "screens/fte/FTEOverlayHelpers.h"
#include "screens/fte/FTEPortraitDialogue.h"
#include "screens/hud/Hud.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroPictures.h"

namespace ui {
namespace {

using namespace simulation;
using namespace FTEOverlayHelpers;

// The two elements lie in opposite corners, which leaves the middle free for taps that hit
// neither. The size of the store, 60 by 60, is the base value of the zoom test.
constexpr const char* PageLayout = R"(<ui:Document>
  <ui:Element class="layer">
    <ui:Element name="missions" style="position: absolute; right: 30px; bottom: 44px; width: 140px; height: 44px; justify-content: center; align-items: center"
                class="button button--primary button--medium"><ui:Label text="MISSIONS" class="button__label"/></ui:Element>
    <ui:Element name="store" style="position: absolute; left: 30px; top: 44px; width: 60px; height: 60px"/>
  </ui:Element>
</ui:Document>)";

struct TutorialOverlays : ScreenTest {
    explicit TutorialOverlays(Outputs output = Outputs::None)
        : ScreenTest({{"Page.xml", PageLayout},
                      {"Fight.xml",
                       "<ui:Document><ui:Element name=\"health\" class=\"layer\"/></ui:Document>"}},
                     output) {
        Page = Test.Interface.Documents().Layout("Page")->Instantiate();
        Page->AddClass("layer");
        // Index 0 puts the page below the root's other children, so overlays and dialogs lie above
        // it.
        Screens->Root()->Insert(0, Page);
        // The tests take tap positions from WorldBound, which needs a finished layout.
        Test.Application.Run(2);
    }

    /// Taps at the position, and returns the names of the elements that received the tap and a "!"
    /// for each time that it counted.
    std::string Tap(toolkit::Vector2 at) {
        // The log starts empty for each tap, so a result never contains reactions to an earlier
        // one.
        Heard.clear();
        for (const auto what : {toolkit::PointerInput::Down, toolkit::PointerInput::Up}) {
            Test.Touch(*Screens->Root()->GetPanel(), what, at);
        }
        return Heard;
    }

    toolkit::ElementPtr Page;
    std::string Heard;
};

TEST_F(TutorialOverlays, AGateBlocksInputOutsideOfItsTargets) {
    // Q gives a plain pointer. The shared pointer keeps the button alive later, while it is out of
    // the hierarchy.
    const auto missions = Page->Q("missions")->shared_from_this();
    const auto store = Page->Q("store")->shared_from_this();
    std::vector<base::Subscription> taps;
    for (const auto& element : {missions, store}) {
        taps.push_back(element->On<toolkit::ClickEvent>(
            [this, name = element->Name()](auto&) { Heard += name + " "; }));
    }
    const toolkit::Vector2 onMissions = missions->WorldBound().Center(),
                           onStore = store->WorldBound().Center(), beside = {400, 200};
    using enum TargetInteractionEventType;
    // The "!" comes before the name because the gate listens at the root in the trickle phase,
    // ahead of the element's own click handler. The full-screen row yields "! " at all three
    // places and no names, since the gate then takes the touch itself.
    const struct {
        ElementInteractionOverlayNodeData Target;
        const char *OnMissions, *OnStore, *Beside;
    } cases[] = {
        {{false, "missions", Click}, "! missions ", "", ""},
        {{false, "missions", PointerDown}, "! missions ", "", ""},
        {{false, "store", PointerUp}, "", "! store ", ""},
        {{true, "", Click}, "! ", "! ", "! "},
    };
    for (const auto& [target, expectMissions, expectStore, expectBeside] : cases) {
        const auto gate = BuildInteractionOverlay({target}, [this] { Heard += "! "; });
        ASSERT_TRUE(gate);
        Test.Application.Run(2);
        EXPECT_EQ(Tap(onMissions), expectMissions);
        EXPECT_EQ(Tap(onStore), expectStore);
        EXPECT_EQ(Tap(beside), expectBeside);
        gate->RemoveOverlay();
        // Without the gate, the store receives its click again and no "!" is added.
        EXPECT_EQ(Tap(onStore), "store ");
    }
    // A search that finds nothing gives null instead of a gate without holes.
    EXPECT_FALSE(BuildInteractionOverlay({{false, "nothing", Click}}, [] {}));

    // Taps on a disabled button count too. While the button is missing, nothing is blocked.
    const auto gate =
        BuildInteractionOverlay({{false, "missions", Click}}, [this] { Heard += "!"; });
    missions->SetEnabled(false);
    // The log has no "missions", since the disabled button doesn't handle the click, yet the
    // listener at the root still sees it.
    EXPECT_EQ(Tap(onMissions), "!");
    missions->SetEnabled(true);
    // The parent must be fetched before the removal, because the button has none afterwards.
    const auto parent = missions->Parent()->shared_from_this();
    missions->RemoveFromHierarchy();
    EXPECT_EQ(Tap(onStore), "store ");
    parent->Add(missions);
    // Half a second covers a new layout of the button and at least one search, which is due every
    // 250 milliseconds. After that the gate blocks the store again.
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Tap(onStore), "");
}

TEST_F(TutorialOverlays, DialogsReceiveInputBeforeAGate) {
    using enum TargetInteractionEventType;
    const toolkit::Vector2 onMissions = Page->Q("missions")->WorldBound().Center();
    // Covers both ways in which a gate can take a touch: one that claims the whole screen and one
    // with a hole at the button.
    for (const ElementInteractionOverlayNodeData& target :
         {ElementInteractionOverlayNodeData{true, "", Click}, {false, "missions", PointerDown}}) {
        const auto gate = BuildInteractionOverlay({target}, [this] { Heard += "!"; });
        bool isAnswered = false;
        ModalUtils::Inform("It rains", "Take an umbrella.", [&] { isAnswered = true; });
        Test.RunSeconds(1);
        // The dialog is the top overlay and contains no target, so the tap doesn't count, although
        // it lies on the button's position.
        EXPECT_EQ(Tap(onMissions), "");
        auto& question = *Screens->OverlayScreens().back();
        // The dialog's button works through the gate. The tap answers the dialog but adds no "!".
        EXPECT_EQ(Tap(question.Q<StandardButton>()->WorldBound().Center()), "");
        EXPECT_TRUE(isAnswered);
        // Gives the dialog time to close. Once it has left the overlay stack, the same tap on the
        // page counts.
        Test.RunSeconds(1);
        EXPECT_EQ(Tap(onMissions), "!");
        // Each gate is removed before the next one is built, so that two gates can't both add a
        // "!".
        gate->RemoveOverlay();
    }

    // A tutorial's target may itself be in an overlay.
    ModalUtils::Inform("It rains", "Take an umbrella.");
    Test.RunSeconds(1);
    const auto gate = BuildInteractionOverlay(
        {{false, "confirmation-modal__confirm-button", Click}}, [this] { Heard += "!"; });
    // The top overlay contains the target this time, so the gate stays active and a tap beside the
    // button doesn't count.
    EXPECT_EQ(Tap({10, 10}), "");
    auto& button = *Screens->OverlayScreens().back()->Q("confirmation-modal__confirm-button");
    EXPECT_EQ(Tap(button.WorldBound().Center()), "!");
}

TEST_F(TutorialOverlays, CanPointAtTheHud) {
    engine::Node& hud = engine::Node::Create("Hud");
    // The node stays inactive until its document has a layout name and the Hud component is there,
    // so that both start with complete data.
    hud.SetActive(false);
    hud.AddComponent<UIDocument>().Layout = "Fight";
    hud.AddComponent<Hud>();
    hud.SetActive(true);
    Test.Application.Run(2);
    // The element "health" exists only in the fight's layout. A search on the screens must miss it
    // and give null, while a search in the HUD must find it.
    for (const bool isHudElement : {false, true}) {
        const auto overlay = BuildHighlightOverlay({{.VisualElementName = "health",
                                                     .HighlightAddressableAsset = "FTEHighlight",
                                                     .IsHudElement = isHudElement}});
        EXPECT_EQ(overlay != nullptr, isHudElement);
    }
    engine::Destroy(hud);
    Test.Application.Run(1);
    GameUIManager::Destroy();
}

TEST_F(TutorialOverlays, AHighlightPulsesFromItsFrame) {
    const auto overlay = BuildHighlightOverlay(
        {{.VisualElementName = "missions", .HighlightAddressableAsset = "FTEHighlight"}});
    const toolkit::Element& pulse = *overlay->Q("fte-highlight__frame-pulse");
    // Advances at least once and then until the pulse has the wanted visibility. This makes the
    // test independent of the length of the animation.
    const auto runUntil = [&](bool isVisible) {
        do {
            Test.Application.Run(1);
        } while ((pulse.ResolvedStyle().Opacity > 0) != isVisible);
    };
    runUntil(true);  // as the highlight appears
    // The first appearance is only awaited. The check then covers two repeats, because a pulse
    // could start correctly once and drift from its frame later.
    for (int i = 0; i < 2; ++i) {
        runUntil(false);
        runUntil(true);
        // The offset must be -8 each time the pulse becomes visible again, not the value at which
        // the previous pulse ended.
        EXPECT_FLOAT_EQ(pulse.Layout().x, -8);
    }
}

// A transform scale changes the size on screen but not the layout size of the element. The
// highlight must therefore follow the scaled bounds: 60, 30 and 120 for the three zooms.
TEST_F(TutorialOverlays, AHighlightFollowsTheZoomOfItsElement) {
    const auto overlay = BuildHighlightOverlay(
        {{.VisualElementName = "store", .HighlightAddressableAsset = "FTEHighlight"}});
    for (const float zoom : {1.f, 0.5f, 2.f}) {
        Page->SetTransformScale({zoom, zoom, 1});
        Test.Application.Run(2);
        EXPECT_FLOAT_EQ(overlay->Q("fte-highlight__container")->Layout().width, 60 * zoom);
    }
}

TEST_F(TutorialOverlays, PipsShowTheProgress) {
    const auto shown = ShowInLayer("FTEGameplayPipCounter");
    auto& counter = *shown->Q<FTEGameplayPipCounter>();
    using enum PipIconType;
    counter.Setup({Regular, Hold, SwipeLeft, SwipeUp}, "");
    // An empty prompt must set a class of its own.
    EXPECT_TRUE(counter.HasClass("fte-counter--no-prompt"));
    // The index is the last step reached, so -1 means that none is. With index 2, steps 0 to 2 are
    // done, and a failure marks only step 2. The last row goes back to 0 and checks that later
    // steps are reset.
    const struct {
        int Index;
        bool Failed;
        const char* Steps;
    } cases[] = {{-1, false, "...."}, {2, false, "+++."}, {2, true, "++-."}, {0, false, "+..."}};
    for (const auto& [index, failed, expected] : cases) {
        counter.UpdateCounter(index, failed);
        std::string steps;
        for (const auto* step : counter.All<FTEGameplayPipStep>()) {
            // Turns the status into a character by its numeric value: 0 is ".", 1 is "+" and 2 is
            // "-".
            steps += ".+-"[static_cast<int>(step->Status())];
        }
        EXPECT_EQ(steps, expected);
    }
}

TEST_F(TutorialOverlays, StayInTheSafeArea) {
    engine::Rect& safe = engine::Device::Current().SafeArea;
    // The device is shared by all tests, so the old area is kept and put back at the end. The left
    // inset of 128 and the width of 1024 are one tenth and eight tenths of 1280.
    const engine::Rect all = std::exchange(safe, {128, 72, 1024, 648});
    const auto speaker =
        BuildPortraitOverlay({.TextLocID = "There you are!",
                              .HeroTemplateID = "aska",
                              .Position = {.AnchorPosition = FEAnchorPosition::BottomLeft}});
    Test.Application.Run(2);
    const toolkit::Rect screen = Screens->Root()->WorldBound(),
                        place = speaker->Q<FTEPortraitDialogue>()->WorldBound();
    // The expectations are fractions of the root's size, so they hold whatever scale the interface
    // has. The dialogue is anchored at the bottom left and must touch both of these edges of the
    // safe area.
    EXPECT_FLOAT_EQ(place.x, screen.width / 10);
    EXPECT_FLOAT_EQ(place.y + place.height, screen.height * 9 / 10);
    const auto hint = ShowInLayer("FTEGameplayPipHint");
    Test.Application.Run(2);
    // The hint spans the full width of the safe area, which leaves a tenth of the screen free on
    // each side.
    EXPECT_FLOAT_EQ(hint->WorldBound().x, screen.width / 10);
    EXPECT_FLOAT_EQ(hint->WorldBound().width, screen.width * 8 / 10);
    safe = all;
}

// Comparing pictures needs rendered pixels, so this fixture asks for offscreen output, which the
// other tests do without.
struct TutorialPictures : TutorialOverlays {
    TutorialPictures() : TutorialOverlays(TestInterface::Outputs::Offscreen) {}
};

TEST_F(TutorialPictures, OfAllOverlays) {
    const auto speaker =
        BuildPortraitOverlay({.TextLocID = "There you are! The first gate is open. Shall we?",
                              .HeroTemplateID = "aska",
                              .BubblePosition = BubblePosition::TopRight,
                              .Position = {.AnchorPosition = FEAnchorPosition::BottomLeft}});
    // Sets the portrait and the name directly on the child elements, so the picture doesn't depend
    // on a lookup of the hero.
    speaker->Q<HeroPortrait>()->SetHeroAsset("aska_base_pose");
    speaker->Q<toolkit::Label>("fte-portrait__name")->SetText("Aska");
    Test.LoadPictures(*Screens->Root());  // before the endless animations below start
    // One overlay carries both highlights, so a single picture covers the square and the circle.
    const auto highlight = BuildHighlightOverlay({{.VisualElementName = "missions",
                                                   .HighlightAddressableAsset = "FTEHighlight",
                                                   .HighlightShape = FEHighlightShape::Square},
                                                  {.VisualElementName = "store",
                                                   .HighlightAddressableAsset = "FTEHighlight",
                                                   .HighlightShape = FEHighlightShape::Circle}});
    const auto pointer = BuildPointerOverlay(
        {{FERotationDirection::S,
          {.VisualElementName = "missions", .AnchorPosition = FEAnchorPosition::Top},
          FEPointerStyle::Hand},
         {FERotationDirection::W,
          {.VisualElementName = "store", .AnchorPosition = FEAnchorPosition::Right},
          FEPointerStyle::Arrow}});
    const auto pips = ShowInLayer("FTEGameplayPipCounter");
    auto& counter = *pips->Q<FTEGameplayPipCounter>();
    using enum PipIconType;
    counter.Setup({Regular, Hold, SwipeLeft, SwipeUp}, "Hit, then get away");
    // Index 1 without a failure shows the first two of the four steps as done.
    counter.UpdateCounter(1, false);
    const auto hint = ShowInLayer("FTEGameplayPipHint");
    hint->Q<FTEGameplayPipHint>()->InlineStyle().SetAlignSelf(toolkit::Align::FlexEnd);
    hint->Q<FTEGameplayPipHint>()->SetData("Swipe up", SwipeUp);
    // The highlights move all the time, so the picture is taken after a fixed time to catch them
    // in the same state.
    Test.RunSeconds(1);
    EXPECT_TRUE(
        engine::LooksLike(Test.Application.ReadScreen(), "screens/fte/testing/Overlays.png"));
}

}  // namespace
}  // namespace ui
