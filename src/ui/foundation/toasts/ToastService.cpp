/*
 * Hands each toast to the consumers of its type, either at once or, while the service is silent,
 * through a queue that is emptied in order when the silence ends.
 */
#include "ui/foundation/toasts/ToastService.h"

#include "base/Unhandled.h"

namespace ui {

void ToastService::OnToastProduced(std::type_index type, std::shared_ptr<const void> data) {
    const auto found = _consumers.find(type);
    if (found == _consumers.end()) return;
    auto deliver = [consumers = found->second, data = std::move(data)] {
        for (size_t i = 0; i < consumers->size(); ++i) {
            // One failing consumer must not keep the toast from the others, or stop the queue.
            try {
                (*consumers)[i](data.get());
            } catch (...) {
                base::ReportUnhandled(std::current_exception(), "a toast");
            }
        }
    };
    if (_silent) {
        _waiting.push_back(std::move(deliver));
    } else {
        deliver();
    }
}

void ToastService::SetSilent(bool silent) {
    if (silent == _silent) return;
    _silent = silent;
    if (silent) {
        if (_presenter) _presenter->CancelAndClear();
        return;
    }
    // `_silent` is checked again each time because a consumer may silence the service; the
    // remaining toasts then stay queued.
    while (!_waiting.empty() && !_silent) {
        const auto deliver = std::move(_waiting.front());
        _waiting.pop_front();
        deliver();
    }
}

void ToastService::Clear() {
    _waiting.clear();
    if (_presenter) _presenter->CancelAndClear();
}

}  // namespace ui
