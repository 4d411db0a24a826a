/*
 * Checks how missions, their maps, rewards and activations follow what a local server reports.
 * Some tests play authored content through calls to that server; others put a small definition
 * into the client's assets, load it and hand states straight to the manager. Where the number of
 * requests matters, a handler writes the requested mission ids into a string shared with the test,
 * and Refreshes() reads and empties it. Time is moved by advancing the client's clock, and
 * expectations on a map compare the short text that Dump makes of it.
 */
#include "missions/state/MissionManager.h"

#include "base/testing/Waiting.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "localserver/BuffsService.h"
#include "localserver/MissionsService.h"
#include "missions/assets/missions/client/encounters/encounters.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/common/v1/errors.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.methods.h"
#include "missions/state/MissionMessages.h"
#include "missions/testing/MissionsTest.h"
#include "platform/assets/Any.h"
#include "platform/buffs/BuffsManager.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"

namespace missions {
namespace {

using namespace std::chrono_literals;
using namespace services::missions::game::v1;
using assets::missions::client::encounters::PickNofMEncounterResolveData;
using assets::missions::client::encounters::PickNofMEncounterStartData;
using platform::Parse;
using services::missions::common::v1::RESOLVE_STATE_FAILED;
using services::missions::common::v1::RESOLVE_STATE_SUCCESS;
using zek::assets::proto2any::common::TryUnpack;

class MissionManagerTest : public MissionsTest {
protected:
    // Puts the id in front of the definition, which therefore leaves i_d out. The tests call
    // client.LoadAssets() afterwards to bring the mission to the client.
    void PutMission(const std::string& id, const std::string& definition) {
        client.Assets.Put("missions", "mission/" + id,
                          Parse<Mission>("i_d: '" + id + "' " + definition));
    }
    // Needs no server call. The text has to name the mission in mission_i_d. A state without
    // generated_at is accepted whatever came before it, so a test can apply several in a row
    // without dating them.
    void Apply(const std::string& state) {
        missions.ApplyStateToMission(Parse<MissionState>(state));
    }
    /// Records the missions that the client requests. The replies are empty.
    void RecordRefreshes() {
        client.Server.Handle(
            MissionServiceMethods::GetMissionStates,
            [calls = _refreshes](const MissionStatesRequest& request, localserver::Player&) {
                // A request for a and b followed by one for c gives "a b | c ": a blank ends an
                // id, and the bar goes in front when something is already recorded.
                if (!calls->empty()) *calls += "| ";
                for (const auto& id : request.mission_i_ds()) *calls += id + " ";
                return MissionStatesResponse();
            });
    }
    /// Returns the requests since the last call, separated by bars.
    std::string Refreshes() {
        // Requests still on their way must arrive first, or they would turn up in the result of
        // the next call.
        Settle();
        return client.Server.Players.Run(
            client.Id, [this](localserver::Player&) { return std::exchange(*_refreshes, ""); });
    }
    // Counts from the server's clock in whole seconds, not from the client's. A negative span
    // gives a moment in the past.
    std::string In(base::Ticks span) {
        return "{seconds: " + std::to_string((client.Server.Now() + span).UnixSeconds()) + "}";
    }
    void Push(const google::protobuf::Message& push) { client.Pushes.Push(client.Id, push); }

private:
    /// Shared, because the server can still write to it after the test has ended.
    const std::shared_ptr<std::string> _refreshes = std::make_shared<std::string>();
};

TEST_F(MissionManagerTest, APlayerWalksThroughAMissionAndTheNextOneUnlocks) {
    LoadContent();
    Login();
    const std::string id = "harbor-lights";
    const MissionPtr mission = Open(id);
    // In this text * marks the current node, + a completed one, o one completed in an earlier run,
    // ! a choosable one, x a locked one and - a node out of reach in a started mission. Brackets
    // hold a closed gate, and sign@quay is an attachment with its anchor.
    const auto map = [&] { return Dump(*mission->Map()); };
    EXPECT_EQ(map(), "pier brawl crate cards lighthouse [boom]");

    campaigns.SelectVolume("tides", "ebb").Get();
    campaigns.SelectBook("tides", "ebb", "harbor").Get();
    const auto next = [&] { return campaigns.TryGetMissionDetails("night-market"); };
    WaitFor([&] { return next()->IsLocked(); });
    EXPECT_EQ(next()->PrereqMissions(), std::vector<std::string>{id});
    // The lock is more than a display: StartMission itself fails for a mission whose turn has not
    // come.
    for (const char* const later : {"smugglers-song", "night-market"}) {
        EXPECT_THROW(missions.StartMission(later).Get(), std::exception) << later;
    }

    missions.StartMission(id).Get();
    // The start completes pier, so brawl can be chosen at once, while crate is both out of reach
    // and locked.
    EXPECT_EQ(map(), "pier*+ brawl! crate-x cards- lighthouse- [boom] sign@quay");
    missions.MoveToAndStartEncounter(id, "brawl").Get();
    // A failed brawl leaves the player on the node without a + and the gate closed. The encounter
    // can then be started again without moving.
    missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_FAILED).Get();
    EXPECT_EQ(map(), "pier-+ brawl* crate-x cards- lighthouse- [boom] sign@quay");
    missions.StartEncounter(id, "brawl").Get();
    missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS).Get();
    // Winning opens the gate, so [boom] leaves the text, crate loses its lock and the sign moves
    // from quay to boom.
    EXPECT_EQ(map(), "pier-+ brawl*+ crate! cards lighthouse sign@boom");

