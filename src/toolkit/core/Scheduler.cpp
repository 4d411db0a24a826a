/*
 * Runs the timers of elements. Arm sets the time when an item is due and puts it into its panel's
 * list; Panel::RunItems goes through that list and calls Run for what is due. An item armed during
 * the current pass waits for a later one. Items without another run leave the panel's list.
 */
#include "toolkit/core/Scheduler.h"

#include <algorithm>

#include "toolkit/core/ElementRare.h"
#include "toolkit/core/Panel.h"

namespace toolkit {

void ScheduledItem::Arm() {
    Panel* panel = _element ? _element->_panel : nullptr;
    if (!_wanted || !panel) return;
    _last = panel->_now;
    _due = panel->_now + _delay;
    _armedAt = panel->_passes;
    if (!_listed) panel->_items.push_back(shared_from_this());
    _listed = true;
}

ItemPtr ScheduledItem::StartingIn(double milliseconds) {
    _delay = milliseconds;
    Arm();
    return shared_from_this();
}

ItemPtr ScheduledItem::Every(double milliseconds) {
    _interval = milliseconds;
    return shared_from_this();
}

ItemPtr ScheduledItem::Until(std::function<bool()> over) {
    _over = std::move(over);
    return shared_from_this();
}

void ScheduledItem::Pause() {
    _wanted = false;
    const ItemPtr self = shared_from_this();  // the element may hold the last reference
    if (_element) std::erase(_element->GetRare().Items, self);
}

void ScheduledItem::Resume() {
    if (!_wanted) ExecuteLater(_delay);
}

void ScheduledItem::ExecuteLater(double milliseconds) {
    if (!_element) return;
    auto& items = _element->GetRare().Items;
    if (std::find(items.begin(), items.end(), shared_from_this()) == items.end()) {
        items.push_back(shared_from_this());
    }
    _wanted = true;
    _delay = milliseconds;
    Arm();
}

void ScheduledItem::Run(double now) {
    const TimerState state{_last, now};
    _last = now;
    // Decided before the action runs, so that the action can call Pause or ExecuteLater itself and
    // its choice stands.
    _wanted = _interval >= 0;
    // Missed runs aren't made up for: with 100 as the due time and an interval of 50, a run at 120
    // sets 150, but one at 400 sets 400.
    if (_wanted) _due = std::max(_due + _interval, now);
    _action(state);
    if (_wanted && _over && _over()) _wanted = false;
}

void Panel::RunItems() {
    for (size_t i = 0; i < _items.size(); ++i) {
        // Uses an index and a copy, because an action may add items and so move the vector's
        // storage.
        const ItemPtr item = _items[i];
        if (!item || !item->_wanted || item->_due > _now || item->_armedAt == _passes) continue;
        const ElementPtr keep = item->_element->shared_from_this();
        Guard("a scheduled item", [&] { item->Run(_now); });
        if (!item->_wanted) std::erase(keep->GetRare().Items, item);
    }
    std::erase_if(_items, [](const ItemPtr& item) {
        if (item && !item->_wanted) item->_listed = false;
        return !item || !item->_wanted;
    });
}

}  // namespace toolkit
