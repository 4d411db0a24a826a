#pragma once

#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "zek/assets/login/common/login.fwd.h"
#include "zek/services/login/game/v1/login.fwd.h"

namespace zek::services::login::game::v1 {

/// Returns all ages that the player may choose from, in ascending order: those listed individually
/// and those in the ranges, up to a plausible maximum.
std::vector<zek::assets::login::common::AgeGateOption> GetAgeGateOptions(
    const LoginTokenResponse& response);

/// Returns a copy of the session, updated with the values from a renewal.
LoginResponse ApplyRefresh(const LoginResponse& session, const LoginResponse& refreshed);

/// Describes when the session's tokens expire, for the log. Never contains the tokens themselves.
std::string DescribeTokens(const LoginResponse& session, base::UtcTime now);
/// Returns "none" for a token that doesn't expire.
std::string DescribeExpiry(const google::protobuf::Timestamp* expiry, base::UtcTime now);

}  // namespace zek::services::login::game::v1
