#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/UtcTime.h"
#include "zek/assets/login/common/login.fwd.h"

namespace game {

/// Who declared or confirmed the age.
enum class NativeAgeDeclaration : int32_t { Unknown, SelfDeclared, GuardianDeclared, Confirmed };

/// The age range of the user according to the phone. Both bounds are inclusive.
struct NativeAgeRangeResult {
    std::optional<int> LowerBound, UpperBound;
    NativeAgeDeclaration Declaration = NativeAgeDeclaration::Unknown;
    std::string Source;

    bool HasBand() const { return LowerBound || UpperBound; }
    std::string ToString() const;
};

/// Limits the ages that the player can select. Without bounds, all options of the server are
/// available.
struct AgeGateResolution {
    std::optional<int> MinimumAge, MaximumAge;
    bool operator==(const AgeGateResolution&) const = default;
};

namespace AgeGateResolver {

bool IsWithinBand(int age, const NativeAgeRangeResult& result);
/// Returns the phone's range if it includes at least one of the server's options, or else no
/// limits.
AgeGateResolution Resolve(const NativeAgeRangeResult& result,
                          const std::vector<zek::assets::login::common::AgeGateOption>& options);

}  // namespace AgeGateResolver

namespace NativeAgeRange {

inline bool Enabled = true;
inline constexpr base::Ticks Timeout = std::chrono::seconds(120);

/// Returns nothing if the phone doesn't know the age, doesn't respond in time or fails.
base::Task<std::optional<NativeAgeRangeResult>> RequestAsync();

}  // namespace NativeAgeRange

/// Requests the age range from the Android plugin.
namespace AndroidAgeSignals {

bool IsSupported();
/// Returns nothing if the phone knows neither bound.
base::Task<std::optional<NativeAgeRangeResult>> RequestAsync();

}  // namespace AndroidAgeSignals
}  // namespace game
