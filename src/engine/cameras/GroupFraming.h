#pragma once

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/FieldTypes.h"

namespace engine {

/// What a camera has to keep in its picture: balls around nodes, of which each counts by its
/// weight.
class CameraTargetGroup {
public:
    struct Member {
        Ref<Node> Target;
        Vector3 Offset;  ///< from the node to the ball's middle
        float Radius = 1;
        float Weight = 1;
    };
    std::vector<Member> Members;

    bool IsEmpty() const;
    struct Ball {
        Vector3 Center;
        float Radius = 0;
    };
    /// Around all members.
    Ball Sphere() const;
};

/// Places its camera so that it sees the whole group from one side.
class GroupFraming final : public CameraExtension {
public:
    Vector3 Angles;        ///< of the look, in degrees
    float Fill = 0.8f;     ///< how much of the picture's height the group takes
    float Damping = 0.2f;  ///< seconds in which it follows
    OBJECT_FIELDS(GroupFraming, CameraExtension, Angles, Fill, Damping)

    CameraTargetGroup Group;
    bool IsMirrored = false;  ///< looks from the other side

    void PostPipelineStage(const VirtualCamera& camera, CameraStage stage, CameraState& state,
                           float delta) override;

private:
    CameraTargetGroup::Ball _ball, _velocity;
};

}  // namespace engine
