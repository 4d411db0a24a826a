/*
 * Builds the scene of an arena from a JSON description: things, a sky and floating motes, plus a
 * sun. For the first three, the code makes a material with AddLook, fills in the shader's
 * properties from the text, and passes meshes to Show, which puts them on renderers. The arena
 * owns the materials and meshes, and the renderers only refer to them. Entries read with `at` are
 * required, while those read with `value` or after `contains` are optional.
 */
#include "fight/arenas/Arena.h"

#include "base/Exception.h"
#include "engine/core/Template.h"
#include "fight/arenas/Slices.h"
#include "render/pipeline/MxShaderIds.h"

namespace fight {
namespace {

using engine::ToPropertyId;

void SetColor(engine::Material& look, const char* property, const base::Json& text,
              const char* name) {
    // Without the entry, the property isn't set at all, rather than set to black.
    if (text.contains(name))
        look.Properties.SetColor(ToPropertyId(property), ReadColor(text[name]));
}

}  // namespace

void Arena::OnCreate() {
    // The motes' shader is required even if the description has no motes.
    if (!Text || !Solid || !Sky || !Motes) {
        throw base::InvalidOperationError("The arena " + Name() +
                                          " lacks its description or a shader");
    }
    const base::Json text = base::ParseJson(Text->Bytes);
    BuildThings(text);
    BuildSky(text.at("sky"));
    if (text.contains("motes")) {
        for (const base::Json& motes : text["motes"]) BuildMotes(motes);
    }
}

engine::Material& Arena::AddLook(engine::Shader& shader) {
    // The list holds pointers, so references given out earlier stay valid when it grows.
    return *_looks.emplace_back(std::make_unique<engine::Material>(shader));
}

void Arena::BuildThings(const base::Json& text) {
    engine::Material& look = AddLook(*Solid);
    const base::Json& light = text.at("light");
    SetColor(look, "_Shade", light, "shade");
    look.Properties.SetFloat(ToPropertyId("_Mirror"), light.value("mirror", 0.f));
    SetColor(look, "_HazeLow", light, "hazeLow");
    SetColor(look, "_HazeHigh", light, "hazeHigh");
    const base::Json& haze = light.at("haze");
    look.Properties.SetVector(ToPropertyId("_Haze"),
                              {haze.at(0), haze.at(1), haze.at(2), haze.at(3)});
    if (light.contains("glow")) {
        const Vector3 at = ReadVector(light["glow"].at("at"));
        look.Properties.SetVector(ToPropertyId("_Glow"),
                                  {at.x, at.y, at.z, light["glow"].at("reach").get<float>()});
        SetColor(look, "_GlowColor", light["glow"], "color");
        look.Properties.SetFloat(ToPropertyId("_GlowWide"), light["glow"].value("wide", 0.f));
    }
    engine::Node& sun = engine::Node::Create("sun", &SceneNode());
    sun.SetRotation(engine::Quaternion::Euler(light.at("from").at(0), light.at("from").at(1), 0));
    sun.AddComponent<engine::Light>().CastsShadows = true;

    // As a named object, this outlives `mason`. A temporary in the choice below would be gone
    // after that line.
    const base::Json none = base::Json::object();
    Mason mason(text.at("looks"), text.contains("parts") ? text["parts"] : none);
    mason.Build(text.at("things"));
    Slices::Cut(Show(mason.TakeStanding(), look, engine::Node::Create("things", &SceneNode())));
    for (MovingPart& part : mason.TakeMoving()) {
        // A moving part is wrapped in a small template, so that its motion is created from JSON
        // like the components of other content.
        const base::Json tree = {{"name", "moving"}, {"components", {part.Moves}}};
        std::unique_ptr<engine::Node> node = engine::ReadTemplate(tree, {});
        node->SetLocalPosition(part.At);
        Show(std::move(part.Shape), look, SceneNode().AddChild(std::move(node)));
    }
}

void Arena::BuildSky(const base::Json& text) {
    engine::Material& look = AddLook(*Sky);
    for (const auto& [property, name] : {std::pair{"_Low", "low"},
                                         {"_Middle", "middle"},
                                         {"_High", "high"},
                                         {"_Sun", "sun"},
                                         {"_Halo", "halo"}}) {
        SetColor(look, property, text, name);
    }
    const auto numbers = [&](const char* property, const char* name) {
        if (!text.contains(name)) return;
        const base::Json& list = text[name];
        // Missing numbers become 0, so a list of 0.2 and 0.5 gives (0.2, 0.5, 0, 0).
        const auto number = [&](size_t i) { return i < list.size() ? list.at(i).get<float>() : 0; };
        look.Properties.SetVector(ToPropertyId(property),
                                  {number(0), number(1), number(2), number(3)});
    };
    numbers("_Steps", "steps");
    numbers("_SunAt", "sunAt");
    look.Properties.SetFloat(ToPropertyId("_Stars"), text.value("stars", 0.f));
    engine::Node& node = engine::Node::Create("sky", &SceneNode());
    Show(engine::Mesh::Quad(), look, node);
    node.SetLocalPosition({0, 0, 70});
    node.SetLocalScale({900, 400, 1});
}

void Arena::BuildMotes(const base::Json& text) {
    engine::Material& look = AddLook(*Motes);
    // `at` is the middle of the room's floor. With `at` (0, 0, 5) and `room` (20, 6, 10), the
    // corner below is (-10, 0, 0).
    const Vector3 at = ReadVector(text.at("at")), room = ReadVector(text.at("room"));
    const Vector3 flies = ReadVector(text.at("flies"));
    const base::Json& size = text.at("size");
    const auto set = [&](const char* property, Vector3 v, float w) {
        look.Properties.SetVector(ToPropertyId(property), {v.x, v.y, v.z, w});
    };
    set("_Corner", at - Vector3{room.x / 2, 0, room.z / 2}, text.value("wobble", 0.2f));
    set("_Room", room, size.at(0));
    set("_Flies", flies, size.at(1));
    look.Properties.SetFloat(ToPropertyId("_Tumbles"), text.value("tumbles", 0.f));
    look.Properties.SetFloat(ToPropertyId("_Flaps"), text.value("flaps", 0.f));
    SetColor(look, "_BaseColor", text, "color");
    SetColor(look, "_Second", text, "second");

    auto mesh = std::make_unique<engine::Mesh>();
    Dice dice(text.value("seed", 1u));
    for (int i = 0; i < text.at("count").get<int>(); ++i) {
        // Braces evaluate from left to right, so the throws have a fixed order. All four corners
        // of a mote get the same numbers, which lets the shader treat them as one.
        const Vector4 chance{dice.Throw(), dice.Throw(), dice.Throw(), dice.Throw()};
        const auto first = static_cast<std::uint32_t>(mesh->Positions.size());
        // Each mote is a diamond. The shader computes the positions of its corners.
        for (const Vector2 corner : {Vector2{-1, 0}, {0, 1}, {1, 0}, {0, -1}}) {
            mesh->Positions.push_back({});
            mesh->Uv.push_back(corner);
            mesh->Tangents.push_back(chance);
        }
        // The two triangles share the edge between corners 1 and 3. The third mote starts at 8 and
        // gets 8, 9, 11 and 9, 10, 11.
        for (const std::uint32_t corner : {0, 1, 3, 1, 2, 3})
            mesh->Indices.push_back(first + corner);
    }
    mesh->Apply();
    // The stored positions are all zero, so bounds taken from them would be a mere point. This box
    // is twice as wide as the room: from -20 to 20 in x for the example above.
    mesh->Bounds = engine::Bounds::FromMinMax(at - room, at + room);
    Show(std::move(mesh), look, engine::Node::Create("motes", &SceneNode()));
}

engine::MeshRenderer& Arena::Show(std::unique_ptr<engine::Mesh> mesh, engine::Material& look,
                                  engine::Node& node) {
    node.Layer = render::MxSceneNodeLayers::RealtimeReflection();
    auto& renderer = node.AddComponent<engine::MeshRenderer>();
    // The renderer refers to the mesh itself, which stays where it is when its pointer moves into
    // `_meshes`.
    renderer.Mesh = *mesh;
    renderer.SharedMaterials = {look};
    _meshes.push_back(std::move(mesh));
    return renderer;
}

}  // namespace fight
