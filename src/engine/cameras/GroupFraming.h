#pragma once

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/FieldTypes.h"

namespace engine {

/// The objects that a camera keeps in the picture: spheres around nodes, each with a weight.
class CameraTargetGroup {
public:
    struct Member {
        Ref<Node> Target;
        Vector3 Offset;  ///< from the node to the sphere's center
        float Radius = 1;
        float Weight = 1;
    };
    std::vector<Member> Members;

    bool IsEmpty() const;
    struct Ball {
        Vector3 Center;
        float Radius = 0;
    };
    /// Returns a sphere around all members.
    Ball Sphere() const;
};

/// Places its virtual camera so that it sees the whole group from a given direction.
class GroupFraming final : public CameraExtension {
public:
    Vector3 Angles;        ///< viewing direction, in degrees
    float Fill = 0.8f;     ///< share of the picture's height that the group fills
    float Damping = 0.2f;  ///< time in which the camera catches up with the group, in seconds
    OBJECT_FIELDS(GroupFraming, CameraExtension, Angles, Fill, Damping)

    CameraTargetGroup Group;
    bool IsMirrored = false;  ///< views the group from the opposite side

    void PostPipelineStage(const VirtualCamera& camera, CameraStage stage, CameraState& state,
                           float delta) override;

private:
    CameraTargetGroup::Ball _ball, _velocity;
};

}  // namespace engine
