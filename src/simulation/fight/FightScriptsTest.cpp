/*
 * Turns each script in the folder into a test of its own, which passes when CheckScript returns an
 * empty string.
 */
#include <gtest/gtest.h>

#include <set>

#include "simulation/testing/Script.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

// The path is relative, so the tests must be started from the directory that contains "src".
const std::filesystem::path Folder = "src/simulation/fight/scripts";

/// Returns the names of the scripts without ".txt".
std::set<std::string> Scripts() {
    std::set<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(Folder)) {
        names.insert(file.path().stem());
    }
    return names;
}

class FightScripts : public testing::TestWithParam<std::string> {};

// GoogleTest accepts only letters, digits and underscores in these names, so a script's file name
// is limited to them.
INSTANTIATE_TEST_SUITE_P(, FightScripts, testing::ValuesIn(Scripts()),
                         [](const auto& info) { return info.param; });

TEST_P(FightScripts, MatchTheirExpectedOutput) {
    TestContent content;
    EXPECT_EQ(CheckScript(content.Rules, content.Assets, Folder / (GetParam() + ".txt")), "");
}

}  // namespace
}  // namespace simulation
