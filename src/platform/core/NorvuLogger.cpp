/*
 * Sends messages to the engine's log if their channel's level admits them; the factory picks that
 * level when it creates the logger.
 */
#include "platform/core/NorvuLogger.h"

#include "engine/device/Log.h"

namespace platform {

void NorvuLogger::Log(LogLevel level, std::string_view message) {
    // `Log` can be called directly, without the check in `Logf`.
    if (!IsOn(level)) return;
    const std::string line =
        base::CompositeFormat("[{0}] {1}: {2}", NameOf(level), _channel, message);
    // Smaller values are more severe, so this covers Fatal as well as Error.
    if (level <= LogLevel::Error) {
        engine::Log::Error(line);
    } else if (level == LogLevel::Warn) {
        engine::Log::Warning(line);
    } else {
        engine::Log::Information(line);
    }
}

std::shared_ptr<Logger> NorvuLoggerFactory::CreateLogger(const std::string& channel) {
    const auto level = _channelLevels.find(channel);
    return std::make_shared<NorvuLogger>(
        channel, level == _channelLevels.end() ? _globalLevel : level->second);
}

}  // namespace platform
