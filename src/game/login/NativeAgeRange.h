#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "zek/assets/login/common/login.fwd.h"

namespace game {

/// Who vouches for an age.
enum class NativeAgeDeclaration : int32_t { Unknown, SelfDeclared, GuardianDeclared, Confirmed };

/// What the phone knows of its user's age. Both bounds belong to the range.
struct NativeAgeRangeResult {
    std::optional<int> LowerBound, UpperBound;
    NativeAgeDeclaration Declaration = NativeAgeDeclaration::Unknown;
    std::string Source;

    bool HasBand() const { return LowerBound || UpperBound; }
    std::string ToString() const;
};

/// The ages among which the player may choose; without bounds all that the server offers.
struct AgeGateResolution {
    std::optional<int> MinimumAge, MaximumAge;
    bool operator==(const AgeGateResolution&) const = default;
};

namespace AgeGateResolver {

bool IsWithinBand(int age, const NativeAgeRangeResult& result);
/// The phone's range where any of the server's ages lies in it.
AgeGateResolution Resolve(const NativeAgeRangeResult& result,
                          const std::vector<zek::assets::login::common::AgeGateOption>& options);

}  // namespace AgeGateResolver

namespace NativeAgeRange {

inline bool Enabled = true;
inline constexpr base::Ticks Timeout = std::chrono::seconds(120);

/// None where the phone doesn't know, doesn't answer in time or fails.
base::Task<std::optional<NativeAgeRangeResult>> RequestAsync();

}  // namespace NativeAgeRange

/// The plugin that asks an Android phone.
namespace AndroidAgeSignals {

bool IsSupported();
/// None where the phone knows neither bound.
base::Task<std::optional<NativeAgeRangeResult>> RequestAsync();

}  // namespace AndroidAgeSignals
}  // namespace game
