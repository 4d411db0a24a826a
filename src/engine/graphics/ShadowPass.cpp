/*
 * Renders depth maps from the lights and hands shaders the matrices to look them up. `Execute`
 * first zeroes both shadow counts, then decides whether the main light and spots have anything to
 * cast. `DrawMain` and `DrawSpots` each bind and clear a map of their own, lay out square slices
 * in it, let `DrawSlice` cull and draw the casters, and finally publish map, matrices and count as
 * globals. Drawing a slice replaces the global `_ViewProjection`, so the camera's globals are
 * added after the last one.
 */
#include "engine/graphics/ShadowPass.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"
#include "engine/graphics/CameraGlobals.h"
#include "engine/graphics/QualitySettings.h"

namespace engine {
namespace {

// The main map has its parts side by side, 2048 x 1024. The spot map is a grid of two by two, 1024
// x 1024, so a larger `Spots` needs a different layout in `DrawSpots`.
constexpr int MainResolution = 1024, SpotResolution = 512;  // width and height of each part
// The share of the shadow distance that the first part covers.
constexpr float NearShare = 0.3f;

std::unique_ptr<Texture> MakeMap(int width, int height) {
    auto map = std::make_unique<Texture>(TextureSettings{.Width = width,
                                                         .Height = height,
                                                         .Format = TextureFormat::Depth16,
                                                         .IsTarget = true,
                                                         .Compares = true});
    map->SetName("Shadows");
    return map;
}

/// Returns the matrix from clip space to the slice's place in the shadow map.
Matrix4x4 Place(const ShadowSlice& slice, int width, int height) {
    const auto w = static_cast<float>(width), h = static_cast<float>(height);
    const auto x = static_cast<float>(slice.OffsetX), y = static_cast<float>(slice.OffsetY);
    const auto side = static_cast<float>(slice.Resolution);
    // Read from right to left: clip space from -1 to 1 becomes 0 to 1, including depth, then
    // shrinks to the slice's share of the map and moves to its offset. For the second part of the
    // main map, x = -1 becomes 0, then 0 * 0.5 + 0.5 = 0.5, and x = 1 ends at 1.
    return Matrix4x4::Translate({x / w, y / h, 0}) * Matrix4x4::Scale({side / w, side / h, 1}) *
           Matrix4x4::Translate({0.5f, 0.5f, 0.5f}) * Matrix4x4::Scale({0.5f, 0.5f, 0.5f});
}

/// Sets the culling planes of a slice. There are none for near and far, because objects between the
/// slice and the light cast shadows too.
void SetPlanes(ShadowSlice& slice) {
    const Matrix4x4 clip = slice.SplitData.CullingMatrix = slice.Projection * slice.View;
    slice.SplitData.PlaneCount = 4;
    // In clip space a point is inside if -w <= x <= w, and likewise for y. The sums of rows
    // express this as w - x >= 0, w + x >= 0, w - y >= 0 and w + y >= 0. The planes aren't
    // normalized, which is enough for `IsOutside` because it only looks at the sign.
    for (int i = 0; i < 4; ++i) {
        const int axis = i / 2;
        const float side = i % 2 ? 1.f : -1.f;
        slice.SplitData.Planes[static_cast<size_t>(i)] = {
            clip(3, 0) + side * clip(axis, 0), clip(3, 1) + side * clip(axis, 1),
            clip(3, 2) + side * clip(axis, 2), clip(3, 3) + side * clip(axis, 3)};
    }
}

// Without planes the bounding sphere decides. `SetPlanes` stores four, so that happens only for a
// split whose count was set to zero afterwards.
bool IsOutside(const Bounds& box, const ShadowSlice::Split& split) {
    const Vector3 c = box.center, e = box.extents;
    if (split.PlaneCount == 0) {
        const Vector3 off = c - Vector3{split.Sphere.x, split.Sphere.y, split.Sphere.z};
        // The gap between the sphere's center and the nearest point of the box, zero on axes where
        // the center lies within the box. An offset of (5, 1, 0) and extents of 2 give (3, 0, 0),
        // so a radius below 3 misses the box.
        const Vector3 beyond{std::max(std::abs(off.x) - e.x, 0.f),
                             std::max(std::abs(off.y) - e.y, 0.f),
                             std::max(std::abs(off.z) - e.z, 0.f)};
        return beyond.Length() > split.Sphere.w;
    }
    for (int i = 0; i < split.PlaneCount; ++i) {
        const Vector4 p = split.Planes[static_cast<size_t>(i)];
        // How far the box extends along the plane's normal. The box is outside if even its most
        // favorable corner is: for x + 10 >= 0 and an extent of 2, a center at x = -13 gives -1
        // and is culled, while -11 gives 1 and stays.
        const float reach = std::abs(p.x) * e.x + std::abs(p.y) * e.y + std::abs(p.z) * e.z;
        if (p.x * c.x + p.y * c.y + p.z * c.z + p.w + reach < 0) return true;
    }
    // A box near an edge can miss the slice and still get here. That costs a draw but loses no
    // shadow.
    return false;
}

/// Returns the bounding sphere of the part of the view frustum between two distances.
Vector4 BoundingSphere(const CameraView& view, float from, float to) {
    const Matrix4x4 back = view.Projection.Inverse();
    // The top right corner of the view frustum at its far and its near end.
    const Vector3 far = back.MultiplyPoint({1, 1, 1});
    const Vector3 near = back.MultiplyPoint({1, 1, -1});
    const auto corner = [&](float distance) {
        // View space looks along negative z, hence the plus sign. With the ends at z = -1 and z =
        // -101, a distance of 51 gives (51 - 1) / 100 = 0.5.
        const float share = (distance + near.z) / (near.z - far.z);
        // The corner's distance from the view axis. One corner stands for all four, which assumes
        // a frustum that is symmetric about the axis.
        return std::hypot(near.x + (far.x - near.x) * share, near.y + (far.y - near.y) * share);
    };
    // The center m on the axis follows from (m - from)² + a² = (to - m)² + b². For from = 1, to =
    // 3, a = 1 and b = 3 this gives 16 / 4 = 4, which is clamped to 3.
    const float a = corner(from), b = corner(to);
    // As far from the near corners as from the far ones, but not beyond the latter.
    const float middle =
        std::clamp((to * to - from * from + b * b - a * a) / (2 * (to - from)), from, to);
    // After clamping the two distances differ, so the larger one counts: in the example above,
    // max(2.24, 3) = 3. The radius doesn't depend on the camera's position or rotation, so a slice
    // keeps its size while the camera moves.
    const float radius = std::max(std::hypot(middle - from, a), std::hypot(to - middle, b));
    const Vector3 at = view.View.Inverse().MultiplyPoint3x4({0, 0, -middle});
    return {at.x, at.y, at.z, radius};
}

// The flip of z makes what lies ahead of the light have negative z, as the projections expect.
Matrix4x4 ViewFrom(Vector3 position, Quaternion rotation) {
    return Matrix4x4::Scale({1, 1, -1}) *
           Matrix4x4::TRS(position, rotation, Vector3::One).Inverse();
}

}  // namespace

// `SetData` must have been called before, since `_data` starts out null and is read here.
void ShadowPass::Execute(CameraView& view) {
    static const PropertyId main = ToPropertyId("_MainLightShadowCount"),
                            spots = ToPropertyId("_LampShadowCount");
    // There are no shadows until they have been drawn.
    view.Commands.AddGlobal(main, 0.f);
    // Both counts are set before the early returns, so that they are zero on those paths too.
    view.Commands.AddGlobal(spots, 0.f);
    if (QualitySettings::Current().ShadowDistance <= view.Camera.NearClip) return;
    const VisibleLight* const sun =
        view.MainLight < 0 ? nullptr : &view.Lights[static_cast<size_t>(view.MainLight)];
    const bool hasMain = sun && sun->Source->CastsShadows && _data->AllowShadowMain();
    // Checked in advance so that the spot map is neither created nor cleared if no spot would draw
    // into it.
    const bool hasSpots =
        _data->AllowShadowAdditional() &&
        std::any_of(view.Lights.begin(), view.Lights.end(), [](const VisibleLight& light) {
            return light.Source->Kind == LightKind::Spot && light.Source->CastsShadows;
        });
    if (!hasMain && !hasSpots) return;
    if (hasMain) DrawMain(view, *sun);
    if (hasSpots) DrawSpots(view);
    // Has to follow the slices, which leave `_ViewProjection` set to the matrix of a light.
    AddCameraGlobals(view.Commands, view);
}

void ShadowPass::DrawMain(CameraView& view, const VisibleLight& sun) {
    static const PropertyId mapId = ToPropertyId("_MainLightShadowmap"),
                            listId = ToPropertyId("_MainLightShadows"),
                            countId = ToPropertyId("_MainLightShadowCount");
    if (!_main) _main = MakeMap(MainResolution * Cascades, MainResolution);
    view.SetTarget(*_main);
    view.Commands.Add(CommandList::Clear{std::nullopt, true});
    // With a shadow distance of 50 and a far plane at 1000, the first part reaches from the near
    // plane to 15 and the second from 15 to 50.
    const float end = std::min(QualitySettings::Current().ShadowDistance, view.Camera.FarClip);
    const Quaternion turn = sun.Source->SceneNode().Rotation();
    std::array<Vector4, Cascades * 5> list;
    for (int i = 0; i < Cascades; ++i) {
        ShadowSlice slice;
        const float split = end * NearShare;
        const Vector4 sphere = slice.SplitData.Sphere =
            i == 0 ? BoundingSphere(view, view.Camera.NearClip, split)
                   : BoundingSphere(view, split, end);
        const Vector3 middle{sphere.x, sphere.y, sphere.z};
        const float radius = sphere.w,
                    behind = radius + 20;  // objects behind the camera's view cast shadows too
        slice.View = ViewFrom(middle - turn * Vector3::Forward * behind, turn);
        // The light's eye is `behind` away from the center, so for a radius of 10 the sphere lies
        // at depths from 20 to 40, and the far plane at 30 + 10 just encloses it.
        slice.Projection =
            Matrix4x4::Ortho(-radius, radius, -radius, radius, 0.1f, behind + radius);
        slice.OffsetX = i * MainResolution;
        slice.Resolution = MainResolution;
        slice.ShadowTransform =
            Place(slice, _main->Width(), _main->Height()) * slice.Projection * slice.View;
        SetPlanes(slice);
        // The slice is complete at this point, and the code below reads from it rather than from
        // the locals. `ShadowTransform` isn't computed again, so it has to match whatever `View`
        // and `Projection` are after this call.
        if (ShadowController* const controller = _data->GetShadowController()) {
            controller->ApplyCascade(i, slice);
        }
        DrawSlice(view, slice, *sun.Source);
        // The rows of the matrix, followed by the bounding sphere in which it is valid.
        const Matrix4x4& m = slice.ShadowTransform;
        Vector4* const entry = &list[static_cast<size_t>(i) * 5];
        for (int row = 0; row < 4; ++row) {
            entry[row] = {m(row, 0), m(row, 1), m(row, 2), m(row, 3)};
        }
        entry[4] = slice.SplitData.Sphere;
    }
    view.Commands.AddGlobal(mapId, _main.get());
    view.Commands.AddGlobal(listId, list);
    view.Commands.AddGlobal(countId, static_cast<float>(Cascades));
}

void ShadowPass::DrawSpots(CameraView& view) {
    static const PropertyId mapId = ToPropertyId("_LampShadowmap"),
                            listId = ToPropertyId("_LampShadows"),
                            countId = ToPropertyId("_LampShadowCount");
    if (!_spots) _spots = MakeMap(SpotResolution * 2, SpotResolution * 2);
    view.SetTarget(*_spots);
    view.Commands.Add(CommandList::Clear{std::nullopt, true});
    std::array<Vector4, Spots * 4> list;
    int count = 0;
    for (const auto& [source, color] : view.Lights) {
        // Casting spots get entries in the order of `view.Lights`. Those after the fourth are left
        // without shadows.
        if (source->Kind != LightKind::Spot || !source->CastsShadows || count == Spots) continue;
        ShadowSlice slice;
        slice.View = ViewFrom(source->SceneNode().Position(), source->SceneNode().Rotation());
        slice.Projection = Matrix4x4::Perspective(source->SpotAngle, 1, 0.1f, source->Range);
        // The slices fill the grid row by row: the fourth, with a count of 3, gets the offsets 512
        // and 512.
        slice.OffsetX = count % 2 * SpotResolution;
        slice.OffsetY = count / 2 * SpotResolution;
        slice.Resolution = SpotResolution;
        SetPlanes(slice);
        DrawSlice(view, slice, *source);
        // The projection is a perspective one, so the result still has to be divided by w. `Place`
        // leaves w as it is, which is why it can be applied before the division.
        const Matrix4x4 m =
            Place(slice, _spots->Width(), _spots->Height()) * slice.Projection * slice.View;
        for (int row = 0; row < 4; ++row) {
            list[static_cast<size_t>(count * 4 + row)] = {m(row, 0), m(row, 1), m(row, 2),
                                                          m(row, 3)};
        }
        ++count;
    }
    view.Commands.AddGlobal(mapId, _spots.get());
    view.Commands.AddGlobal(listId, list);
    view.Commands.AddGlobal(countId, static_cast<float>(count));
}

void ShadowPass::DrawSlice(CameraView& view, const ShadowSlice& slice, const Light& light) {
    static const PropertyId caster = ToPropertyId("ShadowCaster"),
                            viewProjection = ToPropertyId("_ViewProjection");
    const auto side = static_cast<float>(slice.Resolution);
    view.Commands.Add(CommandList::SetViewport{
        {static_cast<float>(slice.OffsetX), static_cast<float>(slice.OffsetY), side, side}});
    view.Commands.AddGlobal(viewProjection, slice.Projection * slice.View);
    // Goes through all active renderers rather than those the camera sees, because objects out of
    // view can cast shadows into it.
    for (Renderer* const renderer : Renderer::ActiveComponents()) {
        if (renderer->ShadowMode == ShadowMode::Off) continue;
        const Mesh* const mesh = renderer->ShownMesh();
        // The mask has one bit per layer: a mask of 8 includes layer 3, as 8 >> 3 & 1 is 1.
        if (!mesh || !(light.CullingMask >> renderer->SceneNode().Layer & 1)) continue;
        if (IsOutside(renderer->WorldBounds(), slice.SplitData)) continue;
        view.DrawCaster(*renderer, *mesh, caster);
    }
}

}  // namespace engine
