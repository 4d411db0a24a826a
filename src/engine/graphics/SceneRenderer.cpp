/*
 * Renders the running cameras of a frame one after another, recording into one command list that
 * is submitted and emptied for each. For a camera, the visible objects are sorted into items with
 * parallel keys, the lights are collected, and the passes run in the order of their events,
 * drawing through `OneCamera`. Cameras without a target texture share the pair `_screens`, whose
 * first texture is the current picture. At the end this picture is copied to the screen and the
 * interface drawn on top. Passes run inside `Guard`, which removes the commands of a failed step.
 */
#include "engine/graphics/SceneRenderer.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/CameraGlobals.h"
#include "engine/graphics/Culling.h"
#include "engine/graphics/QualitySettings.h"
#include "engine/math/ColorSpace.h"

namespace engine {
namespace {

const PropertyId BlitTexture = ToPropertyId("_BlitTexture");

constexpr const char* CopyText = R"(#pragma property _BlitTexture Texture black
#pragma pass Copy
#pragma state ZWrite=Off ZTest=Always Cull=Off
uniform sampler2D _BlitTexture;
VARYING vec2 vUv;
#ifdef VERTEX
void main() {
    vUv = aUv;
    gl_Position = vec4(aPosition.xy * 2.0, 0.0, 1.0);
}
#endif
#ifdef FRAGMENT
void main() { oColor = vec4(ToDisplay(texture(_BlitTexture, vUv).rgb), 1); }
#endif
)";

int Scaled(int pixels, float scale) {
    // The fraction is dropped, so 101 pixels at 0.5 become 50. At least one pixel remains, because
    // a texture can't be empty.
    return std::max(1, static_cast<int>(static_cast<float>(pixels) * scale));
}

/// Returns the size of the cameras' picture relative to the screen.
Vector2 ScreenScale() {
    const QualitySettings& quality = QualitySettings::Current();
    return quality.DynamicScale * quality.RenderScale;
}

// Tags 64 apart share a bit, such as 3 and 67. A mask can therefore match too much but never miss
// a tag, and needs an exact comparison afterwards.
constexpr std::uint64_t BitOf(PropertyId tag) { return std::uint64_t{1} << (tag & 63); }

std::uint64_t TagsOf(const Shader& shader) {
    std::uint64_t bits = 0;
    for (const ShaderPass& pass : shader.Passes()) {
        // Passes without a tag leave no bit, so an object that has no others is skipped by every
        // list.
        if (pass.LightMode >= 0) bits |= BitOf(pass.LightMode);
    }
    return bits;
}

}  // namespace

// The view that passes get while one camera is rendered. It remembers the target and the culling
// direction that the recorded commands lead to, and leaves out commands that would change nothing.
// These flags must therefore always agree with the command list.
class SceneRenderer::OneCamera final : public CameraView {
public:
    OneCamera(SceneRenderer& owner, engine::Camera& camera)
        : CameraView(camera, owner._commands), _owner(owner) {
        View = camera.View();
        Projection = camera.Projection();
        // The render scale only applies to the shared screen textures. A camera with its own
        // texture fills it at full size.
        const Vector2 scale = IsOnScreen() ? ScreenScale() : Vector2{1, 1};
        Width = Scaled(camera.PixelWidth(), scale.x);
        Height = Scaled(camera.PixelHeight(), scale.y);
    }

    bool IsOnScreen() const { return !Camera.Target; }
    Rect Pixels() const {
        const auto width = static_cast<float>(Width), height = static_cast<float>(Height);
        // Dividing by the viewport's width gives the width of the whole target. With x 0.25, width
        // 0.5 and 320 pixels, the target has 640 and the offset is 160.
        return {Camera.Viewport.x / Camera.Viewport.width * width,
                Camera.Viewport.y / Camera.Viewport.height * height, width, height};
    }

