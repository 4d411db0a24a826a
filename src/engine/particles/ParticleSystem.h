#pragma once

#include <span>
#include <vector>

#include "engine/core/Curve.h"
#include "engine/graphics/Renderer.h"

namespace engine {

/// Where particles begin, and in which direction they fly, in the space of the shape.
enum class EmitterShape {
    Cone,    ///< out of a disc, forward
    Sphere,  ///< out of a ball, away from its middle
    Edge,    ///< out of a line along z, upwards
};
ENUM_NAMES(EmitterShape, Cone, Sphere, Edge)

/// Many small things that fly out of one place. Everything about them comes from the seed and the
/// steps in which time has passed. Its shader gets each particle's middle as position, the corner
/// from (−1, −1) to (1, 1) as texture coordinates, its size as tangent.x and its direction as
/// normal.
///
/// The second material draws what each one leaves behind: a band as a `LineRenderer` has it.
class ParticleSystem final : public Renderer {
public:
    struct Shape {
        EmitterShape Kind = EmitterShape::Cone;
        Vector3 Position, Rotation;    ///< seen from the node; degrees
        Vector3 Scale = Vector3::One;  ///< along the node's axes
        float Radius = 0.1f;
        float Angle = 25;  ///< of a cone
        FIELDS(Shape, Kind, Position, Rotation, Scale, Radius, Angle)
    };

    float Duration = 1;  ///< for which it emits
    bool Loops = true;
    bool PlaysAtOnce = true;
    int MaxParticles = 100;
    float Rate = 10;  ///< particles a second
    int Burst = 0;    ///< as many at its begin
    Shape Emitter;
    // From, to: each particle gets something between.
    Vector2 Lifetime{1, 1}, Speed{1, 1}, Size{0.1f, 0.1f};
    Vector3 Force;  ///< in the world, on all of them
    Curve SizeOverLife;
    Gradient ColorOverLife;
    float TrailTime = 0;   ///< seconds of its way that each one drags behind it
    float TrailWidth = 1;  ///< as a share of its size
    OBJECT_FIELDS(ParticleSystem, Renderer, Duration, Loops, PlaysAtOnce, MaxParticles, Rate, Burst,
                  Emitter, Lifetime, Speed, Size, Force, SizeOverLife, ColorOverLife, TrailTime,
                  TrailWidth)

    struct Particle {
        Vector3 Position, Velocity;  ///< in the world
        float Lifetime = 0;          ///< in all
        float Remaining = 0;         ///< of that
        float Size = 0;
    };
    /// Those that live now. They may be moved; they are drawn where they are at last.
    std::span<Particle> Particles() {
        _isDrawn = false;
        return _particles;
    }

    float RateShare = 1;  ///< of `Rate`, as the device bears it

    void SetRandomSeed(std::uint32_t seed) { _seed = seed; }
    void Play();
    void Pause() { _isPaused = true; }
    /// Emits no more; `clear` takes those away that still fly.
    void Stop(bool clear = false);
    /// Makes so many more particles at once.
    void Emit(int count) {
        for (int i = 0; i < count; ++i) Launch(0);
    }
    /// Lets time pass by hand, from its begin if it is to `restart`. After this it stands still
    /// until it is played.
    void Simulate(float seconds, bool restart = false);
    bool IsPlaying() const { return _isEmitting && !_isPaused; }
    bool IsPaused() const { return _isPaused; }

    /// Lets all that play go on.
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
