/*
 * Renders whole system screens from their layout documents and compares them with stored pictures,
 * after putting the state they show into the store.
 */
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/widgets/PicturesTesting.h"

namespace ui {
namespace {

/// Compares a screen, including its background, with a picture.
testing::AssertionResult Looks(const char* picture, const char* document) {
    return LooksAsItShould(
        "screens/system", picture,
        [document](toolkit::Element& widgets) {
            widgets.Add(std::make_shared<SafeAreaHandler>());
            const auto layout = UserInterface::Current().Documents().Instantiate(document);
            layout->AddClass("layer");
            auto& screen = *layout->Q<ScreenBase>();
            screen.Setup(document, screen.MakeData(), false);
            widgets.Add(layout);
        },
        1);
}

TEST(SystemPictures, TheSettings) {
    // Must come before the screen is set up, because BindLinks reads the version once and doesn't
    // follow later changes. A fixed version keeps the picture the same from release to release.
    GameUIManager::Instance().Store.Dispatch(SetAppVersion("1.4.0"));
    EXPECT_TRUE(Looks("Settings", "SettingsScreen"));
    // Drops the store, so that its state doesn't carry over into the next test.
    GameUIManager::Destroy();
}

TEST(SystemPictures, AProfile) {
    PlayerData player;
    // A key with a hero, so that the logo and the pose are in the picture too.
    player.Avatar = "aska_base_portrait";
    player.Frame = "frame_neon";
    player.Level = 12;
    player.Name = "Mirabel";
    player.Username = "Mirabel#0420";
    player.XP = 60;
    player.MaxXP = 100;
    GameUIManager::Instance().Store.Dispatch(SetPlayerData(player));
    EXPECT_TRUE(Looks("Profile", "PlayerProfile"));
    GameUIManager::Destroy();
}

}  // namespace
}  // namespace ui
