/*
 * Once per frame, updates the running virtual cameras, picks the foremost one and lets each
 * enabled brain move its node there. When the choice changes, a brain blends from the view it
 * showed last, even in the middle of another blend. An override replaces the result while the
 * blend's clock runs on underneath.
 */
#include "engine/cameras/CameraBrain.h"

#include "engine/core/Ease.h"
#include "engine/core/World.h"
#include "engine/graphics/Camera.h"

namespace engine {
namespace {

std::vector<CameraBrain*>& Running() {
    static std::vector<CameraBrain*> brains;
    return brains;
}

}  // namespace

void CameraBrain::OnEnable() { Running().push_back(this); }
void CameraBrain::OnDisable() { std::erase(Running(), this); }

void CameraBrain::UpdateAll() {
    if (Running().empty()) return;
    const float delta = Time().delta;
    VirtualCamera* foremost = nullptr;
    for (VirtualCamera* const camera : VirtualCamera::All()) {
        // Cameras of lower priority are updated too, so that they are in place when their turn
        // comes.
        camera->UpdateState(delta);
        // Among equal priorities, the camera enabled last wins.
        if (!foremost || camera->Priority >= foremost->Priority) foremost = camera;
    }
    if (!foremost) return;
    for (CameraBrain* const brain : Running()) brain->Show(*foremost, delta);
}

void CameraBrain::SetCameraOverride(const void* owner, VirtualCamera& from, VirtualCamera& to,
                                    float share) {
    _override = {owner, from, to, share};
}

void CameraBrain::ReleaseCameraOverride(const void* owner) {
    if (_override.Owner == owner) _override = {};
}

void CameraBrain::Show(VirtualCamera& camera, float delta) {
    if (_live != &camera) {
        // A live camera that has been destroyed also reads as null, but is lost. Its successor
        // still blends in, while the very first camera appears at once.
        const bool isFirst = _live == nullptr && !_live.IsLost();
        _from = _shown;
        _blendTime = 0;
        // The camera of higher priority sets the duration both ways. If one with 0.4 s takes over
        // from one with 5 s, the way back takes 0.4 s too. The copies in `_livePriority` and
        // `_liveBlendTime` outlast the camera.
        _blendDuration = isFirst                            ? 0
                         : camera.Priority >= _livePriority ? camera.BlendTime
                                                            : _liveBlendTime;
        _live = camera;
        _livePriority = camera.Priority;
        _liveBlendTime = camera.BlendTime;
    }
    _shown = camera.State();
    if (_blendTime < _blendDuration) {
        _blendTime += delta;
        const float share = Clamp01(_blendTime / _blendDuration);
        _shown = CameraState::Blend(_from, _shown, Evaluate(Ease::InOutSine, share));
    }
    // If either camera is gone, the normal view returns.
    if (_override.From && _override.To) {
        _shown =
            CameraState::Blend(_override.From->State(), _override.To->State(), _override.Share);
    }
    SceneNode().SetPosition(_shown.Position());
    SceneNode().SetRotation(_shown.RawOrientation);
    if (auto* const lens = SceneNode().GetComponent<Camera>()) {
        lens->FieldOfView = _shown.FieldOfView;
    }
}

}  // namespace engine
