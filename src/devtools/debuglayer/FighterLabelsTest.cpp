/*
 * Starts a fight and checks that the in-world elements below the fighters of both teams appear
 * only once the store is told to show them. The game first finishes its state transition, then the
 * labels component is created, and the fight runs until its visuals are ready. The two counts
 * therefore differ only through the dispatched setting.
 */
#include "devtools/debuglayer/FighterLabels.h"

#include <gtest/gtest.h>

#include "engine/core/CreateKept.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "game/fight/FightControls.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/startup/PlayFight.h"
#include "game/states/GameStateHome.h"
#include "screens/hud/EntityInWorld.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace devtools {
namespace {

TEST(FighterLabels, AreShownOnAllFightersOnceEnabled) {
    game::TestGame game{{{"FirstGameState", game::GameStateHome::StateName}}};
    const auto* const states = game::GameStateManager::Instance();
    ASSERT_TRUE(game.RunWhile([&] { return states->IsTransitioning(); }));
    engine::CreateKept<FighterLabels>("FighterLabels");
    const auto fight = game::PlayFight("Computers");
    ASSERT_TRUE(game.RunWhile([&] {
        return !fight::GameBehaviour::Instance() || !fight::GameBehaviour::Instance()->IsReady();
    }));
    const auto count = [&] {
        // Two frames let a change that was just dispatched take effect before the labels are
        // counted.
        game.Application->Run(2);
        size_t labels = 0;
        for (const auto* const team :
             {fight::GameBehaviour::GetLeftTeam(), fight::GameBehaviour::GetRightTeam()}) {
            for (auto* const fighter : team->Entities()) {
                labels +=
                    fighter->SceneNode().GetComponentsInChildren<ui::EntityInWorld>(true).size();
            }
        }
        return labels;
    };
    EXPECT_EQ(count(), 0);
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetInWorldUIVisibility(true));
    EXPECT_EQ(count(), 4);
    // Leaves the fight, and the frames that follow let the task from `PlayFight` finish.
    game::FightControls::GoFromGameToUI();
    EXPECT_TRUE(game.RunWhile([&] { return !fight.IsDone(); }));
}

}  // namespace
}  // namespace devtools