    // crate needs no resolve call: starting it completes the node, pays two entries and adds the
    // node tunnel to the map.
    const auto crate = missions.MoveToAndStartEncounter(id, "crate").Get();
    EXPECT_EQ(Exchange(*crate)->TransactionEntries().size(), 2);
    EXPECT_EQ(map(), "pier-+ brawl-+ crate*+ cards! lighthouse tunnel! sign@boom");
    EXPECT_TRUE(mission->GetFirstTimeRewardsByNode("crate")->ImmediateRewardsClaimed);

    missions.MoveToAndStartEncounter(id, "tunnel").Get();
    missions.MoveToAndStartEncounter(id, "cards").Get();
    const auto offer = mission->Map()->GetNode("cards")->EncounterMissionStartData();
    EXPECT_EQ(offer->TryUnpack<PickNofMEncounterStartData>()->choices().entries_size(), 4);
    // The picks are indices into the four choices on offer, so [1, 3] has to merge into two
    // entries.
    const auto picks = Parse<PickNofMEncounterResolveData>("selected_indices: [1, 3]");
    missions.ResolveEncounter(id, "cards", RESOLVE_STATE_SUCCESS, &picks).Get();
    EXPECT_EQ(NofMManager::GetMergedChoices(*mission).second->BrokerageEntries().size(), 2);

    // lighthouse has not been visited, so a mission can be ready to complete with nodes left over.
    EXPECT_TRUE(mission->IsReadyToComplete());
    EXPECT_TRUE(Won(*mission->MissionResolved()));
    Settle();  // wait for the coins of the encounters
    // Read before CompleteMission, so that its payout alone is compared: a balance of 100 has to
    // become 400.
    const double coins = ResourceQuantity("currency/sc");
    missions.CompleteMission(id, true).Get();
    EXPECT_TRUE(mission->IsComplete());
    EXPECT_FALSE(mission->Map()->HereNode());
    EXPECT_TRUE(mission->GetFirstTimeRewardsByNode("crate")->DeferredRewardsClaimed);
    WaitFor([&] { return ResourceQuantity("currency/sc") == coins + 250 + 50; });
    WaitFor([&] { return !next()->IsLocked(); });
    // A prerequisite leaves the list once it is met, so the list that held harbor-lights is now
    // empty.
    EXPECT_EQ(next()->PrereqMissions(), std::vector<std::string>());
    EXPECT_EQ(campaigns.TryGetMissionDetails(id)->Progress(), 1);
    EXPECT_TRUE(campaigns.TryGetMissionDetails(id)->HasEverBeenCompleted());
    const auto [volume, book, furthest] =
        campaigns.Campaigns().back()->GetFurthestIncompleteMission();
    EXPECT_EQ(volume->ID() + " " + book->ID() + " " + furthest->MissionID(),
              "ebb harbor smugglers-song");

