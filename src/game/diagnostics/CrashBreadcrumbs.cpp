#include "game/diagnostics/CrashBreadcrumbs.h"

#include "engine/services/Analytics.h"

namespace game::CrashBreadcrumbs {

void LogEvent(const std::string& name,
              const std::vector<std::pair<std::string, std::string>>& parameters) {
    engine::Analytics::Event event{name, {}};
    for (const auto& [key, value] : parameters) event.Parameters.emplace_back(key, Truncate(value));
    engine::Analytics::Current().LogEvent(std::move(event));
}

std::string Truncate(const std::string& value) {
    size_t units = 0;
    for (size_t i = 0; i < value.size(); ++i) {
        const auto byte = static_cast<unsigned char>(value[i]);
        if ((byte & 0xC0) == 0x80) continue;
        units += byte >= 0xF0 ? 2 : 1;
        if (units > MaxValueLength) return value.substr(0, i);
    }
    return value;
}

}  // namespace game::CrashBreadcrumbs
