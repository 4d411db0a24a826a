#include "render/features/MxBlobShadowsFeature.h"

#include <algorithm>

#include "render/pipeline/MxEnvironmentSettings.h"
#include "render/pipeline/MxTransformRequester.h"

namespace render {
namespace {

/// Where there is only a faint lamp there is no floor, only a picture behind the characters.
constexpr float LeastLight = 0.2f;

/// Over all of the floor above which the body is, and as high as its lowest part.
std::optional<engine::Matrix4x4> PlaceUnder(MxCharacterTransforms& body) {
    using enum MxCharacterTransformId;
    constexpr float Margin = 0.3f;  // metres of body around its places
    std::optional<Vector3> least, most;
    for (const MxCharacterTransformId id : {Head, Hips, LeftFoot, RightFoot}) {
        if (!body[id]) continue;
        const Vector3 at = body[id]->Position();
        const Vector3 low = least.value_or(at), high = most.value_or(at);
        least = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
        most = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
    }
    if (!least) return std::nullopt;
    return engine::Matrix4x4::TRS(
        {(least->x + most->x) / 2, least->y, (least->z + most->z) / 2}, engine::Quaternion(),
        {most->x - least->x + 2 * Margin, 1, most->z - least->z + 2 * Margin});
}

}  // namespace

void MxBlobShadowsFeature::AddRenderPasses(engine::CameraView& view,
                                           std::vector<engine::ScenePass*>& passes) {
    const MxScriptableRendererData& data = *scriptableRendererData;
    if (data.AllowShadowMain() || !data.WorldManager.Has(MxPipelineFlags::OpaqueScene)) return;
    if (!data.Resources || !data.Resources->BlobShadowMaterial) return;
    if (data.MxCameraType != MxCameraType::GameSceneBase || view.MainLight < 0) return;
    if (view.Lights[static_cast<size_t>(view.MainLight)].FinalColor.g <= LeastLight) return;
    const MxBlobShadows& look = MxEnvironmentSettings::GetActive().blobShadows;
    if (look.litStrength > 0 || look.shadowedStrength > 0) passes.push_back(&_pass);
}

MxBlobShadowsFeature::Pass::Pass(MxBlobShadowsFeature& owner)
    : ScenePass("Blob Shadows", engine::PassEvent::AfterOpaques), _owner(owner) {}

void MxBlobShadowsFeature::Pass::Execute(engine::CameraView& view) {
    _material = _owner.scriptableRendererData->Resources->BlobShadowMaterial;
    if (!_material->Shader()) return;
    const auto draw = [&](const engine::Matrix4x4& place) {
        view.Commands.Add(engine::CommandList::Draw{.Mesh = _shape.get(),
                                                    .SubMesh = 0,
                                                    .Material = _material.Get(),
                                                    .Pass = &_material->Shader()->Passes().front(),
                                                    .ObjectToWorld = place,
                                                    .Overrides = nullptr,
                                                    .MoreOverrides = nullptr});
    };
    const auto& characters = MxCharacterPlaces::ActiveComponents();
    // While a fight is loaded there is nobody yet: the first to come needn't wait for the shader.
    if (characters.empty()) draw(engine::Matrix4x4::Scale({}));
    for (MxCharacterPlaces* const character : characters) {
        if (const auto place = PlaceUnder(character->transforms)) draw(*place);
    }
}

}  // namespace render
