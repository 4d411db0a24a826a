#include "simulation/core/Frame.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "simulation/core/Simulation.h"
#include "simulation/core/ToySimulation.h"
#include "simulation/testing/Script.h"

namespace simulation::toy {
namespace {

TEST(ToySimulation, AnswersItsScript) {
    Toy toy;
    EXPECT_EQ(CheckScript(toy.Rules, toy.Assets, "src/simulation/core/scripts/CatchTheLowest.txt"),
              "");
}

}  // namespace
}  // namespace simulation::toy
