#include "platform/login/LoginMessages.h"

#include <algorithm>
#include <map>

#include "base/CompositeFormat.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace zek::services::login::game::v1 {

using zek::assets::login::common::AgeGateOption;

static AgeGateOption AgeOption(const std::string& id, int32_t age, const std::string& text) {
    AgeGateOption option;
    option.set_id(id);
    option.set_age(age);
    option.mutable_text()->set_translated(text);
    return option;
}

std::vector<AgeGateOption> GetAgeGateOptions(const LoginTokenResponse& response) {
    constexpr int32_t oldest = 150;
    std::multimap<int32_t, AgeGateOption> options;
    for (const AgeGateOption& option : response.age_gate_options()) {
        options.emplace(option.age(), option);
    }
    for (const auto& range : response.age_range_options()) {
        if (range.max_age() < 0) continue;
        const int32_t last = std::min(range.max_age(), oldest);
        for (int32_t age = std::max(range.min_age(), 0); age <= last; ++age) {
            const std::string text = std::to_string(age);
            options.emplace(age, AgeOption(text, age, text));
        }
        if (range.add_over_max()) {
            const std::string text = std::to_string(last);
            options.emplace(last + 1, AgeOption(text + "_over", last + 1, text + "+"));
        }
    }
    std::vector<AgeGateOption> sorted;
    for (const auto& [age, option] : options) sorted.push_back(option);
    return sorted;
}

LoginResponse ApplyRefresh(const LoginResponse& session, const LoginResponse& refreshed) {
    LoginResponse next = session;
    next.set_token(refreshed.token());
    if (refreshed.has_token_expiry()) *next.mutable_token_expiry() = refreshed.token_expiry();
    if (refreshed.has_refresh_token_expiry()) {
        *next.mutable_refresh_token_expiry() = refreshed.refresh_token_expiry();
    }
    if (refreshed.has_server_info()) *next.mutable_server_info() = refreshed.server_info();
    if (!refreshed.refresh_token().empty()) next.set_refresh_token(refreshed.refresh_token());
    if (!refreshed.account_i_d().empty()) next.set_account_i_d(refreshed.account_i_d());
    if (!refreshed.player_i_d().empty()) next.set_player_i_d(refreshed.player_i_d());
    if (!refreshed.session_id().empty()) next.set_session_id(refreshed.session_id());
    return next;
}

std::string DescribeExpiry(const google::protobuf::Timestamp* expiry, base::UtcTime now) {
    if (!expiry) return "none";
    const base::UtcTime time = base::ToUtcTime(*expiry);
    const double minutes = std::chrono::duration<double, std::ratio<60>>(time - now).count();
    return base::CompositeFormat(minutes >= 0 ? "{0:yyyy-MM-ddTHH:mm:ss}Z (in {1:0.0}m)"
                                              : "{0:yyyy-MM-ddTHH:mm:ss}Z (expired {1:0.0}m ago)",
                                 time, std::abs(minutes));
}

std::string DescribeTokens(const LoginResponse& session, base::UtcTime now) {
    return base::CompositeFormat(
        "session={0} access={1} refresh={2}",
        session.session_id().empty() ? "<none>" : session.session_id(),
        DescribeExpiry(session.has_token_expiry() ? &session.token_expiry() : nullptr, now),
        DescribeExpiry(
            session.has_refresh_token_expiry() ? &session.refresh_token_expiry() : nullptr, now));
}

}  // namespace zek::services::login::game::v1