    // Start the mission a second time, and abandon it.
    missions.StartMission(id).Get();
    // The second run begins with the authored map again: tunnel is gone and the gate is closed.
    // lighthouse has no o because the first run did not complete it, and pier shows + instead of o
    // because this run already has.
    EXPECT_EQ(map(), "pier*+ brawl!o crate-xo cards-o lighthouse- [boom] sign@quay");
    missions.MoveToAndStartEncounter(id, "brawl").Get();
    missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS).Get();
    // Abandoning drops the marks of the current run, while those of the earlier completion stay.
    missions.AbandonMission(id).Get();
    EXPECT_FALSE(mission->IsStarted());
    EXPECT_EQ(map(), "piero brawlo crateo cardso lighthouse [boom] sign@quay");
}

TEST_F(MissionManagerTest, AnAbandonedMissionStillOwesItsFirstTimeRewards) {
    LoadContent();
    Login();
    const std::string id = "harbor-lights";
    const MissionPtr mission = Open(id);
    // Both rounds expect the same. Abandoning does not pay the deferred first-time reward, so the
    // second run still accumulates currency/hc.
    for (const bool isAgain : {false, true}) {
        missions.StartMission(id).Get();
        missions.MoveToAndStartEncounter(id, "brawl").Get();
        missions.ResolveEncounter(id, "brawl", RESOLVE_STATE_SUCCESS).Get();
        missions.MoveToAndStartEncounter(id, "crate").Get();
        const auto rewards = mission->GetFirstTimeRewardsByNode("crate");
        EXPECT_TRUE(rewards->ImmediateRewardsClaimed);
        EXPECT_FALSE(rewards->DeferredRewardsClaimed);
        ASSERT_TRUE(mission->AccumulatedDeferredAwards()) << isAgain;
        EXPECT_EQ(mission->AccumulatedDeferredAwards()->BrokerageEntries().back()->ID(),
                  "currency/hc");
        missions.AbandonMission(id).Get();
    }
}

