#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Input.h"

namespace game {

/// Scripted player input for automated fights. The script starts again with each fight. Each step
/// is a line that begins with its tick; all other lines are ignored. Positions are fractions of the
/// screen, measured from the lower left corner.
///
///     400 key j                        pressed for three ticks
///     400+30 key j                     repeated every 30 ticks
///     420 key s 60                     held for 60 ticks
///     500 tap 0.7 0.5
///     520 swipe 0.7 0.5 0.8 0.5        from the first to the second position
class FightScript {
public:
    /// Throws `FormatError` if a step can't be parsed.
    explicit FightScript(std::string_view text);

    /// Sends the input that is due. Call it before each frame of the fight; `tick` is the latest
    /// simulated tick.
    void Play(engine::Input& input, int tick);

private:
    void Add(int tick, engine::Input::Event event) { _events.emplace_back(tick, std::move(event)); }
    void AddStroke(int tick, engine::Vector2 from, engine::Vector2 to, int ticks);

    std::vector<std::pair<int, engine::Input::Event>> _events;
    size_t _next = 0;
    int _lastTick = -1;
};

}  // namespace game
