#pragma once

#include <vector>

#include "engine/core/Node.h"

namespace engine {

/// What a virtual camera wants to see.
struct CameraState {
    float FieldOfView = 40;  ///< from bottom to top, in degrees
    Vector3 RawPosition;
    Quaternion RawOrientation;
    Vector3 PositionCorrection;  ///< moves the camera and turns nothing

    Vector3 Position() const { return RawPosition + PositionCorrection; }
    static CameraState Blend(const CameraState& from, const CameraState& to, float share);
};

/// The steps in which that is found: where the camera stands, where it looks, and what is done to
/// that afterwards.
enum class CameraStage { Body, Aim, Noise, Finalize };

class VirtualCamera;

/// Changes what the virtual camera on the same node sees. It is called after each stage.
class CameraExtension : public Component {
public:
    OBJECT_FIELDS(CameraExtension, Component)

    /// `delta` is below 0 when the camera has to be in its place at once.
    virtual void PostPipelineStage(const VirtualCamera& camera, CameraStage stage,
                                   CameraState& state, float delta) = 0;
};

/// A place from which a scene may be seen. The `CameraBrain` shows the running one of the highest
/// priority. By itself it stands where its node is.
class VirtualCamera final : public Component {
public:
    /// The virtual cameras that are running, in the order in which they were enabled.
    static const std::vector<VirtualCamera*>& All();

    int Priority = 10;
    float FieldOfView = 40;
    /// Seconds that the picture takes to come here and to go back to one of lower priority.
    float BlendTime = 0;
    Ref<Node> LookAt;  ///< none: along its node's forward axis
    OBJECT_FIELDS(VirtualCamera, Component, Priority, FieldOfView, BlendTime, LookAt)

    const CameraState& State() const { return _state; }
    /// Once a frame.
    void UpdateState(float delta);
    /// The next update is the first one of a new place, to which nothing leads.
    void InvalidatePreviousState() { _isPlaced = false; }

    void OnEnable() override;
    void OnDisable() override;

private:
    CameraState _state;
    bool _isPlaced = false;
};

}  // namespace engine
