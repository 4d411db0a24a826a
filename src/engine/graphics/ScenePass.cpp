/*
 * Supplies the default drawing of objects and the lighting values that shaders read. The draw pass
 * turns its one flag into an event and a range of render queues, and leaves the selection of
 * objects to the view. The light setup reads the lights stored in the view, so they must be
 * collected before it runs, and records its results as globals in the view's command list.
 */
#include "engine/graphics/ScenePass.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"
#include "engine/graphics/SceneRenderer.h"

namespace engine {

std::span<const PropertyId> DrawObjectsPass::DefaultTags() {
    static const std::array tags{ToPropertyId("SRPDefaultUnlit"), ToPropertyId("UniversalForward"),
                                 ToPropertyId("UniversalForwardOnly")};
    return tags;
}

DrawObjectsPass::DrawObjectsPass(bool isOpaque)
    : ScenePass(isOpaque ? "DrawOpaqueObjects" : "DrawTransparentObjects",
                isOpaque ? PassEvent::BeforeOpaques : PassEvent::BeforeTransparents),
      _isOpaque(isOpaque) {}

RenderList DrawObjectsPass::List(std::span<const PropertyId> tags) const {
    // The two ranges meet without gap or overlap: queue 2500 still counts as opaque, 2501 is the
    // first transparent one.
    return {.Tags = tags,
            .FirstQueue = _isOpaque ? 0 : LastOpaqueQueue + 1,
            .LastQueue = _isOpaque ? LastOpaqueQueue : LastQueue};
}

void DrawObjectsPass::Execute(CameraView& view) { view.Draw(List(DefaultTags())); }

void RendererData::SetUpLights(CameraView& view) {
    static const PropertyId position = ToPropertyId("_MainLightPosition"),
                            color = ToPropertyId("_MainLightColor"),
                            lampCount = ToPropertyId("_LampCount"), lamps = ToPropertyId("_Lamps");
    static const std::array ambient{ToPropertyId("norvu_SHAr"), ToPropertyId("norvu_SHAg"),
                                    ToPropertyId("norvu_SHAb"), ToPropertyId("norvu_SHBr"),
                                    ToPropertyId("norvu_SHBg"), ToPropertyId("norvu_SHBb"),
                                    ToPropertyId("norvu_SHC")};
    CommandList& commands = view.Commands;
    Vector3 towards = Vector3::Up;
    Color light{0, 0, 0, 0};
    // Without a main light, black is still recorded, so that the values of an earlier camera don't
    // remain in effect.
    if (view.MainLight >= 0) {
        const VisibleLight& sun = view.Lights[static_cast<size_t>(view.MainLight)];
        towards = -sun.Source->SceneNode().Forward();
        light = sun.FinalColor;
    }
    commands.AddGlobal(position, Vector4{towards.x, towards.y, towards.z, 0});
    commands.AddGlobal(color, Vector4{light.r, light.g, light.b, light.a});
    const auto packed = SceneRenderer::Ambient().Packed();
    for (size_t i = 0; i < packed.size(); ++i) commands.AddGlobal(ambient[i], packed[i]);

    std::array<Vector4, MostLamps * 4> list;
    size_t count = 0;
    int shadows = 0;  // numbered in the order in which `ShadowPass` draws them
    for (const auto& [source, final] : view.Lights) {
        // Once the list is full, further lamps are dropped in the order of `view.Lights`, whatever
        // their strength.
        if (source->Kind == LightKind::Directional || count == MostLamps) continue;
        const Vector3 at = source->SceneNode().Position(), way = source->SceneNode().Forward();
        // The light has its full strength within the inner cone, and none outside the outer one.
        const auto cosine = [](float angle) { return std::cos(angle / 2 * Pi / 180); };
        const float outer = cosine(source->SpotAngle);
        // A cosine times `scale` minus `outer * scale` is 0 at the outer edge and 1 at the inner
        // one. With angles of 90 and 60 degrees, the cosines are 0.707 and 0.866, so the scale is
        // about 6.29 and the offset -4.45. The lower bound prevents a division by zero when both
        // angles are equal.
        const float scale = 1 / std::max(cosine(source->InnerAngle) - outer, 0.001f);
        const bool isSpot = source->Kind == LightKind::Spot;
        list[count * 4] = {at.x, at.y, at.z, 1 / std::max(source->Range * source->Range, 1e-4f)};
        list[count * 4 + 1] = {final.r, final.g, final.b, 1};
        list[count * 4 + 2] = {way.x, way.y, way.z, 0};
        // For other lamps, scale 0 and offset 1 give full strength in every direction.
        list[count * 4 + 3] = isSpot ? Vector4{scale, -outer * scale, 0, 0} : Vector4{0, 1, 0, 0};
        // Numbers start at 1, so 0 remains for lamps without a shadow.
        if (isSpot && source->CastsShadows && shadows < ShadowPass::Spots) {
            list[count * 4 + 3].z = static_cast<float>(++shadows);
        }
        ++count;
    }
    commands.AddGlobal(lampCount, static_cast<float>(count));
    commands.AddGlobal(lamps, list);
}

}  // namespace engine