    void Draw(const RenderList& list) override {
        const auto& keys = _owner._keys;
        std::uint64_t tags = 0;
        for (const PropertyId tag : list.Tags) tags |= BitOf(tag);
        const auto isBefore = [](const Key& key, int queue) { return key.Queue < queue; };
        // The keys are sorted by queue, so the search finds the start of the range and the loop
        // can stop at the first key beyond it.
        const auto first = std::lower_bound(keys.begin(), keys.end(), list.FirstQueue, isBefore);
        bool hasBegun = false;
        for (auto key = first; key != keys.end() && key->Queue <= list.LastQueue; ++key) {
            if (!(key->RenderingLayers & list.RenderingLayers) || !(key->Layer & list.Layers) ||
                !(key->Tags & tags)) {
                continue;
            }
            // The stencil state is set just before the first object that passes the filter, so a
            // list without matches records nothing.
            if (!std::exchange(hasBegun, true) && list.Stencil) {
                Commands.Add(CommandList::SetStencil{list.Stencil});
            }
            // Keys and items have the same order, so the position of a key is also the index of
            // its item.
            Draw(_owner._items[static_cast<size_t>(key - keys.begin())], list.Tags);
        }
        if (hasBegun && list.Stencil) Commands.Add(CommandList::SetStencil{});
    }

    void DrawCaster(Renderer& renderer, const Mesh& mesh, PropertyId tag) override {
        // The caster may be outside the camera's view and so have no entry in `_items`. Queue,
        // distance and order can be 0 because nothing is sorted here.
        Item item{.Shown = &renderer,
                  .Shape = &mesh,
                  .Look = nullptr,
                  .Slot = 0,
                  .Queue = 0,
                  .Distance = 0,
                  .IsMirrored = renderer.IsMirrored(),
                  .Order = 0};
        const size_t slots = std::min(renderer.SharedMaterials.size(), mesh.SubMeshes.size());
        for (size_t slot = 0; slot < slots; ++slot) {
            item.Slot = static_cast<int>(slot);
            item.Look = renderer.SharedMaterials[slot].Get();
            if (!item.Look || !item.Look->Shader() || !(TagsOf(*item.Look->Shader()) & BitOf(tag)))
                continue;
            // Repeating this for each slot is cheap, since a renderer is prepared just once per
            // picture.
            _owner.Prepare(renderer);
            Draw(item, {&tag, 1});
        }
    }

    void SetMirrored(bool on) override { _isMirrored = on; }

    void SetTarget(const Texture& target) override {
        // Makes the next `SetOwnTarget` record its commands again instead of returning early.
        _isOwnTarget = false;
        Commands.Add(CommandList::SetTarget{&target});
    }
    void SetOwnTarget() override {
        if (std::exchange(_isOwnTarget, true)) return;
        Commands.Add(CommandList::SetTarget{Target()});
        Commands.Add(CommandList::SetViewport{Pixels()});
    }
    const Texture* Target() const {
        return IsOnScreen() ? _owner._screens[0].get() : Camera.Target.Get();
    }

    Texture* Color() override { return IsOnScreen() ? _owner._screens[0].get() : nullptr; }
    Texture* NextColor() override { return IsOnScreen() ? _owner._screens[1].get() : nullptr; }
    void TakeNextColor() override {
        if (!IsOnScreen()) return;
        std::swap(_owner._screens[0], _owner._screens[1]);
        // The own target is now the other texture. Without this, `SetOwnTarget` would do nothing
        // and later draws would still go into the old one.
        _isOwnTarget = false;
    }

    void Blit(Texture* source, const Material& material, const ShaderPass& pass) override {
        InvertCulling(false);
        _owner.Blit(source, material, pass);
    }

