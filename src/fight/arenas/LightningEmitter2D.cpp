/*
 * Runs each emitter as a two-state timer: it waits for a random time, then shows one of the shapes
 * made at creation until the arc's lifetime is over. During an arc the line is redrawn with fresh
 * jitter at the set rate, and the late update brightens the light. Emitters that share a light
 * meet in one static table, keyed by the light, which holds its own intensity and the brightest
 * flash of the current frame.
 */
#include "fight/arenas/LightningEmitter2D.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/World.h"

namespace fight {

using engine::PerlinNoise, engine::Quaternion, engine::Time, engine::Vector3;

namespace Random = engine::Random;

namespace {

struct Flash {
    float Base = 0;  // the light's own intensity
    // Frame in which `Most` was last reset; −1 stands for none yet.
    int Frame = -1;
    float Most = 0;  // brightest flash in that frame
};
std::map<const engine::Light*, Flash>& Flashes() {
    static std::map<const engine::Light*, Flash> flashes;
    return flashes;
}

}  // namespace

void LightningEmitter2D::OnCreate() {
    // With at least 1 segment a shape has at least 2 points, so Draw never divides by 0.
    Segments = std::max(Segments, 1);
    if (!EmitterOrigin) EmitterOrigin = SceneNode();
    _line = SceneNode().GetOrAddComponent<engine::LineRenderer>();
    _line->Width = WidthMultiplier;
    _line->WidthOverLength = WidthCurve;
    if (LightningMaterial) _line->SharedMaterials = {LightningMaterial};
    for (int i = 0; i < std::max(PrecomputedShapes, 1); ++i) _shapes.push_back(MakeShape());
    StartWaiting();
}

LightningEmitter2D::Shape LightningEmitter2D::MakeShape() const {
    const float seed = Random::Range(0.f, 1000.f);
    const float angle = Random::Range(-SpreadAngle / 2, SpreadAngle / 2);
    const Vector3 aim = Vector3{LocalAimAxis.x, LocalAimAxis.y, 0}.Normalized();
    const Vector3 end = Quaternion::Euler(0, 0, angle) * aim * Random::Range(MinRadius, MaxRadius);
    Shape shape{{}};
    for (int i = 1; i < Segments; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(Segments);
        // Neighboring noise values are joined by straight lines, which gives sharp bends: with 15
        // segments and a frequency of 4, point 5 lies at 1.33, a third of the way from value 1 to
        // value 2.
        const float cell = std::floor(t * MacroNoiseFrequency);
        const auto noise = [&](float row) {
            const auto corner = [&](float at) { return 2 * PerlinNoise(at * 0.45f, row) - 1; };
            return engine::Lerp(corner(cell), corner(cell + 1), t * MacroNoiseFrequency - cell);
        };
        shape.push_back(end * t + Vector3{noise(seed), noise(seed + 10), 0} * MacroNoiseMagnitude);
    }
    shape.push_back(end);
    return shape;
}

void LightningEmitter2D::StartWaiting() {
    _isActive = false;
    _stateTime = 0;
    _wait = std::max(Random::Range(MinSpawnDelay, MaxSpawnDelay), 0.01f);
    _line->Points.clear();
}

void LightningEmitter2D::StartArc() {
    _isActive = true;
    _stateTime = _drawingTime = 0;
    _shape = static_cast<size_t>(Random::Range(0, static_cast<int>(_shapes.size())));
    Draw();
}

void LightningEmitter2D::Draw() {
    if (!EmitterOrigin) return;
    const Vector3 at = EmitterOrigin->Position();
    const Quaternion turn = EmitterOrigin->Rotation();
    const Shape& shape = _shapes[_shape];
    _line->Points.resize(shape.size());
    for (size_t i = 0; i < shape.size(); ++i) {
        // The jitter fades out toward both ends, which stay in place.
        const float loose =
            std::sin(3.1415927f * static_cast<float>(i) / static_cast<float>(shape.size() - 1));
        const Vector3 jitter{Random::Range(-1.f, 1.f), Random::Range(-1.f, 1.f), 0};
        _line->Points[i] = at + turn * (shape[i] + jitter * (MicroNoiseMagnitude * loose));
    }
    _line->Apply();
}

void LightningEmitter2D::Update() {
    _stateTime += Time().delta;
    if (!_isActive) {
        if (_stateTime >= _wait) StartArc();
        return;
    }
    _drawingTime += Time().delta;
    if (FrameRate < 1 || _drawingTime >= 1 / static_cast<float>(FrameRate)) {
        Draw();
        _drawingTime = 0;
    }
    if (_stateTime >= ArcLifetime) StartWaiting();
}

void LightningEmitter2D::LateUpdate() {
    if (!DirectionalLight) return;
    _lit = DirectionalLight.Get();
    const auto [light, isNew] = Flashes().try_emplace(_lit);
    Flash& flash = light->second;
    if (isNew) flash.Base = DirectionalLight->Intensity;
    // The first emitter to get here in a frame clears the previous flash. The others can only
    // raise it, so the last one writes the maximum.
    if (std::exchange(flash.Frame, Time().frame) != Time().frame) flash.Most = 0;
    if (_isActive) {
        const float age = ArcLifetime > 0 ? engine::Clamp01(_stateTime / ArcLifetime) : 1;
        flash.Most = std::max(flash.Most, FlashIntensity * FlashCurve.Evaluate(age));
    }
    DirectionalLight->Intensity = flash.Base + flash.Most;
}

// Puts back the light's own intensity before dropping the entry, because another emitter that
// still uses this light will make a new entry and read its base from there.
void LightningEmitter2D::OnDisable() {
    if (_line) StartWaiting();
    const auto light = Flashes().find(std::exchange(_lit, nullptr));
    if (light == Flashes().end()) return;
    if (DirectionalLight) DirectionalLight->Intensity = light->second.Base;
    Flashes().erase(light);
}

}  // namespace fight
