/*
 * Simulates particles and turns them into a mesh. Enabled systems sit in a shared list, through
 * which `UpdateAll` advances those that aren't paused. `Advance` moves the living particles, drops
 * the expired ones and launches new ones, whose positions are kept in world space, so they don't
 * follow the node. It only marks the mesh as stale; `ShownMesh` rebuilds it on demand.
 */
#include "engine/particles/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"
#include "engine/graphics/Band.h"

namespace engine {
namespace {

constexpr float Step = 1 / 60.f;
constexpr size_t TrailPoints = 6;

// The list doesn't own its systems. It must not change while `UpdateAll` walks through it, as that
// would invalidate the loop's iterators.
std::vector<ParticleSystem*>& Running() {
    static std::vector<ParticleSystem*> systems;
    return systems;
}

}  // namespace

void ParticleSystem::UpdateAll(float seconds) {
    for (ParticleSystem* const system : Running()) {
        if (!system->_isPaused) system->Advance(seconds);
    }
}

void ParticleSystem::OnCreate() {
    // A negative limit counts as 0, since the cast would turn it into a huge number.
    _particles.reserve(static_cast<size_t>(std::max(MaxParticles, 0)));
    if (PlaysAtOnce) Play();
}

void ParticleSystem::DoOnEnable() { Running().push_back(this); }
void ParticleSystem::DoOnDisable() { std::erase(Running(), this); }

// A paused emission resumes with its time and random state kept; a running one is left alone.
void ParticleSystem::Play() {
    if (!std::exchange(_isPaused, false) && _isEmitting) return;
    if (std::exchange(_isEmitting, true)) return;
    // Drives neighboring seeds apart. Without this, the first numbers thrown for seeds 1 and 2
    // would differ by only about 0.0004.
    _random = _seed * 747796405u + 2891336453u;
    _time = _owed = 0;
    Emit(Burst);
}

// Without `clear`, the living particles fly on until their time runs out.
void ParticleSystem::Stop(bool clear) {
    _isEmitting = _isPaused = false;
    if (clear) _particles.clear();
    _isDrawn = false;
}

void ParticleSystem::Simulate(float seconds, bool restart) {
    if (restart) {
        Stop(true);
        Play();
    }
    // Advance in equal steps, so that the result looks the same however the time is divided.
    for (; seconds > Step; seconds -= Step) Advance(Step);
    Advance(seconds);
    _isPaused = true;
}

void ParticleSystem::Advance(float seconds) {
    for (Particle& particle : _particles) {
        particle.Velocity += Force * seconds;
        particle.Position += particle.Velocity * seconds;
        particle.Remaining -= seconds;
    }
    std::erase_if(_particles, [](const Particle& particle) { return particle.Remaining <= 0; });
    _isDrawn = false;
    if (!_isEmitting) return;
    _time += seconds;
    if (_time >= Duration && !Loops) {
        _isEmitting = false;
        return;
    }
    const float rate = Rate * RateShare;
    _owed += seconds * rate;
    // The fraction left over is carried to the next call. At a rate of 4, half a second owes 2
    // particles: one launched 0.25 seconds ago and one now, so long frames don't bunch them up.
    for (; _owed >= 1; _owed -= 1) Launch(rate > 0 ? (_owed - 1) / rate : 0);
}

float ParticleSystem::Throw() {
    // The upper 24 bits fit a float exactly, so the result can't round up to 1.
    _random = _random * 1664525u + 1013904223u;
    return static_cast<float>(_random >> 8) / 16777216.f;
}

void ParticleSystem::Launch(float ago) {
    // Use the same amount of random numbers whether there is room for the particle or not.
    const float turn = Throw() * 6.2831853f, far = std::sqrt(Throw()), height = Throw() * 2 - 1;
    Particle particle{.Lifetime = Between(Lifetime), .Size = Between(Size)};
    const float speed = Between(Speed);
    if (_particles.size() >= static_cast<size_t>(std::max(MaxParticles, 0))) return;
    Vector3 at, way;
    switch (Emitter.Kind) {
        case EmitterShape::Cone: {
            // `far` is a square root so that points fill the disc evenly: a throw of 0.25 gives
            // half the radius, which encloses a quarter of the area. Directions open from straight
            // ahead in the middle to the full angle at the rim.
            const float open = std::tan(Emitter.Angle / 360 * 6.2831853f) * far;
            at = Vector3{std::cos(turn), std::sin(turn), 0} * (far * Emitter.Radius);
            way = Vector3{std::cos(turn) * open, std::sin(turn) * open, 1}.Normalized();
            break;
        }
        case EmitterShape::Sphere: {
            const float flat = std::sqrt(1 - height * height);
            way = {std::cos(turn) * flat, height, std::sin(turn) * flat};
            at = way * (far * Emitter.Radius);
            break;
        }
        case EmitterShape::Edge:
            at = {0, 0, height * Emitter.Radius};
            way = Vector3::Up;
            break;
    }
    const Quaternion turned = Quaternion::Euler(Emitter.Rotation);
    particle.Position =
        SceneNode().TransformPoint(Emitter.Position + Scale(Emitter.Scale, turned * at));
    // Uses only rotations, so the scales of the node and the emitter shift the start but don't
    // change the speed.
    particle.Velocity = SceneNode().Rotation() * (turned * way) * speed;
    particle.Position += particle.Velocity * ago;
    particle.Remaining = particle.Lifetime - ago;
    if (particle.Remaining > 0) _particles.push_back(particle);
}

const Mesh* ParticleSystem::ShownMesh() const {
    if (_particles.empty()) return nullptr;
    if (!_isDrawn) Draw();
    return &_mesh;
}

float ParticleSystem::SizeOf(const Particle& particle) const {
    const float age = 1 - particle.Remaining / particle.Lifetime;
    return particle.Size * (SizeOverLife.Keys.empty() ? 1 : SizeOverLife.Evaluate(age));
}

// Earlier positions aren't stored: they are computed from the current velocity and the force.
void ParticleSystem::DrawTrails() const {
    const Matrix4x4 toNode = SceneNode().WorldToLocal();
    const size_t count = _particles.size();
    // Trails come after all quads in the buffers, which `Draw` has already sized. With 2
    // particles, the quads take vertices 0 to 7 and indices 0 to 11, so the trails start at vertex
    // 8 and index 12.
    size_t vertex = count * 4, index = count * 6;
    for (const Particle& particle : _particles) {
        const float size = SizeOf(particle) * TrailWidth;
        // Keeps the trail of a young particle from reaching back beyond its birth.
        const float seconds = std::min(particle.Lifetime - particle.Remaining, TrailTime);
        const Color color = ColorOverLife.Evaluate(1 - particle.Remaining / particle.Lifetime);
        WriteBand(_mesh, vertex, index, TrailPoints, toNode, [&](size_t i) {
            const float ago = seconds * static_cast<float>(i) / (TrailPoints - 1);
            return BandPoint{particle.Position - particle.Velocity * ago + Force * (ago * ago / 2),
                             size, color};
        });
        vertex += TrailPoints * 2;
        index += (TrailPoints - 1) * 6;
    }
    const auto bodies = static_cast<std::uint32_t>(count * 6);
    _mesh.SubMeshes = {{0, bodies}, {bodies, static_cast<std::uint32_t>(index) - bodies}};
}

void ParticleSystem::Draw() const {
    const size_t count = _particles.size();
    const bool hasTrails = TrailTime > 0;
    const size_t corners = count * (hasTrails ? 4 + TrailPoints * 2 : 4);
    _mesh.Positions.resize(corners);
    _mesh.Normals.resize(corners);
    _mesh.Tangents.resize(corners);
    _mesh.Colors.resize(corners);
    _mesh.Uv.resize(corners);
    _mesh.Indices.resize(count * (hasTrails ? 6 + (TrailPoints - 1) * 6 : 6));
    _mesh.SubMeshes.clear();
    const Matrix4x4 toNode = SceneNode().WorldToLocal();
    float largest = 0;
    for (size_t i = 0; i < count; ++i) {
        const Particle& particle = _particles[i];
        const float age = 1 - particle.Remaining / particle.Lifetime;
        const float size = SizeOf(particle);
        const Color color = ColorOverLife.Evaluate(age);
        largest = std::max(largest, size);
        for (size_t corner = 0; corner < 4; ++corner) {
            const size_t at = i * 4 + corner;
            // All four corners share the center, so the quad has no area by itself. `Uv` holds the
            // direction in which each corner has to be spread, and the tangent the size.
            _mesh.Positions[at] = toNode.MultiplyPoint3x4(particle.Position);
            _mesh.Normals[at] = toNode.MultiplyVector(particle.Velocity);
            _mesh.Tangents[at] = {size, age, 0, 0};
            _mesh.Colors[at] = color;
            _mesh.Uv[at] = {corner == 0 || corner == 3 ? -1.f : 1.f, corner < 2 ? -1.f : 1.f};
        }
        constexpr std::uint32_t Corners[] = {0, 2, 1, 0, 3, 2};
        for (size_t k = 0; k < 6; ++k) {
            _mesh.Indices[i * 6 + k] = static_cast<std::uint32_t>(i * 4) + Corners[k];
        }
    }
    if (hasTrails) DrawTrails();
    _mesh.Apply();
    // The positions are only centers, so the box grows by the largest size to make room for the
    // spread quads.
    _mesh.Bounds.extents = _mesh.Bounds.extents + Vector3::One * largest;
    _isDrawn = true;
}

}  // namespace engine
