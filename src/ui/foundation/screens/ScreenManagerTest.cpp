/*
 * Runs scripted screen and overlay requests against a `ScreenManager` in a test interface and
 * checks what it publishes, shows and keeps loaded. The fixture subscribes to the manager's state,
 * turns each change into a short token of a shared trace, and translates text commands into calls
 * on the manager. Time moves on through commands such as "half" and "wait", so a scenario can
 * place a request in the middle of a transition. One test plays a table of such scenarios; the
 * others use the same commands to reach a situation and then examine layers, overlays, the
 * background or the log.
 */
#include "ui/foundation/screens/ScreenManager.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "base/Text.h"
#include "engine/audio/AudioManager.h"
#include "engine/device/Log.h"
#include "engine/graphics/Camera.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/BlurElement.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

struct A : Screen<ScreenData> {};
struct B : Screen<ScreenData> {};
struct C : Screen<ScreenData> {};
// Fails while it is being set up. A scenario that shows it expects no "+X" in the trace, only the
// previous screen coming back.
struct X : Screen<ScreenData> {
    void OnInit() override { throw base::IoError("no data"); }
};
struct M : Screen<ScreenData> {};
struct N : Screen<ScreenData> {};
// Closes itself before it has ever been visible. As an overlay opened with option "c" it leaves
// just "E?" in the trace: the hide callback runs, but neither "(E" nor "E!" appears.
struct E : Screen<ScreenData> {
    void OnInit() override { Close(); }  // there is nothing to show
};

namespace {

// Builds one small layout for each screen class, keyed by the class name, since that is also the
// screen's id. The ids must match the classes that the fixture registers. "Nothing" is
// deliberately in neither list, so that a scenario can ask for a screen that doesn't exist.
std::map<std::string, std::string> Documents() {
    std::map<std::string, std::string> files;
    for (const std::string id : {"A", "B", "C", "M", "N", "X", "E"}) {
        files[id + ".xml"] = "<ui:Document><" + id + "><ui:Button name=\"close-button\"/></" + id +
                             "></ui:Document>";
    }
    return files;
}

/// Runs a screen manager by text commands and records the states that it publishes: "+A" when the
/// screen A starts to appear, "A" when it has appeared, "-A" when it starts to disappear, and "."
/// when no screen is left. An apostrophe marks a transition backward. "(M" and "M)" stand for
/// opening and closing the overlay M, "A!" and "A?" for the show and hide callbacks of A's data.
class ScreenManagerTest : public testing::Test {
protected:
    ScreenManagerTest() {
        Test.Interface.Documents().Registry().Add<A, B, C, M, N, X, E>();
        Screens = &Test.AddScreens();
        // The state is replayed to each new subscriber, so the first value is skipped. Otherwise
        // every trace would begin with the idle state.
        Screens->ScreenState()
            .Skip(1)
            .Subscribe([this](const ScreenStateInfo& info) { Note(info); })
            .Keep();
    }

    void Note(const ScreenStateInfo& info) {
        const std::string& id = info.ScreenId;
        // Any direction other than `Backward` counts as forward, so only an explicit step back
        // gets an apostrophe or the closing form of an overlay.
        const bool forward = info.TransitionDirection != ScreenDirection::Backward;
        if (info.EventType == ScreenEventType::Overlay) {
            Trace += forward ? "(" + id : id + ")";
        } else if (info.EventType == ScreenEventType::None) {
            Trace += ".";
        } else if (info.ScreenState == ScreenStates::ShowingScreen) {
            // A screen that has appeared is noted without a direction. Going back to A therefore
            // gives "+A' A", not "+A' A'".
            Trace += id;
        } else {
            Trace += (info.ScreenState == ScreenStates::TransitionIn ? "+" : "-") + id;
            if (!forward) Trace += "'";
        }
        // Every token ends with a space, and so does every expected trace that isn't empty.
        Trace += " ";
    }

