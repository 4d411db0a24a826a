#pragma once

namespace render {

/// Estimates the speed of the device's graphics processor. 1 stands for 3,500 Gflops in a tablet.
/// Main thread only.
namespace MxGpuDeviceAppleFingerprint {
float GetEstimatedGpuScore();
}
namespace MxGpuDeviceVulkanVendorRecordsArm64 {
float GetEstimatedGpuScore();
}

}  // namespace render
