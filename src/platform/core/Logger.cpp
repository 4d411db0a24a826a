#include "platform/core/Logger.h"

namespace platform {

std::shared_ptr<Logger> NullLoggerFactory::CreateLogger(const std::string&) {
    return std::make_shared<NullLogger>();
}

std::string_view NameOf(LogLevel level) {
    static constexpr std::string_view names[] = {"DISABLED", "FATAL", "ERROR", "WARN",
                                                 "INFO",     "DEBUG", "TRACE"};
    return names[static_cast<size_t>(level)];
}

}  // namespace platform
