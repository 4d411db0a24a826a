#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

#include "platform/core/Manager.h"
#include "social/discordclient/DiscordClient.h"

namespace social {

/// What comes of operations on Discord: logs and reports those that failed, and knows which of them
/// Discord doesn't want to see again for a while. Main thread.
class DiscordResults {
public:
    explicit DiscordResults(platform::Manager& owner) : _owner(owner) {}

    /// Whether the operation has succeeded. `other` is whom it was about, if anybody.
    bool HandleResult(const std::string& operation, const DiscordResult& result,
                      const DiscordUserPtr& other = nullptr);
    /// How long the operation has to wait; none if it may run.
    std::optional<base::Ticks> RateLimitOf(const std::string& operation);
    void ThrowIfRateLimited(const std::string& operation);

    void OnDiscordLog(const std::string& message, DiscordLogSeverity severity);
    /// Who is signed in, for the reports.
    void SetSelf(DiscordUserPtr self) { _self = std::move(self); }

private:
    void LogFailure(const std::string& operation, const DiscordResult& result,
                    const DiscordUserPtr& other) const;

    platform::Manager& _owner;
    DiscordUserPtr _self;
    std::map<std::string, base::Ticks> _rateLimitedUntil;  ///< by the device's uptime
    std::deque<std::string> _logTail;
};

}  // namespace social
