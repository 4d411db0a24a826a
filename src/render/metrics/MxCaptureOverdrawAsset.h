#pragma once

#include <string>

#include "engine/core/DataAsset.h"

namespace render {

/// How often pixels were drawn over during a capture. Textures are given by their addresses.
struct MxCaptureOverdrawInfo {
    std::string averageOverdrawCapture, heaviestOverdrawCapture;
    float averageOverdraw = 0, heaviestOverdraw = 0;
    int averageParticleTriangles = 0, heaviestParticleTriangles = 0;
    FIELDS(MxCaptureOverdrawInfo, averageOverdrawCapture, heaviestOverdrawCapture, averageOverdraw,
           heaviestOverdraw, averageParticleTriangles, heaviestParticleTriangles)
};
class MxCaptureOverdrawAsset final : public engine::DataAsset {
public:
    MxCaptureOverdrawInfo info;
    OBJECT_FIELDS(MxCaptureOverdrawAsset, DataAsset, info)
};

/// How often pixels are drawn over while a hero's ability is shown.
struct MxAbilityOverdrawInfo : MxCaptureOverdrawInfo {
    std::string characterName, abilityName, timelines;
    int frameCount = 0;
    float totalOverdraw = 0;
    int totalPsTriangles = 0;
    FIELDS_DERIVED(MxAbilityOverdrawInfo, MxCaptureOverdrawInfo, characterName, abilityName,
                   timelines, frameCount, totalOverdraw, totalPsTriangles)
};
class MxAbilityOverdrawAsset final : public engine::DataAsset {
public:
    MxAbilityOverdrawInfo info;
    OBJECT_FIELDS(MxAbilityOverdrawAsset, DataAsset, info)
};

}  // namespace render
