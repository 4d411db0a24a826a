/*
 * Tests the mission drawers in a running interface with a test client. One test follows the
 * player's path from the briefing through the question about another mission; the other compares
 * both drawers with stored pictures in several shapes. The fixture supplies the briefing's data,
 * starts a second mission when a test needs one, and opens a drawer as an overlay.
 */
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/select/MissionDrawers.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {
namespace {

class MissionDrawers : public StoriesTest {
protected:
    MissionDrawers() {
        // These entries supply the icons for the currency and the item, and are put in place
        // before the assets are loaded.
        PutResource("currency/hc", "", "presentable {icon: 'icon-currencies-hard'}");
        PutItem("consumable/healing", "", "presentable {icon: 'icon-rewards-bottle-3'}");
        client.LoadAssets();
    }

    // Describes "reef-run" with one requirement met and one open, so both kinds of row appear.
    // Book and ViewMap stay unset, so there is no rewards button and the map button would only
    // close the drawer.
    std::shared_ptr<SideDrawerMissionSelectData> Brief() {
        const auto data = std::make_shared<SideDrawerMissionSelectData>();
        data->Title = "REEF RUN";
        data->Subtitle = "Chapter 1";
        data->Description = "Whoever holds the pier holds the harbour.";
        data->Cost.Costs = {{"icon-currencies-hard", "12"}};
        data->Requirements = {{true, "Win Harbor Lights"}, {false, "3 Heroes at level 10", "2/3"}};
        data->Modifiers = {"icon-effect-bleed", "icon-effect-attack-up"};
        data->Opponents = {std::make_shared<const modes::CharacterWithHealth>(
                               MakeHero("nyala", Rarity::T4, "tactics", 27, 4310), 1.f),
                           std::make_shared<const modes::CharacterWithHealth>(
                               MakeHero("borin", Rarity::T1, "resilience", 8, 1120), 1.f)};
        data->Rewards = Open("harbor-lights")->GetConsolidateFirstTimeRewards();
        data->MissionId = "reef-run";
        // Counts the calls, which lets a test prove that Prepare was held back.
        data->Prepare = [this] { ++prepared; };
        return data;
    }
    void StartAnother() {
        Await(missions.StartMission("harbor-lights"));
        // The server reports the activity in a separate notification.
        const auto& activities = client.Get<pursuits::ActivitiesManager>();
        // Waiting for StartMission alone isn't enough, because the drawer's notice depends on the
        // list of activities.
        RunUntil([&] { return !activities.Activities().empty(); });
    }
    // Opens the drawer, lets the interface run so that it gets built, and finds it by type in the
    // panel. The drawer must be there, as the result of the query is dereferenced.
    template <class T, class D>
    T& Show(const std::shared_ptr<D>& data) {
        Stage->Screens->ShowOverlay<T>(data);
        Run();
        return *Stage->Test.Interface.PanelOf({}).Root().Q<T>();
    }

    int prepared = 0;
};

TEST_F(MissionDrawers, AskBeforeLeavingAnotherMission) {
    auto& drawer = Show<SideDrawerMissionSelect>(Brief());
    auto& notice = *drawer.Q("drawer-mission-select__mission-in-progress");
    // No other mission runs yet. The notice has to appear while the drawer is open, which shows
    // that it follows the activities.
    EXPECT_TRUE(notice.HasClass("hidden"));
    StartAnother();
    EXPECT_FALSE(notice.HasClass("hidden"));
    Tap(*drawer.Q("mission-select__prepare-button"));
    Run();
    // The tap must lead to the modal and not straight to Prepare.
    EXPECT_EQ(prepared, 0);
    ASSERT_EQ(Stage->Screens->TopOfOverlayStackID(), "MissionInProgressModal");
    for (auto* const each : Stage->Screens->OverlayScreens().back()->All<StandardButton>()) {
        if (each->GetOrCreateData()->LabelText() != "GO TO MISSION") continue;
        Tap(*each);
        // Stops here because the tap closes the modal that owns the buttons being walked through.
        break;
    }
    Run();
    EXPECT_TRUE(LastSent<TrovGoToMissionMessage>());
    EXPECT_TRUE(Stage->Screens->OverlayScreens().empty()) << "the drawer would cover the map";
}

TEST_F(MissionDrawers, MatchTheirPictures) {
    const auto look = [this](const auto& show) {
        // Copies `show`, since the returned function is called after look has ended. The interface
        // is reopened for each width before the drawer is shown.
        return [this, show](float width) {
            Reopen(Outputs::Offscreen, width);
            show();
            return Stage->Test.Application.ReadScreen();
        };
    };
    // Gives the briefing for "reef-run" another running mission to report.
    StartAnother();
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/Brief",
                                 look([this] { Show<SideDrawerMissionSelect>(Brief()); })));
    const auto data = std::make_shared<SideDrawerMissionRewardsData>();
    data->Title = "NIGHT MARKET";
    data->Rewards = Brief()->Rewards;
    data->CostTitle = "To collect";
    data->Cost = Brief()->Cost;
    data->ClaimText = "CLAIM REWARDS";
    // Without a value the drawer would hide its button row, and the claim button would be missing
    // from the picture.
    data->CanClaim = true;
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/Rewards",
                                 look([&] { Show<SideDrawerMissionRewards>(data); })));
}

}  // namespace
}  // namespace ui
