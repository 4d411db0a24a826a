#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

/// Counts what players do, and gives crash reports the trail that led to them. Main thread.
class Analytics {
public:
    struct Event {
        using Parameter = std::pair<std::string, std::variant<std::string, std::int64_t>>;

        std::string Name;
        std::vector<Parameter> Parameters;
    };

    virtual ~Analytics() = default;

    /// The device's own, or what `SetCurrent` has put in its place.
    static Analytics& Current();
    static void SetCurrent(std::shared_ptr<Analytics> analytics);

    virtual void LogEvent(Event event) = 0;
};

/// The desktop's: sends nothing and keeps the latest events.
class DesktopAnalytics : public Analytics {
public:
    static constexpr size_t MaxEvents = 200;

    void LogEvent(Event event) override;
    const std::deque<Event>& Events() const { return _events; }

private:
    std::deque<Event> _events;
};

}  // namespace engine
