/*
 * Registers and removes handlers such that `EventHandlers::Run` can go on iterating by index.
 */
#include "toolkit/core/EventHandlers.h"

#include <algorithm>

namespace toolkit {

uint32_t EventHandlers::Add(const std::type_info& type, Phase phase,
                            std::function<void(Event&)> call) {
    _all.push_back(
        std::make_unique<Handler>(Handler{&type, ++_nextId, phase, false, std::move(call)}));
    return _nextId;
}

// Only flags the handler while others run, since erasing it would shift the indices and destroy a
// function that may be executing. Unknown ids are ignored.
void EventHandlers::Remove(uint32_t id) {
    const auto it = std::find_if(_all.begin(), _all.end(),
                                 [&](const auto& handler) { return handler->id == id; });
    if (it == _all.end()) return;
    (*it)->ended = true;
    _swept = true;
    if (_running == 0) Sweep();
}

void EventHandlers::Sweep() {
    _swept = false;
    // Destroyed at the end, because objects owned by a handler may remove other handlers.
    std::vector<std::unique_ptr<Handler>> ended;
    for (auto& handler : _all) {
        if (handler->ended) ended.push_back(std::move(handler));
    }
    // The moved handlers left null pointers behind. They must be gone before `ended` is destroyed,
    // as `Remove` reads every entry.
    std::erase(_all, nullptr);
}

}  // namespace toolkit
