/*
 * Gives each listed platform one bit, so that a setting can hold a set of platforms and be tested
 * against the current one.
 */
#pragma once

#include <cstdint>

#include "base/Fields.h"
#include "render/pipeline/MxBits.h"

namespace render {

/// The bit of a platform is `1 << engine::Device::Platform`.
enum class MxPlatformFlags : std::int32_t {
    None = 0,
    OSXEditor = 1,
    OSXPlayer = 2,
    WindowsPlayer = 4,
    // Platform number 7 gives 1 << 7 = 128; numbers 3 to 6 have no flag.
    WindowsEditor = 128,
    IPhonePlayer = 256,
    Android = 2048,
    LinuxPlayer = 8192,
    LinuxEditor = 65536,
    WebGLPlayer = 131072,
    WSAPlayerX86 = 262144,
    WSAPlayerX64 = 524288,
    WSAPlayerARM = 1048576,
    PS4 = 33554432,
    XboxOne = 134217728,
};
constexpr bool IsFlags(MxPlatformFlags) { return true; }

namespace MxPlatform {
MxPlatformFlags Current();
}

}  // namespace render
