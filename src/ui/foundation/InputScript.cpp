/*
 * Turns the lines of a script into touches and typed text, one frame at a time. The constructor
 * parses the lines into `_taps`. `Play` takes the first one that `Find` reports as due, moves it
 * to `_pressed`, and leaves each further frame to `Press` until the finger is lifted; no other
 * line is looked at meanwhile. A tap whose target got lost goes back to the front of `_taps`.
 * Elements are looked up by path again whenever they are needed, as the interface may recreate
 * them between frames.
 */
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

// Each step is searched for below the match of the step before. There is no way back: if that
// match lacks the next step, other candidates for the earlier step aren't tried, and the result is
// null.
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

/// Tabs that aren't selected have the disabled style too, but can be clicked.
bool IsDisabled(const toolkit::Element& element) {
    // The ancestors count as well, since the element that was hit may be just the label inside a
    // disabled button.
    const auto isIn = [&](const char* className) {
        const auto* part = &element;
        while (part && !part->HasClass(className)) part = part->Parent();
        return part != nullptr;
    };
    return isIn("button--disabled") && !isIn("tabs");
}

toolkit::Panel* ThePanel() {
    auto* const screens = ScreenManager::Instance();
    return screens && screens->Root() ? screens->Root()->GetPanel() : nullptr;
}

}  // namespace

InputScript::Spot InputScript::Spot::Parse(const std::vector<std::string>& words) {
    Spot spot;
    const auto end = std::ranges::find(words, ">");
    spot.Way.assign(words.begin(), end);
    if (end == words.end()) return spot;
    // The ">" and two numbers make three words. "hero > 0.1" has only two from the ">" on, so it
    // throws.
    if (words.end() - end != 3) {
        throw base::FormatError("invalid position within an element: " + base::Join(words, " "));
    }
    spot.Place = {std::strtof(end[1].c_str(), nullptr), std::strtof(end[2].c_str(), nullptr)};
    return spot;
}

toolkit::Element* InputScript::Spot::Find() const {
    // Search the whole panel: the overlays of tutorials aren't part of any screen.
    auto* const panel = ThePanel();
    return panel ? Follow(&panel->Root(), Way) : nullptr;
}

// For an element at x = 20 with a width of 100, a place of 0.1 gives x = 30.
Vector2 InputScript::Spot::In(const toolkit::Element& element) const {
    const toolkit::Rect bound = element.WorldBound();
    return {bound.x + bound.width * Place.x, bound.y + bound.height * Place.y};
}

InputScript::Tap InputScript::Parse(std::string_view line) {
    const size_t open = line.find('"'), close = line.rfind('"');
    // Positions are equal if there is no quotation mark, or just one. Otherwise the text between
    // the first and the last mark is cut out and the rest parsed on its own, so the text may
    // contain spaces and words such as "to". The rest has no marks left, which ends the recursion.
    if (open != close) {
        Tap typing = Parse(std::string(line.substr(0, open)) + std::string(line.substr(close + 1)));
        typing.Text = line.substr(open + 1, close - open - 1);
        return typing;
    }
    std::vector<std::string> words;
    for (const std::string_view word : base::Split(line, ' ')) {
        if (!word.empty()) words.emplace_back(word);
    }
    const auto takeFirst = [&words](std::string_view word) {
        const bool isThere = !words.empty() && words.front() == word;
        if (isThere) words.erase(words.begin());
        return isThere;
    };
    Tap tap;
    tap.IsInOrder = takeFirst("then");
    // This must come after "then" has been erased, which invalidates iterators. If "drag" is
    // erased too, `to` is set again below; if not, the whole line is the path of `At`.
    auto to = words.end();
    if (takeFirst("drag")) {
        to = std::ranges::find(words, "to");
        // "drag hero slot" becomes "hero to slot". The insertion may move the words in memory, so
        // `to` takes the iterator that it returns.
        if (to == words.end() && words.size() == 2) to = words.insert(words.begin() + 1, "to");
        if (words.end() - to < 2) {
            throw base::FormatError("a drag needs a target: " + std::string(line));
        }
        tap.To = Spot::Parse({to + 1, words.end()});
    }
    tap.At = Spot::Parse({words.begin(), to});
    if (tap.At.Way.empty()) throw base::FormatError("no element: " + std::string(line));
    // "drag slot to > 0.1 0.5" has a target point but no target path, so the finger stays within
    // "slot".
    if (tap.To && tap.To->Way.empty()) tap.To->Way = tap.At.Way;
    return tap;
}

InputScript::InputScript(std::string_view text) {
    for (const std::string_view line : base::Split(text, '\n')) {
        if (line.empty() || line.starts_with('#')) continue;
        if (line.front() >= '0' && line.front() <= '9') continue;
        _taps.push_back(Parse(line));
    }
}

