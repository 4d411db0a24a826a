#include "fight/effects/SplineConstraint.h"

#include "engine/core/Node.h"

namespace fight {
namespace {

using engine::Node;

void Collect(Node& node, std::vector<Node*>& all) {
    all.push_back(&node);
    for (const auto& child : node.Children()) Collect(*child, all);
}

}  // namespace

void SplineConstraint::CalculateJointSplineWeightsByTime() {
    _joints.clear();
    if (!StartJoint || !EndJoint) return;
    const engine::Vector3 start = StartJoint->Position();
    const float length = Distance(start, EndJoint->Position());
    if (length <= 0) return;
    std::vector<Node*> nodes;
    Collect(*StartJoint, nodes);
    for (Node* const node : nodes) {
        _joints.push_back({node, node->LocalPosition(), node->LocalRotation(),
                           Distance(start, node->Position()) / length});
    }
}

void SplineConstraint::ResetToBindPose() {
    for (const JointKnotNode& joint : _joints) {
        if (!joint.Joint) continue;
        joint.Joint->SetLocalPosition(joint.BindPosition);
        joint.Joint->SetLocalRotation(joint.BindRotation);
    }
}

void SplineConstraint::UnBindConstraint() {
    ResetToBindPose();
    _joints.clear();
}

void SplineConstraint::LateUpdate() {
    if (!AllowSimulate) Evaluate(0, 1);
}

void SplineConstraint::Evaluate(float share, float inputWeight) {
    if (!SplineContainer || SplineContainer->Spline.Knots.empty()) return;
    const auto at = [share](const engine::Curve& curve, float usual) {
        return curve.Keys.empty() ? usual : curve.Evaluate(share);
    };
    const float weight = AllowSimulate ? at(WeightCurve, 1) * inputWeight : Weight;
    const float scale = AllowSimulate ? at(TimeScaleCurve, 1) : TimeScale;
    const float slide = AllowSimulate ? at(TimeSlideCurve, 0) : TimeSlide;
    for (const JointKnotNode& joint : _joints) {
        if (!joint.Joint) continue;
        const float time = (joint.SplineTime + slide) * scale;
        joint.Joint->SetPosition(
            engine::Lerp(joint.Joint->Position(), SplineContainer->EvaluatePosition(time), weight));
        if (TrackRotation && &joint != &_joints.front()) {
            joint.Joint->SetLocalRotation(Slerp(joint.Joint->LocalRotation(),
                                                EvaluateRotation(time),
                                                engine::Clamp01(joint.SplineTime * weight)));
        }
    }
}

engine::Quaternion SplineConstraint::EvaluateRotation(float time) const {
    const engine::Vector3 forward = SplineContainer->EvaluateTangent(time);
    if (forward.Length() <= 0.00001f) return {};
    return engine::Quaternion::LookRotation(forward, SplineContainer->EvaluateUp(time));
}

float BlendInfo::Evaluate(float time) const {
    if (time < BlendInTime) return engine::Evaluate(BlendInEase, time / BlendInTime);
    if (time <= BlendOutTime) return 1;
    return 1 - engine::Evaluate(BlendOutEase, (time - BlendOutTime) / (1 - BlendOutTime));
}

}  // namespace fight
