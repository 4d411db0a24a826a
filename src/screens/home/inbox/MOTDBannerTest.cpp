/*
 * Drives the banner with simulated fingers, time and published messages, and checks the title, the
 * active dot and the links that are sent. Publish feeds the store, Swipe plays a whole touch, and
 * Seen sums up the page as text. Further tests cover the countdown and its layout, and the last
 * one checks the news screen with the same messages.
 */
#include "screens/home/inbox/MOTDBanner.h"

#include "base/Clock.h"
#include "screens/home/inbox/InboxTesting.h"
#include "screens/home/inbox/NewsScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/menus/Paging.h"

namespace ui {
namespace {

using toolkit::PointerInput;

// Titles, IDs and links are all made from a message's number, so a title or link tells which
// message it came from.
class MOTDBannerTest : public WidgetTest {
protected:
    // The store is a singleton, and its messages would otherwise reach the next test.
    ~MOTDBannerTest() override { GameUIManager::Destroy(); }

    /// Publishes messages "0", "1" and so on, with a duration of 2 s each.
    void Publish(int count, base::Ticks end = {}) {
        std::vector<std::string> messages;
        for (int i = 0; i < count; ++i) {
            const std::string id = std::to_string(i);
            messages.push_back("i_d: '" + id + "' title_localized {translated: '" + id +
                               "'} duration {seconds: 2} call_to_action {url: 'game://" + id +
                               "'}");
        }
        // An end of 0 means that the message has none; a negative one lies in the past.
        PublishMessages(messages, end == base::Ticks()
                                      ? std::nullopt
                                      : std::optional(AvailabilityWindow::ServerNow() + end));
        Test.Application.Run(3);
    }
    /// Returns the message's title and the index of the active dot.
    std::string Seen() {
        // For example, "5.0" is message "5" with the first dot active, as there are only five
        // dots.
        return Document->Q<toolkit::Label>("title")->Text() + "." +
               std::to_string(Document->Q<PageMeter>()->CurIndex());
    }
    /// Drags a finger by the given steps, beginning `from` units to the right of the center, and
    /// lifts it.
    void Swipe(std::initializer_list<float> steps, float from = 0) {
        // The steps are relative to each other and not to the start: {60, -60} ends where it
        // began.
        toolkit::Vector2 at = Document->Q("input-handler")->WorldBound().Center();
        at.x += from;
        Pointer(PointerInput::Down, at);
        for (const float step : steps)
            Pointer(PointerInput::Move, at = at + toolkit::Vector2{step, 0});
        Pointer(PointerInput::Up, at);
    }
};

TEST_F(MOTDBannerTest, ChangesPagesAutomaticallyAndBySwipes) {
    std::string followed;
    const auto listening = GameUIManager::OnUIMessage<TrovLinkMessage>().Subscribe(
        [&](const TrovLinkMessage& message) { followed += message.URL + ";"; });
    Show<MOTDBanner>("MOTDBanner");
    Publish(6);
    // Each case starts on the page where the one before ended, so their order matters. Two swipes
    // to the right lead from page 1 over 0 to 5, and the timer then wraps from 5 to 0.
    const struct {
        const char* What;
        std::function<void()> Do;
        const char* Seen;
        const char* Followed;
    } cases[] = {
        {"at first", [] {}, "0.0", ""},
        {"time", [&] { Test.RunSeconds(2); }, "1.1", ""},
        {"a tap", [&] { Swipe({5}); }, "1.1", "game://1;"},
        {"a short swipe",
         [&] {
             // The way of 30 is too long for a tap, which ends at 10, and too short for a swipe,
             // which needs 40.
             Swipe({15, 15});
         },
         "1.1", ""},
        {"left", [&] { Swipe({-50}); }, "2.2", ""},
        {"right", [&] { Swipe({50}); }, "1.1", ""},
        {"a swipe forth and back",
         [&] {
             // The finger is lifted at a way of 0, which is no swipe, but having been 60 away it
             // is no tap either.
             Swipe({60, -60});
         },
         "1.1", ""},
        {"a long swipe forth and back",
         [&] {
             // The second step makes the way -125, beyond the 120 at which the page turns at once.
             // Coming back doesn't undo that. Starting 80 to the right leaves room for the way to
             // the left.
             Swipe({-60, -65, 125}, 80);
         },
         "2.2", ""},
        {"a swipe that ends beside the banner",
         [&] {
             // The finger is outside after the second step. Its way of 520 is more than 40, so
             // leaving the banner counts as a swipe to the right.
             Swipe({20, 500});
         },
         "1.1", ""},
        {"a swipe to the right, to the last page", [&] { Swipe({50}), Swipe({50}); }, "5.0", ""},
        {"the timer after a cancelled touch", [&] { Swipe({20}, 100), Test.RunSeconds(2); }, "0.0",
         ""},
    };
    for (const auto& [what, act, seen, link] : cases) {
        followed.clear();
        act();
        EXPECT_EQ(Seen(), seen) << what;
        EXPECT_EQ(followed, link) << what;
    }

    const toolkit::Vector2 middle = Document->Q("input-handler")->WorldBound().Center();
    // Publishes between press and lift, to see whether the touch survives the new list.
    const auto tapWhileTheyCome = [&](int messages) {
        followed.clear();
        Pointer(PointerInput::Down, middle);
        Publish(messages);
        Pointer(PointerInput::Up, middle);
        return followed;
    };
    Swipe({-50});
    EXPECT_EQ(tapWhileTheyCome(6), "game://1;") << "they are the same";
    EXPECT_EQ(Seen(), "1.1");
    // The changed list ends the touch and shows page 0, so the lift finds no finger to follow and
    // sends no link.
    EXPECT_EQ(tapWhileTheyCome(3), "") << "a different message from the one that was pressed";

    Pointer(PointerInput::Down, middle);
    // Straight down, the horizontal way stays 0, so leaving the banner ends the drag without
    // turning the page. The pointer must stay captured all the same.
    Pointer(PointerInput::Move, middle + toolkit::Vector2{0, 500});
    EXPECT_TRUE(Document->GetPanel()->Captor(1)) << "the finger would turn the hero";
    Pointer(PointerInput::Up, middle);

    Publish(0);
    // Longer than the 2 s of a message, so a timer that was still running would show.
    Test.RunSeconds(3);
    // Without steps this is a tap, and it still follows the link of the message that remains.
    Swipe({});
    EXPECT_EQ(Seen() + " " + followed, "0.0 game://0;") << "the last one stays";
    // The meter still has the three dots of the previous list, and the click on the third must be
    // ignored.
    Document->Q<PageMeter>()->Children()[2]->Send(toolkit::ClickEvent());
    EXPECT_EQ(Document->Q<toolkit::Label>("title")->Text(), "0")
        << "the message's page no longer exists";
}

TEST_F(MOTDBannerTest, ShowsWhenAMessageExpires) {
    Show<MOTDBanner>("MOTDBanner");
    // 53 hours are 2 days and 5 hours. The extra minute keeps the time that passes during the test
    // from turning this into 4 hours.
    const std::pair<base::Ticks, const char*> cases[] = {
        {{}, ""},
        {-std::chrono::hours(1), ""},
        {std::chrono::minutes(53 * 60 + 1), "ENDS IN 2D 5H"}};
    for (const auto& [end, expected] : cases) {
        Publish(1, end);
        const auto& label = *Document->Q<toolkit::Label>("ends-in");
        // A hidden label may still hold a text, so the text counts only while the label is
        // displayed.
        const bool isShown = label.ResolvedStyle().Display == toolkit::Display::Flex;
        EXPECT_EQ(isShown ? label.Text() : "", expected);
    }
}

TEST_F(MOTDBannerTest, LeavesRoomForLongTextsBesideTheCountdown) {
    Show<MOTDBanner>("MOTDBanner");
    // Returns the heights of title and caption. If the countdown took width from them, the texts
    // could wrap into more lines and the heights would differ.
    const auto heights = [&](std::optional<base::UtcTime> end) {
        PublishMessages({"i_d: 'ink' title_localized {translated: 'Tinte und Papier'} "
                         "message_localized {translated: 'Hedda kommt dreimal so oft'}"},
                        end);
        Test.Application.Run(3);
        return std::pair(Document->Q("title")->Layout().height,
                         Document->Q("caption")->Layout().height);
    };
    const auto natural = heights({});
    EXPECT_EQ(heights(AvailabilityWindow::ServerNow() + std::chrono::hours(53)), natural);
}

TEST_F(MOTDBannerTest, HidesTheCountdownOfAnExpiredMessage) {
    base::TestClock clock;
    Show<MOTDBanner>("MOTDBanner");
    const auto& label = *Document->Q<toolkit::Label>("ends-in");
    // The second round checks that a countdown comes back after one has run out. Its end is a
    // minute later than the first, so the banner doesn't take the message for the same one.
    for (int i = 0; i < 2; ++i) {
        Publish(1, std::chrono::minutes(1));
        EXPECT_EQ(label.Text(), "ENDS IN 1M");
        clock.Advance(std::chrono::minutes(1));
        Test.Application.Run(3);
        EXPECT_EQ(label.ResolvedStyle().Display, toolkit::Display::None);
    }
}

TEST_F(MOTDBannerTest, TheNewsScreenOpensTheSelectedMessage) {
    Publish(3);
    Document = Test.Interface.Documents().Instantiate("NewsScreen");
    Document->AddClass("layer");
    auto& screen = *Document->Q<NewsScreen>();
    screen.Setup("NewsScreen",
                 std::make_shared<NewsFeedData>(
                     GameUIManager::Instance().Store.State()->MotdMessages.Entities()),
                 false);
    Panel.Root().Add(Document);
    Test.Application.Run(3);
    // Gives the opened message's title, a colon and all headlines, with "<" after the selected
    // one: "2:012<" means that message 2 is open and its headline is marked.
    const auto seen = [&] {
        Test.Application.Run(3);
        std::string text = Document->Q("news-content")->Q<toolkit::Label>("title")->Text() + ":";
        for (auto* const headline : screen.All<NewsfeedHeadlineButton>()) {
            text += headline->Q<toolkit::Label>()->Text();
            if (headline->HasClass("item--selected")) text += "<";
        }
        return text;
    };
    // The first message is open without a click, because the screen selects it itself.
    EXPECT_EQ(seen(), "0:0<12");
    screen.All<NewsfeedHeadlineButton>().at(2)->Send(toolkit::ClickEvent());
    EXPECT_EQ(seen(), "2:012<");
}

}  // namespace
}  // namespace ui
