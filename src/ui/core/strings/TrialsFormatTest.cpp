/*
 * Compares the texts for trials with the expected ones in a single table. The test adds no
 * translations, so the formats are the compiled-in English ones.
 */
#include "ui/core/strings/TrialsFormat.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

TEST(TrialsFormat, FormatsNumbersAndNames) {
    using namespace TrialsFormat;
    // Many values sit at a limit: zero points, more runs used than allowed, no limit on runs, no
    // rank yet, and a multiplier that rounds to no change.
    const std::pair<std::string, const char*> cases[] = {
        {Points(1'234'567), "1,234,567"},
        {Points(-1500), "-1,500"},
        {SignedPoints(250), "+250"},
        {SignedPoints(0), "0"},
        {SignedPoints(-1), "-1"},
        {RunsLeftText(3, 1), "RUNS LEFT: 2/3"},
        {RunsLeftText(3, 5), "RUNS LEFT: 0/3"},
        {RunsLeftText(0, 2), ""},
        {Title("Trial of Embers"), "TRIAL OF EMBERS"},
        {TierLabel(0), "TIER 1"},
        {RankText(0), "RANK —"},
        {RankText(1234), "RANK #1,234"},
        {EnergyMultiplier(1.25), "+25%"},
        {EnergyMultiplier(1.125), "+12.5%"},
        {EnergyMultiplier(1), "+0%"},
        {EnergyMultiplier(0.9), "-10%"},
        {EnergyMultiplier(0.9999), "+0%"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

}  // namespace
}  // namespace ui
