/*
 * Draws a fixed grid of lit spheres in two ways: as a command list recorded once by the
 * constructor, or as nodes in a scene. Both share the mesh, the material and the placement, so
 * their costs can be compared. `Draw` only submits the finished list and reads the screen.
 */
#include "engine/graphics/PlainPictureTesting.h"

#include "base/Files.h"
#include "engine/Application.h"

namespace engine {
namespace {

constexpr int Spheres = 30;
constexpr Vector3 Viewer{0, 0, -5};

// Arranges the spheres in five rows of six: sphere 0 is at (-2.5, -2), sphere 29 at (2.5, 2).
Vector3 PlaceOf(int sphere) {
    return {static_cast<float>(sphere % 6) - 2.5f, static_cast<float>(sphere / 6) - 2, 0};
}

}  // namespace

PlainPicture::PlainPicture()
    : _shader("Lit", base::ReadFile("content/shaders/Lit.glsl")),
      _material(_shader),
      _sphere(Mesh::Sphere(16)) {  // of 1,024 triangles
    _draws.Add(CommandList::SetTarget{nullptr});
    _draws.Add(CommandList::Clear{Color::Black, true});
    // Moves the origin to z = 5 relative to the viewer, then mirrors it to z = -5 before the
    // projection applies.
    _draws.AddGlobal(ToPropertyId("_ViewProjection"),
                     Matrix4x4::Perspective(60, 16 / 9.f, 0.3f, 100) *
                         Matrix4x4::Scale({1, 1, -1}) * Matrix4x4::Translate(-Viewer));
    for (int i = 0; i < Spheres; ++i) {
        _draws.Add(CommandList::Draw{_sphere.get(), 0, &_material, &_shader.Passes().front(),
                                     Matrix4x4::Translate(PlaceOf(i)), nullptr, nullptr});
    }
}

void PlainPicture::Draw() {
    Application::Current().Graphics().Submit(_draws);
    Application::Current().ReadScreen();
}

void PlainPicture::AddToScene() {
    for (int i = 0; i < Spheres; ++i) {
        Node& node = Node::Create("sphere");
        node.SetPosition(PlaceOf(i));
        auto& renderer = node.AddComponent<MeshRenderer>();
        renderer.Mesh = *_sphere;
        renderer.SharedMaterials = {_material};
    }
    Node::Create("light").AddComponent<Light>();
    Node& camera = Node::Create("camera");
    camera.SetPosition(Viewer);
    camera.AddComponent<Camera>();
}

}  // namespace engine
