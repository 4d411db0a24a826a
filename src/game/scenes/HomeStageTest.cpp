/*
 * Runs the whole game against a local server and checks which hero, if any, stands on the home
 * stage. Each test first prepares what the server answers or what a frame does, then runs frames
 * until a condition ends, and finally asks the director for its first character. The cases cover
 * weak devices, a venue that arrives late, the return from a preview, and a launch in which the
 * hero never stays.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Files.h"
#include "engagement/home/HomeScreenManager.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/scenes/HomeStage.h"
#include "game/startup/GameTesting.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/AssetsService.h"
#include "localserver/PackConfig.h"
#include "performance/services/device_performance/game/v1/device_performance.methods.h"
#include "platform/assets/Any.h"
#include "platform/data/AssetManager.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/pvp/PvPHubScreen.h"
#include "trov/assets/fe_characters/common/fe_characters_performance.pb.h"
#include "ui/core/messages/HeroMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/base/TrovImage.h"

namespace game {
namespace {

// The server's performance profile carries a packed setting that turns off 3D models. The home
// screen must then show the picture, and the director must have no character at all.
TEST(Home, WeakDevicesShowAnImageInsteadOfTheModel) {
    using namespace performance::services::device_performance::game::v1;
    TestGame game(TestGame::AtHome());
    trov::assets::fe_characters::common::FECharactersPerformance weak;
    weak.set_no3_d_models_in_f_e(true);
    PerformanceProfileResponse reply;
    auto& data = *reply.mutable_profile()->add_performance_data()->mutable_type_data();
    *data.mutable_data() = zek::assets::proto2any::common::Pack(weak);
    // The handler has to be in place before the first frames run, or the game could receive the
    // usual profile during its launch.
    game.Server.Handle(DevicePerformanceServiceMethods::GetPerformanceProfile,
                       [reply](const auto&, localserver::Player&) { return reply; });
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));

    const auto picture = [] {
        auto* const image =
            ui::ScreenManager::Instance()->Root()->Q<ui::TrovImage>("no-3d-models-image");
        // The image element can exist while it is hidden, so its presence alone doesn't count.
        // Both cases give an empty key.
        const bool isShown = image && image->ResolvedStyle().Display != toolkit::Display::None;
        return isShown ? image->ImageKey() : "";
    };
    // The picture may still be loading after the transition. The counter ends the wait after 3000
    // checks, and the comparison below then reports the empty key.
    game.RunWhile([&, frames = 0]() mutable { return picture().empty() && ++frames < 3000; });
    EXPECT_EQ(picture(), "aska_pose");
    EXPECT_FALSE(FrontEndDirector::TryGetFirstCharacter());
}

// The venue is withheld at launch and delivered while another screen is open. It must not put a
// hero on that screen's stage, but the hero must appear once home returns.
TEST(Home, ShowsItsHeroEvenIfItsVenueLoadsLate) {
    TestGame game(TestGame::AtHome());
    const auto data = game.Folder / "server";
    const std::string places =
        localserver::ReadConfig(base::ReadFile("content/config/home.json")).SerializeAsString();
    const auto load = [&](const std::string& chunk) {
        base::WriteFile(data / "home.chunk", chunk);
        game.Server.Get<localserver::AssetsService>().Load(data);
    };
    // The chunk is emptied before the game runs, so that home opens without a venue.
    load("");
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    ASSERT_FALSE(FrontEndDirector::TryGetFirstCharacter());
    auto& screens = *ui::ScreenManager::Instance();
    // With the hub open, HomeStage::IsCurrent is false when the venue arrives, which is the case
    // under test.
    screens.ShowScreen<ui::PvPHubScreen>(std::make_shared<ui::PvPHubScreenData>());
    game.Application->Run(60);
    load(places);
    ManagerOf<platform::AssetManager>().ForceRefresh();
    const auto& home = ManagerOf<engagement::HomeScreenManager>();
    ASSERT_TRUE(game.RunWhile([&] { return !home.ActiveVenue(); }));
    // These frames give a hero who is staged by mistake the time to appear before the check.
    game.Application->Run(120);
    EXPECT_FALSE(FrontEndDirector::TryGetFirstCharacter()) << "another screen uses the stage";
    // Closing the hub brings the home screen's transition, which sets up the stage with the venue
    // that has arrived meanwhile.
    screens.CloseScreen<ui::PvPHubScreen>();
    EXPECT_TRUE(game.RunWhile([] { return !FrontEndDirector::TryGetFirstCharacter(); }));
}

TEST(Home, RestoresItsHeroAfterAPreview) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
    auto& screens = *ui::ScreenManager::Instance();
    // A screen counts as coming until it is both active and fully shown. The ID alone would end
    // the wait in the middle of a transition.
    const auto isComing = [&](const char* screen) {
        return screens.ActiveScreen() != screen ||
               screens.CurrentState() != ui::ScreenStates::ShowingScreen;
    };
    ASSERT_TRUE(game.RunWhile([&] { return isComing("HomeMenuScreen"); }));
    screens.ShowScreen<ui::HeroInfoScreen>(ui::HeroInfoDataBuilder::BuildPreview(
        ManagerOf<heroes::CharactersManager>().Characters().front(), {}, {}));
    ASSERT_TRUE(game.RunWhile([&] { return isComing("HeroInfoScreen"); }));
    screens.ClearToScreen("HomeMenuScreen");
    ASSERT_TRUE(game.RunWhile([&] { return isComing("HomeMenuScreen"); }));
    // This message is handled after all those that the preview has sent.
    bool isHandled = false;
    using ui::TrovHeroDetailsMessage;
    ui::GameUIManager::SendUIMessage(
        TrovHeroDetailsMessage(TrovHeroDetailsMessage::HeroDetailsType::OnHome),
        [&](const auto&) { isHandled = true; });
    ASSERT_TRUE(game.RunWhile([&] { return !isHandled; }));
    EXPECT_TRUE(game.RunWhile([] { return !FrontEndDirector::TryGetFirstCharacter(); }));
}

/// The loading screen waits a few seconds for the hero, however long the scene has taken to load.
TEST(Home, OpensEvenIfSomethingItWaitsForIsMissing) {
    using namespace std::chrono_literals;
    // Without a place there is no venue, so the stage is ready at once and home must open within 4
    // seconds. With a hero who keeps vanishing, the wait must last at least 4 seconds but less
    // than 10.
    const struct {
        const char* Missing;
        std::function<void(TestGame&)> Remove;
        base::Ticks Shortest, Longest;  // time to wait
    } cases[] = {
        {"a place",
         [](TestGame& game) {
             const auto data = game.Folder / "server";
             base::WriteFile(data / "home.chunk", "");
             game.Server.Get<localserver::AssetsService>().Load(data);
         },
         0s, 4s},
        {"a hero who is removed repeatedly",
         [](TestGame& game) {
             // The previous frame hook is copied and called first, so that replacing it loses
             // nothing it did.
             game.EachFrame = [pass = game.EachFrame] {
                 pass();
                 FrontEndDirector::UnstageCharacters();
             };
         },
         4s, 10s},
    };
    for (const auto& [missing, remove, shortest, longest] : cases) {
        SCOPED_TRACE(missing);
        TestGame game(TestGame::AtHome());
        FrameClock time(game);
        remove(game);
        ASSERT_TRUE(game.RunWhile([] { return !FrontEndDirector::Instance(); }));
        ASSERT_FALSE(HomeStage::Instance()) << "the scene must not be loaded yet";
        // The clock jumps by 10 seconds before the scene exists. A time limit counted from the
        // launch would be used up by then, and the lower bound of 4 seconds would fail.
        time.Clock.Advance(10s);
        ASSERT_TRUE(game.RunWhile([] { return !HomeStage::Instance(); }));
        // On a busy machine, the place can arrive late, and the hero can appear for a moment. Then
        // there is nothing to wait for.
        bool wasReady = false;
        base::Stopwatch waiting;
        waiting.Start();
        // Readiness is sampled on each check, because it can be true for a moment and false again
        // when the transition ends.
        ASSERT_TRUE(game.RunWhile([&] {
            wasReady = wasReady || HomeStage::Instance()->IsReady();
            return GameStateManager::Instance()->IsTransitioning();
        }));
        if (!wasReady) {
            EXPECT_GE(waiting.Elapsed(), shortest);
        }
        EXPECT_LT(waiting.Elapsed(), longest);
        EXPECT_EQ(ui::ScreenManager::Instance()->ActiveScreen(), "HomeMenuScreen");
        EXPECT_FALSE(FrontEndDirector::TryGetFirstCharacter());
    }
}

}  // namespace
}  // namespace game
