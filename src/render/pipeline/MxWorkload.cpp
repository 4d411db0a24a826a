/*
 * Chooses the workloads in force, derives a scene workload from a level of detail, and gives the
 * current platform as a flag.
 */
#include "render/pipeline/MxWorkload.h"

#include "engine/device/Device.h"
#include "render/pipeline/MxPlatform.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {

MxScreenWorkload MxScreenWorkload::Builtin, MxScreenWorkload::Server;
MxSceneWorkload MxSceneWorkload::Builtin, MxSceneWorkload::Server;

const MxScreenWorkload& MxScreenWorkload::GetCurrent() {
    const MxScreenWorkload& desired = MxRenderingConfig::Instance.desiredScreenWorkload;
    // The built-in workload is the last resort and is returned even if it isn't enabled.
    return desired.enabled ? desired : Server.enabled ? Server : Builtin;
}

const MxSceneWorkload& MxSceneWorkload::GetCurrent() {
    const MxSceneWorkload& desired = MxRenderingConfig::Instance.desiredSceneWorkload;
    return desired.enabled ? desired : Server.enabled ? Server : Builtin;
}

MxSceneWorkload MxSceneWorkload::GetWorkload(float lod) {
    MxSceneWorkload workload;
    // Level 0 gives 41,943,040 bytes and level 5 a tenth of that. The other limits keep their
    // defaults.
    workload.lightmapMem = static_cast<std::uint32_t>(GetLod5(lod) * 41'943'040);
    return workload;
}

MxPlatformFlags MxPlatform::Current() {
    // The mask keeps the shift within 32 bits, so platform 33 would share its bit with platform 1.
    return static_cast<MxPlatformFlags>(1u << (engine::Device::Current().Platform & 31));
}

}  // namespace render
