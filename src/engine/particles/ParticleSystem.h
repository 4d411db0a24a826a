#pragma once

#include <span>
#include <vector>

#include "engine/core/Curve.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// Where particles start and in which direction they fly, in the space of the emitter.
enum class EmitterShape {
    Cone,    ///< from a disc, forward
    Sphere,  ///< from within a sphere, away from its center
    Edge,    ///< from a line along z, upwards
};
ENUM_NAMES(EmitterShape, Cone, Sphere, Edge)

/// Emits many small particles from one place. The result depends only on the seed and on the time
/// steps. For each particle, the shader gets the center as position, the corner from (-1, -1) to
/// (1, 1) as texture coordinates, the size as tangent.x and the direction as normal.
///
/// The second material draws the trail of each particle, as a band like that of a `LineRenderer`.
class ParticleSystem final : public Renderer {
public:
    struct Shape {
        EmitterShape Kind = EmitterShape::Cone;
        Vector3 Position, Rotation;    ///< relative to the node; the rotation in degrees
        Vector3 Scale = Vector3::One;  ///< along the node's axes
        float Radius = 0.1f;
        float Angle = 25;  ///< of a cone, in degrees
        FIELDS(Shape, Kind, Position, Rotation, Scale, Radius, Angle)
    };

    float Duration = 1;  ///< seconds during which it emits
    bool Loops = true;
    bool PlaysAtOnce = true;
    int MaxParticles = 100;
    float Rate = 10;  ///< particles per second
    int Burst = 0;    ///< number of particles emitted at the start
    Shape Emitter;
    // Ranges from which each particle gets a random value.
    Vector2 Lifetime{1, 1}, Speed{1, 1}, Size{0.1f, 0.1f};
    Vector3 Force;  ///< acceleration of all particles, in world space
    Curve SizeOverLife;
    Gradient ColorOverLife;
    float TrailTime = 0;   ///< length of each trail, in seconds of flight
    float TrailWidth = 1;  ///< relative to the particle's size
    OBJECT_FIELDS(ParticleSystem, Renderer, Duration, Loops, PlaysAtOnce, MaxParticles, Rate, Burst,
                  Emitter, Lifetime, Speed, Size, Force, SizeOverLife, ColorOverLife, TrailTime,
                  TrailWidth)

    struct Particle {
        Vector3 Position, Velocity;  ///< in world space
        float Lifetime = 0;          ///< in total, in seconds
        float Remaining = 0;         ///< seconds left
        float Size = 0;
    };
    /// Returns the living particles. Callers may move them before they are drawn.
    std::span<Particle> Particles() {
        _isDrawn = false;
        return _particles;
    }

    float RateShare = 1;  ///< share of `Rate` that the device can handle

    void SetRandomSeed(std::uint32_t seed) { _seed = seed; }
    void Play();
    void Pause() { _isPaused = true; }
    /// Stops emitting. `clear` also removes the particles that are still flying.
    void Stop(bool clear = false);
    /// Emits additional particles immediately.
    void Emit(int count) {
        for (int i = 0; i < count; ++i) Launch(0);
    }
    /// Advances the system manually, from the beginning if `restart` is set. Afterwards it is
    /// paused until `Play` is called.
    void Simulate(float seconds, bool restart = false);
    bool IsPlaying() const { return _isEmitting && !_isPaused; }
    bool IsPaused() const { return _isPaused; }

    /// Advances all systems that aren't paused.
    static void UpdateAll(float seconds);

    const Mesh* ShownMesh() const override;
    void OnCreate() override;
    void DoOnEnable() override;
    void DoOnDisable() override;

private:
    void Advance(float seconds);
    void Launch(float ago);
    float Throw();
    float Between(Vector2 ends) { return ends.x + (ends.y - ends.x) * Throw(); }
    void Draw() const;
    void DrawTrails() const;
    float SizeOf(const Particle& particle) const;

    std::vector<Particle> _particles;
    std::uint32_t _seed = 1, _random = 1;
    float _time = 0, _owed = 0;
    bool _isEmitting = false, _isPaused = false;
    mutable Mesh _mesh;
    mutable bool _isDrawn = false;
};

}  // namespace engine
