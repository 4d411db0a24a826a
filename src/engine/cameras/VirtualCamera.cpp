/*
 * Computes a virtual camera's view afresh from its node in each update, then passes it through the
 * stages, where the extensions on the node change it in component order. Nothing carries over in
 * the state itself, so extensions that move smoothly keep their own memory.
 */
#include "engine/cameras/VirtualCamera.h"

namespace engine {
namespace {

std::vector<VirtualCamera*>& Running() {
    static std::vector<VirtualCamera*> cameras;
    return cameras;
}

}  // namespace

CameraState CameraState::Blend(const CameraState& from, const CameraState& to, float share) {
    return {.FieldOfView = Lerp(from.FieldOfView, to.FieldOfView, share),
            .RawPosition = Lerp(from.RawPosition, to.RawPosition, share),
            .RawOrientation = Slerp(from.RawOrientation, to.RawOrientation, share),
            .PositionCorrection = Lerp(from.PositionCorrection, to.PositionCorrection, share)};
}

const std::vector<VirtualCamera*>& VirtualCamera::All() { return Running(); }

void VirtualCamera::OnEnable() {
    _isPlaced = false;
    Running().push_back(this);
}

void VirtualCamera::OnDisable() { std::erase(Running(), this); }

void VirtualCamera::UpdateState(float delta) {
    // The first update after enabling or invalidating tells the extensions to jump, then clears
    // that request.
    if (!std::exchange(_isPlaced, true)) delta = -1;
    _state = {.FieldOfView = FieldOfView,
              .RawPosition = SceneNode().Position(),
              .RawOrientation = SceneNode().Rotation()};
    for (const auto stage :
         {CameraStage::Body, CameraStage::Aim, CameraStage::Noise, CameraStage::Finalize}) {
        // Runs after the `Body` extensions, whose position it needs, and before the `Aim`
        // extensions, which can still adjust the direction. It replaces any direction set in
        // `Body`.
        if (stage == CameraStage::Aim && LookAt) {
            _state.RawOrientation =
                Quaternion::LookRotation(LookAt->Position() - _state.RawPosition);
        }
        for (const auto& component : SceneNode().Components()) {
            auto* const extension = dynamic_cast<CameraExtension*>(component.get());
            if (!extension || !extension->IsRunning()) continue;
            extension->PostPipelineStage(*this, stage, _state, delta);
        }
    }
}

}  // namespace engine
