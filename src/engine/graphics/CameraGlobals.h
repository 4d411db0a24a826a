#pragma once

#include "engine/graphics/ScenePass.h"

namespace engine {

/// From where shaders see. Those who draw without a camera fill it themselves.
struct CameraGlobals {
    Matrix4x4 View, Projection;
    Vector3 Position;
    float NearClip = 0.3f, FarClip = 1000;
    Vector2 Size, ScaledSize;    ///< pixels
    float OrthographicSize = 0;  ///< 0 for those with a perspective
};
void AddCameraGlobals(CommandList& commands, const CameraGlobals& camera);
void AddCameraGlobals(CommandList& commands, const CameraView& view);

/// Seconds.
void AddTimeGlobals(CommandList& commands, float time, float delta, float smoothDelta);

}  // namespace engine
