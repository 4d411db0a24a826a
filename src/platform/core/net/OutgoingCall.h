#pragma once

#include <string_view>

#include "platform/core/net/CallInvoker.h"

/// What interceptors find among the headers that they are given, besides those that are sent: a
/// mark on calls that are made before or outside login and go without the player's credentials, and
/// the session in which the call has begun.
namespace platform::OutgoingCall {

inline constexpr std::string_view SkipAuthHeader = "zek-skip-auth";
inline constexpr std::string_view SessionHeader = "zek-session";

inline CallOptions WithoutAuth(CallOptions options = {}) {
    options.SkipAuth = true;
    return options;
}

inline bool IsAuthSkipped(const Metadata& headers) { return headers.ContainsKey(SkipAuthHeader); }

inline bool IsOf(std::string_view session, const Metadata& headers) {
    const std::string* const begun = headers.Find(SessionHeader);
    return begun && *begun == session;
}

}  // namespace platform::OutgoingCall
