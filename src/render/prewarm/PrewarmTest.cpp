/*
 * Tests prewarm windows, the registry, the violation reports and the log against a small
 * application that renders offscreen. The fixture provides a camera and switches on logging and
 * tracing, and its destructor resets global settings that would otherwise leak into the next test.
 * Its helpers give each object a shader of its own, so that objects count as different templates
 * and can be found by name in the reports.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/Files.h"
#include "base/TestFolder.h"
#include "engine/Application.h"
#include "engine/core/Template.h"
#include "engine/device/Device.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/particles/ParticleSystem.h"
#include "render/Renderer.h"
#include "render/pipeline/MxDrawObjectsPass.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/prewarm/MxPsoTrace.h"
#include "render/prewarm/MxShaderPrewarmCulling.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"
#include "render/prewarm/MxShaderPrewarmRun.h"
#include "render/prewarm/MxShaderPrewarmStateDump.h"

namespace render {
namespace {

using engine::Node;
using Path = MxShaderPrewarmCallPath;
using Context = MxRendererWorldContext;
using Phase = MxShaderPrewarmPhaseState;

void ExpectIn(const std::string& text, const std::string& part) {
    EXPECT_NE(text.find(part), std::string::npos) << part << " isn't in\n" << text;
}

struct PrewarmTest : testing::Test {
    PrewarmTest() {
        // The place of the log depends on this path, so it has to be set before a test opens a
        // window.
        engine::Device::Current().DataPath = folder.Path();
        engine::ComponentClasses::Add<engine::MeshRenderer, engine::ParticleSystem>();
        MxRenderingConfig::Instance.shaderPrewarmLogEnabled = true;
        MxRenderingConfig::Instance.psoTraceEnabled = true;
        Node& eye = Node::Create("camera");
        // The objects that Show creates aren't moved, so this keeps the camera five units away
        // from them.
        eye.SetPosition({0, 0, -5});
        camera = eye.AddComponent<engine::Camera>();
        eye.AddComponent<MxCamera>();
    }
    ~PrewarmTest() override {
        // The window and the recording end while the test's configuration is still in place. The
        // application exists until this body has finished, as members are destroyed afterwards.
        MxShaderPrewarmRun::End();
        MxPsoTrace::Instance().StopRecording();
        MxRenderingConfig::Instance = {};
        MxShaderPrewarmStateDump::Enabled = false;
        // Two tests switch the cameras off. Restoring them here also works if a test stops early.
        Context::CamerasEnabled = true;
    }

    engine::Material* Look(const std::string& name) {
        // Makes a new shader and material on each call, even for a known name. The fixture owns
        // both through unique pointers, so the returned address stays valid when the vectors grow.
        shaders.push_back(std::make_unique<engine::Shader>(
            name,
            "#pragma pass Look LightMode=UniversalForward\n"
            "#ifdef VERTEX\nvoid main() { gl_Position = ToClip(aPosition); }\n#endif\n"
            "#ifdef FRAGMENT\nvoid main() { oColor = vec4(1); }\n#endif\n"));
        return materials.emplace_back(std::make_unique<engine::Material>(*shaders.back())).get();
    }
    /// Creates an object with its own material.
    Node& Show(const std::string& name) {
        Node& node = Node::Create(name);
        auto& shown = node.AddComponent<engine::MeshRenderer>();
        shown.Mesh = *mesh;
        shown.SharedMaterials = {*Look(name)};
        return node;
    }
    void Register(Node& node, bool mirrored = false) {
        MxShaderPrewarmRegistry::Instance().Add(node, Path::VisualEntity,
                                                MxRenderingLayerIndex::LeftPrimary, mirrored);
    }

    // Members are created in this order and destroyed in reverse, so the folder outlives the
    // application, and the application outlives the renderer that was built on it.
    const base::TestFolder folder;
    engine::Application application{
        {.Width = 64, .Height = 64, .Output = engine::ApplicationSettings::Outputs::Offscreen}};
    Renderer renderer{application};
    engine::Ref<engine::Camera> camera;
    std::unique_ptr<engine::Mesh> mesh = engine::Mesh::Quad();
    // Declared before the materials, so that the shaders outlive the materials that refer to them.
    std::vector<std::unique_ptr<engine::Shader>> shaders;
    std::vector<std::unique_ptr<engine::Material>> materials;
};

TEST_F(PrewarmTest, DrawsRegisteredObjectsAndReportsOthers) {
    Context::CamerasEnabled = false;  // as while a fight is loading
    application.Run(1);
    MxShaderPrewarmRun::Begin(application.Graphics(), MxShaderPrewarmPhaseKind::Fight, nullptr);
    // Isn't registered, but is expected among the warmed objects below because it is active in the
    // scene during the window.
    Show("Arena");
    MxShaderPrewarmStateDump::Enabled = true;
    Register(Show("Hero"));
    // Together with the hero and the effect, these are too many for a single frame.
    for (const char* const name : {"A", "B", "C", "D", "E", "F", "G"}) Register(Show(name));
    // Registered while inactive. With the hero and the seven letters this makes nine templates,
    // hence "9 distinct, 9 instances" in the log and two batches on the stage, of eight and one.
    Node& effect = Show("Effect");
    effect.SetActive(false);
    Register(effect);
    // Isn't registered either; it reaches the routine through `extraRoots`.
    Node& pooled = Show("Pooled");
    pooled.SetActive(false);

    auto drawing = MxShaderPrewarmRun::Draw([&] { return std::vector{&pooled}; });
    int frames = 0;
    // Step returns true once the routine has finished, so `frames` counts the frames that ran in
    // between.
    for (; !drawing.Step(); ++frames) application.Run(1);
    EXPECT_EQ(frames, 8);  // four frames are drawn, and the device may be two frames behind
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Closed);
    // The cameras were off before the window, so restoring them means off, not the default.
    EXPECT_FALSE(Context::CamerasEnabled);
    EXPECT_EQ(Context::pipelineFlags, MxPipelineFlags::All);
    EXPECT_EQ(MxDrawObjectsPass::ViewportScale, 1);
    EXPECT_FALSE(camera->ViewOverride || camera->CullingOverride);
    EXPECT_FALSE(application.World().Find<engine::Renderer>(true)->SceneNode().Parent());

    Context::CamerasEnabled = true;
    effect.SetActive(true);
    pooled.SetActive(true);
    Show("Surprise");
    application.Run(1);
    const std::string report = MxPsoTrace::Instance().BuildReport();
    for (const char* const name : {"Arena", "Hero", "Effect", "Pooled"}) {
        ExpectIn(report, "  W " + std::string(name) + " [Look UniversalForward]\n");
    }
    // Created after the window was closed, so it has to be marked differently from the four
    // objects above.
    ExpectIn(report, "  N Surprise [Look UniversalForward]\n");
    // The effect became active only after the window. Such a line would mean that it wasn't drawn
    // while it was staged.
    EXPECT_EQ(report.find("  N Effect"), std::string::npos);

    // The log is read after this call, as the expected texts include the trace report for the end
    // of gameplay.
    MxShaderPrewarmRun::End();
    const std::string log = base::ReadFile(MxShaderPrewarmLog::Path());
    for (const char* const text :
         {"run        prewarm ENABLED\n", "+0] ", "scene: drew 1 frame(s)",
          "9 distinct, 9 instances", "invariant mark prewarm-open #2 ", "vfx: staged 2 roots",
          "Prewarm.Registry.Add", "pso trace report (gameplay ended)", "registry\tDefault",
          "template matches source [Mesh"}) {
        ExpectIn(log, text);
    }
    EXPECT_EQ(log.find("FAILED"), std::string::npos);
    EXPECT_EQ(log.find("DRIFT"), std::string::npos);
    EXPECT_EQ(log.find("template differs"), std::string::npos);
    EXPECT_EQ(log.find("not-drawn"), std::string::npos);
}

TEST_F(PrewarmTest, ACancelledWindowRestoresTheSettings) {
    MxShaderPrewarmRun::Begin(application.Graphics(), MxShaderPrewarmPhaseKind::Fight, nullptr);
    {
        // The routine is destroyed at the end of this block after a single step, which is what
        // cancels the window.
        auto drawing = MxShaderPrewarmRun::Draw([] { return std::vector<Node*>(); });
        drawing.Step();
        application.Run(1);
        // Without these two checks, the test would also pass if the routine had changed nothing
        // before it was cancelled.
        EXPECT_LT(MxDrawObjectsPass::ViewportScale, 1);
        EXPECT_TRUE(camera->ViewOverride);
    }
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Closed);
    EXPECT_EQ(MxDrawObjectsPass::ViewportScale, 1);
    EXPECT_EQ(Context::pipelineFlags, MxPipelineFlags::All);
    EXPECT_FALSE(camera->ViewOverride);
    EXPECT_FALSE(Context::shadowCullingOverride);
}

TEST_F(PrewarmTest, AWindowBecomesActiveOnceScenesAndCamerasAreReady) {
    using Kind = MxShaderPrewarmPhaseKind;
    bool isSettled = false;
    Context::CamerasEnabled = false;
    const auto id = MxShaderPrewarmPhase::Open(Kind::Fight, [&] { return isSettled; });
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Inactive);
    isSettled = true;
    // Settled scenes aren't enough while the cameras are off.
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Inactive);
    Context::CamerasEnabled = true;
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Active);
    isSettled = false;
    // Once active, the window stays active even if the callback returns false again.
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Active);
    engine::QualitySettings::Current().Samples = 4;
    // The sample count recorded for the window is 2, so the change is reported with the old and
    // the new value.
    ExpectIn(MxShaderPrewarmPhase::OpenInvariants().CheckAgainstNow(), "msaaSampleCount: 2 -> 4.");
    // Undoes the change, since these settings are global and would reach later tests.
    engine::QualitySettings::Current() = {};
    engine::CommandList commands;
    commands.Add(engine::CommandList::SetKeyword{engine::ToPropertyId("RAIN"), true});
    application.Graphics().Submit(commands);
    // The keyword wasn't set when the state was recorded, so it is listed with a plus sign.
    ExpectIn(MxShaderPrewarmPhase::OpenInvariants().CheckAgainstNow(), "global keywords +RAIN.");

    // Opened while the first window still is. It has no callback to wait for and the cameras are
    // on, so it is active at once.
    const auto next = MxShaderPrewarmPhase::Open(Kind::Fight);
    // The id belongs to the replaced window, so this call mustn't close the current one.
    MxShaderPrewarmPhase::Close(id);
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Active);
    MxShaderPrewarmPhase::Close(next);
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Closed);
    // Leaving is refused right after closing and after one and two further frames. It is allowed
    // once the third has run.
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_FALSE(MxShaderPrewarmPhase::SafeToLeave());
        application.Run(1);
    }
    EXPECT_TRUE(MxShaderPrewarmPhase::SafeToLeave());
}

TEST_F(PrewarmTest, ReportsObjectsCreatedOutsideOfTheirWindowOnce) {
    using Kinds = MxShaderPrewarmViolationKind;
    std::vector<std::string> reports;
    MxShaderPrewarmViolation::NonFatalReporter = [&](const std::string& message) {
        reports.push_back(message);
    };
    // The subject stays the same, so just the path and the phase decide what is reported.
    const auto check = [](Path path) { return MxShaderPrewarmViolation::Check(path, "Hero"); };
    const auto id = MxShaderPrewarmPhase::Open(MxShaderPrewarmPhaseKind::Fight);
    EXPECT_EQ(check(Path::VisualEntity), Kinds::None);
    // This path expects a front-end window but finds one for a fight, which makes the first
    // report.
    EXPECT_EQ(check(Path::FrontEndTimeline), Kinds::WrongKind);
    EXPECT_EQ(check(Path::TestRig), Kinds::None);
    MxShaderPrewarmPhase::Close(id);
    // Both calls return the same kind, but the second adds no report.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(check(Path::VisualEntity), Kinds::AlreadyClosed);
    // Front-end paths are accepted when no window is open.
    EXPECT_EQ(check(Path::FrontEndPresentation), Kinds::None);
    // Six checks leave two reports: WrongKind, and AlreadyClosed once.
    ASSERT_EQ(reports.size(), 2u);
    ExpectIn(reports.back(), "[AlreadyClosed] on 'Hero' via VisualEntity.");
    // Removed because the lambda refers to a vector that ends with this test.
    MxShaderPrewarmViolation::NonFatalReporter = nullptr;
}

TEST_F(PrewarmTest, TheRegistryHasNoDuplicates) {
    auto& registry = MxShaderPrewarmRegistry::Instance();
    Node& hero = Show("Hero");
    Register(hero);  // ignored, since no window is open
    EXPECT_TRUE(registry.AllRoots().empty());
    const auto id = MxShaderPrewarmPhase::Open(MxShaderPrewarmPhaseKind::Fight);
    Register(hero);
    // The copy has the same mesh and material as the hero and so the same key. It counts as an
    // instance but adds neither a root nor a template.
    Register(engine::Instantiate(hero));
    EXPECT_EQ(registry.AllRoots(), std::vector{&hero});
    EXPECT_EQ(registry.Templates().size(), 1u);
    // Mirroring is part of the key, so the same object now yields a second template. The three
    // instances below are the hero, its copy and the mirrored hero.
    Register(hero, true);
    EXPECT_EQ(registry.Templates().size(), 2u);
    ExpectIn(registry.BuildReport(), ": 2 distinct, 3 instances\n");
    MxShaderPrewarmPhase::Close(id);
    // Closing a window keeps what was registered in it.
    EXPECT_EQ(registry.AllRoots().size(), 2u);
    MxShaderPrewarmPhase::Open(MxShaderPrewarmPhaseKind::Fight);
    Register(hero);
    // Opening the next window emptied the registry, so just the new entry is left.
    EXPECT_EQ(registry.AllRoots().size(), 1u);
}

// Materials that one object may apply to another are prewarmed where that may happen, and nowhere
// else.
TEST_F(PrewarmTest, TheRegistryIncludesMaterialsThatEffectsApplyToFighters) {
    using Layer = MxRenderingLayerIndex;
    auto& registry = MxShaderPrewarmRegistry::Instance();
    registry.DeclareEffectMaterials({{"Crit", *Look("Crit"), nullptr},
                                     {"Glow", *Look("Glow"), nullptr},
                                     {"OutlineGlow", nullptr, *Look("Outline")}});
    const auto id = MxShaderPrewarmPhase::Open(MxShaderPrewarmPhaseKind::Fight);
    const auto addFighter = [&](const char* name, Layer layer) {
        Node& fighter = Show(name);
        auto& body = *fighter.GetComponent<engine::MeshRenderer>();
        auto& effects = Node::Create("effects", &fighter).AddComponent<engine::MeshRenderer>();
        for (auto* const each : {&body, &effects}) {
            each->RenderingLayerMask = Bits(MxRenderingLayerMask::ToMask(layer));
        }
        auto& states = fighter.AddComponent<MxVisualStatesComponent>();
        states.defaultStates = {{body.SharedMaterials}};
        // The name of the fighter is part of the material's name, so the result shows whose
        // dissolve state was included.
        states.dissolveStates = {{{*Look(std::string(name) + " dissolving")}}};
        auto& layers = fighter.AddComponent<MxCharacterEffectLayers>();
        layers.layerCount = 2;
        layers.rendererConfigs.resize(1);
        // Links the fighter's body to the child renderer on which effects are drawn.
        layers.rendererConfigs[0].originalRenderer = body;
        layers.rendererConfigs[0].effectRenderer = effects;
        layers.rendererConfigs[0].subMeshCount = layers.rendererConfigs[0].originalSubMeshCount = 1;
        registry.Add(fighter, Path::VisualEntity, layer, false);
    };
    addFighter("Left", Layer::LeftPrimary);
    addFighter("Right", Layer::RightSecondary);
    Node& power = Node::Create("power");
    auto& aim = power.AddComponent<MxCharacterEffectComponent>();
    aim.targets = MxCharacterEffectTarget::CurrentActiveOpponent;
    aim.effects.push_back(std::make_unique<MxCharacterEffectCrit>());
    aim.effects.push_back(std::make_unique<MxCharacterEffectSpecialGlow>());
    aim.effects.push_back(std::make_unique<MxCharacterEffectOutlineGlow>());
    auto& end = power.AddComponent<MxCharacterIntentComponent>();
    // Its content is irrelevant; the check below recognises it by its address.
    engine::Texture pattern({.Width = 1, .Height = 1});
    auto dissolve = std::make_unique<MxCharacterIntentDissolve>();
    dissolve->pattern = pattern;
    end.intents.push_back(std::move(dissolve));
    // Registered for the left side. The expected list therefore has dissolve entries for the left
    // fighter and none for the right one.
    registry.Add(power, Path::TimelineTeamSide, Layer::LeftPrimary, false);

    // A multiset keeps duplicates, so a template that was listed twice would make the comparison
    // fail.
    std::multiset<std::string> known;
    for (const auto& [key, source] : registry.Templates()) {
        std::string materials;
        for (const auto& material : source.Materials.value_or(source.Renderer->SharedMaterials)) {
            materials += " " + material->Shader()->Name();
            const auto* const used = material->Properties.Find(MxShaderIds::DissolvePattern);
            if (used && std::get<engine::Ref<engine::Texture>>(*used) == &pattern) {
                materials += "+pattern";
            }
        }
        // Joins reason, shader names and mirroring into one text, such as "state:dissolve[0] Left
        // dissolving+pattern mirrored". A template with its source's own materials has no reason
        // and therefore begins with a space.
        known.insert(source.Reason + materials + (key.Mirrored ? " mirrored" : ""));
    }
    // Eight templates: the two bodies, then two effect sets and one dissolve state, each of these
    // three plain and mirrored.
    EXPECT_EQ(known, (std::multiset<std::string>{
                         " Left", " Right", "effect:Crit+Glow Crit Glow",
                         "effect:Crit+Glow Crit Glow mirrored", "effect:OutlineGlow Outline",
                         "effect:OutlineGlow Outline mirrored",
                         "state:dissolve[0] Left dissolving+pattern",
                         "state:dissolve[0] Left dissolving+pattern mirrored"}));
    std::vector<MxCharacterEffectRendererConfig*> configs;
    registry.CollectEffectConfigsForLayer(Layer::LeftPrimary, configs);
    // Both fighters have one configuration, but just the left one is on this layer.
    EXPECT_EQ(configs.size(), 1u);
    MxShaderPrewarmPhase::Close(id);
    // The vector still holds its entry from the first call. The count has to stay at one, also
    // after the window was closed.
    registry.CollectEffectConfigsForLayer(Layer::LeftPrimary, configs);
    EXPECT_EQ(configs.size(), 1u);
}

TEST_F(PrewarmTest, WorksWithoutALogFile) {
    // No folder can be created below /proc, so the log file can't be opened.
    engine::Device::Current().DataPath = "/proc/nowhere";
    MxShaderPrewarmRun::Begin(application.Graphics(), MxShaderPrewarmPhaseKind::Fight, nullptr);
    EXPECT_FALSE(MxShaderPrewarmLog::IsOpen());
    // Writing without an open log has to return quietly, and the window has to work as usual.
    MxShaderPrewarmLog::Line("nowhere");
    EXPECT_EQ(MxShaderPrewarmPhase::State(), Phase::Active);
}

}  // namespace
}  // namespace render