    // Each letter of `options` changes one setting, and letters can be combined: "io" turns off
    // both transitions, "ud" updates an existing screen and also lets duplicates through. Unknown
    // letters are ignored; if both "q" and "f" are given, the later one wins.
    ScreenDataPtr Data(const std::string& id, std::string_view options) {
        auto data = std::make_shared<ScreenData>();
        using Priority = ScreenData::PriorityType;
        for (const char option : options) {
            if (option == 'q') data->priority = Priority::Queue;
            if (option == 'f') data->priority = Priority::FrontOfQueue;
            if (option == 'i') data->ShowTransitionIn = false;
            if (option == 'o') data->ShowTransitionOut = false;
            if (option == 'd') data->IgnoreDuplicates = false;
            if (option == 'u') data->UpdateExisting = true;
            if (option == 'c') {
                // The id is captured by value because the callbacks run long after this function
                // has returned.
                data->ShowCallback = [this, id] { Trace += id + "! "; };
                data->HideCallback = [this, id] { Trace += id + "? "; };
            }
        }
        return data;
    }

    // Executes one command of the form "what id options", in which the last two words may be left
    // out. An unknown command does nothing and reports nothing, so a typing error shows up only as
    // a trace that doesn't match.
    void Do(std::string_view command) {
        const auto words = base::Split(command, ' ');
        const std::string_view what = words[0];
        const std::string id(words.size() > 1 ? words[1] : "");
        const std::string_view more = words.size() > 2 ? words[2] : "";
        const auto cleared = [this] { Trace += "cleared "; };
        if (what == "show") Screens->ShowScreen(id, Data(id, more));
        if (what == "overlay") Screens->ShowOverlay(id, Data(id, more));
        if (what == "replace") Screens->ReplaceScreen(id, Data(id, more));
        if (what == "back") Screens->GoBack();
        // Takes the route of a real back button, where anchors and open overlays count, whereas
        // "back" calls the manager directly.
        if (what == "press-back") BackButtonManager::Get().TryGoBack();
        if (what == "press-scrim") {
            // The result of the lookup is used unchecked, so this command may be given only while
            // the scrim is part of the root.
            Screens->Root()->Q("BlockingScrim")->Send(toolkit::ClickEvent());
        }
        if (what == "close") Screens->CloseScreen(id);
        if (what == "hide") Screens->CloseOverlay(id);
        // The replacement is always N, and the options apply to it, not to the overlay being
        // closed. "clear-with" does the same with C.
        if (what == "swap") Screens->ReplaceOverlay(id, "N", Data("N", more));
        if (what == "hide-all") Screens->CloseAllOverlays();
        if (what == "clear-to") Screens->ClearToScreen(id);
        if (what == "clear-with") Screens->ClearToScreenWith(id, "C", Data("C", more));
        if (what == "clear") Screens->ClearToRoot(cleared);
        if (what == "drop") Screens->ClearStackandQueue();
        if (what == "ensure") Screens->EnsureScreen(id, Data(id, more));
        if (what == "anchor-a") Screens->AddAnchor<A>();
        if (what == "take") Screens->TakeSnapshot("s");
        if (what == "apply") Screens->ApplySnapshot("s", false, true);
        // Short enough to end within a transition or a closing animation, while "wait" lasts long
        // enough for them to finish.
        if (what == "half") Test.RunSeconds(0.15f);
        if (what == "wait") Test.RunSeconds(1);
    }

