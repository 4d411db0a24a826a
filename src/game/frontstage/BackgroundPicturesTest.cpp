/*
 * Renders the menu backgrounds, the summoning stage and the hero silhouettes offscreen and
 * compares them with stored pictures. The fixture sets up the application, content and camera; the
 * tests change the scene and call `Shoot`, which advances time and keeps a picture. `Shots`
 * finally joins the pictures in the order they were taken, so the order and length of the shots
 * are part of the expected result.
 */
#include <gtest/gtest.h>

#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/graphics/PictureTesting.h"
#include "engine/video/VideoPlayer.h"
#include "fight/Components.h"
#include "fight/timelines/TimelineController.h"
#include "game/frontstage/Components.h"
#include "game/frontstage/FrontEndCameraController.h"
#include "game/frontstage/FrontEndStage.h"
#include "render/Renderer.h"
#include "ui/Elements.h"
#include "ui/frontstage/BackgroundAnimator.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"
#include "ui/widgets/base/Rarity.h"

namespace game {
namespace {

using ui::Rarity;

/// Renders the backgrounds of the menus without heroes and screens. The shots are combined into one
/// picture with three in a row.
class MenuBackgrounds : public testing::Test {
protected:
    // The size of one shot in pixels; a row of the combined picture is 3 * 320 = 960 wide.
    static constexpr int Wide = 320, High = 180, InARow = 3;

    // Registers the component types before any node is made from content, then builds the home
    // background and its camera, which all tests share.
    MenuBackgrounds() {
        engine::RegisterComponents();
        render::RegisterComponents();
        fight::RegisterComponents();
        ui::RegisterComponents();
        RegisterFrontStageComponents();
        // Sprites that depend on the camera are placed after the virtual cameras have been updated
        // in the same frame.
        _application.World().Loop.InsertAfter(engine::FrameLoop::VirtualCameras,
                                              {"CameraSprites", &ui::CameraSprite::PlaceAll, {}});
        base::Await(_assets.Initialize());
        // A fixed seed makes random effects repeat from run to run, as the comparison with stored
        // pictures needs.
        engine::Random::InitState(1);
        // Show only the poster, because the progress of the video depends on the worker threads.
        Make("home/HeroBackground")
            .GetComponentInChildren<engine::VideoPlayer>()
            ->SetEnabled(false);
        auto& rig = *Make("home/CameraRig").GetComponent<FrontEndCameraController>();
        rig.ChangeShot(Load<FrontEndCameraShotPreset>("home/shots/home"));
        Background().TargetCamera = rig.Camera;
    }

    // Blocks until the asset is loaded. The address must be valid, because the result is
    // dereferenced. The reference is used after the local handle is gone, so it relies on the
    // asset staying loaded.
    template <class T>
    static T& Load(const char* address) {
        const auto handle = engine::AddressableManager::Instance().LoadAssetAsync<T>(address);
        handle.Wait();
        return *handle.Result();
    }
    static engine::Node& Make(const char* address) {
        return engine::Instantiate(Load<engine::NodeAsset>(address).Tree());
    }
    static ui::BackgroundAnimator& Background() { return *ui::BackgroundAnimator::Instance(); }

    void Shoot(float seconds) {
        // Time is counted in frames, 60 for a second, and not by the clock: 0.2 s are 12 frames.
        // The picture shows the state after the last of them.
        _application.Run(static_cast<int>(seconds * 60));
        _shots.push_back(_application.ReadScreen());
    }

