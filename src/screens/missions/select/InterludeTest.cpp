/*
 * Plays interludes, the comic stories before or after a mission, on a local server. Begin asks the
 * manager which interlude is due, while Show and Open take its ID directly. All of them count the
 * calls of the end callback in Ended. The tests advance by taps, hold, go back or open something
 * that can't be shown, and then check that the story has ended, in some cases also that its
 * mission is complete.
 */
#include "localserver/missions.pb.h"
#include "modes/fighting/MissionInterludeManager.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/select/MissionInterludeScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/BackButtonManager.h"

namespace ui {
namespace {

using modes::InterludeType;

class Interludes : public StoriesTest {
protected:
    Interludes() {
        client.Server.Players.Run(client.Id, [](localserver::Player& player) {
            auto& saved = player.State<localserver::SavedMissions>();
            (*saved.mutable_completions())["harbor-lights"] = 1;  // otherwise they are locked
        });
    }
    /// Opens the story before or after that mission, which must be due.
    MissionInterludeScreen& Begin(const std::string& mission, InterludeType type) {
        // The manager maps the mission to its interlude: the end of "harbor-lights" leads to
        // "smugglers-song".
        const auto due = Await(
            client.Get<modes::MissionInterludeManager>().CheckInterludeForMission({mission, type}));
        EXPECT_TRUE(due.ShouldStart);
        return Show(due.InterludeMissionID);
    }
    MissionInterludeScreen& Show(const std::string& interlude) {
        Open(interlude);
        Run();
        return dynamic_cast<MissionInterludeScreen&>(*Stage->Screens->CurrentScreen());
    }
    // Doesn't run any frames, so a test can also open an interlude that ends at once and never
    // becomes the current screen.
    void Open(const std::string& interlude) {
        Stage->Screens->ShowScreen<MissionInterludeScreen>(
            std::make_shared<MissionInterludeScreenData>(interlude, [this] { ++Ended; }));
    }
    /// Returns the numbers of the page's visible panels, each followed by its visible texts.
    static std::string Page(toolkit::Element& screen) {
        // Art and texts are matched by index, so both holders need four children. A panel counts
        // only at full opacity, not while it fades in. Panel 1 with its caption and panel 2
        // without text give "[1]", the caption, "|" and "[2]".
        std::string page;
        for (int i = 0; i < 4; ++i) {
            const auto& art = screen.Q("panels-art-holder")->Children()[i];
            if (art->ResolvedStyle().Opacity == 1) page += "[" + std::to_string(i + 1) + "]";
            for (const auto& text : screen.Q("panels-text-holder")->Children()[i]->Children()) {
                if (text->ResolvedStyle().Display == toolkit::Display::None) continue;
                for (const auto* label : text->All<toolkit::Label>()) page += label->Text() + "|";
            }
        }
        return page;
    }

    // A count instead of a flag, so that a callback called twice is noticed.
    int Ended = 0;
};

TEST_F(Interludes, AdvanceWithEachTap) {
    auto& screen = Begin("harbor-lights", InterludeType::End);
    const std::string caption = "Below the harbor, later that night.|",
                      light = "You lit it again. She will have seen that.|",
                      sea = "The sea, girl. It never forgets a light.|",
                      out = "Far out, something turned around.|";
    const auto& hand = *screen.Q("tap-hint");
    // With only a caption visible, a hand indicates that the story waits for a tap.
    RunUntil([&] { return hand.ResolvedStyle().Opacity > 0; });
    // Each entry is what is visible before the next tap. A tap adds either a panel or a text,
    // until the tenth entry starts a new page with its first panel. The tap after the last entry
    // ends the story.
    for (const std::string& page :
         {caption, "[1]" + caption, "[1]" + caption + "[2]", "[1]" + caption + "[2]" + light,
          "[1]" + caption + "[2]" + light + "Who will?|",
          "[1]" + caption + "[2]" + light + "Who will?|[3]",
          "[1]" + caption + "[2]" + light + "Who will?|[3]" + sea,
          "[1]" + caption + "[2]" + light + "Who will?|[3]" + sea + "[4]",
          "[1]" + caption + "[2]" + light + "Who will?|[3]" + sea + "[4]" + out, std::string("[1]"),
          std::string("[1]Then let it come.|")}) {
        EXPECT_EQ(Page(screen), page);
        Tap(screen);
        // The hint has to disappear with the first tap.
        if (page == caption) EXPECT_EQ(hand.ResolvedStyle().Opacity, 0);
    }
    RunUntil([&] { return Ended > 0; });
    // Runs on after the end, so that a second call of the callback would show in the count.
    Run();
    EXPECT_EQ(Ended, 1);
    EXPECT_TRUE(Stage->Screens->ActiveScreen().empty());
    EXPECT_TRUE(missions.GetMission("smugglers-song")->IsComplete());
}

TEST_F(Interludes, AreSkippedByALongPress) {
    auto& screen = Begin("night-market", InterludeType::Start);
    auto& panel = *screen.GetPanel();
    using enum toolkit::PointerInput::Kind;
    const auto hold = [&](float seconds) {
        Stage->Test.Touch(panel, Down, {300, 200});
        Run(seconds);
        Stage->Test.Touch(panel, Up, {300, 200});
        Run();
    };
    // Half a second is too short to skip and must not end the story, whereas 1.2 seconds must.
    hold(0.5f);
    EXPECT_EQ(Ended, 0);
    hold(1.2f);
    RunUntil([&] { return Ended > 0; });
    EXPECT_TRUE(missions.GetMission("before-the-market")->IsComplete());
}

TEST_F(Interludes, EndWhenThePlayerGoesBack) {
    Begin("night-market", InterludeType::Start);
    // Going back counts as having seen the story, so its mission is completed as well.
    BackButtonManager::Get().TryGoBack();
    RunUntil([&] { return Ended > 0; });
    EXPECT_TRUE(missions.GetMission("before-the-market")->IsComplete());
}

TEST_F(Interludes, EndImmediatelyIfTheyCannotBeShown) {
    // Neither an empty ID, an unknown one nor an ordinary mission can be shown. The callback must
    // still come exactly once, or whoever waits for the end would be stuck, and no screen may
    // remain.
    for (const char* lost : {"", "nowhere", "harbor-lights"}) {
        Ended = 0;
        Open(lost);
        RunUntil([&] { return Ended > 0; });
        Run();
        EXPECT_EQ(Ended, 1) << lost;
        EXPECT_TRUE(Stage->Screens->ActiveScreen().empty()) << lost;
    }
}

TEST_F(Interludes, MatchTheirPictures) {
    const auto picture = [this](int taps) {
        // Captures `taps` by value, because the inner function is called after `picture` has
        // returned.
        return [this, taps](float width) {
            Reopen(Outputs::Offscreen, width);
            auto& screen = Show("smugglers-song");
            for (int i = 0; i < taps; ++i) Tap(screen);
            Run();
            return Stage->Test.Application.ReadScreen();
        };
    };
    // Counted from the first caption, eight taps complete the first page with all four panels and
    // their texts. Ten taps reach the second page, with its panel and text.
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/Comic", picture(8)));
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/ComicSplash", picture(10)));
}

}  // namespace
}  // namespace ui
