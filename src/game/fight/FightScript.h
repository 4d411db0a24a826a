#pragma once

#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Input.h"

namespace game {

/// Plays the player of fights where there is none, of one after the other. Each line begins with
/// the tick in which it happens; others aren't for the fight. Places are shares of the screen, from
/// its lower left corner.
///
///     400 key j                        for three ticks
///     400+30 key j                     and again every 30 ticks
///     420 key s 60                     or as long as it says
///     500 tap 0.7 0.5
///     520 swipe 0.7 0.5 0.8 0.5        from there to there
class FightScript {
public:
    /// Throws `FormatError` for a line that says anything else.
    explicit FightScript(std::string_view text);

    /// Plays what the script says, before each frame of the fight; `tick` is the newest one.
    void Play(engine::Input& input, int tick);

private:
    void Add(int tick, engine::Input::Event event) { _events.emplace_back(tick, std::move(event)); }
    void AddStroke(int tick, engine::Vector2 from, engine::Vector2 to, int ticks);

    std::vector<std::pair<int, engine::Input::Event>> _events;
    size_t _next = 0;
    int _lastTick = -1;
};

}  // namespace game
