#pragma once

#include <string>
#include <vector>

#include "base/UtcTime.h"
#include "zek/assets/login/common/login.fwd.h"
#include "zek/services/login/game/v1/login.fwd.h"

namespace zek::services::login::game::v1 {

/// All ages that the player may choose from, in rising order: those given one by one and those of
/// the ranges, as far as people live to them.
std::vector<zek::assets::login::common::AgeGateOption> GetAgeGateOptions(
    const LoginTokenResponse& response);

/// The session with what a renewal has changed in it.
LoginResponse ApplyRefresh(const LoginResponse& session, const LoginResponse& refreshed);

/// For the log: when the session's tokens expire, never the tokens themselves.
std::string DescribeTokens(const LoginResponse& session, base::UtcTime now);
/// "none" for a token that doesn't expire.
std::string DescribeExpiry(const google::protobuf::Timestamp* expiry, base::UtcTime now);

}  // namespace zek::services::login::game::v1
