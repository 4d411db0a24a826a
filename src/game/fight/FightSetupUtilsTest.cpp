/*
 * Checks that preparing a setup for the relay removes buffs and variables from the fight and both
 * teams but leaves those of the heroes.
 */
#include "game/fight/FightSetupUtils.h"

#include <gtest/gtest.h>

#include "platform/testing/Parse.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace game {
namespace {

TEST(FightSetupUtils, RelaySetupsKeepOnlyTheHeroes) {
    using trov::services::fighting::common::v1::FightSetup;
    // Empty braces still mark a message as present, so it shows up in the text that is compared.
    const std::string hero =
        "main {identifier: 'a' character_buffs {} activity_vars {key: 'own' value {}}}";
    const std::string added = " team_buffs {} activity_vars {key: 'team' value {}}";
    const auto setup = platform::Parse<FightSetup>(
        "fight_i_d: 'f' fight_buffs {} activity_vars {key: 'fight' value {}} left {" + hero +
        added + "} right {" + hero + added + "}");
    const auto expected =
        platform::Parse<FightSetup>("fight_i_d: 'f' left {" + hero + "} right {" + hero + "}");
    // Comparing the whole text also reveals fields that were removed by mistake.
    EXPECT_EQ(FightSetupUtils::ForRelay(setup)->ShortDebugString(), expected.ShortDebugString());
}

}  // namespace
}  // namespace game