// The cases run in order on one mission, so what an earlier state left behind matters. Node marks
// and map adjustments last as long as the states carry them, whereas an opened gate and the
// attachment states outlast states that do not mention them.
TEST_F(MissionManagerTest, TheMapAppliesAllPartsOfAState) {
    // The second attachment has no id, so the states below address it by its authored anchor q.
    PutMission("m", R"(
        mission_map {
            nodes {i_d: 'a'} nodes {i_d: 'b'} nodes {i_d: 'c'}
            edges {i_d: 'ab' src: 'a' dst: 'b'} edges {i_d: 'bc' src: 'b' dst: 'c'}
            anchors {i_d: 'p' at {col: 3}} anchors {i_d: 'q' at {row: 4}}
        }
        gates {i_d: 'g' edge_i_d: 'bc' conditions {} conditions {}}
        attachments {i_d: 's' anchor_i_d: 'p' offset {x: 0.5}} attachments {anchor_i_d: 'q'})");
    client.LoadAssets();
    const MissionPtr mission = Open("m");
    const std::string started = "mission_i_d: 'm' progress_state: PROGRESS_STATE_STARTED ";
    // In the fourth case a is in both completed lists and shows + alone, while b shows o. In the
    // sixth the adjustments run in order: b goes, a goes and comes back at the end, which gives
    // "c- a-", and the current node b has no place to show. In the seventh the second entry for g,
    // without opened, does not close the gate again.
    const std::pair<std::string, const char*> cases[] = {
        {"mission_i_d: 'm'", "a b c [g]"},
        {started, "a- b- c- [g]"},
        {started + "current_node: 'b' reachable_nodes: ['a', 'b'] choosable_nodes: 'b'",
         "a b*! c- [g]"},
        {started + "completed_nodes: 'a' previously_completed_nodes: ['a', 'b'] locked_nodes: 'c'",
         "a-+ b-o c-x [g]"},
        {started + "map_adjustments {add_node {node {i_d: 'd'}}} current_node: 'd'",
         "a- b- c- d*- [g]"},
        {started + R"(map_adjustments {add_node {node {i_d: 'a' hidden: 1}}}
                      map_adjustments {remove_node {i_d: 'b'}} map_adjustments {}
                      map_adjustments {remove_node {i_d: 'a'}}
                      map_adjustments {add_node {node {i_d: 'a'}}} current_node: 'b')",
         "c- a- [g]"},
        {started + R"(gate_states {gate_i_d: 'g' opened: true conditions {satisfied: true}}
                      gate_states {gate_i_d: 'g'}
                      attachment_state_map {key: 's' value {visible: true anchor_i_d: 'q'}}
                      attachment_state_map {key: 'q' value {visible: true anchor_i_d: 'p'}})",
         "a- b- c- s@q p@p"},
        {started + "map_adjustments {remove_anchor {i_d: 'q'}}", "a- b- c- s@nowhere p@p"},
        {"mission_i_d: 'm'", "a b c s@q p@p"},
    };
    // Node a comes first, so its notification would expose a map that is updated part by part. By
    // then the text must already show the other nodes, the gate and the attachments of the new
    // state.
    std::string seen;
    const auto sub = mission->Map()->GetNode("a")->Changed().Subscribe(
        [&](const auto&) { seen = Dump(*mission->Map()); });
    for (const auto& [state, expected] : cases) {
        Apply(state);
        EXPECT_EQ(Dump(*mission->Map()), expected) << state;
        // The state that removes a is left out, since the subscription belongs to the node object
        // that leaves the map. The cases after it are checked again, so that object has to come
        // back and publish.
        if (state.find("remove_node") == state.npos) {
            EXPECT_EQ(seen, expected) << "later changes must not be overwritten";
        }
    }
    const auto& gate = *mission->Map()->Gates()[0];
    // The state gave one condition for a gate that has two. They are matched by position, and the
    // second stays unsatisfied.
    EXPECT_TRUE(gate.Conditions()[0]->IsSatisfied());
    EXPECT_FALSE(gate.Conditions()[1]->IsSatisfied());
    // Anchor q at column 0 and row 4 plus the offset of 0.5 gives (0.5, 4). The authored anchor p
    // would have given (3.5, 0).
    EXPECT_EQ(mission->Map()->Attachments()[0]->Pos(), engine::Vector2(0.5f, 4));
}

// Applies a state from inside the notification of another. The outer state puts the player on a
// and adds c; the subscriber's state removes a and, having no adjustment for c, takes that away
// too. The outer call must not publish its older picture afterwards, so the last map seen is b
// alone.
TEST_F(MissionManagerTest, ASubscriberMayApplyTheNextState) {
    PutMission("m", "mission_map {nodes {i_d: 'a'} nodes {i_d: 'b'}}");
    client.LoadAssets();
    const MissionPtr mission = Open("m");
    std::string seen;
    const auto sub = mission->Map()->GetNode("a")->IsHereAsObservable().Subscribe([&](bool isHere) {
        if (isHere) Apply("mission_i_d: 'm' map_adjustments {remove_node {i_d: 'a'}}");
    });
    const auto whole = mission->Changed().Subscribe([&] { seen = Dump(*mission->Map()); });
    Apply("mission_i_d: 'm' current_node: 'a' map_adjustments {add_node {node {i_d: 'c'}}}");
    EXPECT_EQ(seen, "b");
}

TEST_F(MissionManagerTest, IgnoresOlderStatesAndDoesNotPublishUnchangedOnes) {
    // The mission can be asked for before it has a definition or a state, and the prefixed id
    // leads to the same object as the plain one used below.
    const MissionPtr mission = missions.GetMission("mission/m");
    int changes = -1;
    const auto sub = mission->Changed().Subscribe([&] { ++changes; });
    // Keeps a value published on subscribing out of the count.
    changes = 0;
    // Turn 2 at second 9 is older than 10 and dropped, while an equal time is accepted. The state
    // of second 20 differs in its time alone, so no change is published, but the time is kept and
    // turn 3 at 19 is dropped. The undated turn 4 passes without lowering that limit, so turn 5 at
    // 19 is dropped as well.
    const struct {
        const char* state;
        int turn, changes;
    } cases[] = {
        {"current_turn: 1 generated_at {seconds: 10}", 1, 1},
        {"current_turn: 2 generated_at {seconds: 9}", 1, 1},
        {"current_turn: 2 generated_at {seconds: 10}", 2, 2},
        {"current_turn: 2 generated_at {seconds: 20}", 2, 2},
        {"current_turn: 3 generated_at {seconds: 19}", 2, 2},
        {"current_turn: 4", 4, 3},
        {"current_turn: 5 generated_at {seconds: 19}", 4, 3},
    };
    for (const auto& [state, turn, expected] : cases) {
        Apply("mission_i_d: 'm' " + std::string(state));
        EXPECT_EQ(mission->CurrentTurn(), turn) << state;
        EXPECT_EQ(changes, expected) << state;
    }
}

