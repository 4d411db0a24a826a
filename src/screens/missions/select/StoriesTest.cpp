#include "screens/missions/StoriesTesting.h"
#include "screens/missions/select/MissionSelectScreen.h"
#include "screens/missions/select/Volume.h"
#include "screens/missions/select/VolumeAndBookSelectScreen.h"
#include "ui/foundation/ShapesTesting.h"

namespace ui {
namespace {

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
}

}  // namespace
}  // namespace ui