    /// Resets what the previous pass may have changed.
    void BeginPass(bool isInOwnTarget) {
        SetMirrored(false);
        if (isInOwnTarget) SetOwnTarget();
    }
    /// Restores a known state after commands have been removed.
    void StartAnew() {
        // The removed commands may have changed the target or the culling, so the flags can't be
        // relied on. Culling and stencil are recorded anew here, the target by the next pass that
        // needs it.
        _isOwnTarget = _cullingInverted = false;
        Commands.Add(CommandList::InvertCulling{false});
        Commands.Add(CommandList::SetStencil{});
    }
    void InvertCulling(bool on) {
        if (std::exchange(_cullingInverted, on) != on) {
            Commands.Add(CommandList::InvertCulling{on});
        }
    }

private:
    void Draw(const Item& item, std::span<const PropertyId> tags) {
        const int lod = QualitySettings::Current().MaximumShaderLod;
        // A mirrored object in a mirrored view has its usual winding again, so culling is inverted
        // only if exactly one of the two applies.
        InvertCulling(item.IsMirrored != _isMirrored);
        for (const PropertyId tag : tags) {
            for (const ShaderPass& pass : item.Look->Shader()->Passes()) {
                // Compares the tag itself, since the bits checked before can coincide. Both limits
                // of the level of detail are inclusive.
                if (pass.LightMode != tag || lod < pass.LeastLod || lod > pass.MostLod) continue;
                Commands.Add(CommandList::Draw{
                    item.Shape, item.Slot, item.Look, &pass, item.Shown->Place(),
                    item.Shown->PropertyBlock(item.Slot), &item.Shown->PropertyBlock()});
            }
        }
    }

    SceneRenderer& _owner;
    bool _isOwnTarget = false;
    bool _isMirrored = false;
    bool _cullingInverted = false;
};

SceneRenderer::SceneRenderer(RenderBackend& backend)
    : _backend(backend), _copyShader("Copy", CopyText), _copy(_copyShader) {
    SetData(nullptr);
}

SceneRenderer::~SceneRenderer() = default;

// The data isn't owned and must stay alive until it is replaced; null selects the default. Both
// object passes are created anew, so this must not be called while passes run, as `_passes` points
// to the old ones.
void SceneRenderer::SetData(RendererData* data) {
    _data = data ? data : &_default;
    _shadows.SetData(*_data);
    _opaque = _data->CreateDrawObjectsPass(true);
    _transparent = _data->CreateDrawObjectsPass(false);
}

// Runs a step and returns whether it succeeded. After an exception the list is cut back to its
// former length, but other state stays as the step left it and is up to the caller. Equal errors
// under the same name are logged once, not in every frame.
template <class Step>
bool SceneRenderer::Guard(std::string_view name, Step&& step) {
    const size_t before = _commands.Commands().size();
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        _commands.ReturnTo(before);
        if (_reported.insert(std::string(name) + ": " + error.what()).second) {
            Log::Exception(std::current_exception(), name);
        }
        return false;
    }
}

void SceneRenderer::RenderFrame() {
    _backend.BeginFrame();
    Guard("Before rendering", [this] { _data->OnBeforeRender(); });
    const bool hadPicture = std::exchange(_hasPicture, false);
    const auto& cameras = Camera::All();
    // Works on a copy, because the callbacks may create or destroy cameras during the loop.
    _cameras.assign(cameras.begin(), cameras.end());
    _commands.Reset();
    Guard("Frame begins", [this] { _data->OnBeginContextRendering(_commands, _cameras); });
    _backend.Submit(_commands);
    _commands.Reset();
    const bool keepsPicture = _data->KeepsPicture();
    for (size_t i = 0; i < _cameras.size(); ++i) {
        if (_cameras[i]->Destroyed() || !_cameras[i]->IsRunning()) continue;
        // Cameras with a target texture are still rendered while the picture on the screen is
        // kept.
        if (_cameras[i]->Target || !keepsPicture) Render(*_cameras[i]);
    }
    // No camera has drawn into the screen textures in this case, so `Finish` can copy the previous
    // picture again, if there was one.
    if (keepsPicture) _hasPicture = hadPicture;
    Finish();
    _commands.Reset();
    Guard("Frame ends", [this] { _data->OnEndContextRendering(_commands, _cameras); });
    _backend.Submit(_commands);
}

