/*
 * Turns three lines into a menu icon or an arrow by tweening each line's position, width and
 * rotation to the values in a table. Binding applies the current state again, so a state set
 * earlier carries over to the newly bound lines.
 */
#include "screens/home/SettingsBackNav.h"

namespace ui {

using engine::Ease;

namespace {

struct Line {
    const char* Part;
    float Left, Top, Width, Rotation;
};
constexpr Line Hamburger[] = {
    {"line-0", 0, 0, 14, 0}, {"line-1", 0, 4, 14, 0}, {"line-2", 0, 8, 14, 0}};
// The outer lines shorten from 14 to 8 and tilt 45 in opposite directions to form the arrow's
// head.
constexpr Line Arrow[] = {
    {"line-0", 4, 4.5f, 8, -45}, {"line-1", 4, 4, 1.5f, 0}, {"line-2", 4, 3.5f, 8, 45}};

}  // namespace

SettingsBackNav::SettingsBackNav() : ButtonOfParts("button", {.Ground = "hamburger-arrow"}) {}

void SettingsBackNav::Bind() {
    ButtonOfParts::Bind();
    SetState(_curState);
}

void SettingsBackNav::SetState(SettingsBackNavState state) {
    using namespace MarbolenTween;
    constexpr float seconds = 0.5f;
    _curState = state;
    const auto sequence = _animState.Begin();
    Press.IsEnabled = false;
    for (const Line& line : state == SettingsBackNavState::ARROW ? Arrow : Hamburger) {
        Element* const part = Q(line.Part);
        if (!part) continue;
        sequence->Insert(0, Left(*part, line.Left, seconds, Ease::InOutQuad));
        sequence->Insert(0, Top(*part, line.Top, seconds, Ease::InOutQuad));
        sequence->Insert(0, Width(*part, line.Width, seconds, Ease::InOutQuad));
        // Starts from the present rotation, so reversing midway does not jump.
        sequence->Insert(0, Rotation(*part, part->TransformRotation().z, line.Rotation, seconds,
                                     Ease::InOutQuad));
    }
    sequence->InsertCallback(seconds, [this] { Press.IsEnabled = true; });
}

}  // namespace ui
