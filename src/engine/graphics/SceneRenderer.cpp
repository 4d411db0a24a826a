#include "engine/graphics/SceneRenderer.h"

#include <algorithm>

#include "engine/core/World.h"

namespace engine {
namespace {

constexpr int LastOpaqueQueue = 2500;

const PropertyId ViewProjection = ToPropertyId("_ViewProjection");
const PropertyId CameraPosition = ToPropertyId("_WorldSpaceCameraPos");
const PropertyId TimeId = ToPropertyId("_Time");
const PropertyId LightDirection = ToPropertyId("_MainLightDirection");
const PropertyId LightColor = ToPropertyId("_MainLightColor");
const PropertyId AmbientColor = ToPropertyId("_AmbientColor");
const PropertyId LightMode = ToPropertyId("LightMode");

// Whether the box lies wholly beyond one side of the clip volume.
bool IsOutside(const Bounds& box, const Matrix4x4& clip) {
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {1.f, -1.f}) {
            // The plane w + side * axis = 0.
            const Vector4 plane{
                clip(3, 0) + side * clip(axis, 0), clip(3, 1) + side * clip(axis, 1),
                clip(3, 2) + side * clip(axis, 2), clip(3, 3) + side * clip(axis, 3)};
            const float reach = std::abs(plane.x) * box.extents.x +
                                std::abs(plane.y) * box.extents.y +
                                std::abs(plane.z) * box.extents.z;
            const Vector3 c = box.center;
            const float inside = plane.x * c.x + plane.y * c.y + plane.z * c.z + plane.w + reach;
            if (!(inside >= 0)) return true;  // nowhere, if it isn't a number
        }
    }
    return false;
}

Vector4 ToVector(Color c, float strength) {
    return {c.r * strength, c.g * strength, c.b * strength, c.a};
}

const Light* Strongest(LightKind kind) {
    const Light* strongest = nullptr;
    for (const Light* light : Light::All()) {
        if (light->Kind == kind && (!strongest || light->Intensity > strongest->Intensity)) {
            strongest = light;
        }
    }
    return strongest;
}

}  // namespace

void SceneRenderer::RenderFrame() {
    _frameBegins.OnNext({});
    _commands.Reset();
    _commands.Add(CommandList::SetTarget{nullptr});
    _commands.Add(CommandList::Clear{Color::Black, true});
    _backend.Submit(_commands);
    if (!CamerasEnabled) return;
    const auto& cameras = Camera::All();
    for (size_t i = 0; i < cameras.size(); ++i) Render(*cameras[i]);
}

void SceneRenderer::Render(Camera& camera) {
    if (camera.Target.IsLost()) return;  // what it shows isn't meant for the screen
    _cameraBegins.OnNext(&camera);
    _commands.Reset();
    SetCamera(camera);
    Collect(camera);
    for (const Item& item : _items) Draw(item);
    InvertCulling(false);
    _backend.Submit(_commands);
    _cameraEnds.OnNext(&camera);
}

void SceneRenderer::SetCamera(const Camera& camera) {
    _commands.Add(CommandList::SetTarget{camera.Target.Get()});
    const auto width = static_cast<float>(camera.PixelWidth());
    const auto height = static_cast<float>(camera.PixelHeight());
    const Rect pixels{camera.Viewport.x / camera.Viewport.width * width,
                      camera.Viewport.y / camera.Viewport.height * height, width, height};
    _commands.Add(CommandList::SetViewport{pixels});
    if (camera.Clear != ClearMode::Nothing) {
        _commands.Add(CommandList::SetScissor{pixels});
        _commands.Add(CommandList::Clear{
            camera.Clear == ClearMode::Color ? std::optional(camera.Background) : std::nullopt,
            true});
        _commands.Add(CommandList::SetScissor{});
    }

    const auto global = [&](PropertyId id, Vector4 value) {
        _commands.Add(CommandList::SetGlobal{id, value});
    };
    _commands.Add(CommandList::SetGlobal{ViewProjection, camera.Projection() * camera.View()});
    const Vector3 eye = camera.View().Inverse().MultiplyPoint3x4({});
    global(CameraPosition, {eye.x, eye.y, eye.z, 1});
    const float time = Time().time;
    global(TimeId, {time / 20, time, time * 2, time * 3});
    const Light* sun = Strongest(LightKind::Directional);
    const Light* sky = Strongest(LightKind::Ambient);
    const Vector3 towards = sun ? -sun->SceneNode().Forward() : Vector3::Up;
    global(LightDirection, {towards.x, towards.y, towards.z, 0});
    global(LightColor, sun ? ToVector(sun->Color, sun->Intensity) : Vector4{});
    global(AmbientColor, sky ? ToVector(sky->Color, sky->Intensity) : Vector4{});
}

void SceneRenderer::Collect(const Camera& camera) {
    _items.clear();
    const Matrix4x4 clip = camera.Culling();
    const Matrix4x4 view = camera.View();
    for (Renderer* renderer : Renderer::All()) {
        if (renderer->ShadowMode == ShadowMode::ShadowsOnly) continue;
        const Mesh* mesh = renderer->ShownMesh();
        if (!mesh || !(camera.CullingMask >> renderer->SceneNode().Layer & 1)) continue;
        const Bounds bounds = renderer->WorldBounds();
        if (IsOutside(bounds, clip)) continue;
        renderer->_drawnFrame = Time().frame;
        renderer->Prepare();
        const float distance = -view.MultiplyPoint3x4(bounds.center).z;
        const size_t slots = std::min(renderer->SharedMaterials.size(), mesh->SubMeshes.size());
        for (size_t slot = 0; slot < slots; ++slot) {
            const Material* material = renderer->SharedMaterials[slot].Get();
            if (!material || !material->Shader()) continue;
            _items.push_back({renderer, mesh, material, static_cast<int>(slot),
                              material->RenderQueue(), distance, _items.size()});
        }
    }
    std::sort(_items.begin(), _items.end(), [](const Item& a, const Item& b) {
        if (a.Queue != b.Queue) return a.Queue < b.Queue;
        const bool isOpaque = a.Queue <= LastOpaqueQueue;
        if (!isOpaque && a.Shown->SortingOrder != b.Shown->SortingOrder) {
            return a.Shown->SortingOrder < b.Shown->SortingOrder;
        }
        if (a.Distance != b.Distance) return (a.Distance < b.Distance) == isOpaque;
        return a.Order < b.Order;
    });
}

void SceneRenderer::Draw(const Item& item) {
    InvertCulling(item.Shown->IsMirrored());
    for (const ShaderPass& pass : item.Look->Shader()->Passes()) {
        if (pass.Tag(LightMode) != "Forward") continue;
        _commands.Add(CommandList::Draw{
            item.Shape, item.Slot, item.Look, &pass, item.Shown->SceneNode().LocalToWorld(),
            item.Shown->PropertyBlock(item.Slot), &item.Shown->PropertyBlock()});
    }
}

void SceneRenderer::InvertCulling(bool on) {
    if (std::exchange(_cullingInverted, on) != on) {
        _commands.Add(CommandList::InvertCulling{on});
    }
}

}  // namespace engine
