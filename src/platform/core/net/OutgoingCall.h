#pragma once

#include <string_view>

#include "platform/core/net/CallInvoker.h"

/// Internal headers that interceptors can read but that are never sent. One marks calls without the
/// player's credentials, which are made before or outside login; the other holds the session in
/// which the call was started.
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
