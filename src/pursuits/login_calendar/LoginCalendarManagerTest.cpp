/*
 * Plays through a calendar against a local server whose clock the test moves, and compares the
 * player's progress as a short text. The steps build on each other: each claim, pause and repair
 * changes the server's state that the next expectation reads.
 */
#include "pursuits/login_calendar/LoginCalendarManager.h"

#include "economy/testing/EconomyTest.h"
#include "localserver/LoginCalendarService.h"
#include "pursuits/assets/login_calendar/client/login_calendar.pb.h"
#include "pursuits/services/login_calendar/game/v1/login_calendar.pb.h"

namespace pursuits {
namespace {

using namespace std::chrono_literals;

class LoginCalendarManagerTest : public economy::EconomyTest {
protected:
    LoginCalendarManagerTest() : EconomyTest({platform::CreateManager<LoginCalendarManager>}) {
        client.Server.Get<localserver::LoginCalendarService>();
        const std::string coin = "reward {entries {type: 'rss' i_d: 'coin' quantity: '1'}}";
        // The listed days jump from 2 to 7, and day 7 is a milestone without a reward.
        client.Assets.Put("login_calendar", "week",
                          platform::Parse<LoginCalendarManager::Calendar>(
                              "i_d: 'week' days {day: 1 " + coin + "} days {day: 2 " + coin +
                              "} days {day: 7 milestone: true} repair {enabled: true "
                              "grace_window_days: 1 cost {entries {type: 'rss' i_d: 'coin' "
                              "quantity: '1'}}}"));
        client.LoadAssets();
    }

    /// Lists the days, with claimed ones in brackets, then the possible actions and the streak.
    std::string Seen() {
        // Asks the server first, because claims and repairs don't update the manager's own lists.
        calendars.GetActiveStates().Get();
        std::string text;
        for (const auto& calendar : calendars.CalendarsWithState()) {
            for (const DayWithState& day : calendar->Days) {
                const std::string number = std::to_string(day.Day);
                // Numbers follow each other without a separator: "[1]27" means that day 1 is
                // claimed and days 2 and 7 are not.
                text += day.Claimed ? "[" + number + "]" : number;
            }
            text += " on " + std::to_string(calendar->CurrentDay());
            if (calendar->CanClaimToday()) text += " claim";
            if (calendar->RepairAvailable()) text += " repair";
        }
        return text + " streak " + std::to_string(calendars.Streak()->streak());
    }

    // Initialized before the constructor's body runs, so the manager is obtained before the assets
    // are loaded.
    LoginCalendarManager& calendars = client.Get<LoginCalendarManager>();
};

TEST_F(LoginCalendarManagerTest, EachDayBringsAReward) {
    EconomyTest::Login();
    calendars.OnLogin().Get();
    EXPECT_EQ(Seen(), "127 on 1 claim streak 0");
    calendars.Claim("week").Get();
    // The state is only updated by the next request.
    EXPECT_FALSE(calendars.CalendarsWithState()[0]->Days[0].Claimed);
    EXPECT_EQ(Seen(), "[1]27 on 1 streak 1");
    EXPECT_THROW(calendars.Claim("week").Get(), base::Exception);
    client.Clock.Advance(24h);
    EXPECT_EQ(Seen(), "[1]27 on 2 claim streak 1");
    calendars.Claim("week").Get();
    // A day is missed. The claim still takes the next listed day, 7, but the streak falls back to
    // 1 and a repair is offered; the repair brings it to 3, one for each claim.
    client.Clock.Advance(48h);
    calendars.Claim("week").Get();
    EXPECT_EQ(Seen(), "[1][2][7] on 7 repair streak 1");
    calendars.Repair("week").Get();
    EXPECT_EQ(Seen(), "[1][2][7] on 7 streak 3");
    EXPECT_EQ(calendars.Restart("week").Get().player().claimed_days_size(), 0);
    // Days 1 and 2 brought one coin each and the repair cost one, which leaves 1.
    WaitFor([&] { return ResourceQuantity("coin") == 1; });

    // The logout clears the progress and the streak, while the config data stays.
    calendars.OnLogout().Get();
    EXPECT_TRUE(calendars.CalendarsWithState().empty());
    EXPECT_EQ(calendars.Streak()->streak(), 0);
    EXPECT_EQ(calendars.Calendars().size(), 1U);
}

}  // namespace
}  // namespace pursuits