// Each call counts as one frame of rest, so call it at most once per frame for a tap.
std::optional<Vector2> InputScript::Find(Tap& tap) {
    auto* const screens = ScreenManager::Instance();
    // During a transition, elements that haven't started to move yet would seem to be at rest.
    if (screens && screens->CurrentState() == ScreenStates::TransitionIn) return std::nullopt;
    auto* const element = tap.At.Find();
    auto* const goal = tap.To ? tap.To->Find() : element;
    if (!element || !goal) return std::nullopt;
    constexpr int rest = 5;  // in frames; the element may still be moving into place
    const auto isAtRest = [](Spot& spot, const toolkit::Element& there) {
        const toolkit::Rect bound = there.WorldBound();
        // Stores the new bounds while comparing them with those of the last call. An element that
        // has just appeared therefore seldom counts as at rest on the first call.
        return bound == std::exchange(spot.LastSeen, bound);
    };
    const float now = engine::Time().time;
    // Evaluated before the condition below, so that the bounds of both ends are updated in each
    // call, even if one of them is moving.
    const bool isGoalAtRest = !tap.To || isAtRest(*tap.To, *goal);
    if (isAtRest(tap.At, *element) && isGoalAtRest) {
        ++tap.FramesAtRest;
    } else {
        tap.FramesAtRest = 0;
        tap.RestsSince = now;
    }
    if (tap.FramesAtRest < rest) return std::nullopt;
    if (tap.IsInOrder && now - tap.RestsSince < 1) return std::nullopt;
    const Vector2 at = tap.At.In(*element);
    auto* const hit = ThePanel()->Pick(at);
    // What lies at the point must be the element or a part of it; otherwise something covers it
    // and the tap has to wait.
    if (!hit || !element->Contains(*hit)) return std::nullopt;
    if (IsDisabled(*hit)) return std::nullopt;
    // A weak pointer, so that the script doesn't keep a removed element alive and `IsLost` can
    // tell it from a successor with the same path.
    tap.Target = element->weak_from_this();
    return at;
}

bool InputScript::IsLost(const Tap& tap) {
    auto* const element = tap.At.Find();
    // If nothing has the path any more, the tap isn't repeated: there is nothing left to press,
    // and the press itself may have closed the screen.
    if (!element) return false;
    const auto target = tap.Target.lock();
    if (!target || !target->GetPanel()) return true;
    const auto* const hit = ThePanel()->Pick(tap.At.In(*element));
    return hit && !element->Contains(*hit);
}

void InputScript::Play(engine::Input& input) {
    if (_pressed) return Press(input);
    for (auto tap = _taps.begin(); tap != _taps.end(); ++tap) {
        // A line waits for earlier ones that start with the same word, and a "then" line also for
        // earlier "then" lines. Only the start of a drag is compared, not its target.
        const bool isFirst = std::none_of(_taps.begin(), tap, [&](const Tap& earlier) {
            return earlier.At.Way.front() == tap->At.Way.front() ||
                   (earlier.IsInOrder && tap->IsInOrder);
        });
        const auto place = isFirst ? Find(*tap) : std::nullopt;
        if (!place) continue;
        _down = *place;
        _frames = 0;
        // Move the tap out before erasing its slot. The erasure invalidates the iterators of the
        // loop, so the function has to return right after.
        _pressed = std::move(*tap);
        _taps.erase(tap);
        return Press(input);
    }
}

// The finger goes down in frame 0. A tap lifts it in frame 3. A drag moves in frames 3 to 15 and
// lifts in frame 16.
void InputScript::Press(engine::Input& input) {
    constexpr int framesOfATap = 3, framesOfAWay = 12;
    const auto* const panel = ThePanel();
    if (!panel) return;
    const auto send = [&](engine::TouchPhase phase, Vector2 at) {
        const Vector2 pixels = panel->PanelToScreen(at);
        // The vertical axis is flipped: on a screen 720 pixels high, y = 100 becomes 620.
        const Vector2 up = {pixels.x, engine::Device::Current().ScreenHeight - pixels.y};
        input.Push(engine::Finger{.Index = 0, .Position = up, .Phase = phase});
    };
    const int frame = _frames++;
    if (frame == 0) return send(engine::TouchPhase::Began, _down);
    if (frame < framesOfATap) return;
    const auto lift = [&](bool again) {
        send(engine::TouchPhase::Ended, _down);
        if (again) {
            // The tap keeps its count of frames at rest. If the element hasn't moved, it can be
            // pressed again as soon as nothing is in the way.
            _taps.insert(_taps.begin(), std::move(*_pressed));
        } else if (!_pressed->Text.empty()) {
            input.Push(engine::Text{_pressed->Text});
        }
        _pressed.reset();
    };
    // A dragged element may follow the finger, so check for an obstruction only before the drag
    // starts.
    if (frame == framesOfATap && (!_pressed->To || IsLost(*_pressed))) {
        return lift(IsLost(*_pressed));
    }
    // The goal is looked up in each frame, so the finger follows it if it moves. If it vanishes,
    // the whole drag starts over.
    auto* const goal = _pressed->To->Find();
    if (!goal) return lift(true);
    const int left = framesOfATap + framesOfAWay - frame;
    if (left < 0) return lift(false);
    // Covers an equal share of the way that remains: 1/13 in frame 3, 1/12 in frame 4, and all of
    // it in frame 15, where `left` is 0.
    _down += (_pressed->To->In(*goal) - _down) * (1.f / static_cast<float>(left + 1));
    send(engine::TouchPhase::Moved, _down);
}

std::string InputScript::Next() const {
    // A line in progress has already left `_taps`, so this finds the one after it.
    const auto next = std::ranges::find(_taps, true, &Tap::IsInOrder);
    return next == _taps.end() ? "" : base::Join(next->At.Way, " ");
}

}  // namespace ui