void SceneRenderer::Finish() {
    _commands.Reset();
    _commands.Add(CommandList::SetTarget{nullptr});
    if (_hasPicture) {
        Blit(_screens[0].get(), _copy, _copyShader.Passes().front());
    } else {
        _commands.Add(CommandList::Clear{Color::Black, true});
    }
    // The interface comes after the copy and goes directly to the screen, so the render scale
    // doesn't affect it.
    if (Interface && _data->AllowScreenSpaceUI()) {
        Guard("Interface", [this] { _data->DrawScreenSpaceUI(_commands, Interface); });
    }
    _backend.Submit(_commands);
}

void SceneRenderer::Blit(Texture* source, const Material& material, const ShaderPass& pass) {
    _commands.AddGlobal(BlitTexture, source);
    _commands.Add(CommandList::Draw{.Mesh = _quad.get(),
                                    .SubMesh = 0,
                                    .Material = &material,
                                    .Pass = &pass,
                                    .ObjectToWorld = {},
                                    .Overrides = nullptr,
                                    .MoreOverrides = nullptr});
}

void SceneRenderer::Render(Camera& camera) {
    if (camera.Target.IsLost()) return;  // its picture isn't meant for the screen
    Guard("Camera begins", [&] { _data->OnBeginCameraRendering(camera); });
    // Tested after the callback, which may have destroyed the camera or changed its target.
    if (camera.Destroyed() || (!DrawsCameras && !camera.Target)) return;
    if (!camera.Target) PrepareScreens();
    // A new number makes every renderer count as unprepared for this camera.
    ++_picture;
    OneCamera view(*this, camera);
    // Objects and lights must be collected before the light setup and the passes, which read them
    // through the view.
    Collect(view);
    CollectLights(view);
    AddCameraGlobals(_commands, view);
    AddTimeGlobals(_commands, Time().time, Time().delta, Time().smoothDelta);
    Guard("Lights", [&] { _data->SetUpLights(view); });
    Guard("Camera", [&] { _data->BeginCamera(view); });
    RunPasses(view);
    // The view of the next camera assumes normal culling when it starts.
    view.InvertCulling(false);
    _backend.Submit(_commands);
    _commands.Reset();
}

void SceneRenderer::RunPasses(OneCamera& view) {
    _passes.assign({&_shadows, _opaque.get(), _transparent.get()});
    Guard("Features", [&] { _data->AddRenderPasses(view, _passes); });
    // Insertion sort, because there are few passes. Passes with equal events stay in the order in
    // which they were added.
    for (auto next = _passes.begin(); next != _passes.end(); ++next) {
        // Searching for the upper bound puts a pass behind those with the same event. With 450,
        // 1000 and 550, the last one is moved between the others.
        const auto place = std::upper_bound(
            _passes.begin(), next, *next,
            [](const ScenePass* a, const ScenePass* b) { return a->Event < b->Event; });
        std::rotate(place, next, next + 1);
    }
    // Counts the sky as drawn from the start if the camera doesn't want one.
    bool hasBegun = false, hasSky = view.Camera.Clear != ClearMode::Skybox;
    for (ScenePass* pass : _passes) {
        const bool isInOwnTarget = pass->Event >= PassEvent::BeforeOpaques;
        // Clearing waits until the first pass that uses the camera's own target, after the passes
        // that fill other textures.
        if (isInOwnTarget && !std::exchange(hasBegun, true)) BeginPicture(view);
        // A pass with exactly the event `BeforeSkybox` still runs before the sky.
        if (pass->Event > PassEvent::BeforeSkybox && !std::exchange(hasSky, true)) DrawSkybox(view);
        view.BeginPass(isInOwnTarget);
        const Texture* const picture = _screens[0].get();
        if (Guard(pass->Name, [&] { pass->Execute(view); })) continue;
        // The failed pass had already exchanged the textures, but its draws are removed. The
        // former texture still holds the valid picture, so it becomes the current one again.
        if (picture != _screens[0].get()) std::swap(_screens[0], _screens[1]);
        view.StartAnew();
    }
}

