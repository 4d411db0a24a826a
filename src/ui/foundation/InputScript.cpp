#include "ui/foundation/InputScript.h"

#include <algorithm>

#include "base/Exception.h"
#include "base/Text.h"
#include "engine/core/Clock.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

using toolkit::Vector2;

namespace {

toolkit::Element* Follow(toolkit::Element* element, const std::vector<std::string>& way) {
    for (const std::string& step : way) {
        toolkit::Element* next = nullptr;
        element->Walk([&](toolkit::Element& e) {
            const bool matches = step.starts_with('.')
                                     ? e.HasClass(step.substr(1))
                                     : e.Name() == step || toolkit::TypeOf(e).Text() == step;
            if (matches) next = &e;
            return !matches;
        });
        if (!next) return nullptr;
        element = next;
    }
    return element;
}

}  // namespace

InputScript::InputScript(std::string_view text) {
    for (const std::string_view line : base::Split(text, '\n')) {
        if (line.empty() || line.starts_with('#')) continue;
        if (line.front() >= '0' && line.front() <= '9') continue;
        Tap tap;
        bool isPlace = false;
        std::vector<float> place;
        for (const std::string_view word : base::Split(line, ' ')) {
            if (word.empty()) continue;
            if (word == "then" && tap.Way.empty()) {
                tap.IsInOrder = true;
            } else if (word == ">") {
                isPlace = true;
            } else if (!isPlace) {
                tap.Way.emplace_back(word);
            } else {
                place.push_back(std::strtof(std::string(word).c_str(), nullptr));
            }
        }
        if (isPlace && place.size() != 2) {
            throw base::FormatError("no place in an element: " + std::string(line));
        }
        if (isPlace) tap.Place = {place[0], place[1]};
        _taps.push_back(std::move(tap));
    }
}

std::optional<Vector2> InputScript::Find(Tap& tap) {
    auto* const screens = ScreenManager::Instance();
    // While a screen comes, parts whose turn is later stand still.
    if (screens && screens->CurrentState() == ScreenStates::TransitionIn) return std::nullopt;
    // The gates of tutorials lie on top of all screens.
    auto* const panel = screens && screens->Root() ? screens->Root()->GetPanel() : nullptr;
    auto* const element = panel ? Follow(&panel->Root(), tap.Way) : nullptr;
    if (!element) return std::nullopt;
    constexpr int rest = 5;  // frames; it may be on its way in
    const toolkit::Rect bound = element->WorldBound();
    const float now = engine::Time().time;
    if (bound == std::exchange(tap.LastSeen, bound)) {
        ++tap.FramesAtRest;
    } else {
        tap.FramesAtRest = 0;
        tap.RestsSince = now;
    }
    if (tap.FramesAtRest < rest) return std::nullopt;
    if (tap.IsInOrder && now - tap.RestsSince < 1) return std::nullopt;
    const Vector2 at = {bound.x + bound.width * tap.Place.x, bound.y + bound.height * tap.Place.y};
    auto* const hit = panel->Pick(at);
    if (!hit || !element->Contains(*hit)) return std::nullopt;
    for (auto* part = hit; part; part = part->Parent()) {
        if (part->HasClass("button--disabled")) return std::nullopt;
    }
    tap.Target = element->weak_from_this();
    return at;
}

bool InputScript::IsLost(const Tap& tap) {
    auto* const screens = ScreenManager::Instance();
    auto* const panel = screens && screens->Root() ? screens->Root()->GetPanel() : nullptr;
    auto* const element = panel ? Follow(&panel->Root(), tap.Way) : nullptr;
    if (!element) return false;
    const auto target = tap.Target.lock();
    if (!target || !target->GetPanel()) return true;
    const toolkit::Rect bound = element->WorldBound();
    const auto* const hit =
        panel->Pick({bound.x + bound.width * tap.Place.x, bound.y + bound.height * tap.Place.y});
    return hit && !element->Contains(*hit);
}

void InputScript::Play(engine::Input& input) {
    constexpr int framesOfATap = 3;
    const auto send = [&](engine::TouchPhase phase) {
        input.Push(engine::Finger{.Index = 0, .Position = _down, .Phase = phase});
    };
    if (_framesDown > 0) {
        if (--_framesDown > 0) return;
        send(engine::TouchPhase::Ended);
        if (IsLost(_pressed)) _taps.insert(_taps.begin(), std::move(_pressed));
        return;
    }
    for (auto tap = _taps.begin(); tap != _taps.end(); ++tap) {
        const bool isFirst = std::none_of(_taps.begin(), tap, [&](const Tap& earlier) {
            return earlier.Way.front() == tap->Way.front() || (earlier.IsInOrder && tap->IsInOrder);
        });
        const auto place = isFirst ? Find(*tap) : std::nullopt;
        if (!place) continue;
        const auto& panel = *ScreenManager::Instance()->Root()->GetPanel();
        const Vector2 pixels = panel.PanelToScreen(*place);
        _down = {pixels.x, engine::Device::Current().ScreenHeight - pixels.y};
        _framesDown = framesOfATap;
        _pressed = std::move(*tap);
        _taps.erase(tap);
        return send(engine::TouchPhase::Began);
    }
}

std::string InputScript::Next() const {
    const auto next = std::ranges::find(_taps, true, &Tap::IsInOrder);
    return next == _taps.end() ? "" : base::Join(next->Way, " ");
}

}  // namespace ui
