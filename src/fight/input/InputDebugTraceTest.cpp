/*
 * Feeds a fixed series of polls to one snapshot and checks which events each of them adds to the
 * trace, then checks that the full trace keeps only the latest ones.
 */
#include "fight/input/InputDebugTrace.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace fight {
namespace {

using simulation::InputButtons;

TEST(InputDebugTrace, RecordsNewInputOfEachPoll) {
    const engine::World world;
    using enum InputDebugEventKind;
    struct Poll {
        InputButtons Fingers = InputButtons::None;
        InputButtons Keys = InputButtons::None;
        SwipeOutput Swipe;
        bool IsOverUI = false;
    };
    constexpr auto block = InputButtons::Block, light = InputButtons::LightAttack,
                   none = InputButtons::None;
    // Only changes are expected: a block that goes on isn't recorded again, and repeating the
    // charge poll adds nothing. Two keys pressed at once give one `Keyboard` event. The last poll
    // releases everything, so each round starts from the same state.
    const std::pair<Poll, std::vector<InputDebugEventKind>> polls[] = {
        {{block}, {BlockStart}},
        {{block | light}, {Tap}},
        {{InputButtons::Dodge, none, {1, SwipeDirection::Left}}, {SwipeLeft, BlockEnd}},
        {{none, none, {2, SwipeDirection::Down}}, {DoubleSwipeDown}},
        {{InputButtons::ChargeUpAction, none, {}, true}, {LongPressCharge, CancelledByUI}},
        {{InputButtons::ChargeUpAction, none, {}, true}, {}},
        {{none, light | block}, {Keyboard}},
        {{}, {BlockEnd}}};
    InputDebugSnapshot snapshot;
    for (int round = 0; round < 4; ++round) {
        for (const auto& [poll, events] : polls) {
            // The trace outlives the snapshot and may already hold events, so new ones are counted
            // by the difference in versions.
            const int before = InputDebugTrace::Version();
            snapshot.Poll({.Buttons = poll.Fingers, .Swipe = poll.Swipe}, poll.Keys, poll.IsOverUI);
            std::vector<InputDebugEventKind> recorded;
            // Counts down because index 0 is the latest event. With two new events, it reads index
            // 1 and then 0, which is the order of recording.
            for (int i = InputDebugTrace::Version() - before; i > 0; --i) {
                recorded.push_back(InputDebugTrace::Get(i - 1).Kind);
                EXPECT_EQ(InputDebugTrace::Get(i - 1).LattixBits, poll.Fingers | poll.Keys);
            }
            EXPECT_EQ(recorded, events);
        }
    }
    // Four rounds of nine events make 36, more than the 24 that fit, so the oldest 12 have been
    // overwritten.
    EXPECT_EQ(InputDebugTrace::Count(), InputDebugTrace::Capacity);
    // Each of the four rounds records nine events, so the oldest one left is the fourth of the
    // second round.
    EXPECT_EQ(InputDebugTrace::Get(InputDebugTrace::Capacity - 1).Kind, BlockEnd);
}

}  // namespace
}  // namespace fight
