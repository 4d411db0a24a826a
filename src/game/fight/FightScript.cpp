#include "game/fight/FightScript.h"

#include <algorithm>
#include <sstream>

#include "base/Exception.h"
#include "base/Text.h"
#include "engine/device/Device.h"

namespace game {

using engine::Vector2;

namespace {

int CodeOf(const std::string& key) {
    if (key == "space") return ' ';
    if (key == "enter") return '\r';
    if (key == "escape") return 27;
    return key.size() == 1 ? key.front() : 0;
}

}  // namespace

FightScript::FightScript(std::string_view text) {
    constexpr int ticksOfAPress = 3;
    for (const std::string_view line : base::Split(text, '\n')) {
        if (line.empty() || line.front() < '0' || line.front() > '9') continue;
        std::istringstream words{std::string(line)};
        int tick = 0;
        std::string what, key;
        words >> tick >> what;
        Vector2 from, to;
        if (what == "key" && words >> key && CodeOf(key)) {
            int ticks = ticksOfAPress;
            words >> ticks;
            Add(tick, engine::Key{.Code = CodeOf(key), .Down = true});
            Add(tick + ticks, engine::Key{.Code = CodeOf(key)});
        } else if (what == "tap" && words >> from.x >> from.y) {
            AddStroke(tick, from, from, ticksOfAPress);
        } else if (what == "swipe" && words >> from.x >> from.y >> to.x >> to.y) {
            AddStroke(tick, from, to, ticksOfAPress);
        } else {
            throw base::FormatError("Not a step of a fight: " + std::string(line));
        }
    }
    std::stable_sort(_events.begin(), _events.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });
}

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
    auto next = _events.begin();
    for (; next != _events.end() && next->first <= tick; ++next) {
        if (auto* const finger = std::get_if<engine::Finger>(&next->second)) {
            finger->Position = {finger->Position.x * screen.x, finger->Position.y * screen.y};
        }
        input.Push(std::move(next->second));
    }
    _events.erase(_events.begin(), next);
}

}  // namespace game
