#pragma once

#include "engine/core/Node.h"
#include "engine/core/Spline.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "fight/effects/VFXSampler.h"

namespace fight {

/// A beam: the lines and particles below its node follow a way from a start to an end. While a
/// timeline keeps its time, curves over that time bend it and let it come and go. Each kind has its
/// own way.
class VFXBeamController : public engine::Component, public IVFXSampler {
public:
    engine::Ref<engine::ParticleSystem> BeamStartVFX, BeamEndVFX;
    engine::Ref<engine::Node> BeamEndTarget;
    // Over the timeline's time.
    engine::Curve OpacityCurve, UScrollCurve, VScrollCurve;
    // Over the beam's length, and moving along it.
    engine::Curve XOffsetCurve, YOffsetCurve, ZOffsetCurve;
    bool ClampOffsetEnds = true;  ///< the ends stay where they are
    /// Particles follow the beam until so much of their life is left.
    float ParticleLifeTimeCutoffPercent = 0.7f;
    OBJECT_FIELDS(VFXBeamController, Component, BeamStartVFX, BeamEndVFX, BeamEndTarget,
                  OpacityCurve, UScrollCurve, VScrollCurve, XOffsetCurve, YOffsetCurve,
                  ZOffsetCurve, ClampOffsetEnds, ParticleLifeTimeCutoffPercent)

    void ResetTimelineSimulation();

    bool IsLooping() const override { return true; }
    void SetRandomSeed(std::uint32_t seed) override;
    void Play() override;
    bool Stop(bool clear) override;
    void Simulate(float seconds, bool restart, float share) override;

    void OnCreate() override;
    void LateUpdate() override;

protected:
    /// Which of the systems below it, other than those of start and end, the kind places itself.
    virtual bool IsEmitter(const engine::ParticleSystem& system) const = 0;
    /// Puts lines and particles in their places.
    virtual void Follow() = 0;

    bool InTimelineSimulation() const { return _inTimelineSimulation; }
    float TimelinePercentTime() const { return _timelinePercentTime; }
    const std::vector<engine::LineRenderer*>& Lines() const { return _lines; }
    const std::vector<engine::ParticleSystem*>& Emitters() const { return _emitters; }
    /// Adds to points that the curves move, as long as a timeline keeps the time.
    void AddOffsets(std::vector<engine::Vector3>& points) const;
    engine::Vector3 OffsetAt(float share) const;
    /// Draws all lines through these points.
    void DrawLines(const std::vector<engine::Vector3>& points, float width = 1);
    /// Calls `place` with the number of each particle that still follows the beam.
    template <class F>
    void PlaceParticles(engine::ParticleSystem& system, F&& place) const {
        size_t index = 0;
        for (engine::ParticleSystem::Particle& particle : system.Particles()) {
            if (particle.Remaining > ParticleLifeTimeCutoffPercent * particle.Lifetime) {
                particle.Position = place(index);
            }
            ++index;
        }
    }

private:
    template <class F>
    void ForEachSystem(F&& visit) const;
    void UpdateLook();

    std::vector<engine::LineRenderer*> _lines;  // they live as long as its node
    std::vector<float> _widths;                 // of the lines
    std::vector<engine::ParticleSystem*> _emitters;
    float _timelinePercentTime = 0;
    bool _inTimelineSimulation = false;
};

/// Along a spline, or straight from knot to knot. Systems whose names begin with "knot" emit at the
/// knots, those with "curve" along the way.
class VFXSplineBeamController final : public VFXBeamController {
public:
    engine::Ref<engine::SplineContainer> SplineContainer;
    bool FollowSplineCurve = true;
    bool ControlSplineEnds = false;  ///< the spline's ends follow start and end
    int LineQuality = 1;             ///< points for each knot
    // Which part of the spline the beam covers.
    float TimeScale = 1, TimeSlide = 0;
    engine::Curve TimeScaleCurve, TimeSlideCurve;  ///< the same while a timeline keeps the time
    bool OffsetFromCurveRotation = false;          ///< offsets are seen from the curve
    OBJECT_FIELDS(VFXSplineBeamController, VFXBeamController, SplineContainer, FollowSplineCurve,
                  ControlSplineEnds, LineQuality, TimeScale, TimeSlide, TimeScaleCurve,
                  TimeSlideCurve, OffsetFromCurveRotation)

protected:
    bool IsEmitter(const engine::ParticleSystem& system) const override;
    void Follow() override;

private:
    void PlaceEmitters();
    void MoveEnds();

    std::vector<engine::Vector3> _points;
};

/// Straight from its start to its end. Emitters with the shape of an edge are stretched between
/// them and emit more, the farther these are apart.
class VFXTwoPointBeamController final : public VFXBeamController {
public:
    bool UseOffsetCurves = false;
    int LineQuality = 2;             ///< points for each end, with offset curves
    engine::Curve WidthOffsetCurve;  ///< a factor over the timeline's time
    float BaseLineOffset = 5;        ///< the distance for which the emitters' rate is meant
    OBJECT_FIELDS(VFXTwoPointBeamController, VFXBeamController, UseOffsetCurves, LineQuality,
                  WidthOffsetCurve, BaseLineOffset)

    void OnCreate() override;

protected:
    bool IsEmitter(const engine::ParticleSystem& system) const override;
    void Follow() override;

private:
    std::vector<engine::Vector3> _points;
    std::vector<float> _defaultDensity;  // of the emitters
};

/// Through a list of nodes.
class VFXChainBeamController final : public VFXBeamController {
public:
    std::vector<engine::Ref<engine::Node>> BeamJoints;
    OBJECT_FIELDS(VFXChainBeamController, VFXBeamController, BeamJoints)

protected:
    bool IsEmitter(const engine::ParticleSystem& system) const override;
    void Follow() override;

private:
    std::vector<engine::Vector3> _points;
};

}  // namespace fight
