/*
 * Builds a sphere from one merged mesh per sprite layer and turns it a little each frame. A style
 * leads to a palette, from which the whole set of layers is generated again: the old nodes go
 * first, then new ones are made in the order of the settings, and the remembered visibility is
 * applied last. Routines change only the shared speed factor, which the frame update multiplies
 * into each rotation.
 */
#include "ui/frontstage/LayeredSphereBackground.h"

#include <algorithm>

#include "engine/core/World.h"

namespace ui {

using engine::Color, engine::Node, engine::Quaternion, engine::Vector3;

namespace {

// Draws again while the point is less than 0.01 from the center, since so short a vector gives no
// reliable direction. The loop relies on a new vector being zero to run at all.
Vector3 RandomPoint() {
    Vector3 point;
    while (point.SqrLength() < 1e-4f) point = engine::Random::InsideUnitSphere();
    return point.Normalized();
}

// The color goes into the renderer's property block, not the material, so layers that share a
// material can differ in color.
void SetColor(engine::Renderer& renderer, Color color) {
    static const engine::PropertyId id = engine::ToPropertyId("_Color");
    engine::PropertySet properties;
    properties.SetColor(id, color);
    renderer.SetPropertyBlock(properties);
}

}  // namespace

void LayeredSphereBackground::OnCreate() { SetStyle(SphereStyle::Default); }

void LayeredSphereBackground::SetVisible(bool visible) {
    _isVisible = visible;
    if (SolidSphere) SolidSphere->SetEnabled(visible);
    for (const Layer& layer : _layers) {
        if (layer.Shown) layer.Shown->SetEnabled(visible);
    }
}

void LayeredSphereBackground::SetStyle(SphereStyle style) {
    const auto found = std::ranges::find(Palettes, style, &StylePalette::Style);
    // Without a palette the list of layer colors is empty too, so `GenerateSphere` falls back to
    // the clear color for each layer.
    GenerateSphere(found == Palettes.end() ? StylePalette{style, Color::Clear, {}} : *found);
}

void LayeredSphereBackground::GenerateSphere(const StylePalette& palette) {
    // The nodes are reached through `_layers`, so they must be destroyed before it is cleared.
    // Clearing then frees the meshes, which the layers own.
    for (const Layer& layer : _layers) {
        if (layer.Shown) engine::Destroy(layer.Shown->SceneNode());
    }
    _layers.clear();
    if (SolidSphere) SetColor(*SolidSphere, palette.Solid);
    for (size_t i = 0; i < Layers.size(); ++i) {
        if (Layers[i].AvailableSprites.empty()) continue;
        // `i` counts the settings, not the generated layers: if the first has no sprites, the
        // second still takes the second color. Layers beyond the end of the palette are clear.
        const Color color = i < palette.Layers.size() ? palette.Layers[i] : Color::Clear;
        _layers.push_back(GenerateSpriteLayer(Layers[i], color));
    }
    // The new renderers know nothing of an earlier `Hide`.
    SetVisible(_isVisible);
}

LayeredSphereBackground::Layer LayeredSphereBackground::GenerateSpriteLayer(
    const SpriteLayerSettings& settings, Color color) {
    std::vector<Vector3> points;
    if (settings.Distribution == SphereDistribution::EvenlySpaced) {
        points = GenerateFibonacciSpherePoints(settings.SpriteCount, settings.JitterAmount);
    } else {
        std::generate_n(std::back_inserter(points), std::max(settings.SpriteCount, 0), RandomPoint);
    }

    auto mesh = std::make_unique<engine::Mesh>();
    const auto& sprites = settings.AvailableSprites;
    for (const Vector3 point : points) {
        const auto& sprite = sprites[engine::Random::Range(0, static_cast<int>(sprites.size()))];
        // A null sprite leaves its point empty, so a layer can hold fewer sprites than its
        // settings ask for.
        if (!sprite) continue;
        // First rolls the sprite about its own forward axis, then points that axis outward. Near
        // the poles the up vector is almost parallel to the point and can't define a rotation, so
        // the right vector replaces it.
        const Quaternion turn =
            Quaternion::LookRotation(point,
                                     std::abs(point.y) > 0.99f ? Vector3::Right : Vector3::Up) *
            Quaternion::AngleAxis(engine::Random::Range(0.f, 360.f), Vector3::Forward);
        const float scale = engine::Random::Range(settings.ScaleRange.x, settings.ScaleRange.y);
        const engine::Mesh& shape = sprite->Shape();
        // Each shape counts its indices from 0. If the mesh already has 8 vertices, index 2 of the
        // next sprite becomes 10.
        const auto first = static_cast<std::uint32_t>(mesh->Positions.size());
        for (const Vector3 corner : shape.Positions) {
            mesh->Positions.push_back(point * settings.Radius + turn * (corner * scale));
        }
        mesh->Uv.insert(mesh->Uv.end(), shape.Uv.begin(), shape.Uv.end());
        for (const std::uint32_t index : shape.Indices) mesh->Indices.push_back(first + index);
    }
    mesh->Apply();

    auto& shown = Node::Create("layer", &SceneNode()).AddComponent<engine::MeshRenderer>();
    shown.Mesh = *mesh;
    shown.SharedMaterials = {settings.Material};
    shown.ShadowMode = engine::ShadowMode::Off;
    SetColor(shown, color);
    // The new layer isn't in the list yet, so the first gets order 0, the second 1, and so on.
    shown.SortingOrder = static_cast<int>(_layers.size());
    // The renderer refers to the mesh, so the layer must own it for as long. Moving the pointer
    // doesn't move the mesh itself.
    return {shown, std::move(mesh), settings.ExtraRotationSpeed};
}

// The height falls in even steps while the angle advances by the golden angle: five points have
// the heights 1, 0.5, 0, -0.5 and -1. A single point lies on the equator, which avoids a division
// by zero.
std::vector<Vector3> LayeredSphereBackground::GenerateFibonacciSpherePoints(int count,
                                                                            float jitter) {
    constexpr float GoldenAngle = 2.3999631f;
    std::vector<Vector3> points;
    for (int i = 0; i < count; ++i) {
        const float y =
            count == 1 ? 0 : 1 - 2 * static_cast<float>(i) / static_cast<float>(count - 1);
        const float flat = std::sqrt(std::max(1 - y * y, 0.f)),
                    turn = static_cast<float>(i) * GoldenAngle;
        Vector3 point{std::cos(turn) * flat, y, std::sin(turn) * flat};
        // Shifts the point by the length `jitter` in a random direction, then puts it back on the
        // sphere.
        if (jitter > 0) point = (point + RandomPoint() * jitter).Normalized();
        points.push_back(point);
    }
    return points;
}

// `speed` gets the elapsed share, from 0 to just below 1. If the duration is zero or negative, it
// isn't called and the factor becomes 1 at once.
engine::Routine LayeredSphereBackground::ChangeSpeed(float duration,
                                                     std::function<float(float)> speed) {
    for (float elapsed = 0; elapsed < duration; elapsed += engine::Time().delta) {
        _speed = speed(elapsed / duration);
        co_yield nullptr;
    }
    _speed = 1;
}

void LayeredSphereBackground::BoostRotation(float multiplier, float easeDuration) {
    // Two routines at once would both write `_speed`.
    StopRoutine(_speeding);
    SceneNode().SetRotation(Quaternion::Euler(engine::Random::Range(0.f, 360.f),
                                              engine::Random::Range(0.f, 360.f),
                                              engine::Random::Range(0.f, 360.f)));
    _speeding = StartRoutine(ChangeSpeed(easeDuration, [=](float t) {
        // Smoothstep from `multiplier` to 1: with 5, the factor is 5 at the start, 3 halfway and
        // close to 1 at the end.
        return multiplier + (1 - multiplier) * t * t * (3 - 2 * t);
    }));
}

void LayeredSphereBackground::RampRotation(float multiplier, float duration) {
    StopRoutine(_speeding);
    // With a multiplier of 5, the factor is 2 halfway. After the duration it drops from almost 5
    // to 1 without easing.
    _speeding =
        StartRoutine(ChangeSpeed(duration, [=](float t) { return 1 + (multiplier - 1) * t * t; }));
}

// `ChangeSpeed` restores the normal speed only if it runs to its end.
void LayeredSphereBackground::OnDisable() { _speed = 1; }

void LayeredSphereBackground::Update() {
    const auto turn = [seconds = engine::Time().delta * _speed](Node& node, Vector3 speed) {
        node.SetRotation(Quaternion::Euler(speed * seconds) * node.Rotation());
    };
    turn(SceneNode(), RotationSpeed);
    // The layers are children of the sphere's node and have already turned with it; this adds
    // their own rotation.
    for (const Layer& layer : _layers) {
        if (layer.Shown) turn(layer.Shown->SceneNode(), layer.RotationSpeed);
    }
}

}  // namespace ui
