#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace toolkit {

class Element;
class Panel;

/// When an item ran last (or was started) and now, in milliseconds of the panel's time.
struct TimerState {
    double Start = 0, Now = 0;
    double DeltaTime() const { return Now - Start; }
};

/// An action that an element's panel runs later or repeatedly. It never runs in the frame in which
/// it was scheduled, so styles and layout are up to date before it. It runs only while its element
/// is in a panel; at each attach its delay starts anew. The element keeps it until it is over or
/// paused.
class ScheduledItem : public std::enable_shared_from_this<ScheduledItem> {
public:
    ScheduledItem(Element& element, std::function<void(TimerState)> action)
        : _element(&element), _action(std::move(action)) {}

    std::shared_ptr<ScheduledItem> StartingIn(double milliseconds);
    /// 0 runs it in each frame.
    std::shared_ptr<ScheduledItem> Every(double milliseconds);
    /// Ends it as soon as `over` says so after a run.
    std::shared_ptr<ScheduledItem> Until(std::function<bool()> over);

    void Pause();
    void Resume();
    /// Runs it (again) after the delay, also when it was paused or over.
    void ExecuteLater(double milliseconds);
    /// Waiting for its next run.
    bool IsActive() const { return _element && _wanted; }

private:
    friend class Element;
    friend class Panel;

    void Arm();  // starts the delay, where the element is attached
    void Run(double now);

    Element* _element;  // none once it is destroyed
    std::function<void(TimerState)> _action;
    std::function<bool()> _over;
    double _delay = 0;
    double _interval = -1;  // less than 0: runs once
    double _last = 0, _due = 0;
    uint64_t _armedAt = 0;  // the panel's count of style and layout passes
    bool _wanted = true;
    bool _listed = false;  // in the panel's list
};
using ItemPtr = std::shared_ptr<ScheduledItem>;

}  // namespace toolkit