    engine::Image Shots() const {
        // Rounds up, so that an incomplete row gets its space: 4 shots need (4 + 2) / 3 = 2 rows.
        const int rows = (static_cast<int>(_shots.size()) + InARow - 1) / InARow;
        engine::Image all(Wide * InARow, High * rows);
        for (int i = 0; i < static_cast<int>(_shots.size()); ++i) {
            for (int y = 0; y < High; ++y) {
                // Copies one line of pixels with four values each. The shot with index 4 goes to
                // column 4 % 3 = 1 and row 4 / 3 = 1, so its corner is at (320, 180).
                std::copy_n(_shots[i].At(0, y), Wide * 4,
                            all.At(i % InARow * Wide, i / InARow * High + y));
            }
        }
        return all;
    }

private:
    // The order of these members matters: the renderer needs the application and the asset system
    // needs the content's settings. They are destroyed in reverse.
    engine::Application _application{
        {.Width = Wide, .Height = High, .Output = engine::ApplicationSettings::Outputs::Offscreen}};
    render::Renderer _renderer{_application};
    const engine::Content _content{std::filesystem::path("content")};
    engine::AssetSystem _assets{_content.Settings()};
    std::vector<engine::Image> _shots;
};

TEST_F(MenuBackgrounds, FadeBetweenBackgrounds) {
    Background().ShowHomeScreenBackground();
    Shoot(1);
    // Load the picture beforehand, so that it is shown at once.
    Load<engine::Sprite>("home/backgrounds/screen_bg_inspect");
    Background().Show2DAssetBackground(1, false, "screen_bg_inspect");
    // Two shots show the same change, one 12 frames after the call and one 60 frames later.
    Shoot(0.2f);
    Shoot(1);
    Background().ShowGachaSphereBackground();
    // The cube is switched on separately from its background, and off again below before the next
    // picture is chosen.
    Background().ShowGachaCube(true);
    Background().GachaCubeHolder->SetPosition({0.2f, 1.1f, -3.5f});
    Shoot(3);
    Background().ShowGachaCube(false);
    Background().Show2DAssetBackground(1, true, "gacha_legendary_reveal_bg");
    Background().ShowGachaVFX(Rarity::T5);
    Background().ShowGachaOpenBackground(Rarity::T5, 0.25f, 0.4f);
    Shoot(1.5f);
    Background().HideGachaVFX();
    // The latest choice must win, no matter how late the pictures are loaded.
    Background().Show2DAssetBackground(1, false, "screen_bg_abstract");
    Background().ShowHomeScreenBackground();
    Shoot(1);
    EXPECT_TRUE(engine::LooksLike(Shots(), "game/frontstage/MenuBackgrounds.png"));
}

TEST_F(MenuBackgrounds, ArentRenderedBehindACoveringPicture) {
    // The shots of this test aren't compared; they only let frames pass so that the background can
    // react.
    Shoot(0.1f);
    Background().EnableCamera(false);
    Shoot(0.1f);
    EXPECT_FALSE(Background().TargetCamera->Enabled());
    Background().ShowHomeScreenBackground();
    // No frame runs after the call, so the call itself must enable the camera again.
    EXPECT_TRUE(Background().TargetCamera->Enabled());
}

TEST_F(MenuBackgrounds, MatchThePicturesOfASummon) {
    // Hides the home background, so that the pictures show the stage. Its camera is still used to
    // place the cube.
    Background().SetVisible(false);
    Make("Stage_Gacha_Summoning_FE");
    auto& stage = *ui::SummonBackgroundAnimator::Instance();
    // The screen positions a whole cube by this node, at a fixed distance from the camera.
    const auto place = [&](const ui::SummonCube& cube, engine::Vector2 at) {
        // Turns a position on the screen, with 0 to 1 across the view, into a point at depth 5 in
        // front of the camera.
        cube.Particles->SceneNode().SetPosition(
            Background().TargetCamera->ViewportToWorld({at.x, at.y, 5}));
    };
    const auto drag = [&](float proximity) {
        // Moves the cube along a straight line: proximity 0 gives (0.25, 0.31), 1 gives (0.5,
        // 0.35) and 0.9 gives (0.475, 0.346). The effects below get the same proximity, so that
        // they match the cube's place.
        place(stage.CubeSingle, {0.25f + 0.25f * proximity, 0.31f + 0.04f * proximity});
        stage.SetCubeDragSpin(true, false, proximity);
        stage.SetIntensity(proximity);
        stage.UpdateGachaRates(true, proximity);
        stage.UpdateCubeRimOcclusion(true, proximity);
        stage.UpdateCubeBeams(true, proximity);
        stage.UpdateChestBeamsScale(proximity);
    };
    // Each phase builds on what the earlier ones have set, so they can't be reordered or run
    // alone. The six phases give two rows of three pictures.
    const std::function<void()> phases[] = {
        // An offer is shown.
        [&] {
            stage.SetRunesRarity01(0);
            stage.SetFaceRarity01(0);
            stage.SetBgRarity01(0);
            stage.SetRarityColor(Rarity::T1);
            stage.SetCubeType("icon_summon_standard", "icon_summon_legend");
            stage.ResetCubes();
        },
        // A cube is dragged towards the chest and reaches it.
        [&] { drag(0.3f); },
        [&] { drag(0.9f); },
        [&] {
            // Returns the cube and the effects to proximity 0. It must come before the next call,
            // because `drag` switches the spin on.
            drag(0);
            stage.SetCubeDragSpin(false, false);
            stage.ClearAllBeams();
            stage.CubeSingle.Particles->SceneNode().SetLocalScale({});
            stage.SetChestGlow(true);
            stage.SetBgRarity01(1);
            stage.EnableCubeSpin(false);
            stage.ShowShockwave(true);
        },
        // The summoned hero is revealed.
        [&] {
            stage.SetRunesRarity01(0.6f);
            stage.SetFaceRarity01(0.5f);
        },
        [&] {
            stage.ShowLightningFX(Rarity::T5);
            stage.SetRarityColor(Rarity::T5);
            stage.SetRunesRarity01(1);
            stage.SetFaceRarity01(1);
            stage.SetChestFlashAlpha(0.6f);
        },
    };
    for (const auto& phase : phases) {
        phase();
        // 18 frames pass after each phase, so the picture shows its effects under way and the next
        // phase starts from there.
        Shoot(0.3f);
    }
    EXPECT_TRUE(engine::LooksLike(Shots(), "game/frontstage/Summon.png"));
}

TEST_F(MenuBackgrounds, ASilhouetteAnnouncesARareHero) {
    Background().SetVisible(false);
    // `seconds` is the length expected of each timeline, and the shares below are parts of it.
    // Each stage adds three shots, which fill one row of the picture.
    for (const auto& [address, timeline, seconds] :
         {std::tuple("Stage_Gacha_Reveal_FE", "silhouette_reveal_rare", 2.f),
          {"Stage_Gacha_Reveal_Legendary_FE", "silhouette_reveal_legend", 3.f}}) {
        engine::Node& node = Make(address);
        bool hasEnded = false;
        const auto end = [&](fight::TimelinePlayer&) { hasEnded = true; };
        ASSERT_TRUE(
            node.GetComponent<FrontEndStage>()->Timelines()->Play(timeline, {.OnStopped = end}));
        // The shots end at 0.2, 0.4 and 0.65 of the length, when the timeline must still be
        // playing. For 2 s these are 24, 24 and 30 frames.
        for (const float share : {0.2f, 0.2f, 0.25f}) Shoot(seconds * share);
        EXPECT_FALSE(hasEnded);
        // Brings the total to 1.05 of the length, 126 frames for 2 s, so the timeline must have
        // stopped by then. The small excess allows for a stop that is noticed a few frames late.
        engine::Application::Current().Run(static_cast<int>(seconds * 0.4f * 60));
        EXPECT_TRUE(hasEnded);
        // Removes the stage at once, so that it doesn't appear in the pictures of the next one.
        engine::DestroyNow(node);
    }
    EXPECT_TRUE(engine::LooksLike(Shots(), "game/frontstage/Silhouettes.png"));
}

}  // namespace
}  // namespace game
