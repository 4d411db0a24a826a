/*
 * Runs buff previews through a test client and a local server. Missions are defined with templates
 * whose value is ten times a mission's level, so the names in a preview show both which buffs were
 * chosen and which level was used. Active buffs come from the server, mission states are applied
 * directly to the manager. Each preview is reduced to one string, which makes the order of the
 * buffs part of what is tested.
 */
#include "missions/state/BuffPreviews.h"

#include "base/WorkerPool.h"
#include "localserver/BuffsService.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/testing/MissionsTest.h"
#include "platform/buffs/Buffs.h"
#include "platform/buffs/BuffsTestUtils.h"

namespace missions {
namespace {

using platform::Parse;

class BuffPreviewsTest : public MissionsTest {
protected:
    BuffPreviewsTest() {
        platform::BuffsTestUtils::RegisterTestProviders(client.Get<platform::BuffsManager>());
    }

    /// Returns a buff whose value is ten times the level that `key` refers to.
    static std::string Buff(const std::string& name, const std::string& key = "mission_level") {
        // With this curve, level 3 gives 30 and level 7 gives 70.
        auto data = Parse<zek::assets::buffs::common::BuffTemplateCurveWithSource>(
            "curve {segments {polynomial {d {value: 655360}}}} source_for_x {source: "
            "'buffs:source:missions' key: '" +
            key + "'}");
        assets::missions::common::MissionBuff buff;
        auto& shown = *buff.mutable_buff_templates()->add_templates();
        // The value replaces the placeholder: "all" at level 3 is shown as "all30".
        shown.mutable_presentable()->mutable_name_localized()->set_translated(name + "{0}");
        shown.mutable_buff_data()->set_type("buffs:test");
        *shown.mutable_buff_data()->mutable_type_data()->mutable_data() =
            zek::assets::proto2any::common::Pack(data);
        // Text in braces, so that it can be put after a field name in a mission's definition.
        return "{" + buff.ShortDebugString() + "}";
    }
    // Lists the resolved buffs first, in the order of their groups, then the active ones by
    // instance id. Each name is followed by a space, the last one too.
    static std::string Names(const MissionManager::BuffsPreview& preview) {
        if (preview.second) return "failed";
        std::string names;
        for (const auto& instance : preview.first.AllMissionBuffInstancesForEncounter()) {
            for (const auto& buff : instance.buff_instances().buffs()) names += Name(buff) + " ";
        }
        for (const auto& buff : preview.first.ActiveMissionBuffs) {
            names += buff->buff_instance().instance_i_d() + " ";
        }
        return names;
    }
};

TEST_F(BuffPreviewsTest, ShowTheBuffsOfTheMissionAndOfEachEncounter) {
    // Encounter x on node a has a local buff and a global one that applies until x is completed.
    // Encounter y on node b has a linked buff that applies from its completion on. The empty
    // `mission_buffs` entry must leave no trace in the results.
    client.Assets.Put("missions", "m",
                      Parse<Mission>("i_d: 'm' mission_buffs " + Buff("all") + " mission_buffs " +
                                     Buff("of-n", "n") + R"( mission_buffs {}
            mission_map {nodes {i_d: 'a'} nodes {i_d: 'b'}}
            encounters {i_d: 'x' node_i_d: 'a' encounter_buffs )" +
                                     Buff("local") + " global_buffs {buffs " + Buff("until") +
                                     "}} encounters {i_d: 'y' node_i_d: 'b' linked_buffs "
                                     "{activate_on_encounter_completion: true buffs " +
                                     Buff("since") + "}}"));
    client.LoadAssets();
    Login();
    // All of them target the id 'm' and are endless, so the time of the lookup doesn't affect the
    // result.
    const auto active = [](const std::string& id, const std::string& target) {
        return "activated_buff_instances {buff_instance {instance_i_d: '" + id +
               "'} target_i_d: 'm' duration {endless {}} " + target + "} ";
    };
    const std::string extras = "target_type: 'mission' target_extras {key: 'eid' value: ";
    // "in-x" names its encounter by the encounter's id, "at-b" by the node's. "hero" has the
    // mission's id as its target but another target type, so it must not appear.
    const auto buffs = Parse<zek::services::buffs::common::ActiveBuffs>(
        active("here", "target_type: 'mission'") + active("in-x", extras + "'x'}") +
        active("at-b", extras + "'b'}") + active("hero", "target_type: 'hero'"));
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        client.Server.Get<localserver::BuffsService>().Set(player, buffs);
    });
    // The active buffs have to reach the client before the previews are compared.
    AwaitPushes();

    const MissionPtr mission = Open("m");
    // The mission's level isn't known yet.
    EXPECT_EQ(Names(missions.GetBuffPreviewForMission(*mission)), "failed");
    missions.ApplyStateToMission(Parse<MissionState>("mission_i_d: 'm' mission_level: 3"));
    // Mission n has no definition here; its state alone is enough to provide a level.
    missions.ApplyStateToMission(Parse<MissionState>("mission_i_d: 'n' mission_level: 7"));
    const auto at = [&](const char* node) {
        return Names(missions.GetBuffPreviewForEncounter(*mission, mission->Map()->GetNode(node)));
    };
    EXPECT_EQ(Names(missions.GetBuffPreviewForMission(*mission)), "all30 of-n70 here ");
    // Only node a shows the local buff, and "in-x" because its encounter is x.
    EXPECT_EQ(at("a"), "all30 of-n70 local30 until30 here in-x ");
    // "until" comes from x but also shows at b. "since" is missing, as y isn't completed yet.
    EXPECT_EQ(at("b"), "all30 of-n70 until30 here at-b ");
    // An unknown node still shows what applies to the whole mission.
    EXPECT_EQ(at("nowhere"), "all30 of-n70 until30 here ");

    missions.ApplyStateToMission(
        Parse<MissionState>("mission_i_d: 'm' mission_level: 4 completed_nodes: ['a', 'b']"));
    // Completing both nodes replaces "until" with "since", and the new level 4 turns 30 into 40.
    // Mission n stays at level 7.
    EXPECT_EQ(at("b"), "all40 of-n70 since40 here at-b ");
}

// The preview is taken inside the notification, so the level that templates read must be stored
// before the change is published. Otherwise the subscriber would see the level before it.
TEST_F(BuffPreviewsTest, PreviewsAreCurrentWhenAMissionsLevelChangeIsPublished) {
    client.Assets.Put("missions", "m",
                      Parse<Mission>("i_d: 'm' mission_buffs " + Buff("of-n", "n")));
    client.LoadAssets();
    // No state is applied for m. Its only buff names n as the source, so the preview doesn't need
    // m's level.
    const MissionPtr mission = Open("m");
    std::string names;
    const auto sub = missions.GetMission("n")->Changed().Subscribe(
        [&] { names = Names(missions.GetBuffPreviewForMission(*mission)); });
    for (const char* level : {"2", "3"}) {
        missions.ApplyStateToMission(
            Parse<MissionState>("mission_i_d: 'n' mission_level: " + std::string(level)));
        EXPECT_EQ(names, "of-n" + std::string(level) + "0 ");
    }
}

}  // namespace
}  // namespace missions