TEST_F(MissionManagerTest, TheServersAwardsReplaceTheAuthoredOnesListByList) {
    PutMission("m", R"(mission_map {nodes {i_d: 'a'}}
        encounters {i_d: 'x' node_i_d: 'a' success_awards {
            immediate {entries {type: 'itm' i_d: 'authored'}}
            deferred {entries {type: 'itm' i_d: 'later'}}
            first_time_immediate {entries {type: 'itm' i_d: 'first'}}}})");
    client.LoadAssets();
    const MissionPtr mission = Open("m");
    const NodePtr node = mission->Map()->GetNode("a");
    // Tells a missing list, "none", from a list without entries, which gives an empty text.
    const auto ids = [](const economy::BrokerageListPtr& list) {
        if (!list) return std::string("none");
        std::string text;
        for (const auto& entry : list->BrokerageEntries()) text += entry->ID();
        return text;
    };
    const auto awards = [&] {
        const auto& all = node->SuccessAwards();
        return ids(all->ImmediateAwards()) + " " + ids(all->DeferredAwards()) + " " +
               ids(all->FirstTimeImmediateAwards()) + " " + ids(all->FirstTimeDeferredAwards());
    };
    EXPECT_EQ(awards(), "authored later first none");
    EXPECT_EQ(node->FailureAwards(), nullptr);
    Apply(R"(mission_i_d: 'm' first_time_immediate_claimed_encounter_i_ds: 'x'
        encounter_unwrapped_awards {encounter_i_d: 'x' unwrapped_awards {success {
            immediate {} first_time_deferred {entries {type: 'itm' i_d: 'rolled'}}}}})");
    // The server's empty immediate list still replaces the authored one, hence nothing before the
    // first blank. The state has no deferred or first_time_immediate list, so the authored ones
    // stay.
    EXPECT_EQ(awards(), " later first rolled");

    using zek::assets::brokerage::common::presentables::BrokerageClaimedPresentable;
    // The claimed mark sits on the consolidated entry alone; the node's own entry has to stay
    // unmarked.
    const auto list = mission->GetConsolidateFirstTimeRewards()->BrokerageEntries();
    ASSERT_EQ(list.size(), 2);
    EXPECT_TRUE(list[0]->TryGetPresentable<BrokerageClaimedPresentable>());
    EXPECT_FALSE(list[1]->TryGetPresentable<BrokerageClaimedPresentable>());
    const auto& own = node->SuccessAwards()->FirstTimeImmediateAwards()->BrokerageEntries()[0];
    EXPECT_FALSE(own->TryGetPresentable<BrokerageClaimedPresentable>());

    // A state without awards brings the authored lists back.
    Apply("mission_i_d: 'm'");
    EXPECT_EQ(awards(), "authored later first none");
}

