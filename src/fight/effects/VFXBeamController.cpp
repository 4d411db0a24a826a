/*
 * Moves lines and particle systems along a beam and animates them by curves. `OnCreate` collects
 * the lines and those systems that the subclass accepts. A timeline calls `Simulate`, which
 * advances the particles and stores the time; the next `LateUpdate` applies that time to the look
 * of the lines and lets the subclass's `Follow` compute the path. `Follow` runs without a timeline
 * too, but the curves then have no effect on the lines. `Stop` ends the timeline's control.
 */
#include "fight/effects/VFXBeamController.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Node.h"

namespace fight {

using engine::ParticleSystem, engine::Vector3;

namespace {

// A curve without keys counts as not set and yields the neutral value `usual`.
float At(const engine::Curve& curve, float time, float usual) {
    return curve.Keys.empty() ? usual : curve.Evaluate(time);
}

}  // namespace

// Visits the emitters, then the end, then the start. Seeds depend on this order. References that
// aren't set are skipped.
template <class F>
void VFXBeamController::ForEachSystem(F&& visit) const {
    for (ParticleSystem* const system : _emitters) visit(*system);
    for (const auto* const end : {&BeamEndVFX, &BeamStartVFX}) {
        if (*end) visit(**end);
    }
}

void VFXBeamController::OnCreate() {
    _lines = SceneNode().GetComponentsInChildren<engine::LineRenderer>(true);
    // `DrawLines` overwrites the widths, so the original ones are kept, with the same indices as
    // `_lines`.
    for (const engine::LineRenderer* const line : _lines) _widths.push_back(line->Width);
    for (ParticleSystem* const system : SceneNode().GetComponentsInChildren<ParticleSystem>(true)) {
        // Start and end are left out because `ForEachSystem` visits them separately. Systems that
        // `IsEmitter` rejects are not played, stopped, seeded or simulated by this component.
        if (BeamStartVFX != system && BeamEndVFX != system && IsEmitter(*system)) {
            _emitters.push_back(system);
        }
    }
}

void VFXBeamController::ResetTimelineSimulation() {
    _inTimelineSimulation = false;
    _timelinePercentTime = 0;
}

// Gives the systems consecutive seeds, so that they differ but can be repeated: from 10 on, they
// get 10, 11, 12.
void VFXBeamController::SetRandomSeed(std::uint32_t seed) {
    ForEachSystem([&](ParticleSystem& system) { system.SetRandomSeed(seed++); });
}

void VFXBeamController::Play() {
    ForEachSystem([](ParticleSystem& system) { system.Play(); });
    for (engine::LineRenderer* const line : _lines) line->SetEnabled(true);
}

// Returns whether any system still has particles after it was stopped, so the caller can let them
// finish.
bool VFXBeamController::Stop(bool clear) {
    bool flies = false;
    ForEachSystem([&](ParticleSystem& system) {
        system.Stop(clear);
        flies |= !system.Particles().empty();
    });
    for (engine::LineRenderer* const line : _lines) line->SetEnabled(false);
    ResetTimelineSimulation();
    return flies;
}

void VFXBeamController::Simulate(float seconds, bool restart, float share) {
    ForEachSystem([&](ParticleSystem& system) { system.Simulate(seconds, restart); });
    _timelinePercentTime = share;
    _inTimelineSimulation = true;
}

void VFXBeamController::LateUpdate() {
    if (_inTimelineSimulation) UpdateLook();
    Follow();  // also updates the lines with the new look
}

void VFXBeamController::UpdateLook() {
    static const engine::PropertyId texture = engine::ToPropertyId("_MainTex_ST");
    const float time = _timelinePercentTime;
    engine::PropertySet properties;
    // Keeps only the fraction of the scroll offset, as 2.25 and 0.25 look the same on a repeating
    // texture. The first two numbers are the tiling.
    properties.SetVector(texture, {1, 1, std::fmod(At(UScrollCurve, time, 0), 1.f),
                                   std::fmod(At(VScrollCurve, time, 0), 1.f)});
    const float opacity = At(OpacityCurve, time, 1);
    for (engine::LineRenderer* const line : _lines) {
        // A single key replaces all others, so the line has the same opacity over its whole
        // length.
        line->Colors.Alphas.assign(1, {opacity, 0});
        line->SetPropertyBlock(properties);
    }
}

// Adding the time shifts the curves along the beam, and the wrap lets them start over: a share of
// 0.75 at time 0.5 reads them at 0.25.
Vector3 VFXBeamController::OffsetAt(float share) const {
    const float time = engine::Repeat(share + _timelinePercentTime, 1);
    return {At(XOffsetCurve, time, 0), At(YOffsetCurve, time, 0), At(ZOffsetCurve, time, 0)};
}

void VFXBeamController::AddOffsets(std::vector<Vector3>& points) const {
    // With fewer than two points, the share below would divide by zero or less.
    if (!_inTimelineSimulation || points.size() < 2) return;
    const size_t ends = ClampOffsetEnds ? 1 : 0;
    // With five points and clamped ends, the points 1 to 3 move, at shares of 0.25, 0.5 and 0.75.
    // The sum on the left avoids an unsigned subtraction below zero.
    for (size_t i = ends; i + ends < points.size(); ++i) {
        points[i] += OffsetAt(static_cast<float>(i) / static_cast<float>(points.size() - 1));
    }
}

void VFXBeamController::DrawLines(const std::vector<Vector3>& points, float width) {
    for (size_t i = 0; i < _lines.size(); ++i) {
        _lines[i]->Width = _widths[i] * width;
        _lines[i]->Points = points;
        _lines[i]->Apply();
    }
}

bool VFXSplineBeamController::IsEmitter(const ParticleSystem& system) const {
    return system.Name().starts_with("knot") || system.Name().starts_with("curve");
}

void VFXSplineBeamController::Follow() {
    // The code below relies on at least one knot, for the remainder in `PlaceEmitters` and for the
    // first and last knot in `MoveEnds`.
    if (!SplineContainer || SplineContainer->Spline.Knots.empty()) return;
    PlaceEmitters();
    if (!InTimelineSimulation() || !BeamEndTarget) return;
    const std::vector<engine::Spline::Knot>& knots = SplineContainer->Spline.Knots;
    _points.clear();
    if (FollowSplineCurve) {
        const float scale = At(TimeScaleCurve, TimelinePercentTime(), 1);
        const float slide = At(TimeSlideCurve, TimelinePercentTime(), 0);
        // Four knots with a quality of 3 give 12 points. At least two are needed, since `count -
        // 1` is a divisor.
        const size_t count = std::max<size_t>(knots.size() * static_cast<size_t>(LineQuality), 2);
        for (size_t i = 0; i < count; ++i) {
            const float share = static_cast<float>(i) / static_cast<float>(count - 1);
            // Runs backwards, because lines start at the beam's end. With a scale of 0.5 and a
            // slide of 1, it goes from 1 to 0.5.
            const float time = scale * (slide + 1 - share);
            Vector3 point = SplineContainer->EvaluatePosition(time);
            if (!ClampOffsetEnds || (i > 0 && i + 1 < count)) {
                const Vector3 offset = OffsetAt(share);
                point += OffsetFromCurveRotation
                             ? SplineContainer->EvaluateUp(time) * offset.y +
                                   SplineContainer->EvaluateTangent(time).Normalized() * offset.z
                             : offset;
            }
            _points.push_back(point);
        }
    } else {
        for (const engine::Spline::Knot& knot : knots) {
            _points.push_back(SplineContainer->SceneNode().TransformPoint(knot.Position));
        }
        AddOffsets(_points);
        // Reversed only after the offsets are added, so their shares count from the first knot.
        std::ranges::reverse(_points);
    }
    DrawLines(_points);
    if (ControlSplineEnds) MoveEnds();
}

void VFXSplineBeamController::PlaceEmitters() {
    const std::vector<engine::Spline::Knot>& knots = SplineContainer->Spline.Knots;
    const auto emitAt = [this](ParticleSystem& system, float share) {
        PlaceParticles(system, [&](size_t) {
            return SplineContainer->EvaluatePosition((TimeSlide + share) * TimeScale);
        });
    };
    for (size_t i = 0; i < Emitters().size(); ++i) {
        ParticleSystem& system = *Emitters()[i];
        if (system.Name().starts_with("knot")) {
            // Deals the particles out to the knots in turn: with four knots, particle 5 goes to
            // knot 1.
            PlaceParticles(system, [&](size_t index) {
                return SplineContainer->SceneNode().TransformPoint(
                    knots[index % knots.size()].Position);
            });
        } else if (FollowSplineCurve) {
            // Distribute the emitters evenly along the spline.
            emitAt(system, (static_cast<float>(i) + 0.5f) / static_cast<float>(Emitters().size()));
        }
    }
    if (FollowSplineCurve && BeamStartVFX) emitAt(*BeamStartVFX, 0);
    if (FollowSplineCurve && BeamEndVFX) emitAt(*BeamEndVFX, 1);
}

// Knots are relative to the container's node, so world positions are converted. `BeamEndTarget`
// must be set, which `Follow` has checked. Since this runs after drawing, the lines show the moved
// ends at the next call.
void VFXSplineBeamController::MoveEnds() {
    std::vector<engine::Spline::Knot>& knots = SplineContainer->Spline.Knots;
    const engine::Node& node = SplineContainer->SceneNode();
    if (BeamStartVFX) {
        knots.front().Position = node.InverseTransformPoint(BeamStartVFX->SceneNode().Position());
    }
    knots.back().Position = node.InverseTransformPoint(BeamEndTarget->Position());
}

void VFXTwoPointBeamController::OnCreate() {
    // Must come first, as it fills `Emitters()`. The rates recorded next share its indices.
    VFXBeamController::OnCreate();
    for (const ParticleSystem* const system : Emitters()) _defaultDensity.push_back(system->Rate);
}

bool VFXTwoPointBeamController::IsEmitter(const ParticleSystem& system) const {
    return system.Emitter.Kind == engine::EmitterShape::Edge;
}

void VFXTwoPointBeamController::Follow() {
    if (!BeamEndTarget) return;
    const Vector3 start =
        BeamStartVFX ? BeamStartVFX->SceneNode().Position() : SceneNode().Position();
    const Vector3 end = BeamEndTarget->Position();
    if (InTimelineSimulation()) {
        // A straight line needs only two points; more are useful only if offsets bend it.
        const auto count = static_cast<size_t>(UseOffsetCurves ? std::max(2 * LineQuality, 2) : 2);
        _points.resize(count);
        for (size_t i = 0; i < count; ++i) {
            _points[i] =
                engine::Lerp(end, start, static_cast<float>(i) / static_cast<float>(count - 1));
        }
        if (UseOffsetCurves) AddOffsets(_points);
        DrawLines(_points, At(WidthOffsetCurve, TimelinePercentTime(), 1));
    }

    const float farther = Distance(SceneNode().Position(), end) - BaseLineOffset;
    // Equals the distance divided by `BaseLineOffset`, but at least 1. With an offset of 5, a
    // distance of 15 triples the rate, and one of 3 leaves it unchanged.
    const float density = farther > 0 ? farther / BaseLineOffset + 1 : 1;
    for (size_t i = 0; i < Emitters().size(); ++i) {
        ParticleSystem& system = *Emitters()[i];
        // Starts from the recorded rate, since multiplying the current one would compound with
        // each frame.
        system.Rate = _defaultDensity[i] * density;
        const Vector3 way = end - system.SceneNode().Position();
        // An emitter at the target has no direction to look in, so it keeps its former pose.
        if (way.SqrLength() < 1e-10f) continue;
        system.SceneNode().SetRotation(engine::Quaternion::LookRotation(way));
        // Half the length is both the radius and the forward shift, which puts the centre halfway
        // to the target.
        system.Emitter.Radius = way.Length() / 2;
        system.Emitter.Position = {0, 0, way.Length() / 2};
    }
}

bool VFXChainBeamController::IsEmitter(const ParticleSystem& system) const {
    return system.Emitter.Kind != engine::EmitterShape::Edge;
}

void VFXChainBeamController::Follow() {
    _points.clear();
    for (const engine::Ref<engine::Node>& joint : BeamJoints) {
        if (joint) _points.push_back(joint->Position());
    }
    // The first and last point and the remainder below need at least one joint.
    if (_points.empty()) return;
    // The offset curves bend the beam but must not move the objects at its ends.
    const Vector3 start = _points.front(), end = _points.back();
    AddOffsets(_points);
    for (ParticleSystem* const system : Emitters()) {
        PlaceParticles(*system, [&](size_t index) { return _points[index % _points.size()]; });
    }
    // The emitters above use the order of the joints, while the lines need the end first.
    std::ranges::reverse(_points);
    if (_points.size() > 1 && BeamEndTarget) DrawLines(_points);
    // Here the joints decide where the beam ends, and the objects at its ends are moved there. The
    // other beams take their ends from these objects.
    if (BeamStartVFX) BeamStartVFX->SceneNode().SetPosition(start);
    if (BeamEndTarget) BeamEndTarget->SetPosition(end);
}

}  // namespace fight
