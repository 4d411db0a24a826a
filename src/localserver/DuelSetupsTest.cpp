/*
 * Makes many duels between two computer sides without a mode and compares the set of arenas drawn
 * with the set that allows duels, so a forbidden arena and a missed one both fail.
 */
#include "localserver/DuelSetups.h"

#include <gtest/gtest.h>

#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/environments/common/environments.pb.h"

namespace localserver {
namespace {

TEST(DuelSetups, UseAllArenasThatAllowDuels) {
    Server server;
    auto& assets = server.Get<AssetsService>();
    assets.Put("characters", "aska", trov::assets::characters::common::Template());
    for (const char* const id : {"courtyard", "foundry", "rooftop"}) {
        trov::assets::environments::common::Environment arena;
        // Converting one operand to std::string compares the text; two C strings would be compared
        // by address.
        arena.set_allowed_in_p_v_p(id != std::string("courtyard"));
        assets.Put("environments", id, arena);
    }
    DuelSetups::Side computer{.PlayerID = "computer", .IsComputer = true};
    computer.Heroes.mutable_main_character()->set_character_template_i_d("aska");
    std::set<std::string> used;
    // If both arenas are equally likely, 100 draws miss one of them with a chance of 2 * 0.5^100.
    for (int duel = 0; duel < 100; ++duel) {
        const auto setup = server.Get<DuelSetups>().Make(computer, computer, "", nullptr);
        used.insert(setup.fight_setup().environment());
    }
    EXPECT_EQ(used, (std::set<std::string>{"foundry", "rooftop"}));
}

}  // namespace
}  // namespace localserver
