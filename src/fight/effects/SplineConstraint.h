#pragma once

#include "engine/core/Curve.h"
#include "engine/core/Ease.h"
#include "engine/core/Node.h"
#include "engine/core/Spline.h"

namespace fight {

/// Bends a chain of nodes, such as a tail or a whip, along a spline: by itself in each frame, or
/// only when somebody evaluates it.
class SplineConstraint final : public engine::Component {
public:
    engine::Ref<engine::SplineContainer> SplineContainer;
    engine::Ref<engine::Node> StartJoint, EndJoint;
    float Weight = 1;
    float TimeScale = 1, TimeSlide = 0;
    bool TrackRotation = false;
    /// Only `Evaluate` moves it, and these curves over the clip's time take the place of the
    /// numbers above.
    bool AllowSimulate = false;
    engine::Curve WeightCurve, TimeScaleCurve, TimeSlideCurve;
    OBJECT_FIELDS(SplineConstraint, Component, SplineContainer, StartJoint, EndJoint, Weight,
                  TimeScale, TimeSlide, TrackRotation, AllowSimulate, WeightCurve, TimeScaleCurve,
                  TimeSlideCurve)

    /// Binds the nodes from the start on, as they stand now, to their places along the spline.
    void CalculateJointSplineWeightsByTime();
    void ResetToBindPose();
    void UnBindConstraint();
    /// `share` of the clip's time, 0 to 1.
    void Evaluate(float share, float inputWeight);

    void OnCreate() override { CalculateJointSplineWeightsByTime(); }
    void LateUpdate() override;

private:
    struct JointKnotNode {
        engine::Ref<engine::Node> Joint;
        engine::Vector3 BindPosition;
        engine::Quaternion BindRotation;
        float SplineTime;  // 0 at the start joint, 1 at the end joint
    };
    engine::Quaternion EvaluateRotation(float time) const;

    std::vector<JointKnotNode> _joints;
};

/// How much of something shows that comes and goes in the course of a time from 0 to 1.
struct BlendInfo {
    float BlendInTime = 0, BlendOutTime = 1;
    engine::Ease BlendInEase = engine::Ease::InCubic, BlendOutEase = engine::Ease::OutCubic;
    FIELDS(BlendInfo, BlendInTime, BlendOutTime, BlendInEase, BlendOutEase)

    float Evaluate(float time) const;
};

}  // namespace fight
