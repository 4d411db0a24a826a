#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/CompositeFormat.h"

namespace platform {

/// Larger values mean more detail. `Disabled` is a level for channels, not for messages.
enum class LogLevel : int32_t { Disabled, Fatal, Error, Warn, Info, Debug, Trace };

/// Writes the log messages of one channel. Thread-safe.
class Logger {
public:
    virtual ~Logger() = default;

    virtual bool IsOn(LogLevel level) const = 0;
    virtual void Log(LogLevel level, std::string_view message) = 0;

    /// Formats the message only if it will be written, so that disabled traces cost nothing.
    template <typename... Args>
    void Logf(LogLevel level, std::string_view format, const Args&... args) {
        if (IsOn(level)) Log(level, base::CompositeFormat(format, args...));
    }
};

class LoggerFactory {
public:
    virtual ~LoggerFactory() = default;
    virtual std::shared_ptr<Logger> CreateLogger(const std::string& channel) = 0;
};

/// An object that exposes its channel's logger.
class IWithLogger {
public:
    virtual ~IWithLogger() = default;
    virtual platform::Logger& Logger() const = 0;
};

class NullLogger : public Logger {
public:
    bool IsOn(LogLevel) const override { return false; }
    void Log(LogLevel, std::string_view) override {}
};

class NullLoggerFactory : public LoggerFactory {
public:
    std::shared_ptr<Logger> CreateLogger(const std::string& channel) override;
};

/// Writes everything to standard output.
class ConsoleLogger : public Logger {
public:
    explicit ConsoleLogger(std::string channel) : _channel(std::move(channel)) {}

    bool IsOn(LogLevel) const override { return true; }
    void Log(LogLevel level, std::string_view message) override;

private:
    const std::string _channel;
};

class ConsoleLoggerFactory : public LoggerFactory {
public:
    std::shared_ptr<Logger> CreateLogger(const std::string& channel) override;
};

/// Returns the level's name in capitals, such as "ERROR" or "WARN".
std::string_view NameOf(LogLevel level);

}  // namespace platform
