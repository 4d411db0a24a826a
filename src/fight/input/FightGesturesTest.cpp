/*
 * Replays written touch traces through `FightGestures` and compares the resulting actions as text.
 * `Play` parses a trace, feeds the events of each frame to its own input and gestures objects, and
 * tells which frames had actions. Frames without any are left out, so an expected text also states
 * that nothing else happened. The tests cover single and combined gestures, a low frame rate,
 * touches that belong to the UI, and pauses.
 */
#include "fight/input/FightGestures.h"

#include <gtest/gtest.h>

#include <sstream>

#include "base/Text.h"
#include "engine/device/Device.h"

namespace fight {
namespace {

using simulation::InputButtons;

/// Plays touches on a screen of 1000 by 500 pixels with 100 dots per inch. Returns the frames with
/// actions, such as "3 Dodge, 5 Block". The steps of a trace have the form "frame finger down x y",
/// with "move" and "up" as alternatives. Several steps in the same frame are distributed over its
/// duration. The UI covers the right edge of the screen.
std::string Play(std::string_view trace, int frames, bool canCharge,
                 std::pair<int, int> pause = {-1, -1}, int frameRate = 60) {
    engine::Device& device = engine::Device::Current();
    device.ScreenWidth = 1000;
    device.ScreenHeight = 500;
    device.Dpi = 100;
    engine::Input input;
    FightGestures gestures(input);
    gestures.Touches.IsOverUI = [](const TouchInstance& touch) {
        return touch.CurrentPosition.x > 900;
    };
    std::vector<std::pair<int, engine::Finger>> events;
    for (const std::string_view step : base::Split(trace, ',')) {
        std::istringstream words{std::string(step)};
        int frame = 0;
        std::string what;
        engine::Finger finger;
        // An "up" step has no coordinates, so the last two reads fail. The stream is created anew
        // for each step, which keeps the failure from affecting the next one.
        words >> frame >> finger.Index >> what >> finger.Position.x >> finger.Position.y;
        finger.Phase = what == "down"   ? engine::TouchPhase::Began
                       : what == "move" ? engine::TouchPhase::Moved
                                        : engine::TouchPhase::Ended;
        events.emplace_back(frame, finger);
    }
    std::string told;
    for (int frame = 0; frame < frames; ++frame) {
        const double now = static_cast<double>(frame) / frameRate;
        const auto isNow = [&](const auto& event) { return event.first == frame; };
        const auto count = std::count_if(events.begin(), events.end(), isNow);
        int passed = 0;
        for (auto [when, finger] : events) {
            if (when != frame) continue;
            // Spreads the events evenly so that the last one falls on `now`. With two events in
            // frame 3 at 60 frames per second, `now` is 0.05, and the times are about 0.0417 and
            // 0.05. Equal times would hide how fast the finger moved between them.
            finger.Time = now - (1 - static_cast<double>(++passed) / count) / frameRate;
            input.Push(finger);
        }
        input.Dispatch();
        // Both ends of the pause are included. The default of -1 matches no frame, since frames
        // start at 0. Events still reach the input during a pause, but `Cancel` takes the place of
        // `Update`.
        if (frame >= pause.first && frame <= pause.second) {
            gestures.Cancel();
            continue;
        }
        const FightGestures::Output output =
            gestures.Update({.Delta = 1.f / frameRate, .Now = now, .CanCharge = canCharge});
        std::string names;
        // Names the buttons in the order of their bits, which decides how expected texts are
        // written, such as "LightAttack Block". A button with a value above 64 would go unnoticed.
        for (int bit = 1; bit <= 64; bit *= 2) {
            const auto button = static_cast<InputButtons>(bit);
            if ((output.Buttons & button) != InputButtons::None)
                names += " " + std::string(base::TextOf(button));
        }
        if (output.TagIn) names += " TagIn" + std::to_string(output.TagIn);
        if (names.empty()) continue;
        if (!told.empty()) told += ", ";
        told += std::to_string(frame) + names;
    }
    return told;
}

TEST(FightGestures, ConvertTouchesToButtons) {
    struct Case {
        const char* What;
        const char* Trace;
        int Frames;
        bool CanCharge;
        const char* Told;
    };
    // The frame numbers follow from the time limits at 60 frames per second. A finger that goes
    // down in frame 1 has been held for 0.2 seconds in frame 13, so charging starts there. A lone
    // swipe down in frame 3 is told in frame 6, three frames later, because a second one might
    // follow; when it does on the other half, the enhanced tag-in is told at once, in frame 4.
    // That frame has no Block, because a swipe down also cancels the block.
    const Case cases[] = {
        {"a tap on the right attacks when it ends", "1 0 down 700 200, 4 0 up", 20, true,
         "4 LightAttack"},
        {"even within one frame", "1 0 down 700 200, 1 0 up", 20, true, "1 LightAttack"},
        {"alternating thumbs register every tap",
         "1 0 down 700 200, 3 0 up, 3 1 down 800 200, 5 1 up, 6 0 down 700 200, 7 0 up", 20, true,
         "3 LightAttack, 5 LightAttack, 7 LightAttack"},
        {"holding charges until the release", "1 0 down 700 200, 15 0 up", 20, true,
         "13 ChargeUpAction, 14 ChargeUpAction"},
        {"holding attacks once if nothing can be charged", "1 0 down 700 200, 30 0 up", 40, false,
         "13 LightAttack"},
        {"holding on the left blocks", "1 0 down 200 200, 3 0 up", 20, true, "1 Block, 2 Block"},
        {"block and attack at the same time", "1 0 down 200 200, 2 1 down 700 200, 3 1 up, 4 0 up",
         20, true, "1 Block, 2 Block, 3 LightAttack Block"},
        {"a swipe to the left dodges, and the rest of the touch is ignored",
         "1 0 down 700 200, 3 0 move 690 200, 4 0 move 660 200, 6 0 up", 20, true, "4 Dodge"},
        {"a swipe to the right is a medium attack", "1 0 down 700 200, 3 0 move 724 208, 5 0 up",
         20, true, "3 MediumAttack"},
        {"a slow movement isn't a swipe", "1 0 down 700 200, 3 0 move 706 200, 5 0 up", 20, true,
         "5 LightAttack"},
        {"a swipe up launches or throws", "1 0 down 700 200, 3 0 move 705 230, 5 0 up", 20, true,
         "3 Launcher Throw"},
        {"a swipe that starts and ends in the same frame",
         "1 0 down 700 200, 3 0 move 705 230, 3 0 up", 20, true, "3 Launcher Throw"},
        {"a swipe down tags in after the time limit for a second finger",
         "1 0 down 700 200, 3 0 move 700 170, 4 0 up", 20, true, "6 TagIn1"},
        {"two swipes down, one on each half, are an enhanced tag-in",
         "1 0 down 700 200, 1 1 down 200 200, 3 0 move 700 170, 4 1 move 200 170, 5 0 up, 5 1 up",
         20, true, "1 Block, 2 Block, 3 Block, 4 TagIn2"},
        {"two swipes down on the same half are a normal tag-in",
         "1 0 down 700 200, 1 1 down 800 200, 3 0 move 700 170, 4 1 move 800 170, 5 0 up, 5 1 up",
         20, true, "7 TagIn1"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Play(c.Trace, c.Frames, c.CanCharge), c.Told) << c.What;
    }
}

// At 15 frames per second, the four moves of frame 2 are about 17 milliseconds apart. The finger
// covers 15 pixels in one of these steps, but only 2 and 1 in the last two. Judging the speed by
// the end of the frame alone would miss the swipe.
TEST(FightGestures, RecognizeSwipesThatSlowDownWithinALongFrame) {
    EXPECT_EQ(Play("1 0 down 700 200, 2 0 move 702 200, 2 0 move 717 200, 2 0 move 719 200, "
                   "2 0 move 720 200, 3 0 up",
                   6, true, {-1, -1}, 15),
              "2 MediumAttack");
}

// What counts is where a finger goes down, with the UI beginning beyond x = 900. A finger that
// starts at 950 stays ignored when it moves to 880, while one that starts at 895 still taps after
// moving to 901. A finger on the UI neither ends a block nor prevents taps by another finger.
TEST(FightGestures, IgnoreTouchesThatBeganOnTheUI) {
    const std::pair<const char*, const char*> cases[] = {
        {"1 0 down 950 200, 1 0 up", ""},
        {"1 0 down 950 200, 3 0 move 955 230, 5 0 up", ""},
        {"1 0 down 950 200, 3 0 move 880 200, 30 0 up", ""},
        {"1 0 down 950 200, 3 1 down 700 200, 5 1 up, 9 0 up", "5 LightAttack"},
        {"1 1 down 200 200, 2 0 down 950 200, 3 0 up, 4 1 up", "1 Block, 2 Block, 3 Block"},
        {"1 0 down 895 200, 3 0 move 901 200, 5 0 up", "5 LightAttack"}};
    for (const auto& [trace, told] : cases) EXPECT_EQ(Play(trace, 40, true), told) << trace;
}

// The pause lasts from frame 4 to 8. A finger held since before it gives nothing, whether it lifts
// during the pause or long after. The swipe down of frame 3 would have become a tag-in in frame 6
// and is dropped as well. Frame 9 is the first one after the pause, and a new finger has to work
// there at once.
TEST(FightGestures, IgnoreTouchesThatWereHeldWhenAPauseBegan) {
    const std::pair<const char*, const char*> cases[] = {
        {"1 0 down 700 200, 6 0 up", ""},
        {"1 0 down 700 200, 30 0 up", ""},
        {"1 0 down 700 200, 3 0 move 700 170", ""},
        {"1 0 down 700 200, 6 0 up, 9 1 down 800 200, 11 1 up", "11 LightAttack"}};
    for (const auto& [trace, told] : cases) {
        EXPECT_EQ(Play(trace, 40, true, {4, 8}), told) << trace;
    }
}

}  // namespace
}  // namespace fight