TEST_F(MissionManagerTest, ALogoutClearsThePlayersMissions) {
    PutMission("m", R"(mission_map {nodes {i_d: 'a'}
                                    edges {i_d: 'e'}} gates {i_d: 'g' edge_i_d: 'e'})");
    client.LoadAssets();
    const MissionPtr mission = Open("m");
    Login();
    // The time lies far in the future, so a dated state of the next player would be dropped if
    // this time were still remembered.
    const std::string state = R"(mission_i_d: 'm' current_node: 'a' gate_states {gate_i_d: 'g'
        opened: true} progress_state: PROGRESS_STATE_STARTED generated_at {seconds: 4000000000})";
    Apply(state);
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        client.Server.Get<localserver::MissionsService>().Activate(player, "m", {});
    });
    WaitFor([&] { return missions.MissionActivations().size() == 1; });

    // Lets refreshes caused by the activation finish, so that the request held back below is the
    // one made by RefreshMission.
    Settle();
    std::atomic<bool> isSent = false;
    std::function<void()> release;
    client.Server.Handle(MissionServiceMethods::GetMissionStates, [&](const auto&,
                                                                      localserver::Call& call) {
        // Written before isSent, which the test waits for, so the atomic flag also makes release
        // visible to the test's thread.
        release = call.Hold();
        isSent = true;
        return Parse<MissionStatesResponse>("mission_states {mission_i_d: 'm' current_turn: 9}");
    });
    const auto late = missions.RefreshMission("m");
    base::RunFramesUntil([&] { return isSent.load(); });
    missions.OnLogout().Get();
    // The old map still stands after the logout. The login of another player is what resets the
    // node and closes the gate.
    EXPECT_EQ(Dump(*mission->Map()), "a*-");
    client.PlayAs("other");
    missions.OnLogin().Get();
    EXPECT_EQ(Dump(*mission->Map()), "a [g]");
    EXPECT_TRUE(missions.MissionActivations().empty());

    // A state of this player counts even if it is older than the previous player's, whose late
    // reply is dropped.
    Apply("mission_i_d: 'm' current_turn: 7 generated_at {seconds: 5}");
    // The held reply has no time, so a check on age would let turn 9 through. RefreshMissions has
    // to drop it because the session has changed since the request.
    release();
    late.Get();
    EXPECT_EQ(mission->CurrentTurn(), 7);
}

TEST_F(MissionManagerTest, MissionsAndActivationsEndByTheServersClock) {
    // With the server an hour behind, an end 20 seconds ahead on its clock would already have
    // passed on the client's.
    client.Server.SetClock([] { return base::Clock::Now() - 1h; });
    Login();
    RecordRefreshes();
    // The server keeps listing activations that have already ended.
    client.Server.Handle(
        MissionServiceMethods::GetMissionActivations,
        [end = In(20s)](const auto&, localserver::Player&) {
            return Parse<MissionActivationsResponse>(
                "mission_activations {mission_i_d: 'a' expires_at " + end +
                "} mission_activations {mission_i_d: 'b' expires_at " + end +
                "} mission_activations {mission_i_d: 'for ever'} mission_activations {}");
        });
    missions.RefreshMissionActivations().Get();
    // The entry without an id is listed but not requested, hence three ids and four activations.
    EXPECT_EQ(Refreshes(), "a b for ever ");
    EXPECT_EQ(missions.MissionActivations().size(), 4);
    Apply("mission_i_d: 'c' expires_at " + In(10s));
    Apply("mission_i_d: 'd' expires_at " + In(5s));
    // A state without expires_at cancels the end set by the one before, so d causes no refresh at
    // second 5.
    Apply("mission_i_d: 'd'");
    int expired = 0;
    const auto sub = missions.GetMission("c")->ExpiryObservable().Subscribe([&] { ++expired; });

    // c ends at second 10, but its refresh is expected between 11 and 12, so the manager waits a
    // little past the end.
    client.Clock.Advance(11s);
    EXPECT_EQ(Refreshes(), "");
    client.LoadAssets();  // publishes the list of missions again
    client.Clock.Advance(1s);
    EXPECT_EQ(Refreshes(), "c ");
    EXPECT_EQ(expired, 1);
    // At second 12 this sets the end to 10, which has passed. It must not cause a refresh, or
    // expired replies could lead to request after request.
    Apply("mission_i_d: 'c' current_turn: 1 expires_at " + In(-2s));
    client.Clock.Advance(9s);
    EXPECT_EQ(Refreshes(), "");
    client.Clock.Advance(1s);
    // a and b end at 20. Fetching the activations again refreshes what is still listed, and a
    // second request covers the two that ended. Being listed further on must not set off their end
    // again.
    EXPECT_EQ(Refreshes(), "a b for ever | a b ");
    client.Clock.Advance(1h);
    EXPECT_EQ(Refreshes(), "");
}

