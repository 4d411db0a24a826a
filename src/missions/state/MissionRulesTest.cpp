/*
 * Plays missions through the client's mission manager against a local server and checks which
 * steps are accepted, what they pay and when a mission ends. A test puts its assets, logs in,
 * opens a mission and then makes steps, blocking on each with Get(). Some tests swap the assets or
 * advance the clock in the middle of a mission, or reach into the player's state on the server
 * with InStep. What the server pushes arrives separately from the replies, so tests call WaitFor
 * or AwaitPushes before they check it.
 */
#include "base/Text.h"
#include "events/assets/leaderboards/client/leaderboards.pb.h"
#include "events/assets/leaderboards/common/reward_tables.pb.h"
#include "localserver/BrokerageService.h"
#include "localserver/MissionMessages.h"
#include "localserver/MissionsService.h"
#include "localserver/missions.pb.h"
#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/assets/missions/common/objectives/objectives.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/testing/MissionsTest.h"
#include "player/services/activities/game/v1/activities.pb.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"

/// Tests which steps the server accepts in a mission.
namespace missions {
namespace {

using namespace std::chrono_literals;
using namespace services::missions::game::v1;
using assets::missions::client::encounters::MultipleChoiceEncounterResolveData;
using localserver::Player;
using platform::Parse;
using services::missions::common::v1::RESOLVE_STATE_FAILED;
using services::missions::common::v1::RESOLVE_STATE_SUCCESS;
using services::missions::common::v1::ResolveState;

// Offers a small mission "m" whose map can be replaced while it is being played, access to the
// player's state on the server, and a record of the missions that the server has ended.
class MissionRulesTest : public MissionsTest {
protected:
    /// Adds a mission that leads from node a through b to c. Node b has an encounter of the given
    /// type, which grants a reward at the end of the mission.
    void PutMission(const std::string& encounterType, const std::string& more = "",
                    const std::string& reward = "type: 'rss' i_d: 'gold' quantity: '5'") {
        // Putting the mission again replaces it, which is how tests change a map during play. The
        // four braces after the reward close everything up to `encounters`, so `more` is read as
        // further fields of the mission itself, such as gates or encounters.
        client.Assets.Put("missions", "mission/m",
                          Parse<Mission>(R"(i_d: 'm'
            mission_map {nodes {i_d: 'a'} nodes {i_d: 'b'} nodes {i_d: 'c'}
                         edges {i_d: 'ab' src: 'a' dst: 'b'} edges {i_d: 'bc' src: 'b' dst: 'c'}}
            start_nodes {node_i_d: 'a'} exit_nodes {node_i_d: 'c'}
            encounters {i_d: 'e' node_i_d: 'b' encounter_type: ')" +
                                         encounterType + R"('
                        success_awards {deferred {entries {)" +
                                         reward + "}}}}" + more));
        client.LoadAssets();
    }
    // Runs the step on the server for the logged-in player. The result is returned by value, so
    // nothing refers to the player's state afterwards, and an exception thrown by the step reaches
    // the test.
    template <class T>
    T InStep(const std::function<T(Player&)>& step) {
        return client.Server.Players.Run(client.Id, step);
    }
    /// Returns the ids of the activities that the server knows.
    std::string Activities() {
        return InStep<std::string>([](Player& player) {
            using player::services::activities::game::v1::GetActivitiesResponse;
            // The ids keep the server's order and are separated by spaces; without activities the
            // result is an empty string.
            std::vector<std::string> ids;
            for (const auto& each : player.State<GetActivitiesResponse>().activities()) {
                ids.push_back(each.activity_i_d());
            }
            return base::Join(ids, " ");
        });
    }

    // A mission from the content that LoadContent provides; tests that use it must call that
    // first.
    const std::string id = "harbor-lights";
    /// The reasons for which the server has ended missions.
    std::vector<MissionForceAbandonedReason> ended;

private:
    // Declared after `ended` so that it is destroyed first; otherwise an event could be added to a
    // vector that no longer exists. Events arrive on the main thread, so call AwaitPushes before
    // checking `ended`, above all when it should be empty.
    const base::Subscription _ends =
        client.Get<platform::NotificationsManager>()
            .ObserveNotification<MissionForceAbandonedEvent>()
            .ObserveOnMainThread()
            .Subscribe([this](const MissionForceAbandonedEvent& event) {
                ended.push_back(event.reason());
            });
};

// Follows one mission from its start until it is abandoned. The same calls are accepted or refused
// depending on where the player is, whether the encounter has begun and whether it is won already.
TEST_F(MissionRulesTest, AnInvalidStepIsReportedAsOutOfSync) {
    LoadContent();
    Login();
    const MissionPtr mission = Open(id);
    missions.StartMission(id).Get();
    // Edges with a closed gate count as reachable, so that the player sees the gate.
    for (const auto& edge : mission->Map()->Edges()) {
        if (edge->IsGate()) EXPECT_EQ(edge->Reachability(), MapElementReachability::Reachable);
    }
    const auto refuse = [](const char* why, const base::Task<EncounterOpResponse>& step) {
        EXPECT_THROW(step.Get(), MissionOutOfSyncException) << why;
    };
    refuse("no way leads there", missions.MoveToNode(id, "lighthouse"));
    refuse("it is elsewhere", missions.StartEncounter(id, "crate"));
    refuse("it hasn't begun", missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS));

    // In this mission the node and its encounter are both called "brawl", so the same name serves
    // for moving, starting and resolving.
    missions.MoveToAndStartEncounter(id, "brawl").Get();
    missions.StartEncounter(id, "brawl").Get();  // again, as after a crash of the program
    missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS).Get();
    refuse("it is won", missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS));
    refuse("it is won", missions.StartEncounter(id, "brawl"));
    missions.AbandonMission(id).Get();
    refuse("the mission is over", missions.MoveToNode(id, "crate"));
}

// The mission is won as far as b when the only edge from b to the exit c gets a gate. The server
// then ends the mission instead of leaving the player stuck.
TEST_F(MissionRulesTest, AMissionRestartsIfItsNewMapIsBlocked) {
    PutMission("missions:success");
    Login();
    Open("m");
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    // The gate has empty conditions and no script opens it, so it stays closed.
    PutMission("missions:success", "gates {i_d: 'g' edge_i_d: 'bc' conditions {}}");
    EXPECT_THROW(missions.MoveToNode("m", "c").Get(), MissionOutOfSyncException);
    EXPECT_FALSE(missions.RefreshMission("m").Get()->IsStarted());
    AwaitPushes();
    EXPECT_EQ(ended, std::vector{MISSION_FORCE_ABANDONED_REASON_MAP_CHANGED});
    // A new start is accepted on the blocked map, but the gate still holds: the second refusal
    // comes from the gate and not from a changed map.
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    EXPECT_THROW(missions.MoveToNode("m", "c").Get(), MissionOutOfSyncException)
        << "the gate is closed";
}

TEST_F(MissionRulesTest, AMissionContinuesIfItsNewMapHasAWayToTheEnd) {
    // The maps lead from a to d. "bc:b" is a path with a gate that opens once the encounter at b is
    // won.
    const auto put = [this](const std::string& paths, const std::string& encounters) {
        std::string map, gates, script;
        // A set, because a node is usually part of several paths but may be defined only once: "ab
        // bc cd" gives a, b, c and d.
        std::set<char> nodes;
        for (const std::string_view path : base::Split(paths, ' ')) {
            const std::string id(path.substr(0, 2));
            nodes.insert({id[0], id[1]});
            map += "edges {i_d: '" + id + "' src: '" + id[0] + "' dst: '" + id[1] + "'} ";
            // Nodes with an edge to the exit d are also listed as connected to an exit, so "cd"
            // adds c.
            if (id[1] == 'd') gates += std::string("nodes_connected_to_exits: '") + id[0] + "' ";
            if (path.size() == 2) continue;
            gates += "gates {i_d: '" + id + "' edge_i_d: '" + id + "' conditions {}} ";
            script +=
                std::string("won {key: '") + path[3] + "' value {opened_gates: '" + id + "'}} ";
        }
        for (const char node : nodes) map += std::string("nodes {i_d: '") + node + "'} ";
        for (const char node : encounters) {
            gates += std::string("encounters {i_d: '") + node + "' node_i_d: '" + node +
                     "' encounter_type: 'missions:success'} ";
        }
        client.Assets.Put("missions", "mission/m",
                          Parse<Mission>("i_d: 'm' start_nodes {node_i_d: 'a'} exit_nodes "
                                         "{node_i_d: 'd'} mission_map {" +
                                         map + "} " + gates));
        // Stored even if the text is empty, so that the gates of an earlier case can't be opened
        // by a script left over from it.
        client.Assets.Put("server-missions", "m", Parse<localserver::MissionScript>(script));
        client.LoadAssets();
    };
    // Two cases differ just in the place of the gate. With "cx:c" the player can reach c, win
    // there and open the way to x, so the mission goes on. With "bc:c" the gate in front of c
    // opens only after a win at c, so there is no way to the end and the mission is ended.
    const struct {
        const char* Name;
        bool IsWon;  ///< whether the player has won the encounter at b
        const char* Paths;
        const char* Encounters;
        const char* Next;  ///< the nodes to which the player can move
    } cases[] = {
        {"another encounter behind the player", true, "ax xb bc cd", "xbc", "c"},
        {"the way to the player is gone", true, "ac bc cd", "bc", "c"},
        {"another way ahead", true, "ab bx xd", "bx", "x"},
        {"a gate that the player has earned", true, "ab bc:b cd", "bc", "c"},
        {"a gate that the player can open", true, "ab bc cx:c xd", "bcx", "c"},
        {"no encounter here anymore", false, "ab bc cd", "c", "c"},
        {"the last encounter is won already", true, "ab bd", "b", "(won)"},
        {"the node is gone", true, "ac cd", "c", "(ended)"},
        {"a dead end", true, "ab ac cd", "bc", "(ended)"},
        {"a gate that stays closed", true, "ab bc:c cd", "bc", "(ended)"},
        {"a way through a completed node", true, "ba ac cd", "bc", "(ended)"},
    };
    // The mission must exist before it is opened; the loop then puts the same map again, since the
    // previous case has replaced it.
    put("ab bc cd", "bc");
    Login();
    Open("m");
    for (const auto& [name, isWon, paths, encounters, next] : cases) {
        put("ab bc cd", "bc");
        missions.StartMission("m").Get();
        missions.MoveToNode("m", "b").Get();
        // Starting is enough to win an encounter of this type. Without it the player stands at b
        // with the encounter still open.
        if (isWon) missions.StartEncounter("m", "b").Get();
        put(paths, encounters);
        // The refresh makes the server compare the running mission with the new map; only then
        // does its saved state show the outcome.
        missions.RefreshMission("m").Get();
        // Reads the outcome from the server's saved state. Success is checked first, then any
        // state other than started counts as ended; for a running mission the nodes to choose from
        // are joined, such as "c".
        const auto seen = InStep<std::string>([](Player& player) {
            const auto& state = player.State<localserver::SavedMissions>().states().at("m");
            if (state.progress_state() == PROGRESS_STATE_SUCCESS) return std::string("(won)");
            if (state.progress_state() != PROGRESS_STATE_STARTED) return std::string("(ended)");
            const auto& nodes = state.choosable_nodes();
            return base::Join(std::vector<std::string>(nodes.begin(), nodes.end()), " ");
        });
        EXPECT_EQ(seen, next) << name;
        // A mission that is won or still running must be given up before the next case can start
        // it afresh. One that the server has ended needs no such step.
        if (seen != "(ended)") missions.AbandonMission("m").Get();
    }
}

// Changes the map twice: once while the mission is running and once after it is won. Neither
// change may end the mission or cost the player the reward.
TEST_F(MissionRulesTest, ANewMapKeepsTheProgressAndTheRewards) {
    PutMission("missions:success");
    Login();
    Open("m");
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    PutMission("missions:success",
               "encounters {i_d: 'f' node_i_d: 'c' encounter_type: 'missions:success'}");
    // c is an exit node, so arriving there resolves the mission, although the new encounter at c
    // was never started.
    EXPECT_TRUE(missions.MoveToNode("m", "c").Get().has_mission_resolved());

    // Once the mission is won, no change can take the rewards away.
    PutMission("missions:success", "gates {i_d: 'g' edge_i_d: 'ab' conditions {}}");
    missions.CompleteMission("m", true).Get();
    // The 5 gold are the default reward of PutMission. They reach the client's resources
    // separately from the reply, hence the wait.
    WaitFor([&] { return ResourceQuantity("gold") == 5; });
    AwaitPushes();
    EXPECT_TRUE(ended.empty());
}

TEST_F(MissionRulesTest, RewardsCanBeClaimedAfterTheMissionExpires) {
    PutMission("missions:success");
    Login();
    const MissionPtr mission = Open("m");
    auto& server = client.Server.Get<localserver::MissionsService>();
    // The mission is available for one hour from now. It is won within that time, and the clock
    // then moves on by two hours, so the rewards are claimed an hour after the end.
    InStep<void>([&](Player& me) { server.Activate(me, "m", client.Server.Now() + 1h); });
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    EXPECT_TRUE(missions.MoveToNode("m", "c").Get().has_mission_resolved());
    EXPECT_TRUE(mission->IsReadyToComplete());
    client.Clock.Advance(2h);
    missions.CompleteMission("m", true).Get();
    EXPECT_FALSE(mission->IsReadyToComplete());
    WaitFor([&] { return ResourceQuantity("gold") == 5; });
    client.Clock.Advance(2h);
    // Completing has finished the mission, so no further step is accepted. The empty `ended` below
    // shows that the expiry didn't count as a forced end.
    EXPECT_THROW(missions.MoveToNode("m", "b").Get(), MissionOutOfSyncException);
    AwaitPushes();
    EXPECT_TRUE(ended.empty());
}

TEST_F(MissionRulesTest, AFightThatBeganBeforeTheMissionExpiresCounts) {
    // With b connected to the exit, winning the fight there finishes the mission without a move to
    // c.
    PutMission("fighting:fight", "nodes_connected_to_exits: 'b'");
    Login();
    const MissionPtr mission = Open("m");
    auto& server = client.Server.Get<localserver::MissionsService>();
    // Plays the mission once, with a new hour of availability for each run. The fight begins at
    // once and is resolved the given time after that hour: 2min means 62 minutes after the
    // activation, 1h means 120.
    const auto fightUntil = [&](base::Ticks afterEnd, ResolveState result) {
        InStep<void>([&](Player& me) { server.Activate(me, "m", client.Server.Now() + 1h); });
        missions.StartMission("m").Get();
        missions.MoveToAndStartEncounter("m", "b").Get();
        client.Clock.Advance(1h + afterEnd);
        missions.ResolveEncounter("m", "b", result).Get();
    };
    fightUntil(2min, RESOLVE_STATE_SUCCESS);
    EXPECT_TRUE(mission->IsReadyToComplete());
    missions.CompleteMission("m", true).Get();
    // A late defeat is accepted too, but as the mission has expired, it ends instead of staying
    // open for another attempt.
    fightUntil(2min, RESOLVE_STATE_FAILED);
    EXPECT_FALSE(mission->IsStarted()) << "the player can't try again";
    // An hour after the end is too late even for a fight that began in time.
    EXPECT_THROW(fightUntil(1h, RESOLVE_STATE_SUCCESS), MissionOutOfSyncException);
}

// The encounter grants a score of 5, which just reaches the milestone at 5 and so earns 7 gold.
// The gold must reach the player but not be listed in the ledger of the reply.
TEST_F(MissionRulesTest, TheResultExcludesMilestonesBecauseTheyArePresentedSeparately) {
    using namespace events::assets::leaderboards;
    client.Assets.Put("leaderboards", "cup",
                      Parse<client::Leaderboard>("id: 'cup' payout_id: 'payout'"));
    client.Assets.Put("leaderboards", "payout",
                      Parse<common::RewardTable>("milestones {score_threshold: 5 rewards {entries "
                                                 "{type: 'rss' i_d: 'gold' quantity: '7'}}}"));
    PutMission("missions:success", "", "type: 'score' i_d: 'cup' quantity: '5'");
    Login();
    Open("m");
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    missions.MoveToNode("m", "c").Get();
    const auto reply = missions.CompleteMission("m", true).Get();
    std::string given;
    for (const auto& line : reply.exchange_result().ledger()) given += line.type() + " ";
    // Each type is followed by a space, hence the one at the end. An entry of type "rss" here
    // would be the milestone's gold.
    EXPECT_EQ(given, "score mission-complete ");
    WaitFor([&] { return ResourceQuantity("gold") == 7; });
}

// An objective that is met by completing "m" pays 2 gems. They belong in the same ledger as the
// mission's own 5 gold.
TEST_F(MissionRulesTest, TheResultIncludesTheRewardsOfTheMissionsObjectives) {
    client.Assets.Put("objectives", "m",
                      Parse<zek::assets::objectives::client::Category>(
                          "name: 'm' activation {mode: ACTIVATION_MODE_IMMEDIATE}"));
    auto goal = Parse<zek::assets::objectives::common::Objective>(
        "category: 'm' name: 'end' active: true objective_type: 'missions:complete' "
        "rewards {entries {type: 'rss' i_d: 'gem' quantity: '2'}}");
    assets::missions::common::objectives::MissionCompleteObjective end;
    // Ties the objective to this mission; it is packed into the objective's data, which the server
    // reads when the mission is completed.
    end.set_mission_i_d("m");
    *goal.mutable_objective_data()->mutable_data() = localserver::PackAny(end);
    client.Assets.Put("objectives", "m/end", goal);
    PutMission("missions:success");
    Login();
    Open("m");
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    missions.MoveToNode("m", "c").Get();
    const auto reply = missions.CompleteMission("m", true).Get();
    std::string given;
    std::set<std::string> ids;
    for (const auto& line : reply.exchange_result().ledger()) {
        given += line.i_d() + " ";
        // insert reports false for an id that is there already, so this fails if two ledger lines
        // share an id.
        EXPECT_TRUE(ids.insert(line.exchange_entry_i_d()).second);
    }
    // The order matters: first the mission's reward and the mission itself, then the objective's
    // reward and the objective.
    EXPECT_EQ(given, "gold m gem m/end ");
}

// Starts a second mission while the first is running. The activities must name the first one all
// the time, whether the second is started or completed, and become empty only when the first is
// abandoned.
TEST_F(MissionRulesTest, AnInterludeDoesNotReplaceTheActiveMission) {
    LoadContent();
    Login();
    Open(id);
    InStep<void>([&](Player& me) {  // otherwise the story is locked
        (*me.State<localserver::SavedMissions>().mutable_completions())[id] = 1;
    });
    missions.StartMission(id).Get();
    missions.StartMission("before-the-market").Get();
    EXPECT_EQ(Activities(), id);
    missions.CompleteMission("before-the-market", false).Get();
    EXPECT_EQ(Activities(), id);
    missions.AbandonMission(id).Get();
    EXPECT_EQ(Activities(), "");
}

TEST_F(MissionRulesTest, AWonAmbushStaysUntilThePlayerLeavesIt) {
    // The script turns a move to b in "m" into the mission "ambush". That mission is won at its
    // node "thief", which is connected to the exit, so no further move is needed there.
    client.Assets.Put(
        "server-missions", "m",
        Parse<localserver::MissionScript>("i_d: 'm' redirects {key: 'b' value: 'ambush'}"));
    client.Assets.Put("missions", "mission/ambush", Parse<Mission>(R"(i_d: 'ambush'
        mission_map {nodes {i_d: 'a'} nodes {i_d: 'thief'}
                     edges {i_d: 'at' src: 'a' dst: 'thief'}}
        start_nodes {node_i_d: 'a'} nodes_connected_to_exits: 'thief'
        encounters {i_d: 'thief' node_i_d: 'thief' encounter_type: 'missions:success'})"));
    PutMission("missions:success");
    Login();
    Open("m");
    const MissionPtr ambush = Open("ambush");
    missions.StartMission("m").Get();
    // This makes the move each time it is called and isn't a mere query. The last call, after the
    // ambush is completed, therefore really takes the player to b.
    const auto isAmbushed = [&] {
        return missions.MoveToNode("m", "b").Get().has_move_executor_data();
    };
    EXPECT_TRUE(isAmbushed());
    missions.MoveToAndStartEncounter("ambush", "thief").Get();
    ASSERT_TRUE(ambush->IsReadyToComplete());
    EXPECT_TRUE(isAmbushed()) << "moving there must lead back to the won ambush";
    missions.CompleteMission("ambush", true).Get();
    EXPECT_FALSE(isAmbushed());
}

// Both encounters grant the same coins, 5 at b and 7 at c. The mission must show them as a single
// entry of 12 and not as two entries.
TEST_F(MissionRulesTest, RewardsOfSeveralEncountersAreMerged) {
    client.Assets.Put("missions", "mission/walk", Parse<Mission>(R"(i_d: 'walk'
        mission_map {nodes {i_d: 'a'} nodes {i_d: 'b'} nodes {i_d: 'c'}
                     edges {i_d: 'ab' src: 'a' dst: 'b'} edges {i_d: 'bc' src: 'b' dst: 'c'}}
        start_nodes {node_i_d: 'a'} nodes_connected_to_exits: 'c'
        encounters {i_d: 'b' node_i_d: 'b' encounter_type: 'missions:success'
                    success_awards {deferred {entries {type: 'rss' i_d: 'coins' quantity: '5'}}}}
        encounters {i_d: 'c' node_i_d: 'c' encounter_type: 'missions:success'
                    success_awards {deferred {entries {type: 'rss' i_d: 'coins' quantity: '7'}}}})"));
    PutMission("missions:success");
    Login();
    const MissionPtr walk = Open("walk");
    missions.StartMission("walk").Get();
    for (const char* const node : {"b", "c"}) missions.MoveToAndStartEncounter("walk", node).Get();
    const auto& rewards = walk->AccumulatedDeferredAwards()->BrokerageEntries();
    // ASSERT stops the test here, since the next line reads the first entry and must not do so on
    // an empty list.
    ASSERT_EQ(rewards.size(), 1);
    EXPECT_EQ(rewards[0]->Q(), 12);
}

TEST_F(MissionRulesTest, AChestWithDeferredRewardsPresentsNothingYet) {
    client.Assets.Put(
        "battlepasses", "tide",
        Parse<pursuits::assets::battlepasses::client::Battlepass>("i_d: 'tide' max_level: 1"));
    PutMission("missions:success");
    Login();
    Open("m");
    missions.StartMission("m").Get();
    const auto reply = missions.MoveToAndStartEncounter("m", "b").Get();
    // The reward is deferred to the end of the mission, so the reply to the encounter must not
    // list it. The reply is an optional, hence the arrow.
    EXPECT_TRUE(reply->exchange_result().ledger().empty());
}

TEST_F(MissionRulesTest, ModifiersChangeTheRewardsThatThePlayerSeesAndReceives) {
    LoadContent();
    Login();
    const MissionPtr mission = Open(id);
    // "Night pay" grants more coins each time, up to a limit.
    for (const auto& [completions, coins] : {std::pair(0, 250), {1, 275}, {4, 350}, {50, 375}}) {
        // The completions are set before the mission starts, so that they count for this run.
        // Abandoning it at the end of the loop lets the next run start.
        InStep<void>([&](Player& me) {
            (*me.State<localserver::SavedMissions>().mutable_completions())[id] = completions;
        });
        missions.StartMission(id).Get();
        const auto coinsIn = [](const economy::BrokerageListPtr& rewards) {
            return rewards->BrokerageEntries()[0]->Q();
        };
        // The map must announce the changed amount before the fight, and the mission must have
        // collected the same amount after it.
        EXPECT_EQ(coinsIn(mission->Map()->GetNode("brawl")->SuccessAwards()->DeferredAwards()),
                  coins);
        missions.MoveToAndStartEncounter(id, "brawl").Get();
        missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS).Get();
        EXPECT_EQ(coinsIn(mission->AccumulatedDeferredAwards()), coins);
        missions.AbandonMission(id).Get();
    }
}

TEST_F(MissionRulesTest, AcceptsOnlyTheOfferedChoices) {
    // The choices are keyed by "e", the id of the encounter, and not by its node b.
    client.Assets.Put(
        "server-missions", "m",
        Parse<localserver::MissionScript>(
            "i_d: 'm' choices {key: 'e' value {choices {i_d: 'left'} choices {i_d: 'right'}}}"));
    PutMission("missions:multiple_choice");
    Login();
    Open("m");
    missions.StartMission("m").Get();
    missions.MoveToAndStartEncounter("m", "b").Get();
    MultipleChoiceEncounterResolveData choice;
    choice.set_selected("up");
    EXPECT_THROW(missions.ResolveEncounter("m", "e", RESOLVE_STATE_SUCCESS, &choice).Get(),
                 base::Exception);
    // The refused choice hasn't used up the encounter, so a valid one still resolves it. The
    // message can be reused because each call packs its own copy.
    choice.set_selected("right");
    missions.ResolveEncounter("m", "e", RESOLVE_STATE_SUCCESS, &choice).Get();
}

// Each item names its mission in the extra "mid". Using one must fail as long as that mission
// isn't started, and must not start it as a side effect.
TEST_F(MissionRulesTest, ItemsCannotBeUsedOnAnInactiveMission) {
    LoadContent();
    Login();
    const MissionPtr mission = Open(id);
    for (const char* type : {"mab", "fmh"}) {
        zek::assets::brokerage::common::BrokerageListAsset used;
        *used.add_entries() = Parse<economy::BrokerageEntryAsset::Message>(
            "type: '" + std::string(type) +
            "' i_d: 'x' quantity: '1' extras {key: 'mid' value {string_value: '" + id + "'}}");
        const auto use = [&](Player& me) {
            client.Server.Get<localserver::BrokerageService>().Give(me, used);
        };
        // The exception is thrown inside the step on the server and passes through InStep to the
        // test.
        EXPECT_THROW(InStep<void>(use), base::Exception) << type;
    }
    EXPECT_EQ(Activities(), "");
    missions.StartMission(id).Get();  // succeeds, since the mission hasn't been started yet
}

}  // namespace
}  // namespace missions
