/*
 * Shows touch input during a training fight: the areas of the block and attack buttons, and the
 * fingers with their trails and releases. The two parts have separate settings. FollowFingers
 * updates the stored finger states from the engine's input, and AddFingers then draws them, so it
 * has to run second. Positions are stored in screen coordinates and converted by ToLocal when they
 * are drawn.
 */
#include "devtools/framedata/InputDebugOverlay.h"

#include <algorithm>

#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "engine/core/World.h"
#include "fight/input/GameInput.h"
#include "toolkit/core/Panel.h"

namespace devtools {

using toolkit::Color, toolkit::PathStep, toolkit::Vector2;

namespace {

// In seconds.
constexpr double TrailLifetime = 0.5, FlashLifetime = 0.3;
// A released finger's ring starts at this radius and grows to twice of it.
constexpr float MarkerRadius = 10;

constexpr Color ColorIdle{1, 1, 1, 0.8f};
constexpr Color ColorMoving{1, 0.9f, 0.2f, 0.8f};
constexpr Color ColorCompleted{1, 0.3f, 0.25f, 0.8f};
constexpr Color ColorTrail{1, 0.9f, 0.2f, 0.35f};
constexpr Color ColorFlash{1, 1, 1, 0.6f};
constexpr Color ColorRegionStroke{0.3f, 0.9f, 1, 0.5f};
constexpr Color ColorBlockFill{0.2f, 0.4f, 1, 0.12f};
constexpr Color ColorAttackFill{1, 0.5f, 0.15f, 0.12f};
constexpr Color ColorRegionLabel{1, 1, 1, 0.4f};

PathStep Circle(Vector2 center, float radius) { return {PathStep::Arc, center, radius, 0, 360}; }

}  // namespace

InputDebugOverlay::Content InputDebugOverlay::Tick() {
    const bool isActive = FrameDataTracker::Instance().IsActive();
    const fight::GameInput* const input = fight::GameInput::Instance();
    const double now = engine::Time().realtime;
    Content content;
    // The regions need the game input, but fingers can be followed without it; then none of them
    // counts as completed.
    if (isActive && InputDebugSettings::Regions && input) AddRegions(content, *input);
    if (isActive && InputDebugSettings::TouchMarkers) {
        FollowFingers(input, now);
        AddFingers(content, now);
    } else {
        // Forgets the fingers, so that switching the markers on again doesn't bring back old
        // trails or releases.
        _fingers = {};
        _releases.clear();
    }
    return content;
}

// Updates the state of each finger that is down, then finds the released ones by comparing with
// the previous call. Trails and releases have a maximum length, beyond which the oldest entry
// goes.
void InputDebugOverlay::FollowFingers(const fight::GameInput* input, double now) {
    constexpr size_t mostSamples = 32, mostReleases = 8;
    constexpr float leastStep = 4;
    std::array<bool, 10> areDown{};
    for (const engine::Finger& finger : engine::World::Current().Input.Fingers()) {
        if (finger.Index < 0 || finger.Index >= std::ssize(_fingers)) continue;
        areDown[finger.Index] = true;
        FingerState& state = _fingers[finger.Index];
        // A new touch replaces the whole state, including the trail that the last touch with this
        // index left behind.
        if (!state.Active) state = {.Active = true, .Position = finger.Position};
        // Measured from the last recorded position, not from the last tick. Jitter is ignored, but
        // slow movement adds up: two steps of 3 in the same direction give 0, then 6, and the
        // second one is recorded.
        state.Moving = (finger.Position - state.Position).Length() >= leastStep;
        if (state.Moving || state.Trail.empty()) {
            state.Position = finger.Position;
            state.Trail.push_back({finger.Position, now});
            if (state.Trail.size() > mostSamples) state.Trail.pop_front();
        }
        state.Completed = input && std::ranges::any_of(input->Gestures().Touches.ActiveTouches(),
                                                       [&](const fight::TouchInstance& touch) {
                                                           return touch.TouchID == finger.Index &&
                                                                  touch.Completed;
                                                       });
    }
    // Runs after the loop above, as a finger counts as released only if it is missing from the
    // entire list. Its trail stays, so that it can fade out.
    for (size_t i = 0; i < _fingers.size(); ++i) {
        FingerState& state = _fingers[i];
        if (state.Active && !areDown[i]) {
            _releases.push_back({state.Position, now});
            if (_releases.size() > mostReleases) _releases.pop_front();
        }
        state.Active = areDown[i];
    }
}

void InputDebugOverlay::AddRegions(Content& content, const fight::GameInput& input) const {
    constexpr int staleFrames = 5;
    const fight::InputDebugSnapshot& last = input.DebugSnapshot();
    // An old snapshot could show a button as pressed long after the last poll. A difference of 5
    // frames is still accepted, 6 is not.
    const bool isStale = engine::Time().frame - last.PollFrame > staleFrames;
    const auto add = [&](const fight::FightButton& button, const char* name, Color fill,
                         bool isPressed) {
        const engine::Rect& bounds = button.Bounds;
        if (isPressed && !isStale) fill.a *= 2.5f;
        // ToLocal flips the y axis, so Bottom() yields the upper corner here and bounds.y the
        // lower one.
        const Vector2 topLeft = ToLocal({bounds.x, bounds.Bottom()});
        const Vector2 bottomRight = ToLocal({bounds.Right(), bounds.y});
        Shape& region =
            content.Shapes.emplace_back(Shape{.Fill = fill, .Stroke = ColorRegionStroke});
        AddRect(region.Path,
                {topLeft.x, topLeft.y, bottomRight.x - topLeft.x, bottomRight.y - topLeft.y});
        const Vector2 middle = (topLeft + bottomRight) * 0.5f;
        content.Captions.push_back({name, {middle.x - 20, middle.y}, ColorRegionLabel});
    };
    const fight::FightGestures& gestures = input.Gestures();
    add(gestures.BlockButton, "BLOCK", ColorBlockFill, last.BlockOutput.Pressed);
    add(gestures.AttackButton, "ATTACK", ColorAttackFill, last.AttackOutput.Pressed);
}

void InputDebugOverlay::AddFingers(Content& content, double now) const {
    // Includes fingers that are no longer down, whose trails remain until their samples are too
    // old.
    for (const FingerState& finger : _fingers) {
        Shape trail{.Stroke = ColorTrail, .StrokeWidth = 3};
        for (const Sample& sample : finger.Trail) {
            if (now - sample.Time > TrailLifetime) continue;
            trail.Path.push_back(
                {trail.Path.empty() ? PathStep::Move : PathStep::Line, ToLocal(sample.Position)});
        }
        // A single point makes no line, which is the case for a finger that has just touched down.
        if (trail.Path.size() > 1) content.Shapes.push_back(std::move(trail));
    }
    for (const Sample& release : _releases) {
        // Runs from 0 to 1 over the flash's lifetime. After 0.15 seconds it is 0.5, which gives a
        // radius of 15 and half of the initial opacity.
        const auto age = static_cast<float>((now - release.Time) / FlashLifetime);
        if (age > 1) continue;
        Color color = ColorFlash;
        color.a *= 1 - age;
        content.Shapes.push_back(
            {.Path = {Circle(ToLocal(release.Position), MarkerRadius * (1 + age))},
             .Stroke = color,
             .StrokeWidth = 2});
    }
    for (const FingerState& finger : _fingers) {
        if (!finger.Active) continue;
        // Completed takes precedence, as a finger can still be moving after its gesture was
        // recognized.
        content.Shapes.push_back({.Path = {Circle(ToLocal(finger.Position), MarkerRadius)},
                                  .Fill = finger.Completed ? ColorCompleted
                                          : finger.Moving  ? ColorMoving
                                                           : ColorIdle});
    }
}

// Screen coordinates count y from the bottom and the panel from the top: with 1080 pixels, a y of
// 1000 becomes 80 before the conversion to panel units.
Vector2 InputDebugOverlay::ToLocal(Vector2 screen) const {
    const toolkit::Panel& panel = *GetPanel();
    return PanelToLocal(panel.ScreenToPanel({screen.x, panel.Pixels().y - screen.y}));
}

}  // namespace devtools