    TestInterface Test{Documents()};
    ScreenManager* Screens = nullptr;
    std::string Trace;
};

// One row of the table: the commands, separated by commas, the exact trace they must produce, and
// the id of the active screen at the end, which is empty if there is none.
struct Scenario {
    const char* Commands;
    const char* Published;
    const char* Shown;  // the screen at the end
};

// To read a row, take the second one. A appears at once because nothing else is shown; B is
// queued, and C goes in front of it. Going back makes A leave with "-A' .", and the front of the
// queue follows with "+C C", while B is still waiting. In the third row, B covers A and is left
// again, so A's show callback runs twice.
constexpr Scenario Scenarios[] = {
    {"show A c,wait", "+A A A! ", "A"},
    {"show A q,show B q,show C f,wait,back,wait", "+A A -A' . +C C ", "C"},
    {"show A c,wait,show B,wait,back,wait", "+A A A! -A . A? +B B -B' . +A' A A! ", "A"},
    {"show A i,show B i,wait", "+A A -A . +B B ", "B"},
    {"show A io,show B io,back", "+A A -A . +B B -B' . +A' A ", "A"},
    {"show A,wait,show B,wait,close B,half,close B,wait", "+A A -A . +B B -B' . +A' A ", "A"},
    {"show A,wait,show B,wait,show C,close B,wait,back,wait",
     "+A A -A . +B B -B . +C C -C' . +A' A ", "A"},
    // Requests made during a transition wait until it has ended.
    {"show A,half,show B,wait", "+A A +B B ", "B"},
    {"show A,wait,back,half,show B,wait", "+A A -A' . +B B ", "B"},
    // A screen that is left while it is still appearing is never reported as shown.
    {"show A c,wait,show B c,half,half,half,back,half,back,wait", "+A A A! -A . A? +B -B' . B? ",
     ""},
    {"show A,show A,wait,show A,wait", "+A A ", "A"},
    {"show A,wait,replace B,wait,back,wait", "+A A -A' . +B B -B' . ", ""},
    {"show A,wait,overlay M c,wait,hide M,wait", "+A A (M M) M? ", "A"},
    {"overlay M,overlay M d,hide-all,wait", "(M (M M) M) ", ""},
    {"overlay M,overlay M,close M", "(M M) ", ""},
    {"overlay M c,half,hide M,half,hide M,close M,wait", "(M M) M? ", ""},
    // A screen or overlay that is closing doesn't count as a duplicate of the next one.
    {"overlay M,half,hide M,overlay M,half,hide M,wait", "(M (M M) M) ", ""},
    {"show A,wait,back,half,show A,wait", "+A A -A' . +A A ", "A"},
    {"overlay M,overlay E c,wait,hide M,wait", "(M E? M) ", ""},
    {"show A,wait,show B,wait,show C,wait,clear-to A,wait", "+A A -A . +B B -B . +C C -C' . +A' A ",
     "A"},
    {"show A,wait,show B,wait,clear-with A,wait", "+A A -A . +B B -B . +C C ", "C"},
    {"show A io,show B o,clear-with A,wait", "+A A -A . +B -B . +C C ", "C"},
    {"show A,wait,overlay M,overlay N,clear,wait", "+A A (M (N -A' . M) N) cleared ", ""},
    {"show A,half,clear,wait,show B,wait", "+A -A' . cleared +B B ", "B"},
    {"show A,wait,overlay M,drop,wait,show B,wait", "+A A (M . +B B ", "B"},
    {"anchor-a,show A,wait,press-back,show B,wait,press-back,wait", "+A A -A . +B B -B' . +A' A ",
     "A"},
    {"anchor-a,show A,wait,press-scrim,show B,wait,press-scrim,wait", "+A A -A . +B B -B' . +A' A ",
     "A"},
    // The back button is ignored while the next screen is on its way. Pressed again, it goes back
    // from there.
    {"show A,wait,show B,press-back,wait,press-back,wait", "+A A -A . +B B -B' . +A' A ", "A"},
    // The second half of a double tap is ignored.
    {"show A o,wait,show B i,press-scrim,wait", "+A A -A . +B B ", "B"},
    {"show A o,wait,show B,press-scrim,wait", "+A A -A . +B B ", "B"},
    {"anchor-a,show A,wait,show B,wait,ensure C,wait,back,wait",
     "+A A -A . +B B -B . +C C -C' . +A' A ", "A"},
    {"show A,wait,overlay M,press-back,wait,press-back,wait", "+A A (M M) -A' . ", ""},
    {"show A,wait,show B,wait,overlay M,take,apply,wait,wait,back,wait",
     "+A A -A . +B B (M -B' . M) +B (M B -B' . +A' A ", "A"},
    // Overlays that are closing aren't part of a snapshot.
    {"show A,wait,overlay M,overlay N,hide M,take,wait,apply,wait",
     "+A A (M (N M) -A' . N) +A (N A ", "A"},
    {"show Nothing,show A,wait", "+A A ", "A"},
    // If a screen fails to initialize, the previous one stays.
    {"show A,wait,show X,wait", "+A A -A . +A' A ", "A"},
    {"show A,wait,replace X,wait", "+A A -A' . +A' A ", "A"},
    // The next overlay opens no matter how the old one has been closed.
    {"overlay M,swap M,half,close M,wait,hide N,wait", "(M M) (N N) ", ""},
};

// All scenarios share one manager, so each must leave it empty for the next. The cleanup at the
// end of the loop is part of the test as well: it proves that no layout stays in use.
TEST_F(ScreenManagerTest, PublishesItsTransitions) {
    for (const Scenario& scenario : Scenarios) {
        SCOPED_TRACE(scenario.Commands);
        // Also drops what the cleanup of the previous scenario has published, including its
        // "cleared".
        Trace.clear();
        for (const std::string_view command : base::Split(scenario.Commands, ',')) Do(command);
        EXPECT_EQ(Trace, scenario.Published);
        EXPECT_EQ(Screens->ActiveScreen(), scenario.Shown);
        // Some scenarios end in the middle of an animation. Layouts are counted only after it has
        // finished.
        Do("wait");
        // One layout is expected for the current screen and one for each overlay. The scenario
        // that ends with A below a restored N must have two in use.
        const int shown = (Screens->CurrentScreen() ? 1 : 0) + Screens->OverlayScreens().size();
        EXPECT_EQ(Test.LayoutsInUse, shown);
        // The anchor would otherwise change how the back button behaves in later scenarios.
        // Removing it does no harm if none was set.
        Screens->RemoveAnchor<A>();
        Do("clear");
        Do("wait");
        EXPECT_EQ(Test.LayoutsInUse, 0);
    }
}

#ifndef NDEBUG
// The view is kept closed while the screens change, so its text can't have been collected along
// the way. It has to be built from the history when the view opens.
TEST_F(ScreenManagerTest, TheDebugViewListsExistingScreensWhenOpened) {
    for (const char* command : {"show A", "wait", "show B", "wait"}) {
        Do(command);
        Screens->ToggleDebugView(false);
    }
    Screens->ToggleDebugView(true);
    Test.Application.Run(1);
    const auto& document = *Screens->SceneNode().GetComponent<UIDocument>();
    const std::string text = document.Root()->Q<toolkit::Label>("debug-text")->Text();
    // The history is listed from the top, so B comes before A, directly after a heading.
    EXPECT_NE(text.find("</b>\nB\nA\n"), std::string::npos) << text;
}
#endif

TEST_F(ScreenManagerTest, AConfirmationBlursOnlyAVisibleScene) {
    // The scene needs a main camera, which the test interface is given here.
    engine::Node& eye = engine::Node::Create("Eye");
    eye.Tag = "MainCamera";
    eye.AddComponent<engine::Camera>();
    for (const auto& [background, isBlurred] : {std::pair("EMPTY_HOME", true), {"DARK", false}}) {
        Screens->SetBackgroundType(background, ScreenDirection::Forward);
        const ScreenDataPtr data = Data("M", "");
        data->BlurBackground = true;
        Screens->ShowOverlay("M", data);
        Test.Application.Run(1);
        // The blur element is expected in both cases; only its display style tells whether it is
        // in effect.
        const auto* const blur = Screens->GetLayer("OverlayContainer")->Q<BlurElement>();
        EXPECT_EQ(blur->ResolvedStyle().Display == toolkit::Display::Flex, isBlurred) << background;
        // Without this, the second M would be dropped as a duplicate of the first.
        Do("hide M");
        Do("wait");
    }
}

TEST_F(ScreenManagerTest, TheScreenStaysDarkBetweenTwoOverlays) {
    // Returns the opacity of the darkest visible scrim. The maximum is taken rather than the sum,
    // because one scrim at full opacity is enough to hide a change from one overlay to the next.
    const auto darkness = [&] {
        float most = 0;
        for (const auto& part : Screens->GetLayer("OverlayContainer")->Children()) {
            const toolkit::Resolved& style = part->ResolvedStyle();
            const bool isScrim = part->Name().ends_with("_scrim");
            if (isScrim && style.Visibility == toolkit::Visibility::Visible) {
                most = std::max(most, style.Opacity);
            }
        }
        return most;
    };
    Do("overlay M");
    Do("wait");
    // Removes M at once and leaves its scrim behind. In frames 0 and 1 that scrim alone must keep
    // the screen dark, until N opens in frame 2 and takes over without a dip.
    Do("close M");
    for (int frame = 0; frame < 30; ++frame) {
        if (frame == 2) Do("overlay N");  // for example after an answer of the server
        Test.Application.Run(1);
        EXPECT_EQ(darkness(), 1) << frame;
    }
    Do("close N");
    Do("wait");
    EXPECT_EQ(darkness(), 0);
}

TEST_F(ScreenManagerTest, AKeptOverlayCanBeShownAgain) {
    // Returns whether the first overlay is attached to a panel, and how many scrims M has. Needs
    // at least one open overlay. The expected pair is always one attached overlay with exactly one
    // scrim.
    const auto shown = [&] {
        int scrims = 0;
        for (const auto& part : Screens->GetLayer("OverlayContainer")->Children()) {
            scrims += part->Name() == "M_scrim";
        }
        return std::pair(Screens->OverlayScreens().front()->GetPanel() != nullptr, scrims);
    };
    const std::pair alone(true, 1);
    Do("overlay M ud");
    Do("wait");
    EXPECT_EQ(shown(), alone);
    Do("overlay M ud");
    Do("wait");
    EXPECT_EQ(shown(), alone) << "shown twice";
    Do("hide M");
    Do("half");
    // The hiding animation is still running at this point, and its end must not take away the
    // overlay that has just been shown again.
    Do("overlay M ud");
    Do("wait");
    EXPECT_EQ(shown(), alone) << "shown while it hides";
    Do("close M");
    // The overlay is already gone, but its old scrim may still be there. After the wait, only one
    // may be left.
    Do("overlay M ud");
    Do("wait");
    EXPECT_EQ(shown(), alone) << "shown while its scrim fades";
}

TEST_F(ScreenManagerTest, AClosedOverlayCannotCloseItsReplacement) {
    Do("overlay M");
    // This copy of the pointer keeps the overlay alive after it has been removed. The new one has
    // the same id, so closing by id alone would hit the wrong overlay.
    const auto gone = Screens->OverlayScreens().front();
    Do("close M");
    Do("overlay M");
    gone->Close();
    Do("wait");
    EXPECT_EQ(Screens->OverlayScreens().size(), 1u);
}

TEST_F(ScreenManagerTest, TheBackButtonClosesTheTopmostOverlayOnce) {
    Do("overlay M");
    const auto lower = Screens->OverlayScreens().front();
    Do("overlay M d");
    // The second press comes while the upper overlay is still closing. It must not fall through to
    // the lower one.
    for (const char* const command : {"press-back", "half", "press-back", "wait"}) Do(command);
    ASSERT_EQ(Screens->OverlayScreens().size(), 1u);
    // Compares the objects, since both overlays have the id M.
    EXPECT_EQ(Screens->OverlayScreens().front(), lower);
}

TEST_F(ScreenManagerTest, AClosingScreenCannotOpenAnother) {
    // Tap after the screen has appeared, and while it is still appearing.
    for (const char* const tapped : {"wait", "half"}) {
        SCOPED_TRACE(tapped);
        // The second pass must not start with the B that the first one has left.
        Do("drop");
        Do("show A");
        Do(tapped);
        toolkit::Element& screen = *Screens->CurrentScreen();
        // The target advances with each tap: the first asks for B, the second for C. If the second
        // tap got through, C would be active or pending at the end.
        const auto leads = screen.On<toolkit::ClickEvent>(
            [&, next = 'B'](auto&) mutable { Do(std::string("show ") + next++); });
        for (int tap = 0; tap < 2; ++tap) screen.Send(toolkit::ClickEvent());
        Do("wait");
        Do("wait");
        EXPECT_EQ(Screens->ActiveScreen(), "B");
        EXPECT_FALSE(Screens->HasPendingScreens());
    }
}

TEST_F(ScreenManagerTest, AnAppearingScreenStaysIfTheNextOneIsClosedBeforehand) {
    Do("show A");
    Do("half");
    const std::string background = Screens->Background()->CurType();
    const ScreenDataPtr next = Data("B", "");
    // B wants its own background, so a change made before B is really on its way would be noticed.
    next->BgType = "DARK";
    Screens->ShowScreen("B", next);
    Screens->CloseScreen(next);
    Do("wait");
    EXPECT_EQ(Trace, "+A A ");
    EXPECT_EQ(Screens->Background()->CurType(), background);
}

TEST_F(ScreenManagerTest, ASecondTapOutsideAnOverlayDoesNothing) {
    int errors = 0;
    const auto log = engine::Log::Listen(
        [&](const engine::Log::Message& line) { errors += line.Type == engine::LogType::Error; });
    toolkit::Panel& panel = *Screens->Root()->GetPanel();
    // Taps outside the overlay, then runs up to 60 frames, stopping as soon as no overlay is left.
    // Returns the number still open.
    const auto tap = [&] {
        for (const auto what : {toolkit::PointerInput::Down, toolkit::PointerInput::Up}) {
            Test.Touch(panel, what, {5, 200});
        }
        // The overlay is gone before its scrim has faded out.
        for (int frame = 0; frame < 60 && !Screens->OverlayScreens().empty(); ++frame) {
            Test.Application.Run(1);
        }
        return Screens->OverlayScreens().size();
    };
    Do("overlay M");
    // Lets the touch pass through the overlay to the scrim behind it.
    Screens->OverlayScreens().front()->SetPicking(toolkit::Picking::Ignore);
    // The overlay stays open, so all 60 frames run. This puts enough time between its opening and
    // the next tap for that one to count.
    EXPECT_EQ(tap(), 1u) << "the second tap of the double tap that opened the overlay";
    EXPECT_EQ(tap(), 0u);
    // No frame has run since the overlay went away, so this tap meets a scrim that is still fading
    // and has nothing left to close.
    EXPECT_EQ(tap(), 0u);
    EXPECT_EQ(errors, 0);
}

// Without a sound bank each sound is logged as missing.
TEST_F(ScreenManagerTest, PlaysTransitionSoundsOnlyAfterThePlayersFirstTouch) {
    engine::AudioManager audio(nullptr);
    std::string missed;
    const auto log = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Text.find("ScreenTransition") != std::string::npos) missed += "whoosh ";
    });
    Do("show A");
    Do("wait");
    EXPECT_EQ(missed, "");
    Test.Application.World().Input.Push(engine::Finger{.Phase = engine::TouchPhase::Began});
    // Gives the touch time to be processed before the next transition begins.
    Do("wait");
    Do("show B");
    // Checked without waiting, since the sound belongs to the start of the transition. The single
    // entry also shows that A's earlier transition isn't made up for.
    EXPECT_EQ(missed, "whoosh ");
}

}  // namespace
}  // namespace ui
