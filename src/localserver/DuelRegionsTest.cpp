/*
 * Checks the choice of a region, with its ties and fallbacks, and that the default region has a
 * display text in the client's strings.
 */
#include "localserver/DuelRegions.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Text.h"

namespace localserver {
namespace {

TEST(DuelRegions, ChoosesTheRegionWithTheLowestMaximumPing) {
    using DuelRegions::PickRegion;
    EXPECT_EQ(PickRegion({{"a", 40}, {"b", 80}}, {{"a", 120}, {"b", 90}}), "b");
    // The guest's 0 means not measured, so "a" is out although its larger number is only 40.
    EXPECT_EQ(PickRegion({{"a", 40}, {"b", 80}}, {{"a", 0}, {"b", 90}}), "b");
    EXPECT_EQ(PickRegion({{"a", 40}, {"b", 40}}, {{"b", 30}, {"a", 30}}), "a");
    EXPECT_EQ(PickRegion({{"a", 0}, {"b", 80}}, {{"c", 9}}), "b");
    EXPECT_EQ(PickRegion({{"a", 0}}, {}), "usw");
}

TEST(DuelRegions, IncludeOneWithANameForPlayers) {
    // The closing quote keeps a longer key from matching.
    const std::string text =
        "ID_SCREENS_PVP_BASE_REGION_" + base::ToUpperAscii(DuelRegions::DefaultRegion) + "\"";
    EXPECT_NE(base::ReadFile("content/config/client_strings.json").find(text), std::string::npos)
        << "players would see the region's code";
}

}  // namespace
}  // namespace localserver
