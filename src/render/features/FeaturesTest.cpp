/*
 * Checks that post effects, fog, sky, grading and particles follow their settings, in three ways.
 * The first tests call the blending and curve code directly and compare numbers. The
 * RenderFeatures tests run frames without output and search the recorded commands. The tests on
 * FeaturesPictureTest draw a small scene at 64 by 64 pixels and mostly compare the picture before
 * and after a setting changes. `MxRenderingConfig::Instance`, the quality settings and the current
 * device outlive a test, so changes to them have to be undone.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/device/Device.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/particles/ParticleSystem.h"
#include "render/Renderer.h"
#include "render/characters/MxCharacterEffects.h"
#include "render/device/MxParticleLodHelper.h"
#include "render/features/HableCurve.h"
#include "render/features/MxBuiltinPostProcessFeature.h"
#include "render/features/MxColorGradingRenderer.h"
#include "render/features/MxScreenBlurFeature.h"
#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

using engine::CommandList, engine::Node;

// Overrides just the saturation, so that a test can tell by one number which profiles were blended
// and with what weight.
struct Saturated : PostProcessProfile {
    explicit Saturated(float saturation, bool active = true) {
        settings.colorGrading.active = active;
        settings.colorGrading.saturation.Override(saturation);
    }
};

TEST(MxEnvPostProcessComponent, OverriddenValuesAreBlendedInOrder) {
    engine::World world;
    // The inactive profile has a value of its own, 90, which would show in the result if it were
    // blended in spite of being off.
    Saturated first(20), second(40), off(90, false);
    const auto add = [](PostProcessProfile& profile, float weight) {
        auto& component = Node::Create("grading").AddComponent<MxEnvPostProcessComponent>();
        component.Profile = profile;
        component.BlendWeight = weight;
    };
    EXPECT_FALSE(MxEnvPostProcessComponent::BlendSceneColorGrading(&off).active);
    add(first, 1);
    // Half of the way from 20 to 40 is 30; in the reverse order, the full weight of the first
    // profile would leave 20.
    add(second, 0.5f);
    const ColorGrading& blended = MxEnvPostProcessComponent::BlendSceneColorGrading(&off);
    EXPECT_EQ(blended.saturation.value, 30);
    // No profile overrides the contrast, so blending must not mark it as overridden.
    EXPECT_FALSE(blended.contrast.overrideState);
}

TEST(PostProcessLayer, BlendsTheVolumesOfItsLayersByPriorityAndWeight) {
    engine::World world;
    Saturated usual(10), late(50), own(30);
    auto& layer = Node::Create("camera").AddComponent<PostProcessLayer>();
    // The mask has one bit per layer: 1 admits layer 0 and leaves out the volume on layer 5,
    // although that one has the highest priority.
    layer.VolumeMask = 1;
    const auto add = [](PostProcessProfile & profile, float priority, int on) -> auto& {
        Node& node = Node::Create("volume");
        node.Layer = on;
        auto& volume = node.AddComponent<PostProcessVolume>();
        volume.SharedProfile = profile;
        volume.Priority = priority;
        return volume;
    };
    // Added before the volume of lower priority, so the result shows that the priority decides and
    // not the order of creation.
    auto& last = add(late, 1, 0);
    add(usual, 0, 0);
    add(own, 2, 5);
    const auto saturation = [&layer] {
        layer.UpdateVolumes();
        return layer.Settings.colorGrading.saturation.value;
    };
    EXPECT_EQ(saturation(), 50);
    // At half weight, the 50 pulls the 10 below it up to 30.
    last.Weight = 0.5f;
    EXPECT_EQ(saturation(), 30);
    // A volume's own profile goes before its shared one: half of the way from 10 to 30 is 20.
    last.Profile = own;
    EXPECT_EQ(saturation(), 20);
}

TEST(MxEnvironmentEffect, LaterOnesCoverEarlierOnes) {
    engine::World world;
    const auto add = [](float weight, float exposure) {
        auto& effect = Node::Create("effect").AddComponent<MxEnvironmentEffect>();
        effect.properties = {weight, exposure, 0, {1, 4}};
    };
    EXPECT_EQ(MxEnvironmentEffect::GetBlendedActive().weight, 0);
    add(0.5f, 4);
    add(0.6f, 8);
    // The second effect covers 0.6, and the first gets 0.5 of the remaining 0.4, which is 0.2;
    // together 0.8. The exposure is the mean by these shares: (0.6 * 8 + 0.2 * 4) / 0.8 = 7.
    const auto blended = MxEnvironmentEffect::GetBlendedActive();
    EXPECT_FLOAT_EQ(blended.weight, 0.8f);
    EXPECT_FLOAT_EQ(blended.nearExposure, 7);
}

TEST(MxPostFxFog, CoversTheSpaceBelowItsPlane) {
    // At a falloff of 0.2 the plane is scaled by 1 / 0.2 = 5: 5 * (2 - y) is 0 at the anchor's
    // height and positive below it. A tilt of 1 turns the normal from y to x, and the last
    // component becomes 0 because the anchor's x is 0.
    const struct {
        float Falloff, TiltX;
        Vector4 Plane;
    } cases[] = {{0.1f, 0, {0, 0, 1, 100}}, {0.2f, 0, {0, -5, 0, 10}}, {0.2f, 1, {5, 0, 0, 0}}};
    for (const auto& [falloff, tilt, plane] : cases) {
        MxPostFxFog fog;
        fog.heightFalloff = falloff;
        fog.heightTiltX = tilt;
        fog.heightAnchor = {0, 2, 0};
        EXPECT_EQ(fog.HeightPlane(), plane) << falloff << " " << tilt;
    }
}

TEST(MxColorGradingRenderer, MissingCurvesAreTheIdentity) {
    ColorGrading settings;
    settings.greenCurve.Override({{0.25f, 0}, {0.75f, 1}});
    std::vector<std::uint8_t> pixels;
    MxColorGradingRenderer::SampleCurves(settings, pixels);
    // These are 256 texels of four bytes. The checks expect a neutral 128 in the first half, and
    // in the second half the curves, sampled at (i - 128) / 128.
    ASSERT_EQ(pixels.size(), 1024);
    const auto at = [&pixels](size_t i) {
        return std::vector<int>(pixels.begin() + static_cast<std::ptrdiff_t>(i * 4),
                                pixels.begin() + static_cast<std::ptrdiff_t>(i * 4 + 4));
    };
    EXPECT_EQ(at(77), (std::vector{128, 128, 128, 128}));
    EXPECT_EQ(at(128), (std::vector{0, 0, 0, 0}));
    EXPECT_EQ(at(128 + 64), (std::vector{128, 128, 128, 128}));
    // 100 / 128 is 0.78, which the identity turns into 199 of 255. Green is past its last key at
    // 0.75 and stays at 1.
    EXPECT_EQ(at(128 + 100), (std::vector{199, 255, 199, 199}));
}

// Compares the curve's output with its input. A strong shoulder leaves room for values above 1.
TEST(HableCurve, HasAToeAndAShoulder) {
    const HableCurve straight(0, 0.5f, 0, 0.5f, 0, 1), dark(0.8f, 0.7f, 0, 0.5f, 0, 1),
        bright(0, 0.5f, 1, 0.5f, 0.5f, 1), gamma(0, 0.5f, 0, 0.5f, 0, 2);
    for (const float light : {0.f, 0.05f, 0.3f, 0.8f, 1.f}) {
        EXPECT_NEAR(straight.Eval(light), light, 1e-4f);
    }
    // The last argument acts as an exponent: 0.3 squared is 0.09.
    EXPECT_NEAR(gamma.Eval(0.3f), 0.09f, 0.01f);
    EXPECT_LT(dark.Eval(0.1f), 0.05f);
    EXPECT_GT(dark.Eval(1), 0.8f);
    // The shoulder holds an input of 1 below 0.9, and the output reaches 1 at an input of 2.
    EXPECT_LT(bright.Eval(1), 0.9f);
    EXPECT_NEAR(bright.Eval(2), 1, 1e-4f);
    // A brighter input must not give a darker output, at the bends either. The tolerance allows
    // for rounding.
    for (const HableCurve* const curve : {&dark, &bright}) {
        for (float light = 0; light < 1; light += 0.01f) {
            EXPECT_GE(curve->Eval(light + 0.01f), curve->Eval(light) - 1e-4f) << light;
        }
    }
}

TEST(MxBuiltinPostProcessFeature, TheConfigCanDisableEffects) {
    // Bloom is on at a detail of 600 and off at 599, where the vignette stays. The cheap variant
    // lowers the diffusion from 7 to 6, but the last case keeps 7 because its flags switch bloom
    // off.
    const struct {
        MxPostFxFlags Flags;
        int Lod;
        bool IsCheap;
        bool HasBloom, HasVignette;
        float Diffusion;
    } cases[] = {{MxPostFxFlags::All, 600, false, true, true, 7},
                 {MxPostFxFlags::All, 599, false, false, true, 7},
                 {MxPostFxFlags::Bloom, 1000, true, true, false, 6},
                 {MxPostFxFlags::Grain, 1000, true, false, false, 7}};
    for (const auto& [flags, lod, isCheap, hasBloom, hasVignette, diffusion] : cases) {
        PostFxSettings settings;
        settings.bloom.active = settings.vignette.active = true;
        MxRenderingConfig config;
        config.postFxFlags = flags;
        config.bloomCheap = isCheap;
        MxBuiltinPostProcessFeature::Gate(settings, config, lod);
        EXPECT_EQ(settings.bloom.active, hasBloom);
        EXPECT_EQ(settings.vignette.active, hasVignette);
        EXPECT_EQ(settings.bloom.diffusion.value, diffusion);
        // Grain is inactive from the start, and its flag alone must not switch it on: the flags
        // can only take effects away.
        EXPECT_FALSE(settings.grain.active);
    }
}

// The mask exists only if fighters have a glowing outline and the device draws glow. Cameras that
// don't show the scene get neither the mask nor the fog.
TEST(RenderFeatures, OnlyTheMainCameraHasFogAndTheOutlineMask) {
    // Without output the application draws through a NullBackend, which keeps the commands of the
    // frame. The cast in the loop depends on this setting.
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    Renderer renderer(application);
    MxValkResources resources;
    renderer.Data().Resources = resources;
    MxPostFxFog& fog =
        Node::Create("look").AddComponent<MxEnvironmentSettings>().properties.postFxFog;
    fog.enabled = true;
    fog.density = 0.5f;
    Node& fighter = Node::Create("fighter");
    auto& layers = fighter.AddComponent<MxCharacterEffectLayers>();
    layers.rendererConfigs.resize(1);
    layers.rendererConfigs[0].originalRenderer = fighter.AddComponent<engine::MeshRenderer>();
    auto& shine = fighter.AddComponent<MxCharacterEffectComponent>();
    shine.effects.push_back(std::make_unique<MxCharacterEffectOutlineGlow>());
    auto& camera = Node::Create("camera").AddComponent<engine::Camera>();
    // On layer 0, a detail of 0.6 brings the mask and 0.5 doesn't, while the fog keeps its density
    // in both cases. On layer 3 the density has to be sent as 0.
    const struct {
        int Layer;
        float Detail, Density;
        bool HasMask;
    } cases[] = {{0, 0.6f, 0.5f, true}, {0, 0.5f, 0.5f, false}, {3, 0.6f, 0, false}};
    for (const auto& [layer, detail, density, hasMask] : cases) {
        camera.SceneNode().Layer = layer;
        MxRenderingConfig::Instance.desiredScreenWorkload = {.enabled = true, .shaderLod = detail};
        application.Run(1);
        // Starts at a value that no case expects, so a frame that sets no density fails; a 0 would
        // pass for the camera on layer 3.
        float told = -1;
        bool isMasked = false;
        const auto& frame = static_cast<engine::NullBackend&>(application.Graphics()).Frame();
        // Later commands replace earlier finds, so the last value of the frame counts.
        for (const auto& command : frame.Commands()) {
            const auto* const value = std::get_if<CommandList::SetGlobal>(&command);
            if (value && value->Id == MxShaderIds::MxPostFxFogDensity) {
                told = std::get<float>(value->Value);
            }
            const auto* const keyword = std::get_if<CommandList::SetKeyword>(&command);
            if (keyword && keyword->Keyword == MxGlobalKeywords::MX_SS_MASK) isMasked = keyword->On;
        }
        EXPECT_EQ(told, density) << layer;
        EXPECT_EQ(isMasked, hasMask) << layer << " " << detail;
    }
    // Both are global and would otherwise carry over to the tests that follow.
    MxRenderingConfig::Instance = {};
    engine::QualitySettings::Current() = {};
}

TEST(RenderFeatures, DynamicResolutionCanBeDisabled) {
    engine::Application application({.Output = engine::ApplicationSettings::Outputs::None});
    Renderer renderer(application);
    Node::Create("camera").AddComponent<engine::Camera>();
    engine::Vector2& scale = engine::QualitySettings::Current().DynamicScale;
    for (const auto& [isAllowed, width] : {std::pair{true, 640.f}, {false, 1280.f}}) {
        MxRenderingConfig::Instance.allowDynamicResolution = isAllowed;
        // Set anew in each round, because a frame with dynamic resolution disabled puts it back to
        // 1. If it is allowed, 0.5 turns the width of 1280 into 640.
        scale = {0.5f, 1};
        application.Run(1);
        float drawn = 0;
        const auto& frame = static_cast<engine::NullBackend&>(application.Graphics()).Frame();
        for (const auto& command : frame.Commands()) {
            const auto* const area = std::get_if<CommandList::SetViewport>(&command);
            if (area) drawn = area->Pixels.width;
        }
        EXPECT_EQ(drawn, width);
    }
    MxRenderingConfig::Instance = {};
    // The last frame ran with dynamic resolution disabled and the test itself doesn't restore the
    // scale, so the frame must have done it.
    EXPECT_EQ(scale, engine::Vector2(1, 1));
}

/// An object in front of a camera, drawn with the program's own materials.
struct FeaturesPictureTest : testing::Test {
    FeaturesPictureTest()
        : application({.Width = 64,
                       .Height = 64,
                       .Output = engine::ApplicationSettings::Outputs::Offscreen}),
          renderer(application) {
        const auto load = [](const char* name) {
            return std::make_unique<engine::Shader>(
                name, base::ReadFile("content/render/shaders/" + std::string(name) + ".glsl"));
        };
        blur = load("Blur");
        blurring = std::make_unique<engine::Material>(*blur);
        resources.BlurMaterial = *blurring;
        postProcess = load("PostProcess");
        colorGrading = load("ColorGrading");
        effects = std::make_unique<engine::Material>(*postProcess);
        resources.PostProcessMaterial = *effects;
        resources.ColorGradingShader = *colorGrading;
        renderer.Data().Resources = resources;
        camera = Node::Create("camera").AddComponent<engine::Camera>();
        // The tests rely on this view: in row 32, columns 20 and 44 lie on the object and column
        // 12 shows the background. Another camera or mesh size would move these places.
        camera->SceneNode().SetPosition({0, 0, -5});
        camera->Orthographic = true;
        camera->OrthographicSize = 1;
        camera->Background = Color::Black;
        camera->SceneNode().AddComponent<PostProcessLayer>();
        auto& shown = Node::Create("thing").AddComponent<engine::MeshRenderer>();
        shown.Mesh = *quad;
        shown.SharedMaterials = {grey};
    }
    // Restores the quality settings but not the config, which a test has to reset itself.
    ~FeaturesPictureTest() override { engine::QualitySettings::Current() = {}; }

    // Returns red, green and blue from 0 to 255. Each call draws two frames and so also moves time
    // on, which TheSkyRotates counts on.
    std::array<int, 3> ColorAt(int x, int y) {
        application.Run(2);
        const engine::Image image = application.ReadScreen();
        const std::uint8_t* pixel = image.At(x, y);
        return {pixel[0], pixel[1], pixel[2]};
    }

    // Members are created in this order and destroyed in reverse, so the application is there
    // before the shaders, materials, renderer and mesh, and goes last.
    engine::Application application;
    engine::Shader shader{"Grey", R"(#pragma keywords MX_ENV_COLOR_GRADING
#pragma pass Grey LightMode=UniversalForward
VARYING vec3 vPosition;
#ifdef VERTEX
void main() { vPosition = aPosition; gl_Position = ToClip(aPosition); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(InSurroundings(vec3(0.6, 0.2, 0.1), vPosition), 1); }
#endif
)"};
    engine::Material grey{shader};
    std::unique_ptr<engine::Shader> postProcess, colorGrading, blur;
    std::unique_ptr<engine::Material> effects, blurring;
    MxValkResources resources;
    Renderer renderer;
    engine::Ref<engine::Camera> camera;
    std::unique_ptr<engine::Mesh> quad = engine::Mesh::Quad();
};

// The parameter tells whether the device has compute shaders; the same colors are expected with
// and without them.
struct GradingTest : FeaturesPictureTest, testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(Devices, GradingTest, testing::Bool());

TEST_P(GradingTest, AppliesTheScenesColorGrading) {
    engine::Device::Current().HasCompute = GetParam();
    // The first color is the shader's 0.6, 0.2 and 0.1 encoded as sRGB. Without saturation only
    // the luminance is left, 0.2126 * 0.6 + 0.7152 * 0.2 + 0.0722 * 0.1 = 0.278, which is encoded
    // as 144 in each channel.
    const std::array<int, 3> plain{203, 124, 89}, grey{144, 144, 144};
    const auto isNear = [this](std::array<int, 3> expected) {
        const auto color = ColorAt(32, 32);
        for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(color[i], expected[i], 3) << i;
    };
    isNear(plain);  // this also bakes a table, which changes nothing
    Saturated profile(-100);
    auto& settings = Node::Create("look").AddComponent<MxEnvironmentSettings>();
    settings.properties.scenePostFx = profile;
    isNear(grey);
    // A tone curve that changes nothing.
    profile.settings.colorGrading.saturation.Override(0);
    profile.settings.colorGrading.tonemapper.Override(Tonemapper::Custom);
    isNear(plain);
    MxRenderingConfig::Instance.enableEnvColorGrading = false;
    isNear(plain);
    MxRenderingConfig::Instance = {};
    // A shader whose passes the device can't compile.
    std::string text = base::ReadFile("content/render/shaders/ColorGrading.glsl");
    // Turns each "void main()" into "none main()", which isn't valid GLSL. The step of 5 continues
    // the search behind the replaced word and its space.
    for (size_t at = 0; (at = text.find("void main()", at)) != text.npos; at += 5) {
        text.replace(at, 4, "none");
    }
    engine::Shader broken("Broken", text);
    resources.ColorGradingShader = broken;
    isNear(plain);
    // The device is shared, so the run without compute must not affect later tests.
    engine::Device::Current().HasCompute = true;
}

TEST_F(FeaturesPictureTest, TheMainLightUsesItsCookie) {
    engine::Shader lit("Lit", R"(#pragma keywords _LIGHT_COOKIES
#pragma pass Lit LightMode=UniversalForward
VARYING vec3 vPosition;
#ifdef VERTEX
void main() { vPosition = aPosition; gl_Position = ToClip(aPosition); }
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(MainLightCookie(vPosition), 1); }
#endif
)");
    engine::Material look(lit);
    application.World().Find<engine::MeshRenderer>(true)->SharedMaterials = {look};
    // Point filtering keeps a hard edge between the black texel and the white one, so column 20
    // reads exactly 0 and column 44 exactly 255.
    engine::Texture cookie({.Width = 2, .Filter = engine::FilterMode::Point});
    cookie.SetPixels(0, 0, 2, 1, {0, 0, 0, 255, 255, 255, 255, 255});
    auto& sun = Node::Create("sun").AddComponent<engine::Light>();
    const auto left = [this] { return ColorAt(20, 32)[0]; };
    EXPECT_EQ(left(), 255);
    sun.Cookie = cookie;
    EXPECT_EQ(left(), 0);
    EXPECT_EQ(ColorAt(44, 32)[0], 255);
    sun.CookieSize = {0.1f, 1};
    sun.CookieOffset = {-1, 0};  // far beside the object
    EXPECT_EQ(left(), 255);
}

TEST_F(FeaturesPictureTest, TheSkyRotates) {
    engine::Shader sky("Sky", base::ReadFile("content/shaders/ArenaSky.glsl"));
    engine::Material look(sky);
    look.Properties.SetVector(engine::ToPropertyId("_SunAt"), {0, 0, 1, 0.1f});
    application.World().Find<engine::MeshRenderer>(true)->SharedMaterials = {look};
    float& speed =
        Node::Create("look").AddComponent<MxEnvironmentSettings>().properties.skybox.rotationSpeed;
    const auto sun = ColorAt(32, 32);
    EXPECT_EQ(ColorAt(32, 32), sun);
    // The two frames of ColorAt turn the sky by 2 * 180 / 60 = 6 degrees if a frame takes 1/60 of
    // a second.
    speed = 180;
    const auto beside = ColorAt(32, 32);
    EXPECT_NE(beside, sun);
    // Stopping has to hold the angle that was reached, not return to the first one.
    speed = 0;
    EXPECT_EQ(ColorAt(32, 32), beside);
    // Two frames of 177 degrees add 354 to the 6 from before, which completes the 360. One more
    // picture taken while the sky turns would break this sum.
    speed = 177 / engine::Time().delta;  // a full turn in two frames
    EXPECT_EQ(ColorAt(32, 32), sun);
}

TEST_F(FeaturesPictureTest, GlintsAreBrighterWhenThereAreFewer) {
    engine::Shader shader("Glints", base::ReadFile("content/shaders/Glints.glsl"));
    engine::Material look(shader);
    application.World().Find<engine::MeshRenderer>(true)->SetEnabled(false);
    Node& node = Node::Create("glint");
    auto& particles = node.AddComponent<engine::ParticleSystem>();
    particles.SharedMaterials = {look};
    // Without emission, spread or speed, and with a long lifetime, the one particle emitted by
    // hand stays where it is, so the pictures differ by the detail alone.
    particles.Rate = particles.Emitter.Radius = 0;
    particles.Speed = {};
    particles.Size = {1, 1};
    particles.Lifetime = {1000, 1000};
    // A medium grey leaves room to become brighter.
    particles.ColorOverLife.Colors = {{{0.4f, 0.4f, 0.4f, 1}, 0}};
    particles.Emit(1);
    auto& detail = node.AddComponent<MxParticleLodHelper>();
    // At a detail of 0.1 the scale is 0.2 + 0.1 * 0.8 = 0.28, so blend modes that scale colors
    // multiply them by about 3.6; at a detail of 1 the factor is 1.
    detail.lodRangeColorScale = {0.2f, 1};
    const auto brightness = [&](float lod) {
        detail.OnParticleLod(lod);
        return ColorAt(32, 48)[0];
    };
    const int usual = brightness(1);
    EXPECT_GT(usual, 0);
    EXPECT_GT(brightness(0.1f), usual * 3 / 2);
}

TEST_F(FeaturesPictureTest, BloomAndVignetteChangeThePicture) {
    PostProcessProfile profile;
    Bloom& bloom = profile.settings.bloom;
    bloom.active = true;
    bloom.intensity.Override(4);
    bloom.threshold.Override(0.2f);
    auto& volume = Node::Create("volume").AddComponent<PostProcessVolume>();
    // Column 12 lies beside the object on a black background, so any light there comes from bloom.
    EXPECT_EQ(ColorAt(12, 32)[0], 0);
    volume.SharedProfile = profile;
    EXPECT_GT(ColorAt(12, 32)[0], 20);
    // A positive ratio stretches the glow sideways, so more of it reaches column 12 than with a
    // negative one.
    bloom.anamorphicRatio.Override(1);
    const int wide = ColorAt(12, 32)[0];
    bloom.anamorphicRatio.Override(-1);
    EXPECT_GT(wide, ColorAt(12, 32)[0]);
    MxRenderingConfig::Instance.postFxFlags = MxPostFxFlags::None;
    EXPECT_EQ(ColorAt(12, 32)[0], 0);
    MxRenderingConfig::Instance = {};

    camera->Background = Color::White;
    // The volume refers to the profile, so changes to its settings apply without assigning it
    // again. Clearing them also removes bloom, which would brighten the picture.
    profile.settings = {};
    profile.settings.vignette.active = true;
    profile.settings.vignette.intensity.Override(1);
    // The vignette has to darken the corner but leave the middle of the edge white.
    EXPECT_LT(ColorAt(1, 1)[1], 200);
    EXPECT_EQ(ColorAt(32, 5)[1], 255);
}

TEST_F(FeaturesPictureTest, LensGrainAndGradingChangeThePicture) {
    PostProcessProfile profile;
    Node::Create("volume").AddComponent<PostProcessVolume>().SharedProfile = profile;
    const auto picture = [this] {
        application.Run(2);
        return application.ReadScreen();
    };
    const engine::Image plain = picture();
    const std::pair<const char*, std::function<void(PostFxSettings&)>> cases[] = {
        {"lens",
         [](PostFxSettings& s) {
             s.lensDistortion.active = true;
             s.lensDistortion.intensity.Override(60);
         }},
        {"aberration",
         [](PostFxSettings& s) {
             s.chromaticAberration.active = true;
             s.chromaticAberration.intensity.Override(1);
         }},
        {"grain",
         [](PostFxSettings& s) {
             s.grain.active = true;
             s.grain.intensity.Override(1);
         }},
        {"grading", [](PostFxSettings& s) {
             s.colorGrading.active = true;
             s.colorGrading.saturation.Override(-100);
         }}};
    for (const auto& [name, use] : cases) {
        // Starts from the defaults, so that each effect is compared on its own.
        profile.settings = {};
        use(profile.settings);
        EXPECT_GT(engine::Difference(picture(), plain), 0.3) << name;
    }
    profile.settings = {};
    // The difference must be exactly 0: no effect may leave a trace once its settings are gone.
    EXPECT_EQ(engine::Difference(picture(), plain), 0);
}

TEST_F(FeaturesPictureTest, ObjectsOutOfFocusAreBlurred) {
    camera->Orthographic = false;
    // At a distance of 5, a field of view of 22 degrees shows 5 * tan(11°) = 0.97 units to either
    // side of the center, so the object looks about as large as with the orthographic size of 1.
    camera->FieldOfView = 22;
    PostProcessProfile profile;
    DepthOfField& lens = profile.settings.depthOfField;
    lens.active = true;
    lens.aperture.Override(0.5f);
    lens.focalLength.Override(100);
    lens.kernelSize.Override(KernelSize::VeryLarge);
    Node::Create("volume").AddComponent<PostProcessVolume>().SharedProfile = profile;
    lens.focusDistance.Override(5);
    // Finds the last column of the object while it is in focus: its red is about 203, that of the
    // background 0. The assertion ends the search at the picture's border.
    int edge = 32;
    while (ColorAt(edge + 1, 32)[0] > 200) ASSERT_LT(++edge, 64);
    // One focus lies before the object and one behind it. In both cases the dark background has to
    // mix into the column at the edge.
    for (const float distance : {1.f, 100.f}) {
        lens.focusDistance.Override(distance);
        EXPECT_LT(ColorAt(edge, 32)[0], 200) << distance;
    }
}

TEST_F(FeaturesPictureTest, TheUIShowsABlurredCopyOfTheScreen) {
    camera->SceneNode().Tag = "MainCamera";
    engine::QualitySettings::Current().RenderScale = 0.5f;  // doesn't change the copy's size
    MxBlurredScreen screen;
    EXPECT_EQ(screen.Size(), toolkit::Vector2());
    application.Run(1);
    EXPECT_EQ(screen.Size(), toolkit::Vector2());  // reading back doesn't block the frame
    application.Run(4);
    // An eighth of the 64 pixels on each side; if the render scale counted, it would be 4.
    EXPECT_EQ(screen.Size(), (toolkit::Vector2{8, 8}));
    toolkit::Rect part;
    EXPECT_TRUE(screen.Pixels(part));
    // The first frames finish a picture that may still be on its way, so that the one requested by
    // Version shows the current state.
    const auto next = [&] {
        application.Run(4);
        screen.Version();  // requests the next picture
        application.Run(4);
        return screen.Version();
    };
    std::uint64_t version = next();
    EXPECT_EQ(next(), version);  // nothing has changed
    camera->Background = Color::White;
    EXPECT_GT(next(), version);
    // The background of some screens is transparent.
    grey.SetRenderQueue(3000);
    // Taken after the change of the queue, so that the next difference comes from hiding the
    // object alone. The copy thus has to contain transparent objects too.
    version = next();
    application.World().Find<engine::MeshRenderer>(true)->SetEnabled(false);
    EXPECT_GT(next(), version);
}

}  // namespace
}  // namespace render
