#pragma once

#include "engine/cameras/VirtualCamera.h"

namespace engine {

/// Lets the camera on its node show what the foremost virtual camera sees, and blends from one to
/// the next. It runs in the frame's entry for virtual cameras.
class CameraBrain final : public Component {
public:
    OBJECT_FIELDS(CameraBrain, Component)

    /// Of all scenes.
    static void UpdateAll();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(VirtualCamera& camera, float delta);

    Ref<VirtualCamera> _live;
    int _livePriority = 0;
    float _liveBlendTime = 0;
    CameraState _shown, _from;
    float _blendTime = 0, _blendDuration = 0;
};

}  // namespace engine
