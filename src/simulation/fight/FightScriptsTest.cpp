#include <gtest/gtest.h>

#include "simulation/testing/Script.h"
#include "simulation/testing/TestSimulation.h"

namespace simulation {
namespace {

TEST(FightScripts, AreAnswered) {
    TestContent content;
    for (const auto& file : std::filesystem::directory_iterator("src/simulation/fight/scripts")) {
        EXPECT_EQ(CheckScript(content.Rules, content.Assets, file.path()), "") << file.path();
    }
}

}  // namespace
}  // namespace simulation
