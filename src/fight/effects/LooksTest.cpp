/*
 * Checks how props, ink effects and materials change and return to their defaults. The props test
 * runs a list of steps on one model, each building on the state that the earlier ones left. The
 * ink test compares meshes by address, and the material test reads property blocks and material
 * slots. Both controllers are configured on an inactive model, which is activated afterwards.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "fight/effects/InkEffect.h"
#include "fight/effects/PropsController.h"
#include "fight/figures/MaterialController.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace fight {
namespace {

using engine::Node;

TEST(PropsController, AppliesTheStackedStates) {
    engine::World world;
    Node& model = Node::Create("Model");
    model.SetActive(false);
    auto& props = model.AddComponent<PropsController>();
    for (const char* const name : {"hat", "cane", "bag"}) {
        Node::Create(name, &model);
        props.Props.emplace_back();
        // States refer to a prop by its name, while the path leads from the model to the node;
        // here both are the same text.
        props.Props.back().Name = props.Props.back().RelativeTransformPath = name;
    }
    props.Props.front().EnabledByDefault = true;
    props.States = {{"dance", {{"hat", false}, {"cane", true}}},
                    {"travel", {{"bag", true}, {"hat", false}}}};
    model.SetActive(true);
    const auto shown = [&] {
        std::string text;
        for (const auto& node : model.Children()) {
            if (node->ActiveSelf()) text += node->Name() + " ";
        }
        return text;
    };
    // Only the addresses matter: they tell the two owners of pushed states apart, although both
    // values are 0.
    const int one = 0, other = 0;
    // The second argument of `PushState` decides whether a state only adds to what is shown.
    // Pushed with false, `dance` hides the hat. Pushed with true, `travel` just adds the bag, so
    // the hat returns once `dance` is popped, although `travel` lists it as off. Popping for an
    // owner without a state or switching to an unknown state changes nothing.
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { props.ResolveProps(); }, "hat "},
        {[&] { props.PushState("dance", false, &one); }, "cane "},
        {[&] { props.PushState("travel", true, &other); }, "cane bag "},
        {[&] { props.PopState(&one); }, "hat bag "},
        {[&] { props.PopState(&one); }, "hat bag "},
        {[&] { props.PushState("dance", true, &one); }, "hat cane bag "},
        {[&] { props.PopState(&other); }, "hat cane "},
        {[&] { props.ToggleProp("bag", true); }, "hat cane bag "},
        {[&] { props.ResetPropActivation("bag"); }, "hat cane "},
        {[&] { props.PopState(); }, "hat "},
        {[&] { props.SwitchState("nowhere"); }, "hat "},
        {[&] { props.ToggleProp("bag", true); }, "hat bag "},
        {[&] { props.ResetPropActivation("bag"); }, "hat "},
        {[&] { props.SwitchState("travel"); }, "bag "},
        {[&] { props.SwitchToDefaultState(); }, "hat "},
    };
    int number = 0;
    for (const auto& [step, expected] : steps) {
        step();
        EXPECT_EQ(shown(), expected) << "after step " << ++number;
    }
}

// In a fight between two identical heroes, this shows whose effect it is.
TEST(InkEffect, HasSeparateDrawingsForTheRightSide) {
    engine::World world;
    // Both effects use the same strokes, so their drawings look alike and only the address of the
    // mesh tells them apart.
    const std::string strokes = R"({"strokes": [{"draw": "ring", "time": [0, 1], "reach": 1,
                                                 "size": 1, "colors": ["#FFFFFF"]}]})";
    engine::BytesAsset text(R"({"mint": )" + strokes + R"(, "orange": )" + strokes + "}");
    EffectBook book;
    book.Text = text;
    book.AfterLoad();
    auto& ring = Node::Create("ring").AddComponent<InkEffect>();
    ring.Book = book;
    ring.Effect = "mint";
    ring.EffectOnRight = "orange";
    for (const auto layer : {render::MxRenderingLayerType::LeftSecondary,
                             render::MxRenderingLayerType::RightPrimary}) {
        ring.RenderingLayerMask = static_cast<std::uint32_t>(layer);
        ring.SetRandomSeed(1);
        // Restarting makes the age 0.1 in both rounds instead of adding up, which selects the
        // drawing with index 2. The book shares films with equal keys, so the request below must
        // yield the very same mesh.
        ring.Simulate(0.1f, true, 0);
        const char* const shown =
            layer == render::MxRenderingLayerType::RightPrimary ? "orange" : "mint";
        EXPECT_EQ(ring.ShownMesh(), book.Film(shown, ring.Strength, 1)->At(0.1f));
    }
}

TEST(MaterialController, RestoresTheMaterialsOfAllSlots) {
    engine::World world;
    engine::Shader shader("glow",
                          "#pragma property _Glow Float 1\n#pragma property _Wet Float 0\n"
                          "#pragma pass Forward\n");
    engine::Material skin(shader), cloth(shader);
    skin.SetName("skin");
    // This name begins with the name of the other material, and a change aimed at `skin` reaches
    // both slots below.
    cloth.SetName("skin of cloth");
    Node& model = Node::Create("Model");
    auto& renderer = model.AddComponent<engine::MeshRenderer>();
    renderer.SharedMaterials = {skin, cloth};
    model.SetActive(false);
    auto& looks = model.AddComponent<MaterialController>();
    looks.LookSets = {{"usual", {{"", {skin, cloth}}}}, {"other", {{"", {cloth, cloth}}}}};
    looks.States = {{"default_state", "usual"}, {"changed", "other"}};
    model.SetActive(true);

    const engine::PropertyId glow = engine::ToPropertyId("_Glow");
    // Gives 0 for a slot without a block. The shader's own default is 1, so the checks for 0 tell
    // a cleared value from a default that was written back.
    const auto value = [&](int slot) {
        const auto* const block = renderer.PropertyBlock(slot);
        return block ? block->GetFloat(glow) : 0;
    };
    looks.SetShaderProperty("_Glow", &skin, 3.f);
    // Neither this undeclared property nor the null material in the next call has an effect: both
    // slots keep 3.
    looks.SetShaderProperty("_Nothing", &skin, 3.f);
    looks.SetShaderProperty("_Glow", nullptr, 4.f);
    EXPECT_EQ(value(0), 3);
    EXPECT_EQ(value(1), 3);
    looks.ResetMaterialPropertyBlockToDefault();
    EXPECT_EQ(value(0), 0);
    EXPECT_EQ(value(1), 0);
    looks.SetShaderProperty("_Wet", &skin, 1.f);
    EXPECT_EQ(value(0), 0) << "the ended change is restored";

    looks.SwitchMaterialState("changed");
    // An unknown state leaves the current one in place.
    looks.SwitchMaterialState("unknown");
    EXPECT_EQ(looks.BaseStateName(), "changed");
    EXPECT_EQ(renderer.SharedMaterials.front(), &cloth);
    looks.SwitchToDefaultState();
    EXPECT_EQ(renderer.SharedMaterials.front(), &skin);
    looks.SwapMaterial(&cloth, &skin);
    EXPECT_EQ(renderer.SharedMaterials.back(), &skin);
}

}  // namespace
}  // namespace fight
