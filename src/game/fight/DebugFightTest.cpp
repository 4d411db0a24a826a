/*
 * Starts the game directly in a debug fight that is described by its config, and checks where the
 * player arrives. A known opponent leads to the fight, which can be ended and reported even though
 * the same player has started another one meanwhile. An unknown opponent leads to the home screen.
 */
#include <gtest/gtest.h>

#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateGameplay.h"
#include "game/states/GameStateHome.h"
#include "modes/fighting/FightingManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/fighting/diagnostic/fighting.client.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"

namespace game {
namespace {

// Builds a startup config in which only the right team's hero varies between the tests.
nlohmann::json ConfigWith(const char* opponent) {
    return {{"FirstGameState", "GameStateGameplay"},
            {"Debug", {{"SkipTutorials", true}}},
            {"Gameplay",
             {{"Type", 1},
              {"SkipIntros", true},
              {"Online",
               {{"Environment", "courtyard"},
                {"LeftTeam", {{"MainCharacter", {{"TemplateID", "aska"}, {"Level", 7}}}}},
                {"RightTeam",
                 {{"AIProfile", {{"ID", "medium"}}},
                  {"MainCharacter", {{"TemplateID", opponent}}}}}}}}}};
}

// Waits until the game rests in either of the two possible states and returns its name. Accepting
// both lets a failed start show up at once as a wrong state instead of as a timeout.
std::string Arrive(TestGame& game) {
    EXPECT_TRUE(game.RunWhile([] {
        const auto& states = *GameStateManager::Instance();
        return states.IsTransitioning() ||
               (states.CurrentStateName() != GameStateGameplay::StateName &&
                states.CurrentStateName() != GameStateHome::StateName);
    }));
    return GameStateManager::Instance()->CurrentStateName();
}

TEST(DebugFights, StartFromTheConfigAndAreReportedToTheServer) {
    TestGame game(ConfigWith("borin"));
    EXPECT_EQ(Arrive(game), GameStateGameplay::StateName);
    auto& fighting = ManagerOf<modes::FightingManager>();
    // Stops the test here, because the next line dereferences the fight.
    ASSERT_TRUE(fighting.ActiveFight());
    EXPECT_EQ(fighting.ActiveFight()->FightType, modes::FightType::Debug);

    // Meanwhile, another program starts a computer fight for the same player.
    using namespace trov::services::fighting::diagnostic;
    DebugStartFightRequest request;
    request.mutable_left_team()->mutable_main()->set_template_i_d("aska");
    request.mutable_right_team()->mutable_main()->set_template_i_d("borin");
    // Uses the connection of the running game, so the server takes the request as coming from the
    // same player.
    const DebugFightingServiceClient other{ZEK::CurrentRoot()->CallInvoker()};
    const auto begun = other.DebugStartFight(request).Response();
    ASSERT_TRUE(game.RunWhile([&] { return !begun.IsDone(); }));
    EXPECT_NE(begun.Get().fight_i_d(), "");

    const auto end = fighting.EndActiveFight(modes::FightResultState::Win, {});
    ASSERT_TRUE(game.RunWhile([&] { return !end.IsDone(); }));
    // The first fight still ends with a result of its own type, although a second one was begun.
    EXPECT_EQ(end.Get()->FightType, "debug");
}

TEST(DebugFights, ReturnToTheHomeScreenIfTheOpponentIsUnknown) {
    TestGame game(ConfigWith("nobody"));
    EXPECT_EQ(Arrive(game), GameStateHome::StateName);
}

}  // namespace
}  // namespace game
