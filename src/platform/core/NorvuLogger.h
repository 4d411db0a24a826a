#pragma once

#include <map>
#include <memory>
#include <string>

#include "platform/core/Logger.h"

namespace platform {

/// Writes messages to the program's log, up to the channel's level of detail.
class NorvuLogger : public Logger {
public:
    NorvuLogger(std::string channel, LogLevel level)
        : _channel(std::move(channel)), _level(level) {}

    bool IsOn(LogLevel level) const override { return level <= _level; }
    void Log(LogLevel level, std::string_view message) override;

private:
    const std::string _channel;
    const LogLevel _level;
};

class NorvuLoggerFactory : public LoggerFactory {
public:
    /// Channels that aren't in `channelLevels` use `globalLevel`.
    explicit NorvuLoggerFactory(LogLevel globalLevel,
                                std::map<std::string, LogLevel> channelLevels = {})
        : _globalLevel(globalLevel), _channelLevels(std::move(channelLevels)) {}

    std::shared_ptr<Logger> CreateLogger(const std::string& channel) override;

private:
    const LogLevel _globalLevel;
    const std::map<std::string, LogLevel> _channelLevels;
};

}  // namespace platform
