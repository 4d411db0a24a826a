/*
 * Checks which simulation prototype a hero gets for the costume it wears. The test fills the
 * server's assets with one hero and two costumes, puts that hero into a player's state and reads
 * the prototype back from the team that FightSetups makes. A costume with its own prototype must
 * replace the hero's, and the others must not.
 */
#include "localserver/FightSetups.h"

#include <gtest/gtest.h>

#include "base/AssetGuid.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "localserver/AssetsService.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "localserver/heroes.pb.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/services/characters/common/v1/characters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace localserver {
namespace {

TEST(FightSetups, HeroesFightInTheirCostumes) {
    Server server;
    auto& assets = server.Get<AssetsService>();
    trov::assets::characters::common::Template config;
    config.mutable_q_asset()->set_asset("Fighters/Aska");
    assets.Put("characters", "aska", config);
    // An empty prototype leaves the look's asset field unset, which stands for a costume that has
    // no prototype of its own.
    const auto putCostume = [&](const std::string& id, const std::string& prototype) {
        trov::assets::cosmetics::common::presentables::CosmeticPresentable look;
        if (!prototype.empty()) look.mutable_q_asset()->set_asset(prototype);
        economy::assets::inventory::client::Item item;
        *item.mutable_presentables()->add_sources()->mutable_data() = PackAny(look);
        assets.Put("inventory", id, item);
    };
    putCostume("default", "");
    putCostume("lifeguard", "Fighters/AskaLifeguard");

    // No costume, a costume without a prototype and one without an item, as with "removed", all
    // expect the hero's own look.
    const std::pair<std::string, std::string> cases[] = {{"", "Fighters/Aska"},
                                                         {"default", "Fighters/Aska"},
                                                         {"lifeguard", "Fighters/AskaLifeguard"},
                                                         {"removed", "Fighters/Aska"}};
    for (const auto& [costume, prototype] : cases) {
        const auto team = server.Players.Run("me", [&](Player& me) {
            auto& own = me.State<Heroes>();
            own.set_has_begun(true);
            // The cases share the player "me", so without this the second case would add another
            // hero with the same id.
            own.clear_heroes();
            auto& hero = *own.add_heroes();
            hero.set_i_d("hero");
            hero.set_template_i_d("aska");
            hero.mutable_cosmetic()->set_cosmetic_i_d(costume);
            return server.Get<FightSetups>().TeamOf(me, {&hero.i_d(), 1});
        });
        const auto& fighter = team.main().character_q_asset();
        EXPECT_EQ(fighter.asset(), prototype) << costume;
        EXPECT_EQ(fighter.guid(), base::AssetGuid::FromPath(prototype).ToString()) << costume;
    }
}

}  // namespace
}  // namespace localserver
