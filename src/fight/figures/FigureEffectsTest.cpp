/*
 * Tests how effects, shading and material states look on generated figures. The fixture renders
 * two of them offscreen, facing each other, and Show adds a picture of each case to one sheet,
 * which the first two tests compare with a stored picture. The order of the cases is therefore
 * part of the expected result. The other tests check the heroes' timelines, the color of trails
 * and the switching of materials by their data, without comparing pictures.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/Text.h"
#include "base/testing/Waiting.h"
#include "engine/Application.h"
#include "engine/Components.h"
#include "engine/assets/AddressableManager.h"
#include "engine/assets/ContentTesting.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/PictureTesting.h"
#include "fight/Components.h"
#include "fight/figures/Figure.h"
#include "fight/figures/MaterialController.h"
#include "fight/timelines/TimelineController.h"
#include "render/MxCharacterUtil.h"
#include "render/Renderer.h"
#include "render/characters/MxCharacterVfxProperties.h"

namespace fight {
namespace {

using namespace render;
using engine::Node;
using Layer = MxFighterRenderingLayerIndex;

/// Two identical figures that face each other. The right one is mirrored.
class FigureEffects : public testing::Test {
protected:
    static constexpr int Width = 240, Height = 200, Columns = 4;

    FigureEffects()
        : _application({.Width = Width,
                        .Height = Height,
                        .Output = engine::ApplicationSettings::Outputs::Offscreen}),
          _renderer(_application) {
        // The classes must be registered and the assets initialized before the first template is
        // loaded.
        engine::RegisterComponents();
        render::RegisterComponents();
        fight::RegisterComponents();
        base::Await(_assets.Initialize());
        _renderer.LoadResources();
        Node& viewer = Node::Create("Camera");
        viewer.SetPosition({0, 1, -5});
        auto& camera = viewer.AddComponent<engine::Camera>();
        camera.FieldOfView = 27;
        camera.Background = {0.6f, 0.7f, 0.8f, 1};
        Node& sun = Node::Create("Sun");
        sun.SetRotation(engine::Quaternion::Euler(50, 30, 0));
        sun.AddComponent<engine::Light>();
        for (const bool isRight : {false, true}) {
            const auto* const model = Load<engine::NodeAsset>("figures/models/Nyala");
            Node& node = engine::Instantiate(model->Tree());
            node.SetPosition({isRight ? 0.65f : -0.65f, 0, 0});
            node.SetRotation(
                engine::Quaternion::AngleAxis(isRight ? -90 : 90, engine::Vector3::Up));
            // Mirroring turns the right axis of this figure back to z = -1, so Figure::Show
            // chooses Viewer::Right for both figures and they look like mirror images.
            if (isRight) node.Find("Reference")->SetLocalScale({-1, 1, 1});
            node.GetComponent<Figure>()->Play("idle", 0);
            const Layer layer = isRight ? Layer::RightPrimary : Layer::LeftPrimary;
            MxCharacterUtil::InitGraphicsObjectTemplate(node, layer, layer, nullptr, isRight,
                                                        MxShaderPrewarmCallPath::TestRig);
            // The second pass overwrites the first, so the tests use the poses of the right
            // figure, even for effects of the left one. Both are instances of the same model.
            _poses = node.GetComponentInChildren<MxCharacterPosesComponent>();
            // Effects find the hero's color by layer, so each figure registers its own provider.
            MxCharacterVfxPropertiesProvider::SetProvider(
                static_cast<MxRenderingLayerIndex>(layer),
                node.GetComponentInChildren<MxCharacterVfxPropertiesProvider>());
        }
    }

    template <class T>
    T* Load(const char* address) {
        const auto handle = engine::AddressableManager::Instance().LoadAssetAsync<T>(address);
        handle.Wait();
        return handle.Result();
    }

    /// Shows an effect, described like a template, and adds a picture of it to the sheet.
    void Show(const char* json) {
        // Assets that the JSON mentions by address are loaded as plain objects, since their type
        // depends on the field.
        Node& node = engine::Instantiate(
            *engine::ReadTemplate(base::ParseJson(json), [this](std::string_view address) {
                return Load<engine::Object>(std::string(address).c_str());
            }));
        MxCharacterUtil::InitGraphicsObjectTemplate(node, Layer::LeftPrimary, Layer::LeftPrimary,
                                                    _poses.Get(), false,
                                                    MxShaderPrewarmCallPath::TestRig);
        _application.Run(2);
        const engine::Image shown = _application.ReadScreen();
        // Pictures fill the sheet row by row. The sixth, with _count = 5, is in column 1 and row
        // 1, so it starts at (240, 200).
        const int left = _count % Columns * Width, top = _count / Columns * Height;
        for (int y = 0; y < Height; ++y) {
            // Each pixel has 4 values. Rows are copied one by one because the sheet is wider than
            // the picture.
            std::copy_n(shown.At(0, y), Width * 4, _sheet.At(left, top + y));
        }
        ++_count;
        // Removes the effect at once, so that it isn't in the next picture too.
        engine::DestroyNow(node);
    }

    // Members are created in this order: the renderer needs the application, and the assets need
    // the settings of the content.
    engine::Application _application;
    Renderer _renderer;
    const engine::Content _content{std::filesystem::path("content")};
    engine::AssetSystem _assets{_content.Settings()};
    engine::Ref<MxCharacterPosesComponent> _poses;
    // Has room for 4 * 3 = 12 pictures. A test with another number of cases must replace it before
    // the first Show.
    engine::Image _sheet{Width * Columns, Height * 3};
    int _count = 0;
};

TEST_F(FigureEffects, ShowOnBothSides) {
    // The text in what continues a class name, so it has to contain the closing quote and may add
    // fields after it. For example, "Intent" and SuppressPencilOutline" give a
    // MxCharacterIntentComponent whose intents hold one MxCharacterIntentSuppressPencilOutline.
    const auto aim = [](const std::string& kind, const std::string& what) {
        return R"({"name": "aim", "components": [{"class": "MxCharacter)" + kind +
               R"(Component", "targets": 5, ")" + (kind == "Effect" ? "effects" : "intents") +
               R"(": [{"class": "MxCharacter)" + kind + what + "}]}]}";
    };
    // The name in which completes the class of the request, such as MxPoseTextureRequestDashVfx.
    // The binding "Power" is the one that Figure.cpp provides for materials, so the afterimage can
    // take the hero's color.
    const auto pose = [](const std::string& which) {
        return R"({"name": "pose", "position": [0, 1, 0], "scale": [2, 2, 2], "components": [
            {"class": "MxPoseTextureRequest)" +
               which + R"(Vfx"},
            {"class": "MxCharacterVfxPropertiesRequester", "config": {
                "bindingName": "Power", "BaseColor": {"mode": "Enabled"}}},
            {"class": "MeshRenderer", "Mesh": "effects/Sheet",
             "SharedMaterials": ["effects/Afterimage"]}]})";
    };
    // These twelve cases fill the sheet exactly. The first has no effect and shows the plain
    // figures for comparison.
    const std::string cases[] = {
        R"({"name": "nothing"})",
        aim("Effect", R"(Crit", "offsetA": [-0.07, 0.02, 0], "offsetB": [0.07, -0.02, 0])"),
        aim("Effect", R"(Glow", "bindingName": "PowerGlow", "frenselColor": [0, 0, 0, 1])"),
        aim("Effect", R"(SpecialGlow", "weight": 0.8)"),
        aim("Effect", R"(OutlineGlow", "color": [1, 0.2, 0.6, 1], "worldSpaceRadius": 0.02)"),
        aim("Effect", R"(ScreenSpace", "characterProps": {
            "baseTexture": "effects/Blots", "tintTexture": "effects/Blots",
            "baseColor": [0.3, 0.9, 1, 1], "tint": [0.5, 0, 0.6, 1]})"),
        aim("Intent",
            R"(Dissolve", "weight": 0.5, "pattern": "effects/Blots", "patternScale": 1.5)"),
        aim("Intent", R"(SuppressPencilOutline")"),
        aim("Intent", R"(RimLighting", "enabledProperties": 5, "color": [1, 0.5, 0, 1],
            "position": [-2, 2, 1])"),
        pose("Dash"),
        pose("TagIn"),
        R"({"name": "both", "components": [
            {"class": "MxCharacterEffectComponent", "targets": 5,
             "effects": [{"class": "MxCharacterEffectSpecialGlow"}]},
            {"class": "MxCharacterIntentComponent", "targets": 4,
             "intents": [{"class": "MxCharacterIntentSuppressEffectLayers"}]}]})",
    };
    for (const std::string& each : cases) Show(each.c_str());
    EXPECT_TRUE(engine::LooksLike(_sheet, "fight/figures/FigureEffectsTest.png"));
}

TEST_F(FigureEffects, FiguresUseTheArenasShading) {
    using Properties = MxEnvironmentSettings::Properties;
    // Eight cases need just two rows of four.
    _sheet = engine::Image(Width * Columns, Height * 2);
    auto* const blots = Load<engine::Texture>("effects/Blots");
    Node& lamp = Node::Create("Lamp");
    lamp.SetPosition({0.5f, 2, -1});
    auto& light = lamp.AddComponent<engine::Light>();
    light.Kind = engine::LightKind::Point;
    light.Range = 3;
    // The lamp exists in all cases, but only the fifth one adds it to a light rig.
    auto& ofRig = lamp.AddComponent<MxCharacterLightRigLight>();
    // Each case changes a few settings of an otherwise default scene, so a difference in a picture
    // can be traced to them. The first changes nothing.
    const std::function<void(Properties&, MxStylizedShadingConfig&)> cases[] = {
        [](auto&, auto&) {},
        [](auto&, auto& shading) {
            shading.shadow.intensityMainLight = 0.7f;
            shading.shadow.intensityGi = 0.6f;
        },
        [](auto&, auto& shading) {
            shading.shadow.intensityMainLight = 0;
            shading.outline = {2, 1, 1};
        },
        [&](auto&, auto& shading) { shading.pattern.hatchTexture = blots; },
        [&](auto& scene, auto& shading) {
            scene.lightsSetup = MxLightRigSetup::MirrorLeft;
            scene.leftTeamLightRig.lights = {ofRig};
            shading.shadow.intensityAdditionalLight = 1;
            shading.pattern.halftoneTexture = blots;
            shading.pattern.skinScale = 0.5f;
            shading.highlight = {4, 1, 0.5f};
        },
        [](auto& scene, auto&) {
            scene.characterSceneLighting.simuLightTint = {0.3f, 1, 0.6f, 0.8f};
        },
        [](auto& scene, auto&) {
            // The wind acts on the pose and not just on the shading: Figure::Show reads it from
            // the active settings and passes it to Solve.
            scene.characterWind = {1, 6, 3};
            scene.blobShadows.litStrength = 0.2f;
        },
        [](auto&, auto& shading) { shading.specialGlow.opacitySkin = 0.2f; },
    };
    const char* const glow = R"({"name": "glow", "components": [
        {"class": "MxCharacterEffectComponent", "targets": 5,
         "effects": [{"class": "MxCharacterEffectSpecialGlow"}]}]})";
    for (const auto& change : cases) {
        // Created anew for each case, so that no change carries over. It is declared before the
        // scene and outlives it, since the scene's settings use it until DestroyNow.
        MxStylizedShadingAsset shading;
        Node& scene = Node::Create("Look");
        Properties& look = scene.AddComponent<MxEnvironmentSettings>().properties;
        look.stylizedShading = shading;
        change(look, shading.config);
        // Only the last case lowers this opacity, and it can be seen only while a special glow is
        // shown. The other cases show the figures without effects.
        Show(shading.config.specialGlow.opacitySkin < 0.5f ? glow : R"({"name": "nothing"})");
        engine::DestroyNow(scene);
    }
    EXPECT_TRUE(engine::LooksLike(_sheet, "fight/figures/FigureShadingTest.png"));
}

TEST_F(FigureEffects, TheTimelinesOfHeroesUseAllKinds) {
    // Being a set, it drops duplicates and sorts the names, so the expected text below is in
    // alphabetical order.
    std::set<std::string> kinds;
    for (const char* const of : {"Common", "Aska", "Borin", "Hedda", "Nyala", "Tock", "Torv"}) {
        const auto* const own = Load<VfxTimelineEvents>(("timelines/" + std::string(of)).c_str());
        for (const TimelineEvent& event : own->Events) {
            const Node& timeline = Load<engine::NodeAsset>(event.PlayerAsset.c_str())->Tree();
            // Inactive nodes are included, since parts of a timeline may be switched off at first.
            for (auto* aim : timeline.GetComponentsInChildren<MxCharacterEffectComponent>(true)) {
                for (const auto& effect : aim->effects) kinds.emplace(effect->Class().Name);
            }
            for (auto* aim : timeline.GetComponentsInChildren<MxCharacterIntentComponent>(true)) {
                for (const auto& intent : aim->intents) kinds.emplace(intent->Class().Name);
            }
        }
    }
    // The comparison is exact: it fails if the timelines stop using a kind and also if they use a
    // new one. The nine kinds are those that ShowOnBothSides draws, so a new one should get a
    // picture there as well.
    EXPECT_EQ(base::Join(std::vector(kinds.begin(), kinds.end()), " "),
              "MxCharacterEffectCrit MxCharacterEffectGlow MxCharacterEffectOutlineGlow "
              "MxCharacterEffectScreenSpace MxCharacterEffectSpecialGlow "
              "MxCharacterIntentDissolve MxCharacterIntentRimLighting "
              "MxCharacterIntentSuppressEffectLayers MxCharacterIntentSuppressPencilOutline");
}

TEST_F(FigureEffects, TrailsOfSharedMovesHaveTheHerosColor) {
    int trails = 0;
    for (const TimelineEvent& event : Load<VfxTimelineEvents>("timelines/Common")->Events) {
        Node& move =
            engine::Instantiate(Load<engine::NodeAsset>(event.PlayerAsset.c_str())->Tree());
        // The trail belongs to the left fighter's layer, for which the fixture has registered a
        // provider with Nyala's color.
        MxCharacterUtil::InitGraphicsObjectTemplate(move, Layer::LeftPrimary, Layer::LeftPrimary,
                                                    _poses.Get(), false,
                                                    MxShaderPrewarmCallPath::TestRig);
        for (const auto* const trail : move.GetComponentsInChildren<engine::LineRenderer>(true)) {
            // A node is active only if its ancestors are too, so the whole path up to the root is
            // switched on.
            for (Node* node = &trail->SceneNode(); node; node = node->Parent()) {
                node->SetActive(true);
            }
            // The color is read after a frame has run, in which the provided value can reach the
            // trail.
            _application.Run(1);
            const engine::Vector4 color =
                trail->PropertyBlock().GetVector(engine::ToPropertyId("_BaseColor"));
            // Blue is compared because it tells this color from white: it is 160 here and would be
            // 255 there, while red is 255 in both. Rounding to whole steps avoids comparing
            // fractions.
            EXPECT_EQ(std::lround(color.z * 255), 0xA0) << event.EventName;  // Nyala's #FFC2A0
            ++trails;
        }
        engine::DestroyNow(move);
    }
    // Without this check, the test would also pass if no trail were found.
    EXPECT_GT(trails, 0);
}

TEST_F(FigureEffects, AMaterialStateReplacesTheBodysMaterial) {
    Node& node = engine::Instantiate(Load<engine::NodeAsset>("figures/models/Borin")->Tree());
    auto& looks = *node.GetComponentInChildren<MaterialController>();
    // This refers to the renderer's own list and so shows each switch, while the next line copies
    // the material to remember it.
    const auto& shown = looks.SceneNode().GetComponent<engine::Renderer>()->SharedMaterials;
    const auto own = shown.front();
    // The name must be that of a coat in this hero's model, from which Figure::AddCoats makes a
    // state.
    looks.SwitchMaterialState("granite");
    EXPECT_FALSE(shown.front() == own);
    looks.SwitchToDefaultState();
    // Expects the same object and not just a similar one, because the default state holds the
    // material that the renderer had at first.
    EXPECT_TRUE(shown.front() == own);
}

}  // namespace
}  // namespace fight
