#pragma once

#include <string_view>

#include "platform/core/net/CallInvoker.h"

/// Calls that are made before or outside login go without the player's credentials. Interceptors
/// see a mark among the headers that they are given; it is never sent.
namespace platform::OutgoingCall {

inline constexpr std::string_view SkipAuthHeader = "zek-skip-auth";

inline CallOptions WithoutAuth(CallOptions options = {}) {
    options.SkipAuth = true;
    return options;
}

inline bool IsAuthSkipped(const Metadata& headers) { return headers.ContainsKey(SkipAuthHeader); }

}  // namespace platform::OutgoingCall
