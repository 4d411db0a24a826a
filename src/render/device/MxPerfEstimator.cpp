/*
 * Derives a render scale and a shader detail from a GPU score and the number of pixels on the
 * screen. UpdateDesiredWorkload compares the platform's two config switches with the stored ones.
 * Only after a change does it divide the score by the screen's load, log the result and let
 * WorkloadFor turn it into `MxScreenWorkload::Builtin`. WorkloadFor dereferences both stored
 * switches, so they must be set before it runs.
 */
#include "render/device/MxPerfEstimator.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/CompositeFormat.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "render/device/MxGpuScore.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {
namespace {

// Whether this platform gets its own render scale and shader detail, as of the last estimate.
std::optional<bool> builtinStaticRenderScale, builtinShaderLod;

float GpuScore() {
    switch (MxPlatform::Current()) {
        case MxPlatformFlags::IPhonePlayer:
            return MxGpuDeviceAppleFingerprint::GetEstimatedGpuScore();
        case MxPlatformFlags::Android:
            return MxGpuDeviceVulkanVendorRecordsArm64::GetEstimatedGpuScore();
        default:
            return 1;
    }
}

/// `target` is the performance of the device per pixel.
MxScreenWorkload WorkloadFor(float target, int shorterSide) {
    constexpr int LeastPixels = 750;  // on the shorter side
    MxScreenWorkload workload{.enabled = true};
    const float least = *builtinStaticRenderScale
                            ? static_cast<float>(LeastPixels) / static_cast<float>(shorterSide)
                            : 1;
    // The detail is chosen first, for the smallest render scale, because the final scale depends
    // on it. With a target of 0.3 and a shorter side of 1080, `least` is 0.694 and `detail` 0.62,
    // which is rounded down to two of four steps: 0.5.
    if (*builtinShaderLod) {
        const float detail = std::clamp(target / (least * least), 0.f, 1.f);
        workload.shaderLod = static_cast<float>(std::max(1, static_cast<int>(detail * 4))) / 4;
    }
    // The load grows with the square of the scale, hence the root. In the same example, sqrt(0.3 /
    // 0.5) is 0.775, rounded up to the next twentieth: 0.8.
    if (*builtinStaticRenderScale) {
        const float borne = std::min(std::sqrt(target / workload.shaderLod), 1.f);
        workload.staticRenderScale = std::ceil(std::max(least, borne) * 20) / 20;
    }
    return workload;
}

}  // namespace

void MxPerfEstimator::UpdateDesiredWorkload() {
    const MxRenderingConfig& config = MxRenderingConfig::Instance;
    const MxPlatformFlags platform = MxPlatform::Current();
    // Both switches are updated before either result is tested; in one condition, the second could
    // be skipped and stay empty. As they start empty, the first call counts as a change.
    const bool scales = MxMath::Change(
        builtinStaticRenderScale, MxBits::Any(platform, config.builtinStaticRenderScalePlatforms));
    const bool details =
        MxMath::Change(builtinShaderLod, MxBits::Any(platform, config.builtinShaderLodPlatforms));
    if (!scales && !details) return;

    const engine::Device& device = engine::Device::Current();
    constexpr float ReferencePixels = 3'983'184;
    const float score = GpuScore();
    const float pixels =
        static_cast<float>(device.ScreenWidth * device.ScreenHeight) / ReferencePixels;
    const float target = score / pixels;
    engine::Log::Information(base::CompositeFormat(
        "MxPerfEstimator device:{0} gpu:{1} screen:{2}x{3} targetWorload:{4:f2} = gpuScore:{5:f2} "
        "/ screenWorkload:{6:f2}",
        device.Model, device.GraphicsName, device.ScreenWidth, device.ScreenHeight, target, score,
        pixels));
    MxScreenWorkload::Builtin =
        WorkloadFor(target, std::min(device.ScreenWidth, device.ScreenHeight));
}

}  // namespace render
