/*
 * Checks where the buffs of a mission end up in a fight and when they are in force. One mission
 * with three encounters, of which only "won" is completed, is added to three fights. The template
 * ids found on each side, main hero and bench then show which buffs were applied.
 */
#include "localserver/MissionBuffs.h"

#include <gtest/gtest.h>

#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"

namespace localserver {
namespace {

using missions::assets::missions::common::MissionBuff;
using trov::services::fighting::common::v1::FightSetup;

void Add(const std::string& id, const std::string& owner,
         google::protobuf::RepeatedPtrField<MissionBuff>& buffs) {
    MissionBuff& buff = *buffs.Add();
    buff.set_owner(owner);
    buff.mutable_buff_templates()->add_templates()->set_template_i_d(id);
}

TEST(MissionBuffs, ReachTheirFightersWhileTheyAreInForce) {
    MissionBuffs::Mission mission;
    Add("all", "fight", *mission.mutable_mission_buffs());
    Add("coins", "player", *mission.mutable_mission_buffs());
    // The ids name the encounter and the kind of buff, so the strings expected below show where
    // each buff came from.
    for (const char* const node : {"here", "won", "ahead"}) {
        auto& encounter = *mission.add_encounters();
        encounter.set_i_d(node);
        encounter.set_node_i_d(node);
        const std::string id = node;
        Add(id, "fight_r_m", *encounter.mutable_encounter_buffs());
        Add("until-" + id, "fight_l", *encounter.mutable_global_buffs()->mutable_buffs());
        auto& linked = *encounter.mutable_linked_buffs();
        linked.set_activate_on_encounter_completion(true);
        linked.add_linked_encounters("here");
        Add("since-" + id, "fight_l_b", *linked.mutable_buffs());
    }
    MissionBuffs::MissionState state;
    state.add_completed_nodes("won");

    FightSetup fight;
    // The bench must exist beforehand, because the last case expects that bench buffs don't create
    // one.
    fight.mutable_left()->mutable_bench();
    MissionBuffs::AddTo(fight, mission, mission.encounters(0), state);
    const auto ids = [](const auto& buffs) {
        std::string text;
        for (const auto& buff : buffs.buffs()) text += buff.template_i_d() + " ";
        return text;
    };
    EXPECT_EQ(ids(fight.fight_buffs()), "all ");
    // Global buffs hold until their encounter is completed, so "until-won" is missing. The linked
    // buffs below work the other way round, so only "since-won" is there.
    EXPECT_EQ(ids(fight.left().team_buffs()), "until-here until-ahead ");
    EXPECT_EQ(ids(fight.left().bench().character_buffs()), "since-won ");
    EXPECT_EQ(ids(fight.right().main().character_buffs()), "here ");

    FightSetup elsewhere;
    elsewhere.mutable_left()->mutable_bench();
    // The linked buffs name only "here", so a fight at "ahead" gets none of them.
    MissionBuffs::AddTo(elsewhere, mission, mission.encounters(2), state);
    EXPECT_EQ(ids(elsewhere.left().bench().character_buffs()), "") << "these buffs aren't linked";

    FightSetup alone;
    MissionBuffs::AddTo(alone, mission, mission.encounters(0), state);
    EXPECT_FALSE(alone.left().has_bench());
}

}  // namespace
}  // namespace localserver
