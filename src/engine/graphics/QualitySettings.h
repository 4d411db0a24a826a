#pragma once

#include "engine/math/Math.h"

namespace engine {

/// How much the graphics device is asked to do. One record, which whoever knows the device sets;
/// the renderer reads it in each frame. Main thread.
struct QualitySettings {
    static QualitySettings& Current();

    /// Passes of shaders that ask for more aren't drawn.
    int MaximumShaderLod = 1000;
    /// For each pixel of what the cameras draw on the screen; the device may have fewer.
    int Samples = 2;
    /// Whether that may be brighter than white, for glow.
    bool Hdr = true;
    /// The size of what cameras draw, as a share of the screen's.
    float RenderScale = 1;
    /// Its sides, as shares of that: for who sees that the device can't keep up. The pictures are
    /// made anew for each size.
    Vector2 DynamicScale{1, 1};
    /// Metres from the camera.
    float ShadowDistance = 50;
    /// Frames that may wait for the device.
    int QueuedFrames = 2;
    /// So many of the largest pictures of textures with mip maps are left out. Holds for textures
    /// that are drawn with for the first time from then on.
    int MipLimit = 0;
    /// Frames wait for the screen.
    bool VerticalSync = true;
};

}  // namespace engine