void SceneRenderer::BeginPicture(OneCamera& view) {
    const Camera& camera = view.Camera;
    const bool isFirst = view.IsOnScreen() && !std::exchange(_hasPicture, true);
    view.BeginPass(true);
    const bool clearsColor = camera.Clear == ClearMode::Color || camera.Clear == ClearMode::Skybox;
    // The shared texture still holds an earlier frame. A first camera that covers only half of it,
    // or doesn't clear the color, would leave old content visible, so everything is cleared
    // before.
    if (isFirst && !(clearsColor && camera.Viewport == Rect{0, 0, 1, 1})) {
        _commands.Add(CommandList::Clear{Color::Black, true});
    }
    if (camera.Clear == ClearMode::Nothing) return;
    // Limits the clearing to the camera's viewport, so that the pictures of other cameras beside
    // it remain.
    _commands.Add(CommandList::SetScissor{view.Pixels()});
    _commands.Add(CommandList::Clear{
        clearsColor ? std::optional(ToLinear(camera.Background)) : std::nullopt, true});
    _commands.Add(CommandList::SetScissor{});
}

void SceneRenderer::DrawSkybox(OneCamera& view) {
    const Material* const sky = view.Camera.Skybox.Get();
    if (!sky || !sky->Shader() || !_data->AllowSkybox()) return;
    view.BeginPass(true);
    view.InvertCulling(true);  // the cube is seen from inside
    // The origin of view space is the eye. A cube centered there moves along with the camera, so
    // the sky never comes closer.
    const Vector3 eye = view.View.Inverse().MultiplyPoint3x4({});
    const float size = view.Camera.FarClip;  // its corners are closer than that
    _commands.Add(CommandList::Draw{
        .Mesh = _cube.get(),
        .SubMesh = 0,
        .Material = sky,
        .Pass = &sky->Shader()->Passes().front(),
        .ObjectToWorld = Matrix4x4::Translate(eye) * Matrix4x4::Scale({size, size, size}),
        .Overrides = nullptr,
        .MoreOverrides = nullptr});
}

void SceneRenderer::PrepareScreens() {
    const QualitySettings& quality = QualitySettings::Current();
    const Device& device = Device::Current();
    const Vector2 scale = ScreenScale();
    const int width = Scaled(device.ScreenWidth, scale.x),
              height = Scaled(device.ScreenHeight, scale.y);
    const TextureFormat format = quality.Hdr ? TextureFormat::RGBA16F : TextureFormat::SRGBA8;
    const Texture* const now = _screens[0].get();
    // The textures are replaced only if the screen size, the scale or the quality settings have
    // changed.
    if (now && now->Width() == width && now->Height() == height &&
        now->Settings().Format == format && now->Settings().Samples == quality.Samples) {
        return;
    }
    TextureSettings settings{.Width = width,
                             .Height = height,
                             .Format = format,
                             .IsTarget = true,
                             .DepthBits = 24,
                             .Samples = quality.Samples};
    for (auto& screen : _screens) {  // an unused texture takes no memory on the device
        screen = std::make_unique<Texture>(settings);
        screen->SetName("Cameras");
        // The second texture uses the depth buffer of the first, so depth and stencil values
        // remain valid when the two are exchanged.
        settings.DepthOf = _screens[0].get();
    }
}

void SceneRenderer::Prepare(Renderer& renderer) {
    // `Collect` and `DrawCaster` may both ask for the same renderer; the stored number lets only
    // the first request in a picture through.
    if (std::exchange(renderer._preparedFor, _picture) != _picture) renderer.Prepare();
}

