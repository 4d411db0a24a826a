#pragma once

#include "engine/cameras/VirtualCamera.h"

namespace engine {

/// Makes the camera on its node show the view of the virtual camera with the highest priority, and
/// blends when another one takes over. Updated in the frame's `VirtualCameras` entry.
class CameraBrain final : public Component {
public:
    OBJECT_FIELDS(CameraBrain, Component)

    /// Updates the camera brains of all scenes.
    static void UpdateAll();

    /// Shows a blend of these two cameras until `owner` releases the override. `share` is the
    /// weight of `to`.
    void SetCameraOverride(const void* owner, VirtualCamera& from, VirtualCamera& to, float share);
    void ReleaseCameraOverride(const void* owner);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(VirtualCamera& camera, float delta);

    struct Override {
        const void* Owner = nullptr;
        Ref<VirtualCamera> From, To;
        float Share = 0;
    } _override;
    Ref<VirtualCamera> _live;
    int _livePriority = 0;
    float _liveBlendTime = 0;
    CameraState _shown, _from;
    float _blendTime = 0, _blendDuration = 0;
};

}  // namespace engine
