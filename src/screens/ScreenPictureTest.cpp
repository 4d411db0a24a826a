/*
 * Compares rendered frames with stored pictures: first a plain screen, then the same screen
 * beneath an overlay and a toast. Documents supplies three small layouts from the testing folder,
 * whose names match the element types declared here, and the test renders them offscreen.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/graphics/PictureTesting.h"
#include "screens/ScreensTesting.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/toasts/Toast.h"

namespace ui {

struct LeagueScreen : Screen<ScreenData> {};
struct RewardOverlay : Screen<ScreenData> {};

struct LeagueToast : Toast {
    MarbolenTween::Sequence Show() override {
        const auto sequence = MarbolenTween::MarbolenTweenSequence();
        // The toast drops in from 160 above its place within 0.4 seconds, so the 0.6 seconds that
        // the test waits let it come to rest before the picture is taken.
        sequence->Insert(0, MarbolenTween::PosYFromTo(*this, -160, 0, 0.4f));
        return sequence;
    }
};

namespace {

std::map<std::string, std::string> Documents() {
    std::map<std::string, std::string> documents;
    for (const std::string name : {"LeagueScreen", "RewardOverlay", "LeagueToast"}) {
        // Keys carry the ".xml" ending, while Layout is asked for the bare name.
        documents[name + ".xml"] = base::ReadFile("src/screens/testing/" + name + ".xml");
    }
    return documents;
}

TEST(ScreenPicture, AScreenUnderAnOverlayAndAToast) {
    TestInterface test(Documents(), TestInterface::Outputs::Offscreen);
    test.Interface.Documents().Registry().Add<LeagueScreen, RewardOverlay, LeagueToast>();
    ScreenManager& screens = test.AddScreens();

    screens.ShowScreen<LeagueScreen>(std::make_shared<ScreenData>());
    test.RunSeconds(0.7f);
    EXPECT_TRUE(engine::LooksLike(test.Application.ReadScreen(), "screens/testing/Screen.png"));

    screens.ShowOverlay<RewardOverlay>(std::make_shared<ScreenData>());
    const auto toast = test.Interface.Documents().Layout("LeagueToast")->Instantiate();
    screens.ToastContainer()->Add(toast);
    toast->Q<Toast>()->Show();
    test.RunSeconds(0.6f);
    EXPECT_TRUE(engine::LooksLike(test.Application.ReadScreen(), "screens/testing/Overlay.png"));
}

}  // namespace
}  // namespace ui
