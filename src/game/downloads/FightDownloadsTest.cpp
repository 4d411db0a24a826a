/*
 * Checks which content keys are requested for a fight and for the download of everything, in a
 * test game that first runs up to its home screen. The parts build on one game: the parsed fight
 * setup serves both the key list and the lookup of a hero's data, and the home state's last config
 * is used again to enter the state that downloads everything.
 */
#include "game/downloads/FightDownloads.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "game/client/ZEK.h"
#include "game/fight/FightSetupCharacterExtensions.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateDownloadAll.h"
#include "game/states/GameStateHome.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/AssetsService.h"
#include "platform/core/Root.h"
#include "platform/testing/Parse.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "trov/assets/environments/common/environments.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/store/GameUIManager.h"

namespace game {
namespace {

TEST(FightDownloads, KnowTheArenaAndTheHeroesOfAFight) {
    using trov::assets::environments::common::Environment;
    TestGame game({{"FirstGameState", "GameStateHome"}});
    // Gives one environment two different scenes, so that the loop over the levels of detail below
    // can tell which of them was chosen.
    game.Server.Get<localserver::AssetsService>().Change<Environment>(
        "foundry", [](Environment& arena) {
            arena.set_arena("Courtyard");
            arena.set_arena_lod("Rooftop");
        });
    auto& states = *GameStateManager::Instance();
    // The keys are derived from loaded data, so the test waits until the environments and then the
    // roster's cosmetic items have arrived.
    EXPECT_TRUE(game.RunWhile([&] {
        return states.IsTransitioning() ||
               ui::GameUIManager::Instance().Store.State()->Environments.Ids().empty();
    }));
    auto& root = *ZEK::CurrentRoot();
    const auto& roster = root.MustGetManagerOfType<heroes::CharactersManager>();
    EXPECT_TRUE(game.RunWhile([&] { return roster.CosmeticItems().empty(); }));

    const auto setup = platform::Parse<trov::services::fighting::common::v1::FightSetup>(R"(
        environment: 'harbour' right {main {template_i_d: 'unknown'}}
        left {main {template_i_d: 'aska' special_move1 {template_i_d: 'unknown'}}})");
    // Unknown templates add no key: neither the right hero nor the special move shows up, and the
    // known hero and the arena are still requested.
    EXPECT_EQ(FightDownloads::DownloadFight(setup)->Keys,
              (std::vector<std::string>{"DownloadFight", "Assets/Scenes/arenas/Harbour.norvu",
                                        "aska_base_pose"}));
    using render::MxSceneLodId;
    // This refers to a global setting that outlives the test, hence the reset after the loop.
    MxSceneLodId& detail = render::MxRenderingConfig::Instance.sceneLodOverride;
    for (const auto& [wanted, scene] :
         {std::pair(MxSceneLodId::LOD0, "Courtyard"), {MxSceneLodId::LOD3, "Rooftop"}}) {
        detail = wanted;
        trov::services::fighting::common::v1::FightSetup fight;
        fight.set_environment("foundry");
        // The setup has no heroes, so the arena's scene is the last key.
        EXPECT_EQ(FightDownloads::DownloadFight(fight)->Keys.back(),
                  std::string("Assets/Scenes/arenas/") + scene + ".norvu");
    }
    detail = MxSceneLodId::Unspecified;

    const auto aska =
        FightSetupCharacterExtensions::GetPresentableFighterData(root, setup.left().main());
    EXPECT_EQ(aska->Name, "Aska");
    // The unknown special move makes the hero fall back to the default ones.
    EXPECT_TRUE(aska->UseDefaultSpecials);

    const auto all = FightDownloads::DownloadAll();
    EXPECT_TRUE(game.RunWhile([&] { return !all.IsDone(); }));
    for (const char* const key : {"Assets/Scenes/arenas/Harbour.norvu", "torv_base_pose"}) {
        // Counting finds missing keys as well as duplicates.
        EXPECT_EQ(std::ranges::count(all.Get()->Keys, key), 1) << key;
    }

    const auto home = std::static_pointer_cast<const GameStateHome::HomeConfig>(
        states.GetLastConfigForState<GameStateHome>());
    states.SwitchState<GameStateDownloadAll>(
        std::make_shared<GameStateDownloadAll::DownloadAllConfig>(
            home->ZekConfig, home->Authenticator, home->TutorialConfig));
    // Remembers that the state was entered. Without it, the loop could end before the switch
    // begins, and the final check would pass on the home screen that was never left.
    bool hasBeen = false;
    EXPECT_TRUE(game.RunWhile([&] {
        hasBeen |= states.CurrentStateName() == GameStateDownloadAll::StateName;
        return states.IsTransitioning() || !hasBeen;
    }));
    EXPECT_EQ(states.CurrentStateName(), GameStateHome::StateName);
}

}  // namespace
}  // namespace game
