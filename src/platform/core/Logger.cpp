/*
 * Implements the logger that drops messages, the one that prints them to standard output, and the
 * level names used in log lines.
 */
#include "platform/core/Logger.h"

#include <cstdio>

#include "base/Clock.h"

namespace platform {

std::shared_ptr<Logger> NullLoggerFactory::CreateLogger(const std::string&) {
    return std::make_shared<NullLogger>();
}

void ConsoleLogger::Log(LogLevel level, std::string_view message) {
    const std::string line =
        base::CompositeFormat("{0} {1:yyyy-MM-ddTHH:mm:ss.fff} ({2}): {3}\n", NameOf(level),
                              base::Clock::Now(), _channel, message);
    // The line, with its newline, goes out in one `fwrite`, so lines from concurrent threads don't
    // mix.
    std::fwrite(line.data(), 1, line.size(), stdout);
}

std::shared_ptr<Logger> ConsoleLoggerFactory::CreateLogger(const std::string& channel) {
    return std::make_shared<ConsoleLogger>(channel);
}

std::string_view NameOf(LogLevel level) {
    // Indexed by the enum's value, so the order must match `LogLevel`: `Warn` is 3 and gives
    // "WARN".
    static constexpr std::string_view names[] = {"DISABLED", "FATAL", "ERROR", "WARN",
                                                 "INFO",     "DEBUG", "TRACE"};
    return names[static_cast<size_t>(level)];
}

}  // namespace platform
