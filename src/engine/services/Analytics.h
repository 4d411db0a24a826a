#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

/// Records what players do, also as background for crash reports. Main thread only.
class Analytics {
public:
    struct Event {
        using Parameter = std::pair<std::string, std::variant<std::string, std::int64_t>>;

        std::string Name;
        std::vector<Parameter> Parameters;
    };

    virtual ~Analytics() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`.
    static Analytics& Current();
    static void SetCurrent(std::shared_ptr<Analytics> analytics);

    virtual void LogEvent(Event event) = 0;
};

/// The desktop's implementation: sends nothing, but keeps the latest events.
class DesktopAnalytics : public Analytics {
public:
    static constexpr size_t MaxEvents = 200;

    void LogEvent(Event event) override;
    const std::deque<Event>& Events() const { return _events; }

private:
    std::deque<Event> _events;
};

}  // namespace engine
