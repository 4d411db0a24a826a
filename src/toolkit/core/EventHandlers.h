#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

#include "toolkit/core/Event.h"

namespace toolkit {

/// An element's event handlers, in the order of registration. Handlers may be added and removed
/// while handlers run: new ones are first called for the next event, removed ones aren't called any
/// more.
class EventHandlers {
public:
    /// Returns the id needed to remove the handler.
    uint32_t Add(const std::type_info& type, Phase phase, std::function<void(Event&)> call);
    void Remove(uint32_t id);
    /// Calls `goOn` before each handler and stops if it returns false.
    template <class GoOn>
    void Run(Event& event, Phase phase, GoOn&& goOn) {
        const std::type_info* type = &typeid(event);
        Running running{*this};
        const size_t count = _all.size();
        for (size_t i = 0; i < count && goOn(); ++i) {
            Handler& handler = *_all[i];
            if (handler.type == type && handler.phase == phase && !handler.ended) {
                handler.call(event);
            }
        }
    }

private:
    struct Handler {
        const std::type_info* type;
        uint32_t id;
        Phase phase;
        bool ended;
        std::function<void(Event&)> call;
    };
    struct Running {
        explicit Running(EventHandlers& all) : handlers(all) { ++handlers._running; }
        ~Running() {
            if (--handlers._running == 0 && handlers._swept) handlers.Sweep();
        }
        EventHandlers& handlers;
    };
    void Sweep();

    std::vector<std::unique_ptr<Handler>> _all;
    uint32_t _nextId = 0;
    int _running = 0;
    bool _swept = false;  // handlers were removed while others ran
};

}  // namespace toolkit
