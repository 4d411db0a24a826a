#pragma once

#include <vector>

#include "engine/core/Node.h"

namespace engine {

/// The view of a virtual camera.
struct CameraState {
    float FieldOfView = 40;  ///< vertical, in degrees
    Vector3 RawPosition;
    Quaternion RawOrientation;
    Vector3 PositionCorrection;  ///< moves the camera without turning it

    Vector3 Position() const { return RawPosition + PositionCorrection; }
    static CameraState Blend(const CameraState& from, const CameraState& to, float share);
};

/// The stages in which a `CameraState` is computed: the camera's position, its direction, and two
/// stages for adjustments.
enum class CameraStage { Body, Aim, Noise, Finalize };

class VirtualCamera;

/// Modifies the view of the virtual camera on the same node. Called after each stage.
class CameraExtension : public Component {
public:
    OBJECT_FIELDS(CameraExtension, Component)

    /// `delta` is negative if the camera has to jump to its place instead of moving there.
    virtual void PostPipelineStage(const VirtualCamera& camera, CameraStage stage,
                                   CameraState& state, float delta) = 0;
};

/// A viewpoint for a scene. `CameraBrain` shows the running virtual camera with the highest
/// priority. Without extensions, a virtual camera stands where its node is.
class VirtualCamera final : public Component {
public:
    /// Returns the running virtual cameras, in the order in which they were enabled.
    static const std::vector<VirtualCamera*>& All();

    int Priority = 10;
    float FieldOfView = 40;
    /// Duration in seconds of the blend to this camera, and of the blend back to one of lower
    /// priority.
    float BlendTime = 0;
    /// The target to look at. If it is null, the camera looks along its node's forward axis.
    Ref<Node> LookAt;
    OBJECT_FIELDS(VirtualCamera, Component, Priority, FieldOfView, BlendTime, LookAt)

    const CameraState& State() const { return _state; }
    /// Call this once per frame.
    void UpdateState(float delta);
    /// Makes the camera jump to its new place in the next update, instead of moving there.
    void InvalidatePreviousState() { _isPlaced = false; }

    void OnEnable() override;
    void OnDisable() override;

private:
    CameraState _state;
    bool _isPlaced = false;
};

}  // namespace engine
