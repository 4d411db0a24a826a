/*
 * Tests the story screens and the steps before a mission against a local server, from the list of
 * volumes to the mission in progress modal. The tests tap elements, let the application run, and
 * then check style classes, the active screen or the UI messages collected in Sent. Since progress
 * arrives asynchronously, they wait for a visible state or for the activities before going on. The
 * last two tests compare whole screens with stored pictures in several shapes.
 */
#include "engine/audio/AudioManager.h"
#include "engine/device/Log.h"
#include "localserver/Interceptor.h"
#include "localserver/missions.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/select/MissionBrief.h"
#include "screens/missions/select/MissionCard.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/missions/select/MissionStart.h"
#include "screens/missions/select/Volume.h"
#include "screens/missions/select/VolumeAndBookSelectScreen.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/menus/FetchedContent.h"

namespace ui {
namespace {

using missions::MissionPtr;

// Adds to the common fixture what these tests share: opening the volume screen and describing it
// as text.
class Stories : public StoriesTest {
protected:
    VolumeAndBookSelectScreen& ShowVolumes() {
        auto& screen = Stage->Show<VolumeAndBookSelectScreen>();
        Run(2);
        return screen;
    }
    /// Returns the volumes, and the books of open ones. "x" marks locked volumes and books.
    static std::string Dump(VolumeAndBookSelectScreen& screen) {
        // An open volume "ebb" with one open and two locked books becomes "ebb: harbor reefx
        // floodx", and a closed, locked volume "flood" would follow it as " floodx". One
        // comparison thus covers order, locks and what is open.
        std::string text;
        for (Volume* const volume : screen.All<Volume>()) {
            text += (text.empty() ? "" : " ") + volume->Name() +
                    (volume->HasClass("locked") ? "x" : "");
            // The books of a closed volume are left out, so the text shows which volume is open.
            if (!volume->HasClass("volume--open")) continue;
            text += ":";
            for (Book* const book : volume->All<Book>()) {
                text += " " + book->Name() + (book->HasClass("book-locked") ? "x" : "");
            }
        }
        return text;
    }
};

// Covers opening volumes, the refusal of a locked book, entering an open one and returning from
// it.
TEST_F(Stories, ABookOpensItsMissions) {
    auto& screen = ShowVolumes();
    EXPECT_EQ(Dump(screen), "ebb: harbor reefx floodx");
    Tap(*screen.Q("flood")->Q("volume-button"));
    // A locked volume can be opened too, to look at its books, and opening one closes the other.
    EXPECT_EQ(Dump(screen), "ebb floodx: stormx");
    Tap(*screen.Q("ebb")->Q("volume-button"));
    Run();
    EXPECT_EQ(Dump(screen), "ebb: harbor reefx floodx");
    Tap(*screen.Q("reef")->Q("cover-button"));
    Run();
    EXPECT_EQ(Stage->Screens->ActiveScreen(), "VolumeAndBookSelectScreen") << "the book is locked";
    Tap(*screen.Q("harbor")->Q("cover-button"));
    Run(2);
    EXPECT_EQ(Stage->Screens->ActiveScreen(), "MissionSelectScreen");
    EXPECT_EQ(Stage->Screens->TopScreenTitle(), "The Dark Harbor");
    Stage->Screens->GoBack();
    // After going back, the screen has to show the same volume and the same locks as before.
    Run(2);
    EXPECT_EQ(Dump(dynamic_cast<VolumeAndBookSelectScreen&>(*Stage->Screens->CurrentScreen())),
              "ebb: harbor reefx floodx");
}

TEST_F(Stories, RetryLoadingTheProgress) {
    // The optional makes it possible to end the interception in the middle of the test. It builds
    // the interceptor in place.
    std::optional<localserver::Interceptor> refusing(
        std::in_place, [](const std::string& path, localserver::Call&) {
            if (path.ends_with("/GetCampaignState")) throw localserver::BadRequest("not now");
            // An empty result stands for no answer of its own, so calls other than the refused one
            // are left to the server.
            return std::optional<std::string>();
        });
    const auto& content = MustQ<FetchedContent>(ShowVolumes());
    RunUntil([&] { return content.State() == ContentState::Failed; });
    // From here on requests succeed, so the retry button has to bring the content from Failed to
    // Ready without reopening the screen.
    refusing.reset();
    Stage->Press("try-again");
    RunUntil([&] { return content.State() == ContentState::Ready; });
}

// The book's animation comes before the screen it opens. If the player leaves in between, that
// screen must not appear afterwards.
TEST_F(Stories, LeavingTheScreenCancelsOpeningABook) {
    auto& screen = ShowVolumes();
    Stage->Test.Tap(*screen.Q("harbor")->Q("cover-button"));
    Stage->Test.Application.Run(35);  // while the book's animation is running
    Stage->Screens->ClearToRoot();
    // Gives an opening that wasn't cancelled the time to show up, as the check would otherwise
    // pass too early.
    Run(2);
    EXPECT_EQ(Stage->Screens->ActiveScreen(), "");
}

// Progress made elsewhere has to reach screens that are already open, first the list of missions,
// then the volumes.
TEST_F(Stories, FollowThePlayersProgressWhileVisible) {
    auto& list =
        Stage->Show<MissionSelectScreen>(std::make_shared<MissionSelectScreenData>("harbor"));
    // Evaluates the requirements anew, then waits until the list agrees. One locked row is enough
    // for true, whereas false needs all rows to be unlocked.
    const auto awaitLocked = [&](bool isLocked) {
        Await(campaigns.EvaluateMissionsRequirements({"smugglers-song", "night-market"}, false));
        RunUntil([&] {
            return (list.Q({}, "mission-select-list-item--locked") != nullptr) == isLocked;
        });
    };
    awaitLocked(true);
    // The completion is written straight into the server's state, so the client learns of it only
    // by asking again. It meets the requirements that kept rows locked.
    client.Server.Players.Run(client.Id, [](localserver::Player& player) {
        auto& saved = player.State<localserver::SavedMissions>();
        (*saved.mutable_completions())["harbor-lights"] = 1;
    });
    awaitLocked(false);

    auto& volumes = ShowVolumes();
    // The volume screen still has the old status of the book, and only the refresh below makes the
    // progress appear.
    EXPECT_FALSE(volumes.Q("harbor")->HasClass("book--show-progress"));
    Await(campaigns.RefreshBookStatuses({"harbor"}));
    Run();
    EXPECT_TRUE(volumes.Q("harbor")->HasClass("book--show-progress"));
}

// A tap during the transition must neither be lost nor leave the books half faded in.
TEST_F(Stories, AVolumeCanBeOpenedDuringTheScreensTransition) {
    Stage->Screens->ShowScreen<VolumeAndBookSelectScreen>(
        std::make_shared<VolumeAndBookSelectScreenData>());
    const auto& screen = Stage->Screens->CurrentScreen();
    // The screen may not exist yet, and its volumes come later still, so both are part of the
    // condition.
    RunUntil([&] { return screen && screen->Q<Volume>(); });
    // Moves a little into the transition without finishing it.
    Stage->Test.Application.Run(15);
    // Drops the messages sent while the screen opened, so that the event found below was sent
    // after the tap.
    Sent.clear();
    Stage->Test.Tap(*screen->Q("ebb")->Q("volume-button"));
    Run(2);
    EXPECT_EQ(screen->Q("harbor")->ResolvedStyle().Opacity, 1);
    EXPECT_TRUE(std::ranges::any_of(Sent, [](const UICommand& command) {
        const auto event = std::dynamic_pointer_cast<const TrovFteEventMessage>(command.Message);
        return event && event->Type == FteEventType::VolumeExpanded;
    })) << "tutorials wait for it";
}

// "ebb" is open from the start. A request to open it again changes nothing on the screen, but the
// event must still be sent, or a tutorial would wait in vain.
TEST_F(Stories, ReportAnOpenVolumeToTutorialsThatOpenItAgain) {
    ShowVolumes();
    Sent.clear();
    ScreenManager::SendScreenMessage(std::make_shared<TrovOpenVolumeScreenMessage>("ebb"));
    Run();
    ASSERT_TRUE(LastSent<TrovFteEventMessage>());
    EXPECT_EQ(LastSent<TrovFteEventMessage>()->Type, FteEventType::VolumeExpanded);
}

// The volume that is open at the start has to sound like one opened by a tap.
TEST_F(Stories, OpenTheSelectedVolumeWithItsSound) {
    engine::AudioManager sounds(nullptr);  // logs each unknown sound once
    bool isHeard = false;
    // The listener must be in place before the screen opens, since the sound is reported only
    // once. Using |= keeps an earlier hit when other messages follow.
    const auto log = engine::Log::Listen([&](const engine::Log::Message& message) {
        isHeard |= message.Text.find("UI_Volume_Open") != std::string::npos;
    });
    ShowVolumes();
    EXPECT_TRUE(isHeard);
}

// Goes through the choices in turn: nothing running, resuming the running mission, abandoning it,
// and lacking the currency for the rewards.
TEST_F(Stories, OnlyOneMissionCanBeActive) {
    auto& screens = *Stage->Screens;
    const MissionPtr reef = Open("reef-run"), market = Open("night-market");
    using MissionStartHelper::CheckPlayerCurrencyForMissionStart;
    const auto begin = [&](const MissionPtr& mission) {
        // Each attempt starts with an empty record, so LastSent can't return a message from an
        // earlier one.
        Sent.clear();
        CheckPlayerCurrencyForMissionStart(mission);
        Run();
        return screens.TopOfOverlayStackID();
    };
    const auto press = [&](const char* button) {
        for (auto* const each : screens.OverlayScreens().back()->All<StandardButton>()) {
            if (each->GetOrCreateData()->LabelText() == button) return Tap(*each);
        }
        // Records the failure and goes on, so that a renamed button is named in the output.
        ADD_FAILURE() << "Missing button: " << button;
    };
    // With nothing running and no costs to check, no overlay opens and the team selection is
    // requested directly.
    EXPECT_EQ(begin(reef), "");
    ASSERT_TRUE(LastSent<TrovTeamSelectMessage>());
    EXPECT_EQ(LastSent<TrovTeamSelectMessage>()->Mission, reef);

    Await(missions.StartMission("harbor-lights"));
    // The activities are updated some time after the mission has started. Without this wait the
    // next attempt could still find no mission running.
    RunUntil([&] { return !client.Get<pursuits::ActivitiesManager>().Activities().empty(); });
    EXPECT_EQ(begin(reef), "MissionInProgressModal");
    // While the question is open, nothing may have been requested yet.
    EXPECT_TRUE(Sent.empty());
    press("GO TO MISSION");
    ASSERT_TRUE(LastSent<TrovGoToMissionMessage>());
    EXPECT_EQ(LastSent<TrovGoToMissionMessage>()->MissionID, "harbor-lights");

    EXPECT_EQ(begin(reef), "MissionInProgressModal");
    press("START NEW");
    const auto abandoned = LastSent<TrovAbandonMissionMessage>();
    ASSERT_TRUE(abandoned);
    EXPECT_EQ(abandoned->MissionID, "harbor-lights");
    // The test takes the role of the message's handler here. Only this callback leads on to the
    // team selection.
    abandoned->Callback();
    EXPECT_TRUE(LastSent<TrovTeamSelectMessage>());

    // Players who can't pay for the rewards are asked once.
    Await(missions.AbandonMission("harbor-lights"));
    // As long as the old mission is listed, the next attempt would end in the modal about it
    // rather than at the check of the costs.
    RunUntil([&] { return client.Get<pursuits::ActivitiesManager>().Activities().empty(); });
    // The first round goes back and must not request a team; the second confirms and must.
    for (const bool goesOn : {false, true}) {
        begin(market);
        ASSERT_TRUE(LastSent<TrovCheckBrokerageCanTake>());
        // The test answers the check itself, so the result doesn't depend on what the player owns.
        LastSent<TrovCheckBrokerageCanTake>()->OnResult(
            {.CanTake = false, .Balances = {std::nullopt}});
        Run();
        EXPECT_EQ(screens.TopOfOverlayStackID(), "ModalConfirmation");
        press(goesOn ? "Confirm" : "BACK");
        EXPECT_EQ(screens.TopOfOverlayStackID(), "");
        EXPECT_EQ(LastSent<TrovTeamSelectMessage>() != nullptr, goesOn);
    }
}

TEST_F(Stories, AMissionsCardMatchesItsPicture) {
    // The cards and costs need icons for these rewards. They are added before LoadAssets so that
    // it can pick them up.
    PutResource("currency/hc", "", "presentable {icon: 'icon-currencies-hard'}");
    PutItem("consumable/healing", "", "presentable {icon: 'icon-rewards-bottle-3'}");
    client.LoadAssets();
    // Declared outside the lambda because the cards of the last shape are tapped after it has
    // returned, and they append to this string.
    std::string selected;
    const auto look = [&](float width) {
        // Reopening replaces the stage for each width, so the root has to be fetched again
        // afterwards.
        Reopen(Outputs::Offscreen, width);
        auto& root = Stage->Test.Interface.PanelOf({}).Root();
        root.InlineStyle().SetPadding(20);
        const auto row = std::make_shared<toolkit::Element>();
        row->AddClass("row");
        root.Add(row);
        for (const char* const id : {"harbor-lights", "reef-run", "night-market"}) {
            auto& card = AddInstance<MissionCard>(*row);
            card.SetName(id);
            card.SetData(campaigns.TryGetMissionDetails(id));
            card.OnSelected = [&](const MissionPtr& mission, const auto& details) {
                selected += mission->ID() + " " + details->Title() + ". ";
            };
        }
        AddInstance<MissionModifiers>(root).SetData({"icon-effect-bleed", "icon-effect-stun"});
        AddInstance<RecommendedPower>(root).SetData(12500);
        auto& cost = AddInstance<MissionCost>(root);
        cost.SetTitle("To collect");
        MissionCostData::CreateFromBrokerageList(
            Open("harbor-lights")->GetConsolidateFirstTimeRewards(),
            [&](const MissionCostData& data) { cost.SetData(data); });
        AddInstance<Enemies>(root).SetData(
            {std::make_shared<const modes::CharacterWithHealth>(
                 MakeHero("nyala", Rarity::T4, "tactics", 27, 4310), 1.f),
             std::make_shared<const modes::CharacterWithHealth>(
                 MakeHero("borin", Rarity::T1, "resilience", 8, 1120), 1.f)});
        Run();
        return Stage->Test.Application.ReadScreen();
    };
    // Evaluating the requirements and starting a mission before the pictures puts a running, a
    // locked and another mission side by side.
    Await(campaigns.EvaluateMissionsRequirements({"harbor-lights", "night-market", "reef-run"},
                                                 false));
    Await(missions.StartMission("harbor-lights"));
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/Cards", look));
    auto& root = Stage->Test.Interface.PanelOf({}).Root();
    // Both cards are tapped, but only the open one may add to the string: its ID, then the title
    // from the details that the card passes along.
    for (const char* const id : {"harbor-lights", "reef-run"}) Tap(*root.Q(id));
    EXPECT_EQ(selected, "harbor-lights Harbor Lights. ") << "the other mission is locked";
}

// The pictures of volumes and missions are taken before any mission starts, so they show none in
// progress.
TEST_F(Stories, MatchTheirPictures) {
    const auto volumes = [this](float width) {
        Reopen(Outputs::Offscreen, width);
        ShowVolumes();
        Run(2);
        return Stage->Test.Application.ReadScreen();
    };
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/Volumes", volumes));
    const auto missions = [this](float width) {
        Reopen(Outputs::Offscreen, width);
        Stage->Show<MissionSelectScreen>(std::make_shared<MissionSelectScreenData>("harbor"));
        Run();
        return Stage->Test.Application.ReadScreen();
    };
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/Missions", missions));
    const auto question = [&](float width) {
        // Builds the list of missions below the modal. The picture that it returns is not used.
        missions(width);
        // The category has to be the one "harbor-lights" runs in, and the inspected mission
        // another one. Otherwise no modal would open and the picture would differ.
        MissionStartHelper::ShowMissionInProgressModal("reef-run", "prg", [] {});
        Run();
        return Stage->Test.Application.ReadScreen();
    };
    // The local lambda hides the fixture's member of the same name, hence the explicit this.
    Await(this->missions.StartMission("harbor-lights"));
    RunUntil([&] { return !client.Get<pursuits::ActivitiesManager>().Activities().empty(); });
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/InProgress", question));
}

}  // namespace
}  // namespace ui