TEST_F(MissionManagerTest, EachPushAndBuffChangeCausesOneRefresh) {
    Login();
    RecordRefreshes();
    // Three pushes make one request: the prefix is taken off a, the empty id is ignored, and the
    // forced end of b is published with its reason instead of being fetched.
    Push(Parse<MissionProgressEvent>("mission_id: 'mission/a'"));
    Push(Parse<MissionProgressEvent>(""));
    Push(Parse<MissionForceAbandonedEvent>(
        "mission_id: 'b' reason: MISSION_FORCE_ABANDONED_REASON_EXPIRED"));
    std::string abandoned;
    const auto sub = missions.GetMission("b")->ForceAbandonedAsObservable().Subscribe(
        [&](auto reason) { abandoned = MissionForceAbandonedReason_Name(reason); });
    WaitFor([&] { return !abandoned.empty(); });
    EXPECT_EQ(Refreshes(), "a ");

    // A mission in SUCCESS still counts as started, one in COMPLETE does not.
    Apply("mission_i_d: 'c' progress_state: PROGRESS_STATE_SUCCESS");
    Apply("mission_i_d: 'd' progress_state: PROGRESS_STATE_COMPLETE");
    int changes = 0;
    const auto buffs =
        client.Get<platform::BuffsManager>().ActiveBuffsAsObservable().Skip(1).Subscribe(
            [&] { ++changes; });
    for (int i = 0; i < 3; ++i) {
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            client.Server.Get<localserver::BuffsService>().Set(player, {});
        });
    }
    // The changes must reach the client before the clock moves, since the 50 ms wait starts over
    // with each of them.
    WaitFor([&] { return changes == 3; });
    client.Clock.Advance(50ms);
    EXPECT_EQ(Refreshes(), "c ");
}

TEST_F(MissionManagerTest, ALoginRefreshesMissionsThatHaveEndedMeanwhile) {
    Login();
    RecordRefreshes();
    Apply("mission_i_d: 'won' progress_state: PROGRESS_STATE_SUCCESS");
    Apply("mission_i_d: 'over' progress_state: PROGRESS_STATE_COMPLETE");
    Login();
    EXPECT_EQ(Refreshes(), "won ");
    // The same player's states survive a logout, unlike at a change of player; the recorded
    // replies are empty and could not bring them back.
    missions.OnLogout().Get();
    Login();
    EXPECT_EQ(Refreshes(), "won ");
}

TEST_F(MissionManagerTest, AStepThatFailsLeavesTheMissionAsItWas) {
    LoadContent();
    Login();
    missions.StartMission("mission/harbor-lights").Get();
    const auto state = missions.GetMission("harbor-lights")->LastState();
    EXPECT_THROW(missions.MoveToNode("harbor-lights", "lighthouse").Get(), std::exception);

    client.Server.Handle(
        MissionServiceMethods::MoveToNode, [](const MoveToNodeRequest& move, localserver::Player&) {
            services::missions::common::v1::MissionOutOfSyncError details;
            details.set_mission_i_d(move.mission_i_d());
            // The client has to turn this error, with its details, into MissionOutOfSyncException.
            // The return behind the throw is not reached, but it gives the lambda its return type,
            // which would otherwise be void.
            throw localserver::Error(grpc::ABORTED, "that was long ago").With(details);
            return EncounterOpResponse();
        });
    try {
        missions.MoveToNode("harbor-lights", "brawl").Get();
        FAIL();
    } catch (const MissionOutOfSyncException& error) {
        EXPECT_EQ(error.MissionID, "harbor-lights");
    }
    EXPECT_EQ(missions.GetMission("harbor-lights")->LastState(), state);

    client.Server.Handle(MissionServiceMethods::MoveToNode,
                         [](const auto&, localserver::Player&) { return EncounterOpResponse(); });
    missions.MoveToNode("harbor-lights", "brawl").Get();
    // A reply without a state succeeds, but its blank mission id must not be taken for a mission.
    // In a mission the client does not know, the step then gives an empty result instead of
    // throwing.
    EXPECT_EQ(missions.GetMission("")->LastState(), nullptr);
    EXPECT_FALSE(missions.MoveToAndStartEncounter("unheard of", "brawl").Get());
}

