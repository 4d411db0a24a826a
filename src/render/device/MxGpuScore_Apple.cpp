/*
 * Estimates the graphics speed of iPhones and iPads from constant tables, going from precise to
 * coarse knowledge. The exact model is tried first, then the chip in the graphics name, then the
 * model's generation, and finally a constant. Each step returns nothing if it can't decide, which
 * hands over to the next. No result is stored, so a changed device is noticed at the next call.
 */
#include <optional>
#include <string_view>

#include "base/Text.h"
#include "engine/device/Device.h"
#include "render/device/MxGpuScore.h"

namespace render {
namespace {

/// Models whose names differ only in the number after the comma.
struct Models {
    // This includes the comma, so that a short generation number can't match the beginning of a
    // longer one. Both limits of the range are inclusive.
    std::string_view Name;
    int First, Last;
    float Score;
};
constexpr Models KnownModels[] = {
    {"iPad7,", 1, 4, 0.323f},     {"iPad7,", 5, 6, 0.2024f},    {"iPad7,", 11, 12, 0.2024f},
    {"iPad8,", 1, 8, 0.4416f},    {"iPad8,", 9, 12, 0.4608f},   {"iPad11,", 1, 2, 0.3162f},
    {"iPad11,", 3, 4, 0.323f},    {"iPad11,", 6, 7, 0.3196f},   {"iPad12,", 1, 2, 0.376f},
    {"iPad13,", 1, 2, 0.432f},    {"iPad13,", 4, 11, 0.784f},   {"iPad13,", 16, 17, 0.776f},
    {"iPad13,", 18, 19, 0.423f},  {"iPad14,", 1, 2, 0.506f},    {"iPad14,", 3, 6, 0.98f},
    {"iPad14,", 8, 11, 0.873f},   {"iPad15,", 3, 6, 1.0185f},   {"iPad15,", 7, 8, 0.5828f},
    {"iPad16,", 1, 2, 0.644f},    {"iPad16,", 3, 6, 1.0878f},   {"iPad17,", 1, 4, 1.176f},
    {"iPhone10,", 1, 1, 0.2324f}, {"iPhone10,", 2, 2, 0.238f},  {"iPhone10,", 3, 3, 0.2352f},
    {"iPhone10,", 4, 4, 0.2324f}, {"iPhone10,", 5, 6, 0.238f},  {"iPhone11,", 2, 2, 0.2856f},
    {"iPhone11,", 4, 4, 0.2958f}, {"iPhone11,", 6, 6, 0.2958f}, {"iPhone11,", 8, 8, 0.2822f},
    {"iPhone12,", 1, 1, 0.336f},  {"iPhone12,", 3, 3, 0.344f},  {"iPhone12,", 5, 5, 0.352f},
    {"iPhone12,", 8, 8, 0.328f},  {"iPhone13,", 1, 1, 0.351f},  {"iPhone13,", 2, 2, 0.369f},
    {"iPhone13,", 3, 3, 0.378f},  {"iPhone13,", 4, 4, 0.3915f}, {"iPhone14,", 2, 2, 0.462f},
    {"iPhone14,", 3, 3, 0.4785f}, {"iPhone14,", 4, 4, 0.395f},  {"iPhone14,", 5, 5, 0.41f},
    {"iPhone14,", 6, 6, 0.4f},    {"iPhone14,", 7, 7, 0.451f},  {"iPhone14,", 8, 8, 0.473f},
    {"iPhone15,", 2, 2, 0.5084f}, {"iPhone15,", 3, 3, 0.5332f}, {"iPhone15,", 4, 4, 0.5084f},
    {"iPhone15,", 5, 5, 0.5332f}, {"iPhone16,", 1, 1, 0.56f},   {"iPhone16,", 2, 2, 0.602f},
    {"iPhone17,", 1, 1, 0.64f},   {"iPhone17,", 2, 2, 0.688f},  {"iPhone17,", 3, 3, 0.615f},
    {"iPhone17,", 4, 4, 0.645f},  {"iPhone17,", 5, 5, 0.6f},    {"iPhone18,", 1, 1, 0.738f},
    {"iPhone18,", 2, 2, 0.774f},  {"iPhone18,", 3, 3, 0.697f},  {"iPhone18,", 4, 4, 0.646f},
};

// `ProScore` applies if the graphics name also contains "Pro". Chips without such a distinction
// repeat their score.
struct Chip {
    std::string_view Name;
    float Score, ProScore;
};
// Names are searched as substrings and the first hit wins, so a name that is part of another one
// would have to come after it.
constexpr Chip Chips[] = {
    {"M5", 1.176f, 1.176f},    {"M4", 1.0878f, 1.0878f},  {"M3", 1.0185f, 1.0185f},
    {"M2", 0.98f, 0.98f},      {"M1", 0.784f, 0.784f},    {"A19", 0.697f, 0.738f},
    {"A18", 0.615f, 0.656f},   {"A17", 0.574f, 0.574f},   {"A16", 0.558f, 0.558f},
    {"A15", 0.468f, 0.468f},   {"A14", 0.405f, 0.405f},   {"A13", 0.352f, 0.352f},
    {"A12", 0.2992f, 0.2992f}, {"A11", 0.2352f, 0.2352f},
};

/// The score of a family's models from this generation on.
struct Generation {
    int From;
    float Score;
};
// Both generation tables must be in descending order, because the first entry that isn't above the
// generation is taken. Gaps use the next lower entry: iPad generation 16 gets the score of 15.
constexpr Generation IPhones[] = {{18, 0.697f},  {17, 0.615f},  {16, 0.56f},
                                  {15, 0.5084f}, {14, 0.41f},   {13, 0.369f},
                                  {12, 0.336f},  {11, 0.2856f}, {10, 0.2324f}};
constexpr Generation IPads[] = {{17, 0.644f}, {15, 0.5766f}, {14, 0.506f}, {13, 0.423f},
                                {12, 0.376f}, {11, 0.3196f}, {8, 0.3162f}, {7, 0.2024f}};

std::optional<float> ScoreOfModel(std::string_view model) {
    for (const Models& known : KnownModels) {
        if (!model.starts_with(known.Name)) continue;
        const auto number = base::ParseNumber<int>(model.substr(known.Name.size()));
        // A miss must not end the search, since several rows can share a name. "iPad8,9" fails the
        // range 1 to 8 and then finds 0.4608 in the range 9 to 12.
        if (number && *number >= known.First && *number <= known.Last) return known.Score;
    }
    return std::nullopt;
}

std::optional<float> ScoreOfChip(std::string_view graphics) {
    const auto has = [graphics](std::string_view name) {
        return graphics.find(name) != std::string_view::npos;
    };
    for (const Chip& chip : Chips) {
        // "Apple A19 Pro GPU" contains "A19" and "Pro", which gives 0.738.
        if (has(chip.Name)) return has("Pro") ? chip.ProScore : chip.Score;
    }
    return std::nullopt;
}

/// Returns the number before the comma, as in "iPhone17,3".
std::optional<int> GenerationOf(std::string_view model, std::string_view family) {
    if (!model.starts_with(family)) return std::nullopt;
    const size_t comma = model.find(',');
    if (comma == std::string_view::npos) return std::nullopt;
    // A family name has no comma, so the comma can't lie before its end and the length can't wrap
    // around. In "iPhone17,9" the comma is at 8, and the two characters from 6 on are "17".
    return base::ParseNumber<int>(model.substr(family.size(), comma - family.size()));
}

float ScoreOfGeneration(int generation, std::span<const Generation> family, float older) {
    for (const auto& [from, score] : family) {
        if (generation >= from) return score;
    }
    // Generations below the last entry end here, such as "iPhone9,1" with 0.2.
    return older;
}

}  // namespace

float MxGpuDeviceAppleFingerprint::GetEstimatedGpuScore() {
    const engine::Device& device = engine::Device::Current();
    // The model has to come before the chip: it is more precise, as models with the same chip can
    // differ in score.
    if (const auto score = ScoreOfModel(device.Model)) return *score;
    if (const auto score = ScoreOfChip(device.GraphicsName)) return *score;
    if (const auto number = GenerationOf(device.Model, "iPhone")) {
        return ScoreOfGeneration(*number, IPhones, 0.2f);
    }
    if (const auto number = GenerationOf(device.Model, "iPad")) {
        return ScoreOfGeneration(*number, IPads, 0.18f);
    }
    // Reached by names of other families and by those without a readable generation, such as
    // "iPad99".
    return 0.3f;
}

}  // namespace render
