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

/// Stands beside each camera that rests while scenes load and results are shown.
class MxCamera final : public engine::MxGraphicsComponent<MxCamera> {
public:
    OBJECT_FIELDS(MxCamera, Component)

    /// A game's camera belongs to the scene when its node is on the default layer.
    static MxCameraType GetType(const engine::Camera& camera);

    void SetCameraEnabled(bool cameraEnabled);

private:
    std::optional<bool> _cameraEnabled;  // as last asked for
};

}  // namespace render
