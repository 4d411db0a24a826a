#pragma once

namespace render {

/// How fast the device's graphics processor is: 1 stands for 3,500 Gflops in a tablet. Main thread.
namespace MxGpuDeviceAppleFingerprint {
float GetEstimatedGpuScore();
}
namespace MxGpuDeviceVulkanVendorRecordsArm64 {
float GetEstimatedGpuScore();
}

}  // namespace render
