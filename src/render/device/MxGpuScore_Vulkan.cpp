/*
 * Estimates the graphics speed of devices that use Vulkan. The vendor and device numbers select a
 * row of a constant table, and the driver's device name may choose among several processors of
 * that row. The catalog then supplies the processor's specifications, whose Gflops are scaled by
 * the size of the device and divided by a reference. With another graphics API or an unknown
 * vendor the score is 1. Each call repeats the lookup and logs how its result came about.
 */
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>

#include "base/CompositeFormat.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "render/device/MxGpuInfo.h"
#include "render/device/MxGpuScore.h"

namespace render {
namespace {

/// A graphics processor, identified by the vendor and device numbers that its driver reports. If
/// several processors share a number, their names distinguish them.
struct MxGpuDeviceVulkanFingerprint {
    std::uint32_t Vendor, Device;
    // This name and those in `Others` must exist in the catalog, because `Resolve` dereferences
    // the result of `MxGpuInfo::Find` without a test. Spelling may differ in case and punctuation:
    // "Mali_G57_MC2" and "Mali-G57 MC2" are equal there.
    std::string_view Info;                     // name in the catalog
    // Must be filled from the front, since `Resolve` looks at the first element to see whether
    // there are any.
    std::array<std::string_view, 4> Others{};  // catalog names of others with this number
};
// The order of the rows doesn't matter, as `Identify` compares them all. Rows with rounded numbers
// catch unlisted devices of a series: 0x90900005 finds 0x90900000, a Mali-G57, and without that
// row it would end up at the Mali-G77 with 0x90800011. A new row also affects unlisted numbers
// above it, up to the next row of the vendor.
constexpr MxGpuDeviceVulkanFingerprint KnownDevices[] = {
    {0x13B5, 0x07500001, "Mali_T760_MP4"},
    {0x13B5, 0x07500011, "Mali_T760_MP8"},
    {0x13B5, 0x08300010, "Mali_T830_MP2"},
    {0x13B5, 0x08301000, "Mali_T830_MP2"},
    {0x13B5, 0x08600020, "Mali_T860_MP2"},
    {0x13B5, 0x08602000, "Mali_T860_MP4"},
    {0x13B5, 0x08800020, "Mali_T880_MP4"},
    {0x13B5, 0x08801008, "Mali_T880_MP4"},
    {0x13B5, 0x08802000, "Mali_T880_MP12"},
    {0x13B5, 0x60A00001, "Mali_G71_MP18"},
    {0x13B5, 0x60A00002, "Mali_G71_MP2"},
    {0x13B5, 0x62210001, "Mali_G72_MP12"},
    {0x13B5, 0x62210010, "Mali_G72_MP3"},
    {0x13B5, 0x62210030, "Mali_G72", {"Mali-G72 MP3"}},
    {0x13B5, 0x70901010, "Mali_G51_MC4"},
    {0x13B5, 0x72110000, "Mali_G76", {"Mali-G76 MC4"}},
    {0x13B5, 0x72120000, "Mali_G52_MC2"},
    {0x13B5, 0x74021000, "Mali_G52", {"Mali-G52 MC2"}},
    {0x13B5, 0x90800011, "Mali_G77", {"Mali-G77 MC9", "Mali-G57", "Mali-G77 MC7"}},
    {0x13B5, 0x90910000, "Mali_G57_MC1"},
    {0x13B5, 0x90910010, "Mali_G57_MC1"},
    {0x13B5, 0x90930000, "Mali_G57", {"Mali-G57 MC3", "Mali-G57 MC4", "Mali-G57 MC5"}},
    {0x13B5, 0x90930010, "Mali_G57", {"Mali-G57 MC2"}},
    {0x13B5, 0x92020000, "Mali_G78_MC16"},
    {0x13B5, 0x92020010, "Mali_G78_MC16"},
    {0x13B5, 0x92041010, "Mali_G68", {"Mali-G68 MC4"}},
    {0x13B5, 0xA8620000, "Mali_G710_MC7"},
    {0x13B5, 0xA8620004, "Mali_G710", {"Mali-G710 MC10"}},
    {0x13B5,
     0xA8670000,
     "Mali_G610",
     {"Mali-G610 MC6", "Mali-G610 MC4", "Mali-G610 MC3", "Mali-G610 MC2"}},
    {0x13B5, 0xB8A20000, "Mali_G715_Immortalis_MC10"},
    {0x13B5, 0xB8A21010, "Mali_G715_Immortalis_MC11"},
    {0x13B5, 0xB8A21020, "Mali_G715_Immortalis_MC11"},
    {0x13B5, 0xB8A31030, "Mali_G615", {"Mali-G615 MC2", "Mali-G615 MC6", "Mali-G615 MC5"}},
    {0x13B5, 0xC8700000, "Mali_G720_Immortalis", {"Mali-G720-Immortalis MC12"}},
    {0x13B5, 0xC8700010, "Mali_G720", {"Mali-G720 MC7", "Mali-G720 MC8"}},
    {0x13B5, 0xD8300010, "Mali_G925_Immortalis", {"Mali-G925-Immortalis MC12"}},
    {0x13B5, 0xE8800010, "Mali_G1_Ultra", {"Mali-G1-Ultra MC12"}},
    {0x13B5, 0x07500000, "Mali_T760_MP4"},
    {0x13B5, 0x08300000, "Mali_T830_MP2"},
    {0x13B5, 0x08600000, "Mali_T860_MP2"},
    {0x13B5, 0x08800000, "Mali_T880_MP4"},
    {0x13B5, 0x60A00000, "Mali_G71_MP18"},
    {0x13B5, 0x62200000, "Mali_G72_MP12"},
    {0x13B5, 0x70900000, "Mali_G51_MC4"},
    {0x13B5, 0x74000000, "Mali_G52_MC2"},
    {0x13B5, 0x90800000, "Mali_G77_MC9"},
    {0x13B5, 0x90900000, "Mali_G57_MC1"},
    {0x13B5, 0x92000000, "Mali_G78_MC16"},
    {0x13B5, 0x92040000, "Mali_G68_MC4"},
    {0x13B5, 0xB8A30000, "Mali_G615", {"Mali-G615 MC2", "Mali-G615 MC6", "Mali-G615 MC5"}},
    {0x13B5, 0xD8300000, "Mali_G925_Immortalis_MC12"},
    {0x13B5, 0xE8800000, "Mali_G1_Ultra_MC12"},
    {0x1010, 0x00006250, "PowerVR_Rogue_GX6250"},
    {0x1010, 0x00040233, "PowerVR_Rogue_GX6250"},
    {0x1010, 0x0005012E, "PowerVR_Rogue_G6110"},
    {0x1010, 0x000A0419, "PowerVR_Rogue_GT7400_Plus"},
    {0x1010, 0x0016361E, "PowerVR_Rogue_GE8300"},
    {0x1010, 0x1B0FE002, "PowerVR_GT9524"},
    {0x1010, 0x22021016, "PowerVR_Rogue_GE8100"},
    {0x1010, 0x22054030, "PowerVR_Rogue_GE8300"},
    {0x1010, 0x22054038, "PowerVR_Rogue_GE8300"},
    {0x1010, 0x22104018, "PowerVR_Rogue_GE8320"},
    {0x1010, 0x22104218, "PowerVR_Rogue_GE8322"},
    {0x1010, 0x24208504, "PowerVR_Rogue_GM9446"},
    {0x1010, 0x35010101, "PowerVR_BXM_8_256"},
    {0x1010, 0x71061212, "PowerVR_D_Series_DXT_48_1536_MC1"},
    {0x10DE, 0x92BA03D7, "Nvidia_Tegra_K1"},
    {0x10DE, 0x92EB03D7, "Nvidia_Tegra_X1_rev_B"},
    {0x5143, 0x04010800, "Adreno_418"},
    {0x5143, 0x04030001, "Adreno_420"},
    {0x5143, 0x04030002, "Adreno_430"},
    {0x5143, 0x05000400, "Adreno_504"},
    {0x5143, 0x05000500, "Adreno_505"},
    {0x5143, 0x05000600, "Adreno_506"},
    {0x5143, 0x05000800, "Adreno_508"},
    {0x5143, 0x05000900, "Adreno_509"},
    {0x5143, 0x05010000, "Adreno_510"},
    {0x5143, 0x05010200, "Adreno_512"},
    {0x5143, 0x05030002, "Adreno_530"},
    {0x5143, 0x05030004, "Adreno_530"},
    {0x5143, 0x05040001, "Adreno_540"},
    {0x5143, 0x06010000, "Adreno_610"},
    {0x5143, 0x06010001, "Adreno_610"},
    {0x5143, 0x06010200, "Adreno_612"},
    {0x5143, 0x06010300, "Adreno_613"},
    {0x5143, 0x06010501, "Adreno_615"},
    {0x5143, 0x06010600, "Adreno_616"},
    {0x5143, 0x06010800, "Adreno_618"},
    {0x5143, 0x06010900, "Adreno_619"},
    {0x5143, 0x06010901, "Adreno_619"},
    {0x5143, 0x06020000, "Adreno_620"},
    {0x5143, 0x06020001, "Adreno_620"},
    {0x5143, 0x06030001, "Adreno_630", {"Adreno 740"}},
    {0x5143, 0x06030500, "Adreno_642L", {"Adreno 840"}},
    {0x5143, 0x06030501, "Adreno_643"},
    {0x5143, 0x06040001, "Adreno_640", {"Adreno 740", "Adreno 650", "Adreno 750"}},
    {0x5143, 0x06050001, "Adreno_650"},
    {0x5143, 0x06050002, "Adreno_650", {"Adreno 740", "Adreno 730", "Adreno 750"}},
    {0x5143, 0x06060000, "Adreno_660"},
    {0x5143, 0x06060001, "Adreno_660"},
    {0x5143, 0x06060010, "Adreno_642"},
    {0x5143, 0x06060201, "Adreno_644"},
    {0x5143, 0x06090000, "Adreno_690"},
    {0x5143, 0x07000200, "Adreno_702"},
    {0x5143, 0x07010000, "Adreno_710"},
    {0x5143, 0x07030001, "Adreno_730"},
    {0x5143, 0x07030002, "Adreno_725", {"Adreno 730"}},
    {0x5143, 0x43020000, "Adreno_720"},
    {0x5143, 0x43020100, "Adreno_722"},
    {0x5143, 0x43030B00, "Adreno_735", {"Adreno 732"}},
    {0x5143, 0x43050A00, "Adreno_A32"},
    {0x5143, 0x43050A01, "Adreno_740"},
    {0x5143, 0x43050B00, "Adreno_740"},
    {0x5143, 0x43051400, "Adreno_750"},
    {0x5143, 0x43051401, "Adreno_750"},
    {0x5143, 0x44010000, "Adreno_810"},
    {0x5143, 0x44030000, "Adreno_825"},
    {0x5143, 0x44050001, "Adreno_830"},
    {0x5143, 0x44050A31, "Adreno_840"},
    {0x144D, 0x000073A0, "Samsung_Xclipse_920"},
    {0x144D, 0x01300100, "Samsung_Xclipse_530"},
    {0x144D, 0x01700300, "Samsung_Xclipse_930A"},
    {0x144D, 0x02300100, "Samsung_Xclipse_540"},
    {0x144D, 0x02600200, "Samsung_Xclipse_940"},
    {0x144D, 0x03600200, "Samsung_Xclipse_950"},
};

/// Returns the nearest known device with a lower or equal number, or else the vendor's lowest one.
const MxGpuDeviceVulkanFingerprint* Identify(std::uint32_t vendor, std::uint32_t device) {
    const MxGpuDeviceVulkanFingerprint *nearest = nullptr, *lowest = nullptr;
    for (const MxGpuDeviceVulkanFingerprint& known : KnownDevices) {
        if (known.Vendor != vendor) continue;
        // An exact match needs no special treatment, because no other number that is lower or
        // equal can exceed it. Adreno 0x43050A07 isn't listed and gets 0x43050A01. If two rows had
        // the same number, the first would win.
        if (known.Device <= device && (!nearest || known.Device > nearest->Device)) {
            nearest = &known;
        }
        // Kept for numbers below all rows of the vendor, such as 0x1000 for Samsung, whose lowest
        // row is 0x73A0.
        if (!lowest || known.Device < lowest->Device) lowest = &known;
    }
    // Null if the vendor has no row at all.
    return nearest ? nearest : lowest;
}

// The processor that was chosen, and for the log, the reason for the choice. `Via` points into the
// table or to a literal, both of which last as long as the program.
struct Resolved {
    const MxGpuInfo& Info;
    std::string_view Via;
};
Resolved Resolve(const MxGpuDeviceVulkanFingerprint& known, std::string_view name) {
    // Drivers and catalog write names differently: "Adreno (TM) 740" and "Adreno 740" both become
    // "adreno740".
    const std::string normalized = NormalizeDeviceName(name);
    for (const std::string_view other : known.Others) {
        // Whole names are compared, so "Mali-G57" doesn't match "Mali-G57 MC2" and gets the row's
        // default. Unused elements are skipped, or else a device name without letters and digits
        // would match them.
        if (!other.empty() && NormalizeDeviceName(other) == normalized) {
            return {*MxGpuInfo::Find(other), other};
        }
    }
    // The text tells a row without alternatives from one whose alternatives all failed to match.
    return {*MxGpuInfo::Find(known.Info),
            known.Others[0].empty() ? "default"
                                    : "default (no specialization matched the device name)"};
}

/// Small devices heat up sooner, and then slow down.
float ChassisFactor(const engine::Device& device) {
    const auto pixels = static_cast<float>(device.ScreenWidth * device.ScreenWidth +
                                           device.ScreenHeight * device.ScreenHeight);
    // The diagonal in inches decides. 2400 x 1080 pixels are about 2632 along the diagonal: at 431
    // dpi that is 6.1 inches and gives 0.85, at 300 dpi it is 8.8 inches and gives 1. Exactly 7
    // inches still count as small.
    return std::sqrt(pixels) / device.Dpi > 7 ? 1 : 0.85f;
}

}  // namespace

float MxGpuDeviceVulkanVendorRecordsArm64::GetEstimatedGpuScore() {
    using base::CompositeFormat, engine::Log::Information;
    const engine::Device& device = engine::Device::Current();
    if (device.GraphicsApi != engine::GraphicsApi::Vulkan) {
        // Indexed by the value of the enumeration, so the names must keep its order, and a new API
        // needs a name here.
        constexpr const char* Names[] = {"None", "OpenGLES3", "Vulkan", "Metal"};
        Information(
            CompositeFormat("Vulkan fingerprinting not supported on non Vulkan graphics Apis {0}",
                            Names[static_cast<size_t>(device.GraphicsApi)]));
        return 1;
    }
    // The device stores the numbers as signed integers, in which one like 0x90930010 is negative.
    // The conversion restores the unsigned value, without which the comparisons with the table
    // would go wrong.
    const auto vendor = static_cast<std::uint32_t>(device.GraphicsVendorId);
    const auto id = static_cast<std::uint32_t>(device.GraphicsDeviceId);
    const MxGpuDeviceVulkanFingerprint* const known = Identify(vendor, id);
    if (!known) {
        Information(CompositeFormat("No match found for {0:X8} {1:X8}", vendor, id));
        // An unknown vendor is rated like the reference, not as a slow device.
        return 1;
    }
    // Binding to a const reference keeps the temporary `Resolved` alive until the end of the
    // function.
    const auto& [info, via] = Resolve(*known, device.GraphicsName);
    constexpr float ReferenceGflops = 3500;
    const float factor = ChassisFactor(device);
    // An Adreno 740 with 2148 Gflops in a phone gets 0.85 * 2148 / 3500 = 0.521657. `Gflops` has
    // already dropped the fraction at this point. There is no upper limit, so fast devices exceed
    // 1.
    const float score = factor * static_cast<float>(info.Gflops()) / ReferenceGflops;
    const std::string summary = CompositeFormat(
        "{0} score:{1}=(gflops:{2}/refGflops:{3}*chasisThrottling:{4:N2}) shaderCores "
        "min/max:{5}/{6} mhz min/max:{7}/{8} f32PerCyclePerCore:{9} via:{10}",
        info.name, score, info.Gflops(), ReferenceGflops, factor, info.shaderCoreMin,
        info.shaderCoreMax, info.mhzMin, info.mhzMax, info.f32PerCyclePerCore, via);
    // "Exact" refers to the device number alone. Whether the name also matched is shown by the
    // text after "via". For a fuzzy match both numbers are logged, the reported one and that of
    // the row used in its place.
    Information(id == known->Device
                    ? CompositeFormat("Found exact match for {0:X8}: {1}", id, summary)
                    : CompositeFormat("Found fuzzy match for {0:X8}: {1:X8} {2}", id, known->Device,
                                      summary));
    return score;
}

}  // namespace render
