/*
 * Announces actions to observers, either through the scheduler or from a queue that the outermost
 * call empties, so that nested dispatches wait their turn.
 */
#include "platform/statestore/ReduxStore.h"

namespace platform {

base::Observable<ActionPtr> IReduxStore::ObserveAction(ActionOriginFilter filter) const {
    return _dispatched
        .Where([filter](const Announcement& announcement) {
            // Passes if the filter contains the origin's bit: `Redone` with the filter `Normal`
            // gives 2 & ~1 = 2 and is dropped.
            return (static_cast<int32_t>(announcement.second) & ~static_cast<int32_t>(filter)) == 0;
        })
        .Select([](const Announcement& announcement) { return announcement.first; });
}

void IReduxStore::Announce(const ActionPtr& action, ActionOrigin origin) {
    if (_scheduler) {
        _scheduler([dispatched = _dispatched, announcement = Announcement(action, origin)] {
            dispatched.OnNext(announcement);
        });
        return;
    }
    _waiting.emplace_back(action, origin);
    if (_announcing) {
        return;
    }
    _announcing = true;
    std::exception_ptr error;
    while (!_waiting.empty()) {
        const auto next = std::move(_waiting.front());
        _waiting.pop_front();
        try {
            _dispatched.OnNext(next);
        } catch (...) {
            // Keeps the first error and goes on, so the remaining actions are still announced and
            // `_announcing` is reset.
            error = error ? error : std::current_exception();
        }
    }
    _announcing = false;
    if (error) {
        std::rethrow_exception(error);
    }
}

}  // namespace platform