TEST_F(MissionManagerTest, PublishesNewDefinitionsToObservers) {
    PutMission("m", "presentable {title {translated: 'old'}} mission_map {nodes {i_d: 'a'}}");
    client.LoadAssets();
    const MissionPtr mission = Open("m");
    // The first definition has no node b. The state is kept and applied again when the second one
    // brings it, so the player then stands on b.
    Apply("mission_i_d: 'm' current_node: 'b'");
    std::string titles;
    const auto sub = mission->AssetObservable().Subscribe(
        [&](const MissionAssetPtr& asset) { titles += asset->presentable().title().translated(); });
    // Nothing has changed, so this load must not publish; otherwise titles would read "oldoldnew".
    client.LoadAssets();
    PutMission("m", "presentable {title {translated: 'new'}} mission_map {nodes {i_d: 'b'}}");
    client.LoadAssets();
    EXPECT_EQ(titles, "oldnew");
    EXPECT_EQ(Dump(*mission->Map()), "b*");
}

TEST_F(MissionManagerTest, AMissionEndsWithItsActivation) {
    LoadContent();
    Login();
    const MissionPtr rift = missions.GetMission("harbor_rifts_tide");
    try {
        missions.StartMission("harbor_rifts_tide").Get();
        ADD_FAILURE() << "The rift is closed.";
    } catch (const platform::LocalizedErrorException& error) {
        EXPECT_EQ(error.LocalizedTitle, "Tide Rift");
        EXPECT_EQ(error.LocalizedMessage, "Opens with the tide");
    }
    EXPECT_TRUE(missions.Debug_ActivateMission("mission/harbor_rifts_tide", 2h).Get());
    ASSERT_EQ(missions.MissionActivations().size(), 1);
    missions.StartMission("harbor_rifts_tide").Get();
    EXPECT_EQ(rift->ExpiresAt(), client.Server.Now() + 2h);

    // The two extra seconds cover the delay between an end and the refresh that follows it.
    client.Clock.Advance(2h + 2s);
    WaitFor([&] { return rift->ProgressState() == PROGRESS_STATE_ABANDONED; });
    WaitFor([&] { return missions.MissionActivations().empty(); });

    missions.Debug_ActivateMission("harbor_rifts_tide").Get();
    missions.StartMission("harbor_rifts_tide").Get();
    // Activated without a span, the mission has no end, so the one from the earlier run must be
    // gone.
    EXPECT_FALSE(rift->ExpiresAt());
    missions.Debug_DeactivateMission("harbor_rifts_tide").Get();
    EXPECT_TRUE(missions.MissionActivations().empty());
}

TEST_F(MissionManagerTest, RewardsShowMissionBuffsAndHideCompletions) {
    using namespace zek::assets::buffs::common;
    client.Assets.Put(
        "buffs", "lucky",
        Parse<ActivatableBuffTemplatesContainer>("i_d: 'lucky' template_i_ds: 'luck'"));
    client.Assets.Put(
        "buffs", "luck",
        Parse<BuffTemplate>(
            "template_i_d: 'luck' presentable {name_localized {translated: 'Luck'}}"));
    client.LoadAssets();
    const auto list = std::make_shared<economy::SimpleBrokerageList>();
    // The first element spells out std::pair to give the list its type, which bare braces cannot
    // do.
    for (const auto& [type, id] : {std::pair("mission-complete", "m"), {"mab", "lucky"}}) {
        list->AddWithoutAggregation(std::make_shared<economy::SimpleBrokerageEntry>(type, id, 1));
    }
    const auto shown = client.Get<economy::BrokeragePresentationManager>()
                           .ConvertToPresentation(economy::BrokerageListPtr(list))
                           .Get();
    std::string titles;
    // A hidden entry would add a dash, so "Luck " alone means that the completion was left out of
    // the list. The buff's title is found from lucky through its template luck.
    for (const auto& entry : *shown) titles += entry->IsNotShowing() ? "- " : entry->Title + " ";
    EXPECT_EQ(titles, "Luck ");
}

}  // namespace
}  // namespace missions
