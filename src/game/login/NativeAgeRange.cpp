/*
 * Asks the Android plugin for the user's age range and works out how far it may limit the age
 * selector. NativeAgeRange::RequestAsync checks the switch and the plugin's support, then runs the
 * request against a timeout and turns its failures into an empty result. The caller passes a range
 * that it receives to AgeGateResolver::Resolve, which compares it with the server's options.
 * Wherever no range can be used, the selector stays unrestricted.
 */
#include "game/login/NativeAgeRange.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "game/login/PluginBridge.h"
#include "zek/assets/login/common/login.pb.h"

namespace game {

using base::CompositeFormat;
using engine::Log::Information;
using engine::Log::Warning;
using MaybeRange = std::optional<NativeAgeRangeResult>;

namespace {

// Created on first use and deliberately never destroyed, so it stays usable while other static
// objects are destroyed at exit.
PluginBridge& AgeSignals() {
    static auto& bridge = *new PluginBridge("AndroidAgeSignals", "Age Signals",
                                            "com.marbolen.agesignals.MarbolenAgeSignals");
    return bridge;
}

// The plugin's sources 3 and 4 both count as confirmed. Numbers outside 0 to 4, including the -1
// for a missing value, become Unknown.
NativeAgeDeclaration DeclarationFor(int source) {
    using enum NativeAgeDeclaration;
    constexpr NativeAgeDeclaration declarations[] = {Unknown, SelfDeclared, GuardianDeclared,
                                                     Confirmed, Confirmed};
    return source >= 0 && source < 5 ? declarations[source] : Unknown;
}

/// Returns nothing if the phone doesn't respond within `NativeAgeRange::Timeout`.
base::Task<MaybeRange> RequestInTime() {
    const auto request = AndroidAgeSignals::RequestAsync();
    base::CancellationSource waiting;
    const size_t first = co_await base::WhenAny(
        std::vector<base::AnyTask>{request, base::Delay(NativeAgeRange::Timeout, waiting.Token())});
    // Ends the delay if the request finished first, so that it doesn't run on for the rest of the
    // 120 seconds.
    waiting.Cancel();
    // Index 0 is the request. Awaiting it again returns its result or rethrows its error, which
    // the caller handles.
    if (first == 0) co_return co_await request;
    Warning("NativeAgeRange: timed out waiting for the platform; using the manual selector.");
    co_return std::nullopt;
}

}  // namespace

std::string NativeAgeRangeResult::ToString() const {
    // Indexed by the enum's value, so the order must match NativeAgeDeclaration.
    constexpr const char* declarations[] = {"Unknown", "SelfDeclared", "GuardianDeclared",
                                            "Confirmed"};
    const auto text = [](const std::optional<int>& bound, const char* open) {
        return bound ? std::to_string(*bound) : open;
    };
    return CompositeFormat("{0} [{1}..{2}] ({3})", Source, text(LowerBound, "?"),
                           text(UpperBound, "+"), declarations[static_cast<int>(Declaration)]);
}

bool AgeGateResolver::IsWithinBand(int age, const NativeAgeRangeResult& result) {
    // A missing bound doesn't limit its side.
    return (!result.LowerBound || age >= *result.LowerBound) &&
           (!result.UpperBound || age <= *result.UpperBound);
}

AgeGateResolution AgeGateResolver::Resolve(
    const NativeAgeRangeResult& result,
    const std::vector<zek::assets::login::common::AgeGateOption>& options) {
    if (!result.HasBand()) return {};
    std::optional<int> lowest;
    int inside = 0;
    for (const auto& option : options) {
        // Ages below 1 aren't usable options and must not count, even if the range starts at 0.
        if (option.age() < 1) continue;
        lowest = std::min(lowest.value_or(option.age()), option.age());
        if (IsWithinBand(option.age(), result)) ++inside;
    }
    if (!lowest) {
        Warning(
            "AgeGateResolver: the login service sent no usable age options; using the default "
            "selector range.");
        return {};
    }
    // A range of 0 to 12 with options 13, 16 and 18 ends here. Applying it would leave the player
    // nothing to select.
    if (inside == 0) {
        engine::Log::Error(CompositeFormat(
            "AgeGateResolver: no age option falls inside {0} (the lowest is {1}), so the selector "
            "cannot be restricted and the platform's age signal is being discarded. The login "
            "service's age gate options need to cover this band.",
            result.ToString(), lowest));
        return {};
    }
    Information(
        CompositeFormat("AgeGateResolver: restricting the age selector to {0} ({1} option(s)).",
                        result.ToString(), inside));
    // Returns the range's own bounds, not the nearest options: 16 to 17 stays as it is although
    // only option 16 lies inside.
    return {result.LowerBound, result.UpperBound};
}

base::Task<MaybeRange> NativeAgeRange::RequestAsync() {
    if (!Enabled) {
        Warning("NativeAgeRange: disabled by the Enabled kill switch; using the manual selector.");
        co_return std::nullopt;
    }
    if (!AndroidAgeSignals::IsSupported()) {
        Information("NativeAgeRange: no native age API available here; using the manual selector.");
        co_return std::nullopt;
    }
    const auto request = RequestInTime();
    // Waits without throwing, so a failed request leads to the manual selector instead of aborting
    // the login.
    co_await request.Ended();
    if (request.Error()) {
        Warning("NativeAgeRange: request failed, using the manual selector: " +
                base::MessageOf(request.Error()));
        co_return std::nullopt;
    }
    const MaybeRange range = co_await request;
    if (range) {
        Information("NativeAgeRange: platform reported " + range->ToString() +
                    "; restricting the age selector to that band.");
    } else {
        Information("NativeAgeRange: platform returned no age; using the manual selector.");
    }
    co_return range;
}

bool AndroidAgeSignals::IsSupported() {
    return AgeSignals().CallBool("IsSupported", "isSupported");
}

base::Task<MaybeRange> AndroidAgeSignals::RequestAsync() {
    const PluginBridge::Values answer = co_await AgeSignals().Request("request");
    // The answer holds the lower bound, the upper bound and the source, in this order. Missing
    // values and those of another type are read as -1, the plugin's mark for unknown.
    const auto number = [&](size_t i) {
        const auto* const value = i < answer.size() ? std::get_if<int32_t>(&answer[i]) : nullptr;
        return value ? *value : -1;
    };
    const auto bound = [&](size_t i) {
        return number(i) == -1 ? std::nullopt : std::optional(number(i));
    };
    // One known bound is enough for a range.
    if (!bound(0) && !bound(1)) co_return std::nullopt;
    co_return NativeAgeRangeResult{bound(0), bound(1), DeclarationFor(number(2)),
                                   "android-play-age-signals"};
}

}  // namespace game
