#pragma once

#include "engine/core/Curve.h"
#include "engine/core/Ease.h"
#include "engine/core/Node.h"
#include "engine/core/Spline.h"

namespace fight {

/// Bends a chain of nodes, such as a tail or a whip, along a spline: either in each frame or only
/// when `Evaluate` is called.
class SplineConstraint final : public engine::Component {
public:
    engine::Ref<engine::SplineContainer> SplineContainer;
    engine::Ref<engine::Node> StartJoint, EndJoint;
    float Weight = 1;
    float TimeScale = 1, TimeSlide = 0;
    bool TrackRotation = false;
    /// Only `Evaluate` moves the chain, and the curves replace the values above. They run over the
    /// clip's normalized time.
    bool AllowSimulate = false;
    engine::Curve WeightCurve, TimeScaleCurve, TimeSlideCurve;
    OBJECT_FIELDS(SplineConstraint, Component, SplineContainer, StartJoint, EndJoint, Weight,
                  TimeScale, TimeSlide, TrackRotation, AllowSimulate, WeightCurve, TimeScaleCurve,
                  TimeSlideCurve)

    /// Records the current pose of `StartJoint` and all nodes below it, and assigns them positions
    /// on the spline according to their distance from `StartJoint`.
    void CalculateJointSplineWeightsByTime();
    void ResetToBindPose();
    void UnBindConstraint();
    /// `share` is the normalized time of the clip.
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

/// Fades something in and out over a normalized time.
struct BlendInfo {
    float BlendInTime = 0, BlendOutTime = 1;
    engine::Ease BlendInEase = engine::Ease::InCubic, BlendOutEase = engine::Ease::OutCubic;
    FIELDS(BlendInfo, BlendInTime, BlendOutTime, BlendInEase, BlendOutEase)

    float Evaluate(float time) const;
};

}  // namespace fight
