/*
 * Turns a text script into a list of timed input events and feeds them to the input system as the
 * fight advances. The constructor expands repeated steps and strokes into single events and sorts
 * them by tick. Playback then moves a cursor through that list, so it depends on the sorting and
 * on ticks that rise within a fight.
 */
#include "game/fight/FightScript.h"

#include <algorithm>
#include <sstream>

#include "base/Exception.h"
#include "base/Text.h"
#include "engine/device/Device.h"

namespace game {

using engine::Vector2;

namespace {

// Returns 0 for an unknown name, which the parser takes as an invalid step. Function keys count up
// from 281, so f1 gives 282.
int CodeOf(const std::string& key) {
    if (key == "space") return ' ';
    if (key == "enter") return '\r';
    if (key == "escape") return 27;
    if (key.size() == 2 && key.front() == 'f') return 281 + (key.back() - '0');
    return key.size() == 1 ? key.front() : 0;
}

}  // namespace

FightScript::FightScript(std::string_view text) {
    constexpr int ticksOfAPress = 3, longestFight = 10 * 60 * 60;
    for (const std::string_view line : base::Split(text, '\n')) {
        if (line.empty() || line.front() < '0' || line.front() > '9') continue;
        std::istringstream words{std::string(line)};
        // The default period is as long as the whole range of 36000 ticks, so a step without a
        // period runs once.
        int first = 0, period = longestFight;
        std::string what, key;
        words >> first;
        // Reading 400+30 stops at the plus sign, which then counts as the sign of the period 30.
        if (words.peek() == '+') words >> period;
        words >> what;
        Vector2 from, to;
        int ticks = ticksOfAPress;
        const bool isKey = what == "key" && words >> key && CodeOf(key);
        if (isKey) {
            // If nothing follows the key, the read fails without a write, and the default of three
            // ticks stays.
            words >> ticks;
        } else if (what == "tap" && words >> from.x >> from.y) {
            to = from;
        } else if (what != "swipe" || !(words >> from.x >> from.y >> to.x >> to.y)) {
            throw base::FormatError("Invalid step in a fight script: " + std::string(line));
        }
        // A period below 1 is raised to 1, as the loop would otherwise never end.
        for (int tick = first; tick < longestFight; tick += std::max(1, period)) {
            if (isKey) {
                Add(tick, engine::Key{.Code = CodeOf(key), .Down = true});
                Add(tick + ticks, engine::Key{.Code = CodeOf(key)});
            } else {
                AddStroke(tick, from, to, ticks);
            }
        }
    }
    // Events of the same tick keep the order in which they were added.
    std::stable_sort(_events.begin(), _events.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });
}

// With 3 ticks, the finger is at shares 0, 1/3, 2/3 and 1 of the way on four successive ticks, and
// is lifted on the fifth. A tap passes the same point twice, so its moves stay in place.
void FightScript::AddStroke(int tick, Vector2 from, Vector2 to, int ticks) {
    for (int i = 0; i <= ticks; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(ticks);
        Add(tick + i,
            engine::Finger{.Position = engine::Lerp(from, to, share),
                           .Phase = i == 0 ? engine::TouchPhase::Began : engine::TouchPhase::Moved,
                           .Time = (tick + i) / 60.0});
    }
    Add(tick + ticks + 1, engine::Finger{.Position = to, .Phase = engine::TouchPhase::Ended});
}

void FightScript::Play(engine::Input& input, int tick) {
    const engine::Device& device = engine::Device::Current();
    const Vector2 screen{static_cast<float>(device.ScreenWidth),
                         static_cast<float>(device.ScreenHeight)};
    if (tick < _lastTick) _next = 0;  // a new fight has begun
    _lastTick = tick;
    // Events of skipped ticks are also sent, because everything up to the current tick is due.
    for (; _next < _events.size() && _events[_next].first <= tick; ++_next) {
        // Works on a copy, so that the stored position remains a fraction and can be scaled again
        // in the next fight.
        engine::Input::Event event = _events[_next].second;
        if (auto* const finger = std::get_if<engine::Finger>(&event)) {
            finger->Position = {finger->Position.x * screen.x, finger->Position.y * screen.y};
        }
        input.Push(std::move(event));
    }
}

}  // namespace game
