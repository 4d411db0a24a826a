#include "ui/foundation/toasts/ToastService.h"

namespace ui {

void ToastService::OnToastProduced(std::type_index type, std::shared_ptr<const void> data) {
    const auto found = _consumers.find(type);
    if (found == _consumers.end() || !data) return;
    auto deliver = [consumers = found->second, data = std::move(data)] {
        for (size_t i = 0; i < consumers->size(); ++i) (*consumers)[i](data.get());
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
    while (!_waiting.empty() && !_silent) {
        const auto deliver = std::move(_waiting.front());
        _waiting.pop_front();  // before it is delivered: an error must not bring it back
        deliver();
    }
}

void ToastService::OnDispose() {
    for (auto& handler : _handlers) handler = nullptr;
    _handlers.clear();
    _producers.Clear();
    if (_presenter) _presenter->CancelAndClear();
}

}  // namespace ui
