/*
 * Plays rifts against a local server with a simulated clock. The fixture sets up a schedule and
 * moves the clock to shortly after a rift has opened, from where the tests start, win, claim or
 * outwait it. They compare the cards as text, using Dump. Clock changes alone fetch nothing, so
 * tests use Pass to fetch the new state, or advance the clock directly where the screen has to
 * react by itself.
 */
#include "localserver/Interceptor.h"
#include "localserver/RiftsService.h"
#include "localserver/trials.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "modes/rifts/RiftsManager.h"
#include "platform/core/ClockManager.h"
#include "screens/home/DynamicPanels.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/rifts/RiftCard.h"
#include "screens/missions/rifts/RiftSelectScreen.h"
#include "screens/missions/select/VolumeAndBookSelectScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/widgets/inputs/Selector.h"

namespace ui {
namespace {

using namespace std::chrono_literals;

/// A rift opens every hour, for 40 minutes.
class Rifts : public StoriesTest {
protected:
    // First waits until no rift is open, then until one opens. With steps of ten minutes, each
    // test therefore starts at most ten minutes into the 40 minutes, and Pass(40min) lands in the
    // gap before the next rift.
    Rifts() {
        PutResource("currency/hc", "", "presentable {icon: 'icon-currencies-hard'}");
        PutItem("cxp/small", "", "presentable {icon: 'icon-rewards-bottle-3'}");
        client.LoadAssets();
        client.Assets.Put("server-rifts", "rifts",
                          platform::Parse<localserver::RiftSchedule>(
                              "mission_i_ds: 'harbor_rifts_tide' every_minutes: 60 "
                              "open_minutes: 40"));
        client.Server.Get<localserver::RiftsService>();
        auto& rifts = client.Get<modes::RiftsManager>();
        while (!rifts.ActiveRiftMissionIDs().empty()) Pass(10min);
        while (rifts.ActiveRiftMissionIDs().empty()) Pass(10min);
    }
    // Advances the clock, then fetches the rifts and the activations in that order. Pass(0min)
    // only fetches.
    void Pass(base::Ticks time) {
        client.Clock.Advance(time);
        Await(client.Get<modes::RiftsManager>().OnLogin());
        Await(missions.RefreshMissionActivations());
    }
    /// Starts the rift and wins its fight.
    void Win(const std::string& id) {
        using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;
        // The rewards are not claimed here, so the mission remains started and its card shows
        // status 2.
        Open(id);
        Await(missions.StartMission(id));
        Await(missions.MoveToAndStartEncounter(id, id + "-fight"));
        Await(missions.ResolveEncounter(id, id + "-fight", RESOLVE_STATE_SUCCESS));
    }
    /// Returns name, difficulty and status of each rift.
    std::string Dump(toolkit::Element& screen) {
        // The status is the number of the enum value: 1 is ready, 2 in progress and 3 complete.
        // "Tide Rift Normal 1. " is thus a rift that can be started at Normal.
        std::string text;
        for (auto* const card : screen.All<RiftCard>()) {
            // A card without a data source shows no rift.
            if (!card->DataSourceOfType()) continue;
            const RiftCardData& data = *card->DataSourceOfType();
            text += data.Name() + " " + data.DifficultyLabel() + " " +
                    std::to_string(static_cast<int>(data.Status())) + ". ";
        }
        return text;
    }
};

TEST_F(Rifts, CanBeStartedAtADifficultyAndResumed) {
    auto& screen = Stage->Show<RiftSelectScreen>();
    Run();
    EXPECT_EQ(Dump(screen), "Tide Rift Normal 1. ");
    // Starting at index 0, the steps lead to 1, 2, 3, 3, 2 and 1, which is Hard. The fourth one is
    // clamped at the end of the list; if it were counted, the last two would end at 2.
    for (const int step : {1, 1, 1, 1, -1, -1}) screen.Q<Selector>()->SelectorButtonCallback(step);
    Run();
    EXPECT_EQ(Dump(screen), "Tide Rift Hard 1. ");
    const auto enter = [&] {
        Stage->Press("rift-select-screen__enter-rift");
        const auto sent = LastSent<TrovGoToMissionMessage>();
        return sent ? sent->MissionID : "";
    };
    EXPECT_EQ(enter(), "harbor_rifts_tide-hard");

    Await(missions.StartMission("harbor_rifts_tide-hard"));
    Run();
    EXPECT_EQ(Dump(screen), "Tide Rift Hard 2. ");
    screen.Q<Selector>()->SelectorButtonCallback(-1);
    EXPECT_EQ(Dump(screen), "Tide Rift Hard 2. ") << "the rift has been started";
    Stage->Screens->GoBack();
    Run();
    // The selection now follows from the progress: Hard is chosen over the first difficulty
    // because it has been started.
    EXPECT_EQ(Dump(Stage->Show<RiftSelectScreen>()), "Tide Rift Hard 2. ");
}

TEST_F(Rifts, TheirNameIsTheTitleOfTheResumeTile) {
    std::string title;
    const auto following =
        GetDynamicPanelTitleAsObservable("resume_rift").Subscribe([&](const auto& now) {
            title = now.value_or("none");
        });
    // Holds without running a frame, as the subscription delivers the current title at once.
    EXPECT_EQ(title, "none");
    Await(missions.StartMission("harbor_rifts_tide-hard"));
    RunUntil([&] { return title == "Tide Rift"; });
    Await(missions.AbandonMission("harbor_rifts_tide-hard"));
    RunUntil([&] { return title == "none"; });
}

TEST_F(Rifts, StayAvailableUntilTheirRewardsAreClaimed) {
    Win("harbor_rifts_tide");
    // The rift has closed by now and has no activation, so only its started mission keeps it in
    // the list.
    Pass(40min);
    EXPECT_EQ(Dump(Stage->Show<RiftSelectScreen>()), "Tide Rift Normal 2. ");
    std::string title;
    const auto following =
        GetDynamicPanelTitleAsObservable("resume_rift").Subscribe([&](const auto& now) {
            title = now.value_or("none");
        });
    Run();
    EXPECT_EQ(title, "Tide Rift") << "the home screen also offers to resume the rift";
}

TEST_F(Rifts, CanBePlayedAtAnotherDifficultyAfterTheirRewardsWereClaimed) {
    Win("harbor_rifts_tide");
    // Claiming completes the rift and ends its started state, which unlocks the selector again.
    // The rift is still open, so Hard can be selected and is ready.
    Await(missions.CompleteMission("harbor_rifts_tide", true));
    auto& screen = Stage->Show<RiftSelectScreen>();
    Run();
    EXPECT_EQ(Dump(screen), "Tide Rift Normal 3. ");
    screen.Q<Selector>()->SelectorButtonCallback(1);
    EXPECT_EQ(Dump(screen), "Tide Rift Hard 1. ");
}

TEST_F(Rifts, StayOpenForAsLongAsARewardHasOpenedThem) {
    // Activates Hard independently of the schedule. After the scheduled rift has opened and closed
    // again, Normal is gone and Hard is the only difficulty left.
    Give("mact", "harbor_rifts_tide-hard", 1);
    Pass(60min);  // the rift opens again
    Pass(40min);
    auto& screen = Stage->Show<RiftSelectScreen>();
    Run();
    EXPECT_EQ(Dump(screen), "Tide Rift Hard 1. ");
}

TEST_F(Rifts, AppearWhileTheScreenIsOpen) {
    Pass(40min);
    auto& screen = Stage->Show<RiftSelectScreen>();
    EXPECT_EQ(Dump(screen), "");
    // Advances the clock without Pass, so nothing is fetched by the test. The rift can only appear
    // because the countdown of the screen ends and asks the server for it.
    client.Clock.Advance(*client.Get<modes::RiftsManager>().NextRiftAvailableAt() -
                         client.Get<platform::ClockManager>().ServerNow());
    client.Clock.Advance(500ms);  // the countdown is only checked at intervals
    RunUntil([&] { return Dump(screen) == "Tide Rift Normal 1. "; });
}

TEST_F(Rifts, HideTheCountdownUntilTheServerResponds) {
    Pass(40min);
    auto& screen = Stage->Show<RiftSelectScreen>();
    const auto isShown = [&] {
        return MustQ(screen, "rift-select-screen__timer-container").ResolvedStyle().Display ==
               toolkit::Display::Flex;
    };
    RunUntil(isShown);
    {
        // Fails every call to the server until the end of this block. The countdown runs out
        // meanwhile, and its container must stay hidden instead of showing an expired time.
        const localserver::Interceptor offline(
            [](const std::string&, localserver::Call&) -> std::optional<std::string> {
                throw localserver::Error(grpc::UNAVAILABLE, "away");
            });
        client.Clock.Advance(20min + 500ms);
        RunUntil([&] { return !isShown(); });
    }
    // The server answers again. Fetching without advancing the clock delivers the time of the next
    // rift, which brings the countdown back.
    Pass(0min);
    RunUntil(isShown);
}

TEST_F(Rifts, CloseWhileAnotherScreenIsOpen) {
    auto& screen = Stage->Show<RiftSelectScreen>();
    Run();
    EXPECT_EQ(Dump(screen), "Tide Rift Normal 1. ");
    Stage->Show<VolumeAndBookSelectScreen>();
    Run();
    // The rift closes while the other screen covers this one, so going back must not show the old
    // card.
    Pass(40min);
    Stage->Screens->GoBack();
    Run();
    EXPECT_EQ(Dump(*Stage->Screens->CurrentScreen()), "");
}

TEST_F(Rifts, KeepTheirDifficultyWhileAnotherScreenIsOpen) {
    auto& screen = Stage->Show<RiftSelectScreen>();
    Run();
    screen.Q<Selector>()->SelectorButtonCallback(1);
    Stage->Show<VolumeAndBookSelectScreen>();
    Run();
    Stage->Screens->GoBack();
    Run();
    // Nothing was started, so Hard can only come from the selection that the card has kept.
    EXPECT_EQ(Dump(*Stage->Screens->CurrentScreen()), "Tide Rift Hard 1. ");
}

TEST_F(Rifts, MatchTheirPicture) {
    // The stage is reopened for each width, so the screen has to be shown anew each time.
    EXPECT_TRUE(LooksInEachShape("screens/missions/rifts/testing/Rifts", [this](float width) {
        Reopen(Outputs::Offscreen, width);
        Stage->Show<RiftSelectScreen>();
        Run(2);
        return Stage->Test.Application.ReadScreen();
    }));
}

}  // namespace
}  // namespace ui
