/*
 * Sorts engine cameras into the renderer's types, and switches the camera on a node on or off.
 */
#include "render/pipeline/MxCamera.h"

#include "engine/core/Node.h"
#include "render/pipeline/MxMath.h"

namespace render {

MxCameraType MxCamera::GetType(const engine::Camera& camera) {
    using enum MxCameraType;
    switch (camera.Kind) {
        case engine::CameraKind::Game:
            // The layer matters only for game cameras; the other kinds map directly to one type.
            if (camera.SceneNode().Layer == 0) {
                return camera.IsOverlay ? GameSceneOverlay : GameSceneBase;
            }
            return camera.IsOverlay ? GameOffscreenOverlay : GameOffscreenBase;
        case engine::CameraKind::Preview:
            return Preview;
        case engine::CameraKind::VR:
            return VR;
        case engine::CameraKind::Reflection:
            return BakedReflection;
        // Any kind not listed above counts as a scene view.
        default:
            return SceneView;
    }
}

void MxCamera::SetCameraEnabled(bool cameraEnabled) {
    // A repeated request stops here, before the component is looked up.
    if (!MxMath::Change(_cameraEnabled, cameraEnabled)) return;
    if (auto* const camera = SceneNode().GetComponent<engine::Camera>()) {
        camera->SetEnabled(cameraEnabled);
    }
}

}  // namespace render
