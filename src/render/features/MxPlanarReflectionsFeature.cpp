/*
 * Draws mirrored objects into a texture before the camera's own picture, so that a floor can show
 * them. AddRenderPasses decides for each camera whether reflections are on, and creates or drops
 * the pass together with its texture. Execute then builds the mirrored matrices, sizes the target,
 * draws, makes the mip levels and publishes the results as global shader values. It replaces the
 * camera globals on the way and must set them back at the end for the passes that follow.
 */
#include "render/features/MxPlanarReflectionsFeature.h"

#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "engine/graphics/CameraGlobals.h"
#include "engine/graphics/QualitySettings.h"
#include "render/metrics/MxGpuCounters.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxShaderIds.h"

namespace render {

using engine::CommandList, engine::Matrix4x4;

namespace {

constexpr int LeastShaderLod = 1000;

/// Returns the plane at that height, in view space. It faces down, since the mirror image of
/// everything above the plane is below it.
Vector4 CalculateReflectPlaneFromViewMatrix(const Matrix4x4& view, float height) {
    // The normal is the world's up axis in view space, column 1 of the matrix, and w is its dot
    // product with a point on the plane. For a level camera at height 1 and a plane at 0, the
    // result is (0, -1, 0, -1): the eye gives -1, and points under the floor give positive values.
    float w = 0;
    for (int row = 0; row < 4; ++row) w += view(row, 1) * (view(row, 1) * height + view(row, 3));
    return {-view(0, 1), -view(1, 1), -view(2, 1), w};
}

/// Replaces the near plane of a projection.
Matrix4x4 CalculateObliqueClippingProj(Vector4 plane, Matrix4x4 projection) {
    const auto sign = [](float x) { return x >= 0 ? 1.f : -1.f; };
    const Matrix4x4& p = projection;
    // The view-space point that the old projection maps to the far corner on the plane's side. It
    // must be worked out before the third row is overwritten, because p refers to the same matrix.
    const Vector4 corner{(sign(plane.x) + p(0, 2)) / p(0, 0), (sign(plane.y) + p(1, 2)) / p(1, 1),
                         -1, (1 + p(2, 2)) / p(2, 3)};
    // Scaled so that the new far plane passes through that corner.
    const float scale =
        2 / (plane.x * corner.x + plane.y * corner.y + plane.z * corner.z + plane.w * corner.w);
    projection(2, 0) = plane.x * scale;
    projection(2, 1) = plane.y * scale;
    // Adding 1 subtracts the last row of a perspective matrix, (0, 0, -1, 0), so that depth plus w
    // is zero on the plane, as it is on a near plane. An orthographic projection has another last
    // row and wouldn't fit.
    projection(2, 2) = plane.z * scale + 1;
    projection(2, 3) = plane.w * scale;
    return projection;
}

}  // namespace

void MxPlanarReflectionsFeature::AddRenderPasses(engine::CameraView& view,
                                                 std::vector<engine::ScenePass*>& passes) {
    const int lod = engine::QualitySettings::Current().MaximumShaderLod;
    const bool isWanted =
        MxRenderingConfig::Instance.planarReflectionSettings.AllowReflections &&
        MxEnvironmentSettings::GetActive().environmentReflections.enablePlanarReflections;
    const bool isOn = isWanted && lod >= LeastShaderLod;
    // The reason "scene" stands for either switch being off, in the configuration or in the
    // environment, and "gate" for a level of detail below LeastShaderLod.
    LogGateState(isOn, lod, !isWanted ? "scene" : isOn ? "authored" : "gate");
    if (!isOn) {
        // Dropping the pass also frees its texture, so the global value that refers to it has to
        // be cleared too.
        _objectsPass.reset();
        view.Commands.AddGlobal(MxShaderIds::PlanarReflectTex, nullptr);
        view.Commands.AddGlobal(MxShaderIds::MxPlanarReflectProperties, Vector4());
        return;
    }
    if (!_objectsPass) _objectsPass.emplace(*scriptableRendererData);
    const MxCameraType type = scriptableRendererData->MxCameraType;
    if (type == MxCameraType::GameSceneBase || type == MxCameraType::SceneView) {
        passes.push_back(&*_objectsPass);
    }
}

void MxPlanarReflectionsFeature::LogGateState(bool on, int shaderLod, std::string_view reason) {
    // Runs for each camera, so it logs only when something differs from the last call. _lastGate
    // starts out empty, which lets the first call through.
    if (!MxMath::Change(_lastGate, std::optional(std::tuple(on, shaderLod, reason)))) return;
    engine::Log::Information(std::string("[MX_PLANAR] reflections=") + (on ? "on" : "off") +
                             " lod=" + std::to_string(shaderLod) +
                             " reason=" + std::string(reason));
}

MxPlanarReflectionsFeature::ReflectionsCamera MxPlanarReflectionsFeature::SetupReflectionsCamera(
    const engine::CameraView& view, const MxEnvironmentReflections& scene) {
    const float eye = view.Camera.SceneNode().Position().y;
    // The clip plane has to stay below the eye. For a floor at 0.5 and an eye at 0.4 it moves to
    // 0.385.
    const float height = eye < scene.reflectionHeight ? eye - 0.015f : scene.reflectionHeight;
    ReflectionsCamera mirror{
        .View = view.View * Matrix4x4::Scale({1, -1, 1}),
        .Projection = CalculateObliqueClippingProj(
            CalculateReflectPlaneFromViewMatrix(view.View, height), view.Projection)};
    // Reflections above the horizon aren't visible on the floor, so cut them off.
    if (scene.reflectionsHorizon > 0 && view.View(1, 1) > 0.96f) {
        // Reached only by cameras tilted by less than about 16 degrees, whose cosine is 0.96. A
        // horizon of 0.2 gives 0.4, so y becomes 1.4 * y + 0.4: the lower edge stays at -1, and
        // what was above about 0.43 falls outside the picture.
        mirror.HorizonValue = 2 * scene.reflectionsHorizon;
        mirror.Projection = Matrix4x4::Translate({0, mirror.HorizonValue, 0}) *
                            Matrix4x4::Scale({1, 1 + mirror.HorizonValue, 1}) * mirror.Projection;
    }
    return mirror;
}

MxPlanarReflectionsFeature::Size MxPlanarReflectionsFeature::TargetSize(
    const engine::CameraView& view, const MxEnvironmentReflections& scene,
    const MxPlanarReflectionSettings& settings) {
    const bool isOwn = settings.DebugShouldOverrideRTSize;
    const auto forced = [](float pixels) { return std::max(static_cast<int>(pixels), 8); };
    const int width = isOwn ? forced(settings.OverrideRTSize.x) : scene.resolutionWidth;
    const int height = isOwn ? forced(settings.OverrideRTSize.y)
                       : scene.ShouldOverwriteResHeight
                           ? scene.resolutionHeight
                           : static_cast<int>(static_cast<float>(width) / view.Camera.Aspect());
    const int fullWidth = std::max(view.Camera.PixelWidth(), 1),
              fullHeight = std::max(view.Camera.PixelHeight(), 1);
    const float rest = scene.reflectionsHorizon > 0 ? 1 - scene.reflectionsHorizon : 1;
    // Multiplies before dividing, as integer division would turn any scale below 1 into 0. A width
    // of 512 with a view of 960 out of 1920 pixels gives 256. The horizon shortens the height: at
    // 0.2, 64 becomes 51.
    return {std::max(width * view.Width / fullWidth, 1),
            std::max(static_cast<int>(rest * static_cast<float>(height * view.Height / fullHeight)),
                     1)};
}

MxPlanarReflectionsFeature::MxDrawReflectedObjectsPass::MxDrawReflectedObjectsPass(
    MxScriptableRendererData& data)
    : ScenePass("Reflected Objects", engine::PassEvent::BeforeShadows), _data(data) {}

void MxPlanarReflectionsFeature::MxDrawReflectedObjectsPass::PrepareTarget(
    const engine::CameraView& view, const MxEnvironmentReflections& scene) {
    const MxPlanarReflectionSettings& settings =
        MxRenderingConfig::Instance.planarReflectionSettings;
    const auto [width, height] = TargetSize(view, scene, settings);
    const auto format = engine::QualitySettings::Current().Hdr ? engine::TextureFormat::RGBA16F
                                                               : engine::TextureFormat::SRGBA8;
    // The texture is kept from frame to frame and made anew only when its size or format changes.
    if (_target && _target->Width() == width && _target->Height() == height &&
        _target->Settings().Format == format) {
        return;
    }
    _target = std::make_unique<engine::Texture>(
        engine::TextureSettings{.Width = width,
                                .Height = height,
                                .Format = format,
                                .Filter = engine::FilterMode::Trilinear,
                                .MipMaps = true,
                                .IsTarget = true,
                                .DepthBits = settings.DepthBufferBits,
                                .Samples = settings.MSAASamples});
    _target->SetName("PlanarReflectResolved");
}

void MxPlanarReflectionsFeature::MxDrawReflectedObjectsPass::Execute(engine::CameraView& view) {
    static const std::array tags{engine::ToPropertyId("MxReflections")};
    const MxEnvironmentReflections& scene =
        MxEnvironmentSettings::GetActive().environmentReflections;
    const MxPlanarReflectionSettings& settings =
        MxRenderingConfig::Instance.planarReflectionSettings;
    const ReflectionsCamera mirror = SetupReflectionsCamera(view, scene);
    PrepareTarget(view, scene);
    CommandList& commands = view.Commands;
    {
        // The measurement lasts as long as this object, so the braces decide what is timed.
        const MxGpuCounterScope time(MxPassId::OffscreenPlanarReflect, commands);
        view.SetTarget(*_target);
        // Where nothing is drawn, alpha stays zero, by which a floor can tell that there is no
        // reflection.
        commands.Add(CommandList::Clear{Color::Clear, true});
        const Vector2 size{static_cast<float>(_target->Width()),
                           static_cast<float>(_target->Height())};
        engine::AddCameraGlobals(commands, {.View = mirror.View,
                                            .Projection = mirror.Projection,
                                            .Position = view.Camera.SceneNode().Position(),
                                            .NearClip = view.Camera.NearClip,
                                            .FarClip = view.Camera.FarClip,
                                            .Size = size,
                                            .ScaledSize = size});
        if (_data.SetRenderingLayerConstants) {
            _data.SetRenderingLayerConstants(commands, MxRenderingLayerIndex::Count, true);
        }
        // Flipping one axis reverses the winding of the triangles, so front and back faces change
        // places.
        view.SetMirrored(true);
        view.Draw({.Tags = tags, .Layers = 1 << MxSceneNodeLayers::RealtimeReflection()});
    }
    {
        const MxGpuCounterScope time(MxPassId::ReflectionsBlur, commands);
        // Must follow the drawing, since the smaller levels are made from the finished picture.
        commands.Add(CommandList::MakeMipMaps{_target.get()});
    }
    // Only the first few mip levels are used.
    const int blur = settings.ShouldBlurOnSample
                         ? std::min(settings.BlurWidthForSample * scene.blurrinessScale,
                                    1 << std::clamp(settings.MipCount - 1, 0, 16))
                         : 0;
    commands.AddGlobal(MxShaderIds::PlanarReflectTex, _target.get());
    // The first value is the vertical stretch, 1 if there is none. The blur width is at most two
    // to the power of MipCount - 1, so 16 for a MipCount of 5.
    commands.AddGlobal(MxShaderIds::MxPlanarReflectProperties,
                       Vector4{mirror.HorizonValue + 1, static_cast<float>(blur), 0, 0});
    engine::AddCameraGlobals(commands, view);
}

}  // namespace render
