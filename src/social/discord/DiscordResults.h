#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

#include "platform/core/Manager.h"
#include "social/discordclient/DiscordClient.h"

namespace social {

/// Handles the results of operations on Discord: logs and reports failures, and keeps track of rate
/// limits. Main thread only.
class DiscordResults {
public:
    explicit DiscordResults(platform::Manager& owner) : _owner(owner) {}

    /// Returns true if the operation has succeeded. `other` is the user whom it affects, if any.
    bool HandleResult(const std::string& operation, const DiscordResult& result,
                      const DiscordUserPtr& other = nullptr);
    /// Returns how long the operation has to wait, or nullopt if it can run now.
    std::optional<base::Ticks> RateLimitOf(const std::string& operation);
    void ThrowIfRateLimited(const std::string& operation);

    void OnDiscordLog(const std::string& message, DiscordLogSeverity severity);
    /// Sets the signed-in user, who is included in reports.
    void SetSelf(DiscordUserPtr self) { _self = std::move(self); }

private:
    void LogFailure(const std::string& operation, const DiscordResult& result,
                    const DiscordUserPtr& other) const;

    platform::Manager& _owner;
    DiscordUserPtr _self;
    std::map<std::string, base::Ticks> _rateLimitedUntil;  ///< in terms of the device's uptime
    std::deque<std::string> _logTail;
};

}  // namespace social
