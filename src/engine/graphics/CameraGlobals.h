#pragma once

#include "engine/graphics/ScenePass.h"

namespace engine {

/// The view that shaders get as global values. Code that draws without a camera fills this in
/// itself.
struct CameraGlobals {
    Matrix4x4 View, Projection;
    Vector3 Position;
    float NearClip = 0.3f, FarClip = 1000;
    Vector2 Size, ScaledSize;    ///< in pixels
    float OrthographicSize = 0;  ///< 0 for perspective views
};
void AddCameraGlobals(CommandList& commands, const CameraGlobals& camera);
void AddCameraGlobals(CommandList& commands, const CameraView& view);

/// All times are in seconds.
void AddTimeGlobals(CommandList& commands, float time, float delta, float smoothDelta);

}  // namespace engine
