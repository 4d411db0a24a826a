#pragma once

#include "engine/core/Node.h"
#include "engine/core/Spline.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "fight/effects/VFXSampler.h"

namespace fight {

/// A beam: places the lines and particle systems below its node along a path from a start to an
/// end. While a timeline controls the beam, curves over the timeline's time bend it and fade it in
/// and out. Subclasses define the path.
class VFXBeamController : public engine::Component, public IVFXSampler {
public:
    engine::Ref<engine::ParticleSystem> BeamStartVFX, BeamEndVFX;
    engine::Ref<engine::Node> BeamEndTarget;
    // Over the timeline's normalized time.
    engine::Curve OpacityCurve, UScrollCurve, VScrollCurve;
    // Offsets over the beam's length, which move along it with time.
    engine::Curve XOffsetCurve, YOffsetCurve, ZOffsetCurve;
    bool ClampOffsetEnds = true;  ///< keeps the ends in place
    /// Particles follow the beam until only this share of their lifetime remains.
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
    /// Returns whether the subclass positions this particle system. Isn't called for those at the
    /// start and the end.
    virtual bool IsEmitter(const engine::ParticleSystem& system) const = 0;
    /// Updates the positions of lines and particles.
    virtual void Follow() = 0;

    bool InTimelineSimulation() const { return _inTimelineSimulation; }
    float TimelinePercentTime() const { return _timelinePercentTime; }
    const std::vector<engine::LineRenderer*>& Lines() const { return _lines; }
    const std::vector<engine::ParticleSystem*>& Emitters() const { return _emitters; }
    /// Applies the offset curves to the points while a timeline controls the beam.
    void AddOffsets(std::vector<engine::Vector3>& points) const;
    engine::Vector3 OffsetAt(float share) const;
    /// Draws all lines through these points. They start at the end of the beam, so that textures
    /// flow towards it.
    void DrawLines(const std::vector<engine::Vector3>& points, float width = 1);
    /// Moves each particle that still follows the beam to the position that `place` returns for its
    /// index.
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

    std::vector<engine::LineRenderer*> _lines;  // valid as long as the component's node exists
    std::vector<float> _widths;                 // original widths of the lines
    std::vector<engine::ParticleSystem*> _emitters;
    float _timelinePercentTime = 0;
    bool _inTimelineSimulation = false;
};

/// A beam along a spline, or in straight lines from knot to knot. Particle systems whose names
/// begin with "knot" emit at the knots, those with "curve" along the spline.
class VFXSplineBeamController final : public VFXBeamController {
public:
    engine::Ref<engine::SplineContainer> SplineContainer;
    bool FollowSplineCurve = true;
    bool ControlSplineEnds = false;  ///< moves the spline's ends to the start and end of the beam
    int LineQuality = 1;             ///< number of points for each knot
    // The section of the spline that the beam covers.
    float TimeScale = 1, TimeSlide = 0;
    /// These replace `TimeScale` and `TimeSlide` while a timeline controls the beam.
    engine::Curve TimeScaleCurve, TimeSlideCurve;
    /// Whether offsets are relative to the direction of the spline.
    bool OffsetFromCurveRotation = false;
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

/// A straight beam. Particle systems with an edge as emitter are stretched between its start and
/// end, and emit more if these are further apart.
class VFXTwoPointBeamController final : public VFXBeamController {
public:
    bool UseOffsetCurves = false;
    int LineQuality = 2;             ///< half the number of points if there are offset curves
    engine::Curve WidthOffsetCurve;  ///< factor for the width over the timeline's time
    float BaseLineOffset = 5;        ///< distance at which the emitters have their original rate
    OBJECT_FIELDS(VFXTwoPointBeamController, VFXBeamController, UseOffsetCurves, LineQuality,
                  WidthOffsetCurve, BaseLineOffset)

    void OnCreate() override;

protected:
    bool IsEmitter(const engine::ParticleSystem& system) const override;
    void Follow() override;

private:
    std::vector<engine::Vector3> _points;
    std::vector<float> _defaultDensity;  // original rates of the emitters
};

/// A beam through a list of nodes.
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
