#include "missions/services/missions/game/v1/mission.pb.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/missions/StoriesTesting.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/missions/select/MissionStart.h"
#include "screens/missions/select/Volume.h"
#include "screens/missions/select/VolumeAndBookSelectScreen.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {
namespace {

using missions::MissionPtr;

class Stories : public StoriesTest {
protected:
    VolumeAndBookSelectScreen& ShowVolumes() {
        auto& screen = Stage->Show<VolumeAndBookSelectScreen>();
        Run(2);
        return screen;
    }
    /// Each volume, an open one with its books; "x" marks what is locked.
    static std::string Dump(VolumeAndBookSelectScreen& screen) {
        std::string text;
        for (Volume* const volume : screen.All<Volume>()) {
            text += (text.empty() ? "" : " ") + volume->Name() +
                    (volume->HasClass("locked") ? "x" : "");
            if (!volume->HasClass("volume--open")) continue;
            text += ":";
            for (Book* const book : volume->All<Book>()) {
                text += " " + book->Name() + (book->HasClass("book-locked") ? "x" : "");
            }
        }
        return text;
    }
};

TEST_F(Stories, LeadFromAVolumeToTheMissionsOfABook) {
    auto& screen = ShowVolumes();
    EXPECT_EQ(Dump(screen), "ebb floodx");
    Tap(*screen.Q("flood")->Q("volume-button"));
    EXPECT_EQ(Dump(screen), "ebb floodx: reefx stormx");
    Tap(*screen.Q("ebb")->Q("volume-button"));
    Run();
    EXPECT_EQ(Dump(screen), "ebb: harbor reefx floodx");
    Tap(*screen.Q("reef")->Q("cover-button"));
    Run();
    EXPECT_EQ(Stage->Screens->ActiveScreen(), "VolumeAndBookSelectScreen") << "it is locked";
    Tap(*screen.Q("harbor")->Q("cover-button"));
    Run(2);
    EXPECT_EQ(Stage->Screens->ActiveScreen(), "MissionSelectScreen");
    EXPECT_EQ(Stage->Screens->TopScreenTitle(), "The Dark Harbor");
    Stage->Screens->GoBack();
    Run(2);
    EXPECT_EQ(Dump(dynamic_cast<VolumeAndBookSelectScreen&>(*Stage->Screens->CurrentScreen())),
              "ebb: harbor reefx floodx");
}

TEST_F(Stories, GoOnOneAtATime) {
    auto& screens = *Stage->Screens;
    const MissionPtr reef = Open("reef-run"), harbor = Open("harbor-lights");
    using MissionStartHelper::CheckPlayerCurrencyForMissionStart;
    const auto begin = [&](const MissionPtr& mission) {
        Sent.clear();
        CheckPlayerCurrencyForMissionStart(mission);
        Run();
        return screens.TopOfOverlayStackID();
    };
    const auto press = [&](const char* button) {
        for (auto* const each : screens.OverlayScreens().back()->All<StandardButton>()) {
            if (each->GetOrCreateData()->LabelText() == button) return Tap(*each);
        }
        ADD_FAILURE() << "There is no button " << button;
    };
    EXPECT_EQ(begin(reef), "");
    ASSERT_TRUE(LastSent<TrovTeamSelectMessage>());
    EXPECT_EQ(LastSent<TrovTeamSelectMessage>()->Mission, reef);

    Await(missions.StartMission("harbor-lights"));
    RunUntil([&] { return !client.Get<pursuits::ActivitiesManager>().Activities().empty(); });
    EXPECT_EQ(begin(reef), "MissionInProgressModal");
    EXPECT_TRUE(Sent.empty());
    press("GO TO MISSION");
    ASSERT_TRUE(LastSent<TrovGoToMissionMessage>());
    EXPECT_EQ(LastSent<TrovGoToMissionMessage>()->MissionID, "harbor-lights");

    EXPECT_EQ(begin(reef), "MissionInProgressModal");
    press("START NEW");
    const auto abandoned = LastSent<TrovAbandonMissionMessage>();
    ASSERT_TRUE(abandoned);
    EXPECT_EQ(abandoned->MissionID, "harbor-lights");
    abandoned->Callback();
    EXPECT_TRUE(LastSent<TrovTeamSelectMessage>());

    // Whoever can't pay for the rewards is asked once.
    Await(missions.AbandonMission("harbor-lights"));
    RunUntil([&] { return client.Get<pursuits::ActivitiesManager>().Activities().empty(); });
    for (const bool goesOn : {false, true}) {
        begin(harbor);
        ASSERT_TRUE(LastSent<TrovCheckBrokerageCanTake>());
        LastSent<TrovCheckBrokerageCanTake>()->OnResult(
            {.CanTake = false, .Balances = {std::nullopt}});
        Run();
        EXPECT_EQ(screens.TopOfOverlayStackID(), "ModalConfirmation");
        press(goesOn ? "Confirm" : "BACK");
        EXPECT_EQ(screens.TopOfOverlayStackID(), "");
        EXPECT_EQ(LastSent<TrovTeamSelectMessage>() != nullptr, goesOn);
    }
}

TEST_F(Stories, Look) {
    const auto volumes = [this](float width) {
        Reopen(Outputs::Offscreen, width);
        auto& screen = ShowVolumes();
        // The server remembers it.
        if (Dump(screen) == "ebb floodx") Tap(*screen.Q("ebb")->Q("volume-button"));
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
        missions(width);
        MissionStartHelper::ShowMissionInProgressModal("reef-run", "prg", [] {});
        Run();
        return Stage->Test.Application.ReadScreen();
    };
    Await(this->missions.StartMission("harbor-lights"));
    RunUntil([&] { return !client.Get<pursuits::ActivitiesManager>().Activities().empty(); });
    EXPECT_TRUE(LooksInEachShape("screens/missions/select/testing/InProgress", question));
}

}  // namespace
}  // namespace ui
