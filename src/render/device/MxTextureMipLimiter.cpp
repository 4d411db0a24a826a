/*
 * Chooses how many of the largest mip levels to drop, from 0 to 3, by comparing an estimate of the
 * texture memory with a budget. BeforeRender returns early if the system memory and the configured
 * override are those of the last decision. Otherwise it picks the budget, finds the level, logs
 * both and stores the level in the quality settings.
 */
#include "render/device/MxTextureMipLimiter.h"

#include "base/CompositeFormat.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/QualitySettings.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxRenderingConfig.h"

namespace render {
namespace {

constexpr int MiB = 1 << 20;
constexpr int EstimatedFullSizeTextureMemory = 250 * MiB;

// The values at the last decision.
int systemMemoryMB = 0, overrideTextureMemoryBudget = 0;

}  // namespace

void MxTextureMipLimiter::BeforeRender() {
    // Both comparisons run in every call, since each also stores the new value; skipping one would
    // cause a second decision in the next frame.
    const bool isOther = MxMath::Change(systemMemoryMB, engine::Device::Current().SystemMemory);
    if (!MxMath::Change(overrideTextureMemoryBudget,
                        MxRenderingConfig::Instance.overrideTextureMemoryBudget) &&
        !isOther) {
        return;
    }
    const int bySystem =
        systemMemoryMB < 4000 ? EstimatedFullSizeTextureMemory / 4 : EstimatedFullSizeTextureMemory;
    // An override above 0 wins. With less than 4000 MB of memory the default is 62.5 MiB, exactly
    // the estimate for level 1, so the search stops there; an override of 60 MiB leads to level 2.
    const int budget = overrideTextureMemoryBudget > 0 ? overrideTextureMemoryBudget : bySystem;
    // Each level reduces the memory of textures to a quarter.
    int level = 0;
    while (level < 3 && budget < EstimatedFullSizeTextureMemory >> 2 * level) ++level;

    // The limit is written last, so that the log can still show the previous one.
    int& limit = engine::QualitySettings::Current().MipLimit;
    std::string line = base::CompositeFormat(
        "MxTextureMipLimiter: mipLevel:{0} previously was:{1}.", level, limit);
    const std::pair<const char*, int> budgets[] = {
        {"Estimated Base Mip Mem", EstimatedFullSizeTextureMemory},
        {"Resolved Budget", budget},
        {"Override Budget", overrideTextureMemoryBudget},
        {"Server Prescribed Character Budget", sCharacterTextureMemoryBudget.value_or(0)},
        {"Server Prescribed Scene Budget", sSceneTextureMemoryBudget.value_or(0)},
        {"System Based Budget", bySystem}};
    for (const auto& [label, bytes] : budgets) {
        line += base::CompositeFormat(" {0}:{1:N0}mb", label, bytes / MiB);
    }
    engine::Log::Information(line +
                             base::CompositeFormat(" System Memory:{0:N0}Mb", systemMemoryMB));
    limit = level;
}

}  // namespace render
