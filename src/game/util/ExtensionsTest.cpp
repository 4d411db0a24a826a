/*
 * Checks splits and cuts on one rectangle of 100 by 40. The cuts shrink it in turn, so each
 * expectation depends on those before it.
 */
#include "game/util/Extensions.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using engine::Rect;

TEST(RectExtensions, CutsAndSplits) {
    Rect rect{0, 0, 100, 40};
    EXPECT_EQ(RectExtensions::SplitHorizontal(rect, 3, 5),
              (std::vector<Rect>{{0, 0, 30, 40}, {35, 0, 30, 40}, {70, 0, 30, 40}}));
    // 0 columns act as one; the rows are (40 - 10) / 2 = 15 high.
    EXPECT_EQ(RectExtensions::SplitGrid(rect, 2, 0, 10),
              (std::vector<std::vector<Rect>>{{{0, 0, 100, 15}}, {{0, 25, 100, 15}}}));
    EXPECT_EQ(RectExtensions::CutRight(rect, 20), (Rect{80, 0, 20, 40}));
    EXPECT_EQ(RectExtensions::CutBottom(rect, 10), (Rect{0, 30, 80, 10}));
    EXPECT_EQ(RectExtensions::CutTop(rect, 5), (Rect{0, 0, 80, 5}));
    EXPECT_EQ(RectExtensions::CutLeft(rect, 200), (Rect{0, 5, 80, 25}));
    EXPECT_EQ(rect, (Rect{80, 5, 0, 25}));
}

}  // namespace
}  // namespace game
