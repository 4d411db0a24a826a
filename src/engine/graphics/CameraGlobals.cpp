/*
 * Turns a view and the time into global shader values and appends them to a command list, so they
 * take effect in order with its draws. The overload for a `CameraView` gathers numbers from the
 * camera and passes them to the one for `CameraGlobals`, which computes the vectors. Property ids
 * are looked up on the first call and kept.
 */
#include "engine/graphics/CameraGlobals.h"

#include <cmath>

namespace engine {

void AddCameraGlobals(CommandList& commands, const CameraGlobals& camera) {
    static const PropertyId viewProjection = ToPropertyId("_ViewProjection"),
                            position = ToPropertyId("_WorldSpaceCameraPos"),
                            projectionParams = ToPropertyId("_ProjectionParams"),
                            screenParams = ToPropertyId("_ScreenParams"),
                            scaledScreenParams = ToPropertyId("_ScaledScreenParams"),
                            screenSize = ToPropertyId("_ScreenSize"),
                            zBufferParams = ToPropertyId("_ZBufferParams"),
                            orthoParams = ToPropertyId("norvu_OrthoParams"),
                            mipBias = ToPropertyId("_GlobalMipBias");
    // These names bind by position, so they must follow the order of the fields in
    // `CameraGlobals`.
    const auto& [view, projection, at, near, far, size, scaled, orthographic] = camera;
    const auto inverse = [](float f) { return std::abs(f) < 1e-6f ? 0 : 1 / f; };
    commands.AddGlobal(viewProjection, projection * view);
    commands.AddGlobal(position, Vector4{at.x, at.y, at.z, 0});
    commands.AddGlobal(projectionParams, Vector4{1, near, far, inverse(far)});
    commands.AddGlobal(screenParams, Vector4{size.x, size.y, 1 + 1 / size.x, 1 + 1 / size.y});
    commands.AddGlobal(scaledScreenParams,
                       Vector4{scaled.x, scaled.y, 1 + 1 / scaled.x, 1 + 1 / scaled.y});
    commands.AddGlobal(screenSize, Vector4{scaled.x, scaled.y, 1 / scaled.x, 1 / scaled.y});
    // With planes at 0.3 and 1000, the ratio is about 3333. For a depth d, 1 / (x * d + y) is then
    // 0.0003 at d = 0 and 1 at d = 1, as a fraction of the far distance; z and w give 0.3 and 1000
    // in the same way.
    const float ratio = far * inverse(near);
    commands.AddGlobal(zBufferParams,
                       Vector4{1 - ratio, ratio, (1 - ratio) * inverse(far), ratio * inverse(far)});
    // Half the visible width and height: 5 at 1920 x 1080 pixels gives 8.9 and 5.
    commands.AddGlobal(orthoParams, Vector4{orthographic * size.x / size.y, orthographic, 0,
                                            orthographic > 0 ? 1.f : 0.f});
    // Drawing at half size gives log2(2) = 1, so a bias of -1 and a factor of 0.5. Pictures larger
    // than the camera's size keep a bias of 0.
    const float bias = std::min(-std::log2(size.x / scaled.x), 0.f);
    commands.AddGlobal(mipBias, Vector4{bias, std::exp2(bias), 0, 0});
}

void AddCameraGlobals(CommandList& commands, const CameraView& view) {
    const Camera& camera = view.Camera;
    // The position is the origin of view space taken back to world space, so it also fits an
    // overridden view. Sizes are at least 1 because the vectors divide by them.
    AddCameraGlobals(commands, {view.View,
                                view.Projection,
                                view.View.Inverse().MultiplyPoint3x4({}),
                                camera.NearClip,
                                camera.FarClip,
                                {static_cast<float>(std::max(1, camera.PixelWidth())),
                                 static_cast<float>(std::max(1, camera.PixelHeight()))},
                                {static_cast<float>(view.Width), static_cast<float>(view.Height)},
                                camera.Orthographic ? camera.OrthographicSize : 0});
}

void AddTimeGlobals(CommandList& commands, float time, float delta, float smoothDelta) {
    static const PropertyId timeId = ToPropertyId("_Time"), sinId = ToPropertyId("_SinTime"),
                            cosId = ToPropertyId("_CosTime"),
                            parameters = ToPropertyId("_TimeParameters"),
                            deltaId = ToPropertyId("norvu_DeltaTime");
    const auto steps = [&](float (*f)(float)) {
        return Vector4{f(time / 8), f(time / 4), f(time / 2), f(time)};
    };
    commands.AddGlobal(timeId, Vector4{time / 20, time, time * 2, time * 3});
    commands.AddGlobal(sinId, steps(std::sin));
    commands.AddGlobal(cosId, steps(std::cos));
    commands.AddGlobal(parameters, Vector4{time, std::sin(time), std::cos(time), 0});
    // A delta of zero gives a rate of 0 instead of infinity.
    commands.AddGlobal(deltaId, Vector4{delta, delta > 0 ? 1 / delta : 0, smoothDelta,
                                        smoothDelta > 0 ? 1 / smoothDelta : 0});
}

}  // namespace engine
