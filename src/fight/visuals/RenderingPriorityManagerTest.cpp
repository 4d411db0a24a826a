/*
 * Checks the drawing order after each change of priority. The steps share one manager and build on
 * each other, so their order matters, and the result is read from the static layer mask.
 */
#include "fight/visuals/RenderingPriorityManager.h"

#include <gtest/gtest.h>

namespace fight {
namespace {

// The middle steps cover what is hidden: popping `team` beneath `later` changes nothing, and
// neither does setting the base to Right until `later` is popped. A fighter's handle is refused
// for the wrong side.
TEST(RenderingPriorityManager, TheLastPushedPriorityAppliesUntilItIsPopped) {
    using enum PlayerSide;
    RenderingPriorityManager priority;
    // The steps capture these by reference, so that a handle stored by one step can be popped by a
    // later one.
    int team = 0, later = 0, fighter = 0;
    // Layers from bottom to top: L and R are the sides, 1 and 2 the fighters.
    const std::pair<std::function<void()>, const char*> steps[] = {
        {[&] { priority.SetTeamPriority(Left); }, "R2 R1 L2 L1"},
        {[&] { team = priority.StackTeamPriority(Right); }, "L2 L1 R2 R1"},
        {[&] { later = priority.StackTeamPriority(Left); }, "R2 R1 L2 L1"},
        {[&] { fighter = priority.StackFighterPriority(Left, FighterPriority::Secondary); },
         "R2 R1 L1 L2"},
        {[&] { EXPECT_TRUE(priority.PopTeamPriority(team)); }, "R2 R1 L1 L2"},
        {[&] { priority.SetTeamPriority(Right); }, "R2 R1 L1 L2"},
        {[&] { EXPECT_TRUE(priority.PopTeamPriority(later)); }, "L1 L2 R2 R1"},
        {[&] { EXPECT_FALSE(priority.PopFighterPriority(Right, fighter)); }, "L1 L2 R2 R1"},
        {[&] { EXPECT_TRUE(priority.PopFighterPriority(Left, fighter)); }, "L2 L1 R2 R1"},
        {[&] { priority.SetFighterPriority(Right, FighterPriority::Secondary); }, "L2 L1 R1 R2"}};
    int number = 0;
    for (const auto& [step, expected] : steps) {
        step();
        static constexpr const char* Names[] = {"L1", "L2", "R1", "R2"};
        std::string shown;
        for (const auto layer : render::MxRenderingLayerMask::FighterLayerIndices) {
            // Relies on the fighter layers having the indexes 3 to 6 in the order of `Names`, so 5
            // becomes "R1".
            shown += std::string(shown.empty() ? "" : " ") + Names[static_cast<size_t>(layer) - 3];
        }
        EXPECT_EQ(shown, expected) << "after step " << ++number;
    }
}

}  // namespace
}  // namespace fight
