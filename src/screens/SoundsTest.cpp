/*
 * Checks which sounds the interface triggers, by reading the events that an audio manager reports
 * as playing. The fixture loads the banks, each test shows or taps something, and Heard returns
 * the event names and then lets a second pass. Because of that second, a call to Heard also clears
 * short sounds away before the next step.
 */
#include "engine/audio/AudioManager.h"
#include "screens/ScreensTesting.h"
#include "screens/boot/LanguageSelectScreen.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "screens/hud/PauseMenu.h"
#include "toolkit/controls/Button.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/SideDrawerProfile.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {
namespace {

class Sounds : public ScreenTest {
protected:
    Sounds() {
        for (const char* const bank :
             {"sounds/Interface", "sounds/Fight", "sounds/arenas/Courtyard"}) {
            _audio.LoadAudioBank(bank);
        }
        // Banks load in the background, so the tests may start only once none is pending.
        Test.RunUntil([this] { return !_audio.IsLoadingBanks(); });
    }
    ~Sounds() override { GameUIManager::Destroy(); }

    /// Returns the names of all sounds since the last call, and of those that are still playing.
    std::string Heard() {
        std::string names;
        // The names are taken before time advances, so sounds that end within the next second are
        // still included. Only the part after the last slash is kept:
        // "event:/Music/Fight/Music_Fight" becomes "Music_Fight".
        for (const std::string& path : _audio.PlayingEvents()) {
            names += path.substr(path.rfind('/') + 1) + " ";
        }
        Test.RunSeconds(1);
        _audio.Update(1);
        return names;
    }

    engine::AudioManager _audio{nullptr};
};

TEST_F(Sounds, ButtonsOfTheToolkitClick) {
    const auto data =
        std::make_shared<LanguageSelectScreenData>(std::vector<std::string>{"de-DE", "en-US"});
    auto& screen = Show<LanguageSelectScreen>(data);
    // Drops the sounds made by opening the screen, so that the comparison below sees the tap
    // alone.
    Heard();
    Tap(*screen.All<toolkit::Button>("", "language-option").front());
    EXPECT_EQ(Heard(), "UI_Generic_Click ");
}

TEST_F(Sounds, ButtonsWithATooltipClick) {
    const auto document = Test.Interface.Documents().Layout("InfoButton")->Instantiate();
    Screens->Root()->Add(document);
    Test.RunSeconds(0.1f);
    auto& info = *document->Q<InfoButton>();
    info.SetTooltipData("id", "Title", "Why it is so", UIPosition::Bottom);
    Tap(info);
    EXPECT_EQ(Heard(), "UI_Generic_Click ");
}

TEST_F(Sounds, DrawersSlideAudibly) {
    ShowOverlay<SideDrawerProfile>();
    EXPECT_EQ(Heard(), "UI_MissionMap_Tab_Open ");
    Screens->CloseAllOverlays();
    EXPECT_EQ(Heard(), "UI_MissionMap_Tab_Close ");
}

TEST_F(Sounds, AnswersCloseDialogsAudibly) {
    auto& dialog = ShowOverlay<ForfeitScreen>();
    Test.RunSeconds(1);
    Heard();
    Tap(*dialog.All<StandardButton>().front());
    EXPECT_EQ(Heard(), "UI_MissionMap_QuitWindow_Close UI_Generic_Click ");
}

TEST_F(Sounds, TheMusicOfAFightEndsWithTheResult) {
    _audio.PlayAudioEvent("event:/Music/Fight/Music_Fight", nullptr);
    ShowOverlay<PostMatchScreen>(std::make_shared<PostMatchScreenData>());
    // The first call still lists the fight music. The second, one second later, shows that it has
    // stopped while the music of the result goes on.
    EXPECT_EQ(Heard(), "Music_Fight UI_Fight_End_Defeat Music_PostFight_Defeat ");
    EXPECT_EQ(Heard(), "Music_PostFight_Defeat ");
}

}  // namespace
}  // namespace ui
