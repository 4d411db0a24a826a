/*
 * Keeps each touch in a slot whose place in the vector is the finger's index. Slots are emptied
 * but never erased, as erasing one would change the index of the fingers after it.
 */
#include "engine/desktop/Touches.h"

#include <algorithm>

namespace engine {

void Touches::Push(std::int64_t id, TouchPhase phase, Vector2 position, double time) {
    auto touch = std::find_if(_touches.begin(), _touches.end(),
                              [id](const auto& known) { return known && known->Id == id; });
    if (touch == _touches.end()) {
        // Drops the remaining events of a touch that Cancel has removed.
        if (phase != TouchPhase::Began) return;
        touch = std::find(_touches.begin(), _touches.end(), std::nullopt);
        if (touch == _touches.end()) touch = _touches.insert(touch, std::nullopt);
    }
    *touch = Touch{id, position};
    // Empties the slot but leaves it in the vector, so the index can still be computed from the
    // iterator below.
    if (phase == TouchPhase::Ended) touch->reset();
    _input.Push(Finger{.Index = static_cast<int>(touch - _touches.begin()),
                       .Position = position,
                       .Phase = phase,
                       .Time = time});
}

void Touches::Cancel(double time) {
    for (size_t i = 0; i < _touches.size(); ++i) {
        if (const auto touch = std::exchange(_touches[i], std::nullopt)) {
            _input.Push(Finger{.Index = static_cast<int>(i),
                               .Position = touch->Position,
                               .Phase = TouchPhase::Canceled,
                               .Time = time});
        }
    }
}

}  // namespace engine
