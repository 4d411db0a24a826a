#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/core/Input.h"

namespace engine {

/// Translates touches of the window system, which have arbitrary IDs, into fingers.
class Touches {
public:
    explicit Touches(Input& input) : _input(input) {}

    /// Pushes an event of a finger. A new finger gets the lowest free index. Events of canceled
    /// touches are ignored.
    void Push(std::int64_t id, TouchPhase phase, Vector2 position, double time);
    /// Cancels all touches. Call this when the window loses focus, because the window system may
    /// never report that these fingers have been lifted.
    void Cancel(double time);

private:
    struct Touch {
        std::int64_t Id;
        Vector2 Position;
    };

    Input& _input;
    std::vector<std::optional<Touch>> _touches;  // by index of the finger
};

}  // namespace engine
