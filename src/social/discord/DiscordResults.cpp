/*
 * Evaluates the results of Discord client operations and keeps what is needed to explain failures.
 * HandleResult logs each result, remembers a rate limit under the operation's name and sends
 * failures as telemetry, together with the latest messages that OnDiscordLog has collected.
 * RateLimitOf and ThrowIfRateLimited let callers check before the next attempt; they must use the
 * same operation name that was given to HandleResult.
 */
#include "social/discord/DiscordResults.h"

#include "base/Clock.h"
#include "base/Text.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"
#include "social/discord/DiscordExceptions.h"
#include "social/telemetry/discord/client/discord.pb.h"

namespace social {

using platform::LogLevel;
using namespace telemetry::discord::client;

namespace {

constexpr size_t logTailSize = 8;

const char* NameOf(DiscordErrorType type) {
    // Indexed by the value of the type, so the order must match the enum: 1 gives "NetworkError".
    static constexpr const char* names[] = {"None",
                                            "NetworkError",
                                            "HTTPError",
                                            "ClientNotReady",
                                            "Disabled",
                                            "ClientDestroyed",
                                            "ValidationError",
                                            "Aborted",
                                            "AuthorizationFailed",
                                            "RPCError"};
    const auto index = static_cast<size_t>(type);
    // Values past the table, such as 10, give "unknown". A negative one becomes a huge size_t and
    // ends up here too.
    return index < std::size(names) ? names[index] : "unknown";
}

DiscordTelemetryUserHandle Describe(const DiscordUser& user) {
    DiscordTelemetryUserHandle handle;
    handle.set_discord_id(user.Id);
    handle.set_is_provisional(user.IsProvisional);
    // Only the first id is sent, the one from which DiscordPlayers reads the player id.
    if (!user.ProviderIssuedUserIds.empty()) {
        handle.set_provider_issued_user_id(user.ProviderIssuedUserIds.front());
    }
    if (user.Relationship) {
        auto& relationship = *handle.mutable_relationship();
        relationship.set_game_relationship_type(static_cast<int>(user.Relationship->GameType));
        relationship.set_discord_relationship_type(
            static_cast<int>(user.Relationship->DiscordType));
    }
    return handle;
}

}  // namespace

// A failure is logged and reported but not thrown, so callers must check the return value. The
// other user may be null and only adds detail to the telemetry.
bool DiscordResults::HandleResult(const std::string& operation, const DiscordResult& result,
                                  const DiscordUserPtr& other) {
    platform::Logger& logger = _owner.Logger();
    if (result.IsSuccessful()) {
        logger.Logf(LogLevel::Info, "client operation sucess. op: {0}, res: {1}", operation,
                    result.ResponseBody);
        return true;
    }
    if (result.RetryAfter > 0) {
        // Limit the pause to one day, whatever Discord asks for.
        const std::chrono::duration<double> pause(std::min(result.RetryAfter, 86400.0));
        // RetryAfter counts seconds: 2.5 ends the limit 2.5 seconds from now, while 100000 ends it
        // after 86400. A newer limit replaces the older one. The log below shows the uncut number.
        _rateLimitedUntil[operation] =
            base::Clock::Uptime() + std::chrono::duration_cast<base::Ticks>(pause);
        logger.Logf(LogLevel::Warn, "client operation rate limited. op: {0}, retry after {1}s",
                    operation, result.RetryAfter);
    }
    logger.Logf(LogLevel::Error, "client operation failed! op: {0}, type {1}, result {2}, code {3}",
                operation, NameOf(result.Type), result.Error, result.ErrorCode);
    LogFailure(operation, result, other);
    return false;
}

std::optional<base::Ticks> DiscordResults::RateLimitOf(const std::string& operation) {
    const auto limit = _rateLimitedUntil.find(operation);
    if (limit == _rateLimitedUntil.end()) return std::nullopt;
    // With a limit at 100 s, a call at 98 s returns 2 s. At 100 s nothing remains, so the entry is
    // erased and the operation counts as allowed.
    const base::Ticks remaining = limit->second - base::Clock::Uptime();
    if (remaining > base::Ticks::zero()) return remaining;
    _rateLimitedUntil.erase(limit);
    return std::nullopt;
}

void DiscordResults::ThrowIfRateLimited(const std::string& operation) {
    if (const auto remaining = RateLimitOf(operation)) {
        throw DiscordRateLimitedException(operation, *remaining);
    }
}

void DiscordResults::LogFailure(const std::string& operation, const DiscordResult& result,
                                const DiscordUserPtr& other) const {
    auto* const telemetry = _owner.Root().GetManagerOfType<platform::ClientTelemetryManager>();
    // Telemetry is optional; without its manager the failure is only in the log.
    if (!telemetry) return;
    DiscordOperationFailedEventData event;
    event.set_operation(operation);
    event.set_error_message(result.Error);
    event.set_error_code(result.ErrorCode);
    event.set_type_code(static_cast<int>(result.Type));
    event.set_http_status_code(result.HttpStatus);
    event.set_response_body(result.ResponseBody);
    if (_self) *event.mutable_self() = Describe(*_self);
    if (other) *event.mutable_other() = Describe(*other);
    event.set_sdk_log(base::Join(_logTail, "\n"));
    telemetry->SendEvent(event);
}

void DiscordResults::OnDiscordLog(const std::string& message, DiscordLogSeverity severity) {
    struct Level {
        const char* Name;
        LogLevel Ours;
    };
    const Level level = [&]() -> Level {
        switch (severity) {
            case DiscordLogSeverity::Verbose:
                return {"Verbose", LogLevel::Trace};
            case DiscordLogSeverity::Warning:
                return {"Warning", LogLevel::Warn};
            case DiscordLogSeverity::Error:
                return {"Error", LogLevel::Error};
            case DiscordLogSeverity::Info:
                return {"Info", LogLevel::Info};
            // Unknown severities still get logged, under the name "None".
            default:
                return {"None", LogLevel::Info};
        }
    }();
    // The severity becomes part of the text, as in "Error: x", because the joined tail has no
    // other place for it. Messages of every severity count, so eight verbose ones push out an
    // earlier error.
    _logTail.push_back(std::string(level.Name) + ": " + message);
    if (_logTail.size() > logTailSize) _logTail.pop_front();
    _owner.Logger().Log(level.Ours, message);
}

}  // namespace social
