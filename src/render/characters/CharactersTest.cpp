/*
 * Tests how characters get their effects, intents, colors, lights and pose textures. A fixture
 * builds a small world with plain materials; the tests add components to nodes, run the layer
 * resolver or the class concerned, and then read materials, property blocks or recorded commands,
 * so no picture is compared. Fighter priorities and color providers are set through static
 * functions, so the fixture sets the priorities anew for each test. The order in which effects and
 * intents are added matters, since later ones are treated as newer.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "render/MxCharacterUtil.h"
#include "render/characters/MxCharacterLighting.h"
#include "render/characters/MxCharacterVfxProperties.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {
namespace {

using engine::CommandList, engine::Node, engine::Vector4;
using Index = MxRenderingLayerIndex;
using Target = MxCharacterEffectTarget;
using enum MxCharacterVfxPropMode;

/// Characters without a body. Their effects are checked by the properties of their renderers.
struct CharactersTest : testing::Test {
    // Crit has different materials for culled and unculled surfaces, so a test can tell which one
    // was picked. In the call at the end, the second argument is the active fighter on the left
    // and the fourth the active one on the right: here `LeftPrimary` faces `RightPrimary`.
    CharactersTest() {
        resources.CharacterEffectCritCullBack = crit;
        resources.CharacterEffectCritCullOff = critOff;
        resources.CharacterEffectGlowCullBack = resources.CharacterEffectGlowCullOff = glow;
        resources.CharacterEffectOutlineGlowCullBack = outline;
        resources.DrawNothingMaterial = nothing;
        data.Resources = resources;
        MxRenderingLayerMask::SetPrioritizedFighterLayers(
            Index::LeftSecondary, Index::LeftPrimary, Index::RightSecondary, Index::RightPrimary);
    }

    /// The effect renderer is a child of the character's node.
    MxCharacterEffectLayers& AddCharacter(Index layer, int layerCount = 2) {
        Node& node = Node::Create("character");
        auto& original = node.AddComponent<engine::MeshRenderer>();
        original.SharedMaterials = {body, cloth};
        auto& effects = Node::Create("effects", &node).AddComponent<engine::MeshRenderer>();
        auto& layers = node.AddComponent<MxCharacterEffectLayers>();
        layers.RenderingLayerIndex = layer;
        layers.layerCount = layerCount;
        layers.rendererConfigs.resize(1);
        layers.rendererConfigs[0].originalRenderer = original;
        layers.rendererConfigs[0].effectRenderer = effects;
        // One sub-mesh more than the original renderer has, so the last slot of a layer has no
        // original material to follow. A layer of effects takes three slots in the effect
        // renderer's material list.
        layers.rendererConfigs[0].subMeshCount = 3;
        layers.rendererConfigs[0].originalSubMeshCount = 2;
        return layers;
    }
    static const engine::Renderer& EffectsOf(const MxCharacterEffectLayers& character) {
        return *character.rendererConfigs[0].effectRenderer;
    }
    // The component owns the effect through a pointer, so the returned reference stays valid as
    // long as the component does. Tests can change the effect between two updates.
    template <class T>
    static T& AddEffect(Target targets = Target::Self, Index layer = Index::LeftPrimary) {
        auto& component = Node::Create("effect").AddComponent<MxCharacterEffectComponent>();
        component.RenderingLayerIndex = layer;
        component.targets = targets;
        component.effects.push_back(std::make_unique<T>());
        return static_cast<T&>(*component.effects.back());
    }
    // Sets no layer, so the intent acts on the component's default one. The tests read its result
    // at `LeftPrimary`.
    template <class T>
    static T& AddIntent(float weight = 1) {
        auto& component = Node::Create("intent").AddComponent<MxCharacterIntentComponent>();
        component.intents.push_back(std::make_unique<T>());
        component.intents.back()->weight = weight;
        return static_cast<T&>(*component.intents.back());
    }
    // Takes over changes made to effects, intents and priorities. Without this call the renderers
    // still show the previous state.
    void Update() { MxCharacterLayerResolver::UpdateLayers(data); }

    // Declared first because `scene` is created in it and `data` is built from it. Being first, it
    // is also destroyed last.
    engine::World world;
    engine::Scene& scene = world.CreateScene("scene");
    // `_Shine` is 3 unless a material sets it. `_Nothing` is listed for the pass but isn't
    // declared as a property, so the tests also cover a name that no material can supply.
    engine::Shader shader{"Shader",
                          "#pragma property _Cull Float 2\n#pragma property _Shine Float 3\n"
                          "#pragma pass P PerCharacterProperties=_Shine,_Nothing"};
    engine::Material body{shader}, cloth{shader}, crit{shader}, critOff{shader}, glow{shader},
        outline{shader}, nothing{shader};
    MxValkResources resources;
    MxScriptableRendererData data{world};
};

// One effect reaches two characters, and each of them takes the color from the provider of its own
// layer. The provider is matched by binding name.
TEST_F(CharactersTest, EachCharacterShowsAnEffectInItsOwnColors) {
    const auto &left = AddCharacter(Index::LeftPrimary), &right = AddCharacter(Index::RightPrimary);
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1};
    MxCharacterVfxPropertiesProvider* providers[2];
    for (const auto& [i, layer, color] :
         {std::tuple(0, Index::LeftPrimary, red), {1, Index::RightPrimary, green}}) {
        providers[i] = &Node::Create("provider").AddComponent<MxCharacterVfxPropertiesProvider>();
        auto provided = std::make_unique<MxCharacterProvidedCrit>();
        provided->bindingName = "power";
        // `Override` puts the provider's color in place of the effect's. `Enabled` leaves the
        // effect its own, which is why `colorB` is expected to be white for both characters.
        provided->colorA = {Override, color};
        provided->colorB = {Enabled, color};
        providers[i]->config.characterEffectBindings.push_back(std::move(provided));
        MxCharacterVfxPropertiesProvider::SetProvider(layer, providers[i]);
    }
    auto& effect = AddEffect<MxCharacterEffectCrit>(Target::Self | Target::CurrentActiveOpponent);
    // Differs from the provider's "power" by a space and a capital letter, and still has to match.
    effect.bindingName = " Power";
    effect.colorB = Color::White;
    // Zero turns culling off for the second material, so its slot must get `critOff`, while `body`
    // keeps the default 2 and gets `crit`.
    cloth.Properties.SetFloat(MxShaderIds::Cull, 0);
    body.Properties.SetFloat(engine::ToPropertyId("_Shine"), 7);
    Update();
    for (const auto& [character, color] : {std::pair(&left, red), {&right, green}}) {
        const engine::Renderer& effects = EffectsOf(*character);
        ASSERT_EQ(effects.SharedMaterials.size(), 3);
        EXPECT_EQ(effects.SharedMaterials[0], &crit);
        EXPECT_EQ(effects.SharedMaterials[1], &critOff);
        // The third sub-mesh has no original material, so a crit leaves its slot empty.
        EXPECT_EQ(effects.SharedMaterials[2], nullptr);
        const engine::PropertySet& values = *effects.PropertyBlock(0);
        EXPECT_EQ(values.GetColor(MxShaderIds::CharacterEffectColorA), color);
        EXPECT_EQ(values.GetColor(MxShaderIds::CharacterEffectColorB), Color::White);
        // The value 7 was copied from `body`. The next check finds 3, the shader's default,
        // because `cloth` never set the property.
        EXPECT_EQ(values.GetFloat(engine::ToPropertyId("_Shine")), 7);
        EXPECT_EQ(effects.PropertyBlock(1)->GetFloat(engine::ToPropertyId("_Shine")), 3);
    }
    // A weight this small counts as invisible. The whole effect node is switched off, which saves
    // its draws.
    effect.weight = 0.005f;
    Update();
    EXPECT_FALSE(EffectsOf(left).SceneNode().ActiveSelf());
}

// The first effect fades out as the last one fades in; a single effect stays.
TEST_F(CharactersTest, ShowsTheNewestEffectsOfItsLayer) {
    // Three characters on one layer get the same three effects but have room for one, two and four
    // of them.
    const auto &one = AddCharacter(Index::LeftPrimary, 1), &two = AddCharacter(Index::LeftPrimary),
               &four = AddCharacter(Index::LeftPrimary, 4);
    const float weights[] = {0.5f, 0.8f, 0.75f};
    for (const float weight : weights) AddEffect<MxCharacterEffectCrit>().weight = weight;
    Update();
    // With one layer just the newest effect is left, at its full 0.75. With two, the older one
    // fades by what the newest has gained: 0.8 * (1 - 0.75) = 0.2. With four there is room for all
    // three, so none of them fades.
    const std::pair<const MxCharacterEffectLayers*, std::vector<float>> cases[] = {
        {&one, {0.75f}}, {&two, {0.8f * 0.25f, 0.75f}}, {&four, {0.5f, 0.8f, 0.75f}}};
    for (const auto& [character, expected] : cases) {
        const engine::Renderer& effects = EffectsOf(*character);
        ASSERT_EQ(effects.SharedMaterials.size(), expected.size() * 3);
        for (size_t i = 0; i < expected.size(); ++i) {
            // Each layer has three sub-meshes, so the blocks 0, 3 and 6 are the first ones of
            // their layers.
            EXPECT_FLOAT_EQ(effects.PropertyBlock(static_cast<int>(i) * 3)
                                ->GetFloat(MxShaderIds::CharacterEffectWeight),
                            expected[i]);
        }
    }
    // Suppression short of 1 is enough to hide the effects altogether, as what remains of them is
    // too faint.
    AddIntent<MxCharacterIntentSuppressEffectLayers>(0.995f);
    Update();
    EXPECT_FALSE(EffectsOf(four).SceneNode().ActiveSelf());
}

// Tells a target that was settled at the start from one that follows the current fighter. The
// effect belongs to `LeftPrimary`, so its teammate is `LeftSecondary`.
TEST_F(CharactersTest, EffectsKeepTargetingTheInitialOpponent) {
    std::map<Index, const MxCharacterEffectLayers*> characters;
    for (const Index layer :
         {Index::LeftPrimary, Index::LeftSecondary, Index::RightPrimary, Index::RightSecondary}) {
        characters[layer] = &AddCharacter(layer);
    }
    AddEffect<MxCharacterEffectCrit>(Target::Teammate | Target::InitialActiveOpponent);
    // Updates first, then lists the characters whose effect node is active. The map is sorted by
    // layer, which fixes the order of the names in the expected texts.
    const auto shown = [&] {
        Update();
        std::string text;
        for (const auto& [layer, character] : characters) {
            if (EffectsOf(*character).SceneNode().ActiveSelf()) text += base::TextOf(layer) + " ";
        }
        return text;
    };
    // This call has to come before the priorities change: it is the update in which the effect
    // meets its first opponent.
    EXPECT_EQ(shown(), "LeftSecondary RightPrimary ");
    // Now `RightSecondary` is the active fighter on the right. The existing effect must stay with
    // `RightPrimary`.
    MxRenderingLayerMask::SetPrioritizedFighterLayers(Index::LeftSecondary, Index::LeftPrimary,
                                                      Index::RightPrimary, Index::RightSecondary);
    EXPECT_EQ(shown(), "LeftSecondary RightPrimary ");
    // This one follows the current opponent, so `RightSecondary` joins the list and the earlier
    // targets stay.
    AddEffect<MxCharacterEffectCrit>(Target::CurrentActiveOpponent);
    EXPECT_EQ(shown(), "LeftSecondary RightPrimary RightSecondary ");
}

// Glows are combined in the order in which they were added. `Replace` at half weight gives a
// radius of 4 * 0.5 = 2, `Merge` moves a quarter of the way from there to 6, which gives 3, and
// `Reject` changes nothing although its weight is 1.
TEST_F(CharactersTest, OutlineGlowsShareOneLayer) {
    const auto& character = AddCharacter(Index::LeftPrimary);
    const std::tuple<MxCoalesceMode, float, float> glows[] = {{MxCoalesceMode::Replace, 0.5f, 4},
                                                              {MxCoalesceMode::Merge, 0.25f, 6},
                                                              {MxCoalesceMode::Reject, 1, 90}};
    for (const auto& [mode, weight, radius] : glows) {
        auto& glow = AddEffect<MxCharacterEffectOutlineGlow>();
        glow.coalesceMode = mode;
        glow.weight = weight;
        glow.worldSpaceRadius = radius;
    }
    Update();
    // Three slots are one layer of three sub-meshes, so the three glows didn't take a layer each.
    EXPECT_EQ(EffectsOf(character).SharedMaterials.size(), 3);
    EXPECT_EQ(
        MxCharacterLayerResolver::GetCoalescedOutlineGlow(Index::LeftPrimary).worldSpaceRadius,
        2 + (6 - 2) * 0.25f);
}

// Splits a character into one renderer for surfaces and one for outlines. Both use the same
// numbering of layers, and a renderer has empty slots where an effect isn't meant for it.
TEST_F(CharactersTest, OutlinesCanHaveASeparateRenderer) {
    auto& character = AddCharacter(Index::LeftPrimary);
    auto& surfaces = character.rendererConfigs.front();
    surfaces.hasOutlines = false;
    // A copy, not a reference: adding it to the vector below may move the elements, after which
    // `surfaces` must not be used.
    auto lines = surfaces;
    lines.effectRenderer = Node::Create("lines").AddComponent<engine::MeshRenderer>();
    // The copy has outlines off and surfaces on, so the swap makes it the renderer for outlines
    // alone.
    std::swap(lines.hasOutlines, lines.hasSurfaces);
    character.rendererConfigs.push_back(lines);
    AddEffect<MxCharacterEffectOutlineGlow>();
    Update();
    // An outline glow by itself gives the body renderer nothing to show, so its node is off.
    EXPECT_FALSE(EffectsOf(character).SceneNode().ActiveSelf());
    AddEffect<MxCharacterEffectCrit>();
    Update();
    const auto& onBody = EffectsOf(character).SharedMaterials;
    const auto& around = lines.effectRenderer->SharedMaterials;
    // The glow is layer 0 with slots 0 to 2, and the crit is layer 1 with slots 3 to 5. Each
    // material appears in one renderer, and the same slot of the other is null.
    EXPECT_EQ(onBody[0], nullptr);
    EXPECT_EQ(onBody[3], &crit);
    EXPECT_EQ(around[0], &outline);
    EXPECT_EQ(around[3], nullptr);
    // Just the configuration with outlines is listed for the mask.
    const auto& masked = MxCharacterLayerResolver::GetSsMaskRenderers(Index::LeftPrimary);
    ASSERT_EQ(masked.size(), 1);
    EXPECT_EQ(masked.front()->effectRenderer, lines.effectRenderer);
}

// The second light is green at weight 0.5 and meets a red one at full weight. `Merge` gives half
// of each, so red is 0.5 and the weight stays 1. `Reject` keeps the first light. `Replace` drops
// red entirely and takes over the weight 0.5 as well.
TEST_F(CharactersTest, RimLightsAreMixedByWeight) {
    const struct {
        MxCoalesceMode Mode;
        float Red, Weight;
    } cases[] = {{MxCoalesceMode::Merge, 0.5f, 1},
                 {MxCoalesceMode::Reject, 1, 1},
                 {MxCoalesceMode::Replace, 0, 0.5f}};
    AddIntent<MxCharacterIntentRimLighting>().color = {1, 0, 0, 1};
    auto& second = AddIntent<MxCharacterIntentRimLighting>(0.5f);
    second.color = {0, 1, 0, 1};
    for (const auto& [mode, red, weight] : cases) {
        second.coalesceMode = mode;
        // The result is built anew in each update, so the mode of one case leaves no trace in the
        // next.
        Update();
        const auto blend =
            MxCharacterLayerResolver::GetCoalescedIntentState(Index::LeftPrimary).rimColorBlend;
        EXPECT_FLOAT_EQ(blend.value.x, red);
        EXPECT_FLOAT_EQ(blend.weight, weight);
    }
}

// Follows one renderer through the dissolve and back. `body` has a counterpart among the dissolve
// states; `cloth` has none and must keep its place throughout.
TEST_F(CharactersTest, DissolvingReplacesTheMaterialsTemporarily) {
    Node& node = Node::Create("hero");
    auto& renderer = node.AddComponent<engine::MeshRenderer>();
    renderer.SharedMaterials = {body, cloth};
    auto& states = node.AddComponent<MxVisualStatesComponent>();
    states.defaultStates = {{{body}}};
    states.dissolveStates = {{{nothing}}};
    auto& dissolve = AddIntent<MxCharacterIntentDissolve>(0.5f);
    // The renderer isn't part of a pet, so this intent must not touch it until the flag is changed
    // to `Hero`.
    dissolve.sublayers = MxCharacterSubLayerFlags::Pet;
    const auto shown = [&] {
        Update();
        EXPECT_EQ(renderer.SharedMaterials[1], &cloth);
        return renderer.SharedMaterials[0].Get();
    };
    EXPECT_EQ(shown(), &body);
    dissolve.sublayers = MxCharacterSubLayerFlags::Hero;
    EXPECT_EQ(shown(), &nothing);
    EXPECT_EQ(renderer.PropertyBlock().GetVector(MxShaderIds::DissolveRamp), Vector4(0, 1, 0, 0));
    // At weight 0 the original material has to come back, so the exchange mustn't lose it.
    dissolve.weight = 0;
    EXPECT_EQ(shown(), &body);

    // A shadow is on the layer below all fighters, but dissolves together with its own fighter.
    renderer.RenderingLayerMask = Bits(MxRenderingLayerType::PriorityZero);
    dissolve.weight = 1;
    using Fighter = MxFighterRenderingLayerIndex;
    // The renderer already has a layer, so `byDefault` doesn't apply and `fighter` decides whom it
    // belongs to. The intent is on `LeftPrimary`: as part of `RightPrimary` the object keeps
    // `body`, and as part of `LeftPrimary` it dissolves.
    for (const auto& [fighter, expected] :
         {std::pair(Fighter::RightPrimary, &body), {Fighter::LeftPrimary, &nothing}}) {
        MxCharacterUtil::InitGraphicsObjectTemplate(node, fighter, fighter, nullptr, false,
                                                    MxShaderPrewarmCallPath::TestRig);
        EXPECT_EQ(shown(), expected);
    }
}

// The requester belongs to the left fighter and asks for the colors of the active opponent,
// `RightPrimary`, where the provider is set. As with effects, the case of the binding name doesn't
// matter.
TEST_F(CharactersTest, ObjectsUseTheColorsOfTheirCharacter) {
    Node& node = Node::Create("object");
    auto& renderer = node.AddComponent<engine::MeshRenderer>();
    auto& requester = node.AddComponent<MxCharacterVfxPropertiesRequester>();
    requester.config.bindingName = "power";
    requester.targetProvider = MxRenderingLayerRelative::ActiveOpponent;
    // `Enabled` on the requester accepts a color from the provider, while `Override` on the next
    // line insists on its own.
    requester.config.BaseColor.mode = requester.config.EmissionColor.mode = Enabled;
    requester.config.VertexTintColor = {Override, {0, 0, 1, 1}};
    auto& provider = Node::Create("provider").AddComponent<MxCharacterVfxPropertiesProvider>();
    auto& provided = provider.config.materialBindings.emplace_back();
    provided.bindingName = "Power";
    provided.BaseColor = provided.EmissionColor = {Override, {200, 0.5f, 0, 1}};
    provided.VertexTintColor = {Enabled, Color::White};
    MxCharacterVfxPropertiesProvider::SetProvider(Index::RightPrimary, &provider);
    const auto value = [&](const char* name) {
        requester.ApplyProperties();
        return renderer.PropertyBlock().GetVector(engine::ToPropertyId(name));
    };
    EXPECT_EQ(value("_BaseColor"), Vector4());  // no material yet
    renderer.SharedMaterials = {body};
    // The same 200 was provided for both colors. The base color is limited to 154, and the
    // emission color passes unchanged.
    EXPECT_EQ(value("_BaseColor"), Vector4(154, 0.5f, 0, 1));
    EXPECT_EQ(value("_EmissionColor"), Vector4(200, 0.5f, 0, 1));
    // The requester's blue wins, since the provider's white is merely `Enabled`.
    EXPECT_EQ(value("_VertexTintColor"), Vector4(0, 0, 1, 1));
    // Changing the provider's values in place has no effect yet: the colors found earlier are used
    // again.
    provided.BaseColor.value = Color::Black;
    EXPECT_EQ(value("_BaseColor"), Vector4(154, 0.5f, 0, 1));
    // Any call of `SetProvider` makes requesters look again, even for a layer this one doesn't ask
    // about. Code that edits a provider can't expect its new colors to show before that.
    MxCharacterVfxPropertiesProvider::SetProvider(Index::LeftPrimary, nullptr);
    EXPECT_EQ(value("_BaseColor"), Vector4(0, 0, 0, 1));
    // Layers that aren't a fighter's have no teammate.
    requester.targetProvider = MxRenderingLayerRelative::Teammate;
    // No provider is found for this target, and the requester's own `Override` still has to be
    // applied.
    requester.RenderingLayerIndex = Index::Contact;
    EXPECT_EQ(value("_VertexTintColor"), Vector4(0, 0, 1, 1));
}

// Lets the lighting begin a camera without a device. The overrides draw nothing and return no
// textures, so what a test sees comes from its command list.
struct AnyCamera final : engine::CameraView {
    using CameraView::CameraView;
    void Draw(const engine::RenderList&) override {}
    void DrawCaster(engine::Renderer&, const engine::Mesh&, PropertyId) override {}
    void SetMirrored(bool) override {}
    void SetTarget(const engine::Texture&) override {}
    void SetOwnTarget() override {}
    engine::Texture* Color() override { return nullptr; }
    engine::Texture* NextColor() override { return nullptr; }
    void TakeNextColor() override {}
    void Blit(engine::Texture*, const engine::Material&, const engine::ShaderPass&) override {}
};

// The right team uses the left team's lamps mirrored in x, so the lamp at 1 must appear at -1
// there. A pitch of 90 degrees puts the virtual main light straight overhead, which shows as a y
// of 1.
TEST_F(CharactersTest, EachTeamHasItsOwnLights) {
    auto& settings = Node::Create("look").AddComponent<MxEnvironmentSettings>().properties;
    settings.lightsSetup = MxLightRigSetup::MirrorLeft;
    Node& lamp = Node::Create("lamp");
    lamp.SetPosition({1, 3, 0});
    lamp.AddComponent<engine::Light>().Kind = engine::LightKind::Point;
    settings.leftTeamLightRig.lights.resize(1);
    settings.leftTeamLightRig.lights[0] = lamp.AddComponent<MxCharacterLightRigLight>();
    auto& virtualSun = Node::Create("sun").AddComponent<MxCharacterVirtualMainLight>();
    virtualSun.config.angles = {90, 0};

    CommandList commands;
    AnyCamera view(Node::Create("camera").AddComponent<engine::Camera>(), commands);
    MxCharacterLighting lighting(data);
    lighting.BeginCamera(view);
    // The rig's lamp reaches characters through shader values, so its ordinary light component is
    // switched off.
    EXPECT_FALSE(lamp.GetComponent<engine::Light>()->Enabled());
    // Lists the shader values that were sent: the position of the left lamp, and the main light.
    const auto told = [&](Index layer, bool isScene) {
        // Clears the commands of the previous case but not what `lighting` remembers, so the text
        // lists just the values that this call sent.
        commands.Reset();
        lighting.SetRenderingLayerConstants(commands, layer, isScene);
        std::string text;
        for (const auto& command : commands.Commands()) {
            if (const auto* list = std::get_if<CommandList::SetGlobalList>(&command)) {
                text += "lamp " + std::to_string(std::lround(commands.Vectors()[list->First].x));
            } else if (const auto* one = std::get_if<CommandList::SetGlobal>(&command);
                       one && one->Id == MxShaderIds::MainLightPosition) {
                text += "sun " + std::to_string(std::lround(std::get<Vector4>(one->Value).y)) + " ";
            }
        }
        return text;
    };
    // The order of the cases matters, since values are sent again just when they change. The scene
    // sets both. `LeftPrimary` changes the sun but keeps the lamp, and a repeat or a teammate
    // sends nothing. `RightPrimary` needs the mirrored lamp, and `Contact` has its lamp at 0.
    const std::tuple<Index, bool, const char*> cases[] = {
        {Index::Default, true, "sun 0 lamp 1"},  {Index::LeftPrimary, false, "sun 1 "},
        {Index::LeftPrimary, false, ""},         {Index::LeftSecondary, false, ""},
        {Index::RightPrimary, false, "lamp -1"}, {Index::Contact, false, "lamp 0"}};
    for (const auto& [layer, isScene, expected] : cases) EXPECT_EQ(told(layer, isScene), expected);
}

// At weight 0.5 the pitch is the middle of 40 and 30, so 35. The yaw of -30 is the middle of -20,
// which takes the place of the scene's 10, and -40, the light's own yaw with its sign turned for
// the right side. The intensity stays that of the scene.
TEST_F(CharactersTest, CinematicsCanRotateTheMainLightOfCharacters) {
    const MxMainLight scene{2, Color::White, {40, 10}};
    auto& own = Node::Create("light").AddComponent<MxCharacterVirtualMainLight>();
    own.RenderingLayerIndex = Index::RightPrimary;
    own.config = {.weight = 0.5f, .angles = {30, 40}};
    const MxMainLight light = MxCharacterVirtualMainLight::GetCharacterMainLight(
        scene, {.enabledProperties = MxMainLightPropMask::YawAngle, .yawAngle = -20});
    EXPECT_EQ(light.eulerAngles, Vector2(35, -30));
    EXPECT_EQ(light.intensity, 2);
}

// Makes four requests: two equal ones, one for another layer, and one for a pose the character
// doesn't have. Two pictures are expected from them.
TEST_F(CharactersTest, EachPoseIsDrawnOncePerLayer) {
    engine::Shader still{"Still", "#pragma pass P LightMode=TextureRequest"};
    engine::Material look{still};
    const auto cube = engine::Mesh::Cube();
    auto tree = std::make_unique<Node>("pose");
    auto& shown = tree->AddComponent<engine::MeshRenderer>();
    shown.Mesh = *cube;
    shown.SharedMaterials = {look};
    // Held by a pointer so that the test can destroy the asset later, while a renderer still shows
    // its picture.
    auto pose = std::make_unique<engine::NodeAsset>(std::move(tree));
    auto& poses = Node::Create("poses").AddComponent<MxCharacterPosesComponent>();
    poses.poses = {{MxCharacterPoseType::VfxDash, *pose}};

    using Layer = MxFighterRenderingLayerIndex;
    // The pointer argument has no name and is never read; it merely tells the lambda which request
    // component to add. Initializing the node is what submits the request.
    const auto ask = [&]<class Request>(Request*, Layer layer) -> engine::Renderer& {
        Node& node = Node::Create("effect");
        auto& renderer = node.AddComponent<engine::MeshRenderer>();
        node.AddComponent<Request>();
        MxCharacterUtil::InitGraphicsObjectTemplate(node, layer, layer, &poses, false,
                                                    MxShaderPrewarmCallPath::TestRig);
        return renderer;
    };
    MxPoseTextureRequestDashVfx* const dash = nullptr;
    MxPoseTextureRequestTagInVfx* const tagIn = nullptr;
    engine::Renderer* const same[] = {&ask(dash, Layer::LeftPrimary),
                                      &ask(dash, Layer::LeftPrimary)};
    const engine::Renderer &other = ask(dash, Layer::RightPrimary),
                           &none = ask(tagIn, Layer::LeftPrimary);
    // Created after the requests were submitted, so waiting requests aren't kept in the manager
    // itself.
    MxTextureRequestManager manager;
    CommandList commands;
    // True means that something was drawn, which tells the renderer to restore the camera's
    // values. The second call finds nothing left to do.
    EXPECT_TRUE(manager.ProcessPending(commands, [](auto) {}));
    EXPECT_FALSE(manager.ProcessPending(commands, [](auto) {}));
    std::vector<float> alphas;
    for (const auto& command : commands.Commands()) {
        const auto* one = std::get_if<CommandList::SetGlobal>(&command);
        if (one && one->Id == MxShaderIds::TextureRequestOutAlpha) {
            alphas.push_back(std::get<float>(one->Value));
        }
    }
    // Five values for each of the two pictures. If the equal requests were drawn separately, there
    // would be fifteen.
    ASSERT_EQ(alphas.size(), 10);
    EXPECT_FLOAT_EQ(alphas[4], 0.2f);
    const auto picture = [](const engine::Renderer& renderer) {
        return renderer.PropertyBlock().GetTexture(MxShaderIds::MainTex);
    };
    EXPECT_TRUE(picture(other));
    EXPECT_EQ(picture(*same[0]), picture(*same[1]));
    EXPECT_NE(picture(*same[0]), picture(other));
    // The list of poses has just `VfxDash`, so a tag-in request leaves its renderer without a
    // picture.
    EXPECT_FALSE(picture(none));
    // Removes both users of the first picture at once. The pointers in `same` must not be used
    // after this.
    for (engine::Renderer* const renderer : same) engine::DestroyNow(renderer->SceneNode());
    for (int frame = 0; frame < 2; ++frame) manager.EndFrame();
    EXPECT_TRUE(picture(other));
    // The picture outlives frames in which nobody asks for it anew, but not its pose: the next
    // `EndFrame` also takes it off the renderer, which would otherwise keep showing it.
    pose = nullptr;
    manager.EndFrame();
    EXPECT_FALSE(picture(other));
}

// The renderer has no layer of its own and the default passed is the zero value, so neither gives
// a usable layer. One error is expected for the whole tree, and the renderer falls back to
// `DefaultFighter`.
TEST_F(CharactersTest, AnUnsetLayerIsReportedAndReplaced) {
    Node& node = Node::Create("object");
    const auto& renderer = node.AddComponent<engine::MeshRenderer>();
    auto& follows = Node::Create("effect", &node).AddComponent<MxCharacterEffectComponent>();
    int errors = 0;
    // Counts messages of any kind, so an additional warning would fail the test too.
    const auto logging = engine::Log::Listen([&](const engine::Log::Message&) { ++errors; });
    MxCharacterUtil::InitGraphicsObjectTemplate(node, {},
                                                MxFighterRenderingLayerIndex::RightPrimary, nullptr,
                                                false, MxShaderPrewarmCallPath::TestRig);
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(MxRenderingLayerMask::GetType(renderer), MxRenderingLayerType::DefaultFighter);
    // The effect component takes its layer from `fighter`, so the unset default doesn't affect it.
    EXPECT_EQ(follows.RenderingLayerIndex, Index::RightPrimary);
}

}  // namespace
}  // namespace render