void SceneRenderer::Collect(const OneCamera& view) {
    _items.clear();
    const Camera& camera = view.Camera;
    const Matrix4x4 clip = camera.Culling();
    for (Renderer* renderer : Renderer::ActiveComponents()) {
        if (renderer->ShadowMode == ShadowMode::ShadowsOnly) continue;
        const Mesh* mesh = renderer->ShownMesh();
        // Shifts the bit of the node's layer to the lowest place: a mask of 8 shows layer 3 and no
        // other.
        if (!mesh || !(camera.CullingMask >> renderer->SceneNode().Layer & 1)) continue;
        const Bounds bounds = renderer->WorldBounds();
        if (IsOutside(bounds, clip)) continue;
        renderer->_drawnFrame = Time().frame;
        Prepare(*renderer);
        // The camera looks along negative z in view space, so objects in front of it get a
        // positive distance.
        const float distance = -view.View.MultiplyPoint3x4(bounds.center).z;
        const bool isMirrored = renderer->IsMirrored();
        const size_t slots = std::min(renderer->SharedMaterials.size(), mesh->SubMeshes.size());
        for (size_t slot = 0; slot < slots; ++slot) {
            const Material* material = renderer->SharedMaterials[slot].Get();
            if (!material || !material->Shader()) continue;
            // The size before insertion serves as a running number for `Order`.
            _items.push_back({renderer, mesh, material, static_cast<int>(slot),
                              material->RenderQueue(), distance, isMirrored, _items.size()});
        }
    }
    std::sort(_items.begin(), _items.end(), [](const Item& a, const Item& b) {
        if (a.Queue != b.Queue) return a.Queue < b.Queue;
        const bool isOpaque = a.Queue <= LastOpaqueQueue;
        if (!isOpaque && a.Shown->SortingOrder != b.Shown->SortingOrder) {
            return a.Shown->SortingOrder < b.Shown->SortingOrder;
        }
        // Comparing with `isOpaque` reverses the order for transparent objects: of the distances 2
        // and 5, opaque objects begin with 2, transparent ones with 5.
        if (a.Distance != b.Distance) return (a.Distance < b.Distance) == isOpaque;
        // `std::sort` may reorder equal elements, so the running number keeps their order the same
        // in each frame.
        return a.Order < b.Order;
    });
    _keys.clear();
    for (const Item& item : _items) {
        // Must follow the sorting, because `Draw` uses the position of a key as an index into the
        // items.
        _keys.push_back({item.Shown->RenderingLayerMask, 1 << item.Shown->SceneNode().Layer,
                         item.Queue, TagsOf(*item.Look->Shader())});
    }
}

void SceneRenderer::CollectLights(OneCamera& view) {
    _lights.clear();
    const Matrix4x4 clip = view.Camera.Culling();
    for (const Light* light : Light::ActiveComponents()) {
        if (light->Kind == LightKind::Ambient) continue;
        if (light->Kind != LightKind::Directional) {
            const Vector3 reach = Vector3::One * light->Range;
            // Tests a box around the lamp's range, so a lamp outside the view still counts if its
            // light may reach into it.
            if (IsOutside({light->SceneNode().Position(), reach}, clip)) continue;
        } else if (view.MainLight < 0 ||
                   light->Intensity >
                       _lights[static_cast<size_t>(view.MainLight)].Source->Intensity) {
            // The strongest directional light becomes the main one, and the first of several
            // equally strong ones stays. The index is taken before the light is appended.
            view.MainLight = static_cast<int>(_lights.size());
        }
        _lights.push_back({light, light->FinalColor()});
    }
    // Set after the loop, because a growing vector can move its elements. The span is valid until
    // the next camera's lights are collected.
    view.Lights = _lights;
}

Harmonics SceneRenderer::Ambient() {
    const Light* strongest = nullptr;
    for (const Light* light : Light::ActiveComponents()) {
        if (light->Kind != LightKind::Ambient) continue;
        // Ambient lights aren't added up: only the strongest counts, and the first one if several
        // are equal.
        if (!strongest || light->Intensity > strongest->Intensity) strongest = light;
    }
    Harmonics ambient;
    if (strongest) ambient.AddAmbient(strongest->FinalColor());
    return ambient;
}

}  // namespace engine
