#pragma once

#include "engine/cameras/VirtualCamera.h"

namespace engine {

/// Lets the camera on its node show what the foremost virtual camera sees, and blends from one to
/// the next. It runs in the frame's entry for virtual cameras.
class CameraBrain final : public Component {
public:
    OBJECT_FIELDS(CameraBrain, Component)

    /// Updates the brains of all scenes.
    static void UpdateAll();

    /// Shows these two, `share` of the second one, for as long as its owner says so in each frame.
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
