#pragma once

#include <optional>

#include "engine/graphics/Camera.h"

namespace render {

enum class MxCameraType {
    GameSceneBase,
    GameSceneOverlay,
    GameOffscreenBase,
    GameOffscreenOverlay,
    SceneView,
    Preview,
    VR,
    BakedReflection,
    Count,
};

/// Marks a camera that is disabled while scenes load and while results are shown.
class MxCamera final : public engine::MxGraphicsComponent<MxCamera> {
public:
    OBJECT_FIELDS(MxCamera, Component)

    /// A game camera belongs to the scene if its node is on the default layer.
    static MxCameraType GetType(const engine::Camera& camera);

    void SetCameraEnabled(bool cameraEnabled);

private:
    std::optional<bool> _cameraEnabled;  // as last requested
};

}  // namespace render
