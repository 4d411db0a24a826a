#pragma once

#include <cstdint>
#include <functional>
#include <memory>

namespace toolkit {

class Element;
class Panel;

/// The time when an item last ran (or was started) and the current time, in milliseconds of the
/// panel's time.
struct TimerState {
    double Start = 0, Now = 0;
    double DeltaTime() const { return Now - Start; }
};

/// An action that an element's panel runs later or repeatedly. It never runs in the frame in which
/// it was scheduled, so styles and layout are up to date when it runs. It only runs while its
/// element is in a panel; its delay restarts whenever the element is attached. The element keeps
/// the item until it has finished or is paused.
class ScheduledItem : public std::enable_shared_from_this<ScheduledItem> {
public:
    ScheduledItem(Element& element, std::function<void(TimerState)> action)
        : _element(&element), _action(std::move(action)) {}

    std::shared_ptr<ScheduledItem> StartingIn(double milliseconds);
    /// 0 runs the item in every frame.
    std::shared_ptr<ScheduledItem> Every(double milliseconds);
    /// Ends the item as soon as `over` returns true after a run.
    std::shared_ptr<ScheduledItem> Until(std::function<bool()> over);

    void Pause();
    void Resume();
    /// Runs the item after the delay, even if it was paused or has already finished.
    void ExecuteLater(double milliseconds);
    /// Returns whether another run is pending.
    bool IsActive() const { return _element && _wanted; }

private:
    friend class Element;
    friend class Panel;

    void Arm();  // starts the delay if the element is attached
    void Run(double now);

    Element* _element;  // null after the element is destroyed
    std::function<void(TimerState)> _action;
    std::function<bool()> _over;
    double _delay = 0;
    double _interval = -1;  // negative: runs once
    double _last = 0, _due = 0;
    uint64_t _armedAt = 0;  // the panel's count of style and layout passes
    bool _wanted = true;
    bool _listed = false;  // in the panel's list
};
using ItemPtr = std::shared_ptr<ScheduledItem>;

}  // namespace toolkit
