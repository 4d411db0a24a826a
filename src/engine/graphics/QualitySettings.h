#pragma once

#include "engine/math/Math.h"

namespace engine {

/// Determines how much work the graphics device gets. There is one record, which is set by code
/// that knows the device and read by the renderer in each frame. Main thread only.
struct QualitySettings {
    static QualitySettings& Current();

    /// Shader passes for higher levels of detail aren't drawn.
    int MaximumShaderLod = 1000;
    /// Samples per pixel for cameras that draw on the screen. The device may support fewer.
    int Samples = 2;
    /// Whether what they draw may be brighter than white, which is used for glow.
    bool Hdr = true;
    /// The resolution at which cameras draw, relative to that of the screen.
    float RenderScale = 1;
    /// An additional scale for width and height, to be reduced if the device can't keep up. The
    /// cameras' textures are created again for each size.
    Vector2 DynamicScale{1, 1};
    /// In meters from the camera.
    float ShadowDistance = 50;
    /// The number of frames that may wait for the device.
    int QueuedFrames = 2;
    /// The number of largest mip levels to leave out. Applies to textures that are first drawn
    /// after the change.
    int MipLimit = 0;
    /// Whether frames wait for the display's refresh.
    bool VerticalSync = true;
};

}  // namespace engine
