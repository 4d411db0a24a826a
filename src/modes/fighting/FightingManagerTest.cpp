/*
 * Runs `FightingManager` against a local server that the test controls. Some tests script single
 * replies with `Answer` and inspect the request that it records; others call `PlayWithContent`,
 * which loads the game's config, and play missions through the local server's own logic. The usual
 * path is a start, then `EndActiveFight`, then a look at the resulting `FightEnd`, at the active
 * fight and at what the server has received. The tracking tests add a `Tracker`, whose log shows
 * what each stream has carried, and advance a simulated clock, on which delays and timeouts
 * depend.
 */
#include "modes/fighting/FightingManager.h"

#include <mutex>
#include <set>

#include "base/Files.h"
#include "base/Gzip.h"
#include "base/Operators.h"
#include "base/TestFolder.h"
#include "base/Text.h"
#include "base/testing/Waiting.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/testing/EconomyTest.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "localserver/DuelSetups.h"
#include "localserver/FightingService.h"
#include "localserver/MissionsService.h"
#include "localserver/PackConfig.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/DebugFightingManager.h"
#include "multiplayer/assets/matchmaking/common/matchmaking.pb.h"
#include "platform/assets/Any.h"
#include "platform/assets/Fixed.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/assets/fighting/common/objectives/objectives.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"
#include "trov/services/fighting/game/v1/fighting.methods.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"

namespace modes {
namespace {

using namespace std::chrono_literals;
using namespace missions::services::missions::game::v1;
using namespace trov::assets::fighting::common::encounters;
using namespace trov::services::fighting::game::v1;
using platform::CreateManager;
using platform::Parse;
using trov::services::fighting::common::v1::FightSetup;
using zek::assets::proto2any::common::Pack;
using zek::assets::proto2any::common::TryUnpack;

constexpr const char* fightingService = "trov.services.fighting.game.v1.FightingService";
constexpr const char* missionService = "missions.services.missions.game.v1.MissionService";

class FightingManagerTest : public economy::EconomyTest {
protected:
    FightingManagerTest()
        : EconomyTest(
              {CreateManager<platform::BuffsManager>, CreateManager<platform::StatTypesManager>,
               CreateManager<platform::TagsManager>, CreateManager<heroes::GearsManager>,
               CreateManager<heroes::CharactersManager>,
               CreateManager<economy::objectives::ObjectivesManager>,
               CreateManager<missions::campaigns::CampaignManager>, CreateManager<FightingManager>,
               CreateManager<DebugFightingManager>, CreateManager<missions::MissionManager>}) {}

    /// Logs in as a new player, with all content of the game.
    void PlayWithContent() {
        client.Server.Get<localserver::MissionsService>();
        const base::TestFolder folder;
        for (const char* name : {"missions", "characters", "gears", "buffs", "stat_types",
                                 "ai_profiles", "server-economy", "home"}) {
            // The path is relative, so the tests have to run in the folder that contains
            // `content`.
            const auto config = base::ReadFile("content/config/" + std::string(name) + ".json");
            // The JSON is parsed and written in serialized form to a temporary folder, from which
            // the client then loads its assets.
            base::WriteFile(folder / (std::string(name) + ".chunk"),
                            localserver::ReadConfig(config).SerializeAsString());
        }
        client.Assets.Load(folder / "");
        client.LoadAssets();
        Login();
        // Awaited here because tests read `Characters()` right after this method has returned.
        client.Get<heroes::CharactersManager>().OnLogin().Get();
    }

    /// Makes the server answer the method with this reply. Returns an object that receives the
    /// latest request.
    template <class Request, class Reply>
    std::shared_ptr<Request> Answer(const char* service, const char* method, Reply reply) {
        // Shared with the handler, which stays registered after this method has returned. The
        // object remains empty until the first request arrives, so a test can also see that
        // nothing was sent.
        const auto asked = std::make_shared<Request>();
        client.Server.Handle<Request, Reply>(service, method,
                                             [=](const Request& request, localserver::Call&) {
                                                 *asked = request;
                                                 return reply;
                                             });
        return asked;
    }

    /// Sets the ID of the server's next standalone fight. If it is empty, the reply has no setup.
    void AnswerStart(const std::string& fightID) {
        StartStandaloneFightResponse reply;
        if (!fightID.empty()) reply.mutable_fight_setup()->set_fight_i_d(fightID);
        Answer<StartStandaloneFightRequest>(fightingService, "StartStandaloneFight", reply);
    }
    // The two IDs and the attempt number 3 reappear in the request that
    // `ReportsTheEndOfEachTypeOfFight` expects, so they have to be changed together.
    void Start(const std::string& fightID) {
        AnswerStart(fightID);
        fighting.StartStandaloneFight("tutorial/stage", "standalonefight/x", 3).Get();
    }

    FightingManager& fighting = client.Get<FightingManager>();
};

// Renders an end as one line that tests can compare. The name is quoted even if it is empty, and a
// space follows it, so an end with only a replay to upload reads "standalone f replay '' ",
// including the last space.
std::string Dump(const FightEnd& end) {
    return end.FightType + " " + end.FightID + (end.UploadReplay ? " replay" : "") +
           (end.UploadCombatLog ? " log" : "") + " '" + end.PostMatchExtractName + "' " +
           base::Join(end.AddressableKeysToLoad, ",") + (end.Transaction ? " rewards" : "");
}

TEST_F(FightingManagerTest, DevelopersEndEncountersWithoutPlayingThem) {
    PlayWithContent();
    FightingManager::Ids team;
    for (const auto& hero : client.Get<heroes::CharactersManager>().Characters()) {
        team.push_back(hero->ID());
    }
    fighting.StartFightMission("supply-run", team).Get();
    const struct {
        const char* Node;
        bool Success;
        const char* Result;
    } cases[] = {
        {"supply-run-fight", true, "resolve_state: RESOLVE_STATE_SUCCESS"},
        {"storekeeper", false, "resolve_state: RESOLVE_STATE_FAILED"},
    };
    for (const auto& [node, success, result] : cases) {
        SCOPED_TRACE(node);
        trov::services::fighting::diagnostic::DebugAutoResolveEncounterRequest request;
        request.set_mission_id("supply-run");
        request.set_node_id(node);
        request.set_success(success);
        const auto response =
            client.Get<DebugFightingManager>().Debug_AutoResolvedEncounter(request);
        // Runs the root's updates until the task is done, and only then is its result read.
        WaitFor([&] {
            client.Root->Update();
            return response.IsDone();
        });
        EXPECT_EQ(response.Get().ShortDebugString(), result);
        EXPECT_FALSE(fighting.ActiveFight());
    }
}

// Loses one fight in each of two missions and compares the mission that the reply offers to
// continue: "supply-run" offers itself and "harbor-lights" offers nothing. The difference comes
// from the loaded content, so a change there can break this test.
TEST_F(FightingManagerTest, OffersToContinueOnlyMissionsThatHaveAHomePanel) {
    PlayWithContent();
    const FightingManager::CharacterList team = {
        client.Get<heroes::CharactersManager>().Characters().front()};
    const struct {
        const char *Mission, *Node, *Offered;
    } cases[] = {
        {"supply-run", "supply-run-fight", "supply-run"},
        {"harbor-lights", "brawl", ""},
    };
    for (const auto& [mission, node, offered] : cases) {
        SCOPED_TRACE(mission);
        fighting.StartFightMission(mission, team).Get();
        fighting.MoveToAndStartFight(mission, node, team).Get();
        const auto end = fighting.EndActiveFight(FightResultState::Loss, {}).Get();
        EXPECT_EQ(end->EncounterResult->continue_mission_i_d(), offered);
    }
}

TEST_F(FightingManagerTest, ReportsTheEndOfEachTypeOfFight) {
    // Makes the mission known to the client. Without this, `MoveToAndStartFight` would return a
    // null reply, as `AStartWithoutASetupChangesNothing` shows.
    client.Get<missions::MissionManager>().GetMission("pier");
    // Packs the completion data and takes its text form, which the cases below put in front of
    // their other fields. That way a whole reply can be written as text.
    const std::string toldEnd = [] {
        EncounterOpResponse reply;
        *reply.mutable_resolve_completion_data() =
            Pack(Parse<EncounterFightEnd>("fight_i_d: 'f' upload_combat_log: true"));
        return reply.ShortDebugString();
    }();
    const std::string won = "resolve_state: RESOLVE_STATE_SUCCESS";
    const std::string lost = "resolve_state: RESOLVE_STATE_FAILED";
    // Without completion data, as in the second case, the end takes its ID from the reply's
    // `encounter_i_d`, which gives "brawl" although the fight was "f". An empty `exchange_result`
    // is enough for "rewards", since only its presence counts. An abandoned fight is sent to the
    // server as a failed one, and only the flag in the report tells the two apart.
    const struct {
        FightType Type;
        FightResultState Result;
        std::string Reply, State;
        bool IsAbandoned;
        const char* End;
    } cases[] = {
        {FightType::Encounter, FightResultState::Win,
         toldEnd + " exchange_result {} post_match_extract_name: 'x' addressable_keys_to_load: 'k'",
         won, false, "encounter f log 'x' k rewards"},
        {FightType::Encounter, FightResultState::Loss, "encounter_i_d: 'brawl'", lost, false,
         "encounter brawl '' "},
        {FightType::Encounter, FightResultState::Abandon, toldEnd, lost, true,
         "encounter f log '' "},
        {FightType::Standalone, FightResultState::Win, "fight_i_d: 'f' upload_replay: true", won,
         false, "standalone f replay '' "},
        {FightType::Standalone, FightResultState::Abandon,
         "fight_i_d: 'f' addressable_keys_to_load: ['a', 'b']", lost, true, "standalone f '' a,b"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.End);
        std::string seen;
        FightEncounterResolveData report;
        FightEndPtr end;
        const auto mine = Parse<FightEncounterResolveData>("left { main { character: 'aska' } }");
        if (each.Type == FightType::Encounter) {
            EncounterOpResponse started;
            *started.mutable_start_executor_data() = Pack(Parse<FightSetup>("fight_i_d: 'f'"));
            Answer<MoveToAndStartEncounterRequest>(missionService, "MoveToAndStartEncounter",
                                                   started);
            // A new handler replaces the previous one for the same method, which lets each case
            // bring its own reply.
            const auto asked = Answer<ResolveEncounterRequest>(
                missionService, "ResolveEncounter", Parse<EncounterOpResponse>(each.Reply));
            const auto [setup, reply] = fighting.MoveToAndStartFight("pier", "brawl", {}).Get();
            ASSERT_TRUE(setup);
            end = fighting.EndActiveFight(each.Result, mine).Get();
            // The report is taken out and then cleared, so that the rest of the request can be
            // compared as one short string.
            report = *TryUnpack<FightEncounterResolveData>(asked->encounter_resolve_data());
            asked->clear_encounter_resolve_data();
            seen = asked->ShortDebugString();
            EXPECT_EQ(seen, "mission_i_d: \"pier\" encounter_i_d: \"brawl\" " + each.State);
        } else {
            Start("f");
            const auto asked = Answer<ResolveStandaloneFightRequest>(
                fightingService, "ResolveStandaloneFight",
                Parse<ResolveStandaloneFightResponse>(each.Reply));
            end = fighting.EndActiveFight(each.Result, mine).Get();
            report = asked->resolve_data();
            asked->clear_resolve_data();
            seen = asked->ShortDebugString();
            // The text form lists fields by their number, not in the order in which the manager
            // sets them.
            EXPECT_EQ(seen, "standalone_fight_encounter_i_d: \"standalonefight/x\" " + each.State +
                                " attempt: 3 tutorial_stage_i_d: \"tutorial/stage\"");
        }
        // `mine` only names a hero, so the manager must have filled in the fight's ID.
        EXPECT_EQ(report.fight_i_d(), "f");
        EXPECT_EQ(report.left().main().character(), "aska");
        EXPECT_EQ(report.abandoned(), each.IsAbandoned);
        ASSERT_TRUE(end);
        EXPECT_EQ(Dump(*end), each.End);
        // Compares pointers: the end that the caller gets is the same object that is kept for
        // `FinalizeFight`.
        EXPECT_EQ(fighting.WaitingForFinalization(), end);
        EXPECT_FALSE(fighting.ActiveFight());
    }
}

// Goes through the ways in which a start can yield no fight. A standalone reply without a setup
// throws, an unknown mission gives a null reply, and an encounter reply with missing or damaged
// data gives a null setup along with the reply.
TEST_F(FightingManagerTest, AStartWithoutASetupChangesNothing) {
    Start("f");
    // Kept for the comparison at the end, which is one of pointers. Publishing an equal but new
    // identifier would fail the test too.
    const auto active = fighting.ActiveFight();
    AnswerStart("");
    EXPECT_THROW(fighting.StartStandaloneFight("", "", 0).Get(), base::InvalidOperationError);

    const auto move = [&](const EncounterOpResponse& reply) {
        Answer<MoveToAndStartEncounterRequest>(missionService, "MoveToAndStartEncounter", reply);
        return fighting.MoveToAndStartFight("pier", "brawl", {}).Get();
    };
    // Has to run before the next line, because `GetMission` makes the mission known.
    EXPECT_FALSE(move({}).second);  // the mission is unknown
    client.Get<missions::MissionManager>().GetMission("pier");
    EncounterOpResponse damaged;
    *damaged.mutable_start_executor_data() = Pack(FightSetup());
    // The type still matches, but a lone 0xFF byte can't be parsed: its top bit announces another
    // byte that never comes.
    damaged.mutable_start_executor_data()->set_value("\xFF");
    for (const auto& reply : {EncounterOpResponse(), damaged}) {
        const auto [setup, whole] = move(reply);
        EXPECT_FALSE(setup);
        EXPECT_TRUE(whole);
    }
    EXPECT_EQ(fighting.ActiveFight(), active);
}

// A rejection is final. The fight is over, nothing waits for finalization and the report can't be
// repeated, unlike after the lost connection in the next test.
TEST_F(FightingManagerTest, AFightEndsEvenIfTheServerRejectsItsResult) {
    Start("f");
    client.Server.Handle(FightingServiceMethods::ResolveStandaloneFight,
                         [](const auto&, localserver::Call&) -> ResolveStandaloneFightResponse {
                             throw localserver::BadRequest("no");
                         });
    EXPECT_ANY_THROW(fighting.EndActiveFight(FightResultState::Win, {}).Get());
    EXPECT_FALSE(fighting.ActiveFight());
    EXPECT_FALSE(fighting.WaitingForFinalization());
    EXPECT_FALSE(fighting.CanReportAgain());
    // The server would still answer with an error, so a null result shows that no second request
    // was made.
    EXPECT_FALSE(fighting.EndActiveFight(FightResultState::Win, {}).Get());
}

// Collects the nonce header and the serialized request of each call in sets. The manual
// `SendReport` has to carry the same nonce and the same bytes as the calls before it, so both sets
// must end up with a single element. This is what allows a server to recognise a repetition and
// count the fight once.
TEST_F(FightingManagerTest, RepeatsALostReportAsTheSameCall) {
    struct Server {
        std::mutex Lock;
        bool IsAway = true;
        std::set<std::string> Nonces, Reports;
    };
    const auto server = std::make_shared<Server>();
    client.Server.Handle(
        FightingServiceMethods::ResolveStandaloneFight,
        [server](const ResolveStandaloneFightRequest& request, localserver::Call& call) {
            const std::lock_guard lock(server->Lock);
            server->Nonces.insert(call.Header("zek-nonce"));
            server->Reports.insert(request.SerializeAsString());
            // Thrown after the recording, as if the server had received the report and only its
            // answer had been lost.
            if (server->IsAway) throw localserver::Error(grpc::UNAVAILABLE, "the network is away");
            return Parse<ResolveStandaloneFightResponse>("fight_i_d: 'f'");
        });
    Start("f");
    // The task fails only after some simulated time has passed, so the loop below advances the
    // clock second by second until it is done.
    const auto lost =
        fighting.EndActiveFight(FightResultState::Win, Parse<FightEncounterResolveData>("left {}"));
    while (!lost.IsDone()) client.Clock.Advance(1s);
    EXPECT_THROW(lost.Get(), platform::RpcException);
    EXPECT_TRUE(fighting.CanReportAgain());

    {
        const std::lock_guard lock(server->Lock);
        server->IsAway = false;
    }
    const auto end = fighting.SendReport().Get();
    EXPECT_EQ(end->FightID, "f");
    EXPECT_EQ(fighting.WaitingForFinalization(), end);
    EXPECT_FALSE(fighting.CanReportAgain());
    // The report has been answered by now, so there is nothing left to send and the result is
    // null.
    EXPECT_FALSE(fighting.SendReport().Get());
    EXPECT_EQ(server->Nonces.size(), 1);
    EXPECT_EQ(server->Reports.size(), 1);
}

// After an error the client can't know whether the server has counted the fight, so it has to
// fetch the mission's state again. The scripted state is a success, and the mission becomes ready
// to complete once the client has applied it.
TEST_F(FightingManagerTest, RefreshesTheMissionAfterALostResponse) {
    const auto mission = client.Get<missions::MissionManager>().GetMission("pier");
    EncounterOpResponse started;
    *started.mutable_start_executor_data() = Pack(Parse<FightSetup>("fight_i_d: 'f'"));
    Answer<MoveToAndStartEncounterRequest>(missionService, "MoveToAndStartEncounter", started);
    Answer<MissionStatesRequest>(
        missionService, "GetMissionStates",
        Parse<MissionStatesResponse>(
            "mission_states {mission_i_d: 'pier' progress_state: PROGRESS_STATE_SUCCESS}"));
    client.Server.Handle<ResolveEncounterRequest, EncounterOpResponse>(
        missionService, "ResolveEncounter",
        [](const auto&, localserver::Call&) -> EncounterOpResponse {
            throw localserver::BadRequest("no");
        });
    fighting.MoveToAndStartFight("pier", "brawl", {}).Get();
    EXPECT_ANY_THROW(fighting.EndActiveFight(FightResultState::Win, {}).Get());
    // Has to succeed even though the failed report has left no result to finalize. The refreshed
    // state may arrive later, which is why the next line waits for it.
    fighting.FinalizeFight("", "").Get();
    WaitFor([&] { return mission->IsReadyToComplete(); });
}

// Places a logout between a request and its reply, once for a start and once for an end. Both
// tasks must throw `CancelledError`, and neither reply may leave a fight or a result behind.
TEST_F(FightingManagerTest, ALogoutDropsTheFightAndLateReplies) {
    fighting.OnLogin().Get();
    Start("f");
    fighting.OnLogin().Get();  // the same player logs in again
    EXPECT_TRUE(fighting.ActiveFight());

    // Holds back the reply to the next call of this method until the returned function is called.
    const auto startsLate = client.Server.HoldNext(FightingServiceMethods::StartStandaloneFight);
    const auto start = fighting.StartStandaloneFight("", "", 0);
    fighting.OnLogout().Get();
    EXPECT_FALSE(fighting.ActiveFight());
    startsLate();
    EXPECT_THROW(start.Get(), base::CancelledError);
    EXPECT_FALSE(fighting.ActiveFight());

    fighting.OnLogin().Get();
    Start("g");
    Answer<ResolveStandaloneFightRequest>(fightingService, "ResolveStandaloneFight",
                                          ResolveStandaloneFightResponse());
    const auto endsLate = client.Server.HoldNext(FightingServiceMethods::ResolveStandaloneFight);
    const auto end = fighting.EndActiveFight(FightResultState::Win, {});
    fighting.OnLogout().Get();
    endsLate();
    EXPECT_THROW(end.Get(), base::CancelledError);
    EXPECT_FALSE(fighting.WaitingForFinalization());
    // The subject must have gone back to null, or whoever subscribes now would receive a result
    // from before the logout.
    EXPECT_FALSE(base::FirstAsync(fighting.FightEndAsObservable()).Get());
}

TEST_F(FightingManagerTest, OnlyTheActiveFightCanBeDropped) {
    Start("f");
    fighting.DropFight("g");
    EXPECT_TRUE(fighting.ActiveFight());
    fighting.DropFight("f");
    EXPECT_FALSE(fighting.ActiveFight());
}

TEST_F(FightingManagerTest, UploadsReplaysAndDumpsThatTheServerRequests) {
    // A replay is sent only if the server asks for it and its text isn't empty. Dumps are sent
    // without being asked for, but those with empty JSON are left out, so actors 1, 2 and 3 become
    // "2 3". In the last case the reply has no fight ID, and nothing is sent although the server
    // wants the replay.
    const struct {
        const char* Reply;
        const char* Replay;
        std::vector<DesyncFrameDumpUpload> Dumps;
        std::string Sent;  ///< empty if nothing is sent
    } cases[] = {
        {"fight_i_d: 'f' upload_replay: true", "{}", {}, "replay"},
        {"fight_i_d: 'f' upload_replay: true upload_combat_log: true", "{}", {}, "replay log"},
        {"fight_i_d: 'f' upload_replay: true", "", {}, ""},
        {"fight_i_d: 'f'", "{}", {}, ""},
        {"fight_i_d: 'f'", "{}", {{1, ""}, {2, "{}"}, {3, "{}"}}, "2 3"},
        {"upload_replay: true", "{}", {}, ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Reply);
        Start("f");
        Answer<ResolveStandaloneFightRequest>(fightingService, "ResolveStandaloneFight",
                                              Parse<ResolveStandaloneFightResponse>(each.Reply));
        const auto sent = Answer<UploadForFightEndRequest>(
            fightingService, "UploadForFightEnd",
            Parse<UploadForFightEndResponse>("fight_i_d: 'f' desync_frame_dump_uris: 'u'"));
        fighting.EndActiveFight(FightResultState::Win, {}).Get();
        // The combat log is passed in each case, so its absence from an upload is due to the
        // reply's flag and not to a missing text.
        const auto info = fighting.FinalizeFight(each.Replay, "[]", each.Dumps).Get();
        std::vector<std::string> parts;
        if (sent->has_replay()) parts.push_back("replay");
        if (sent->has_combat_log()) parts.push_back("log");
        for (const auto& dump : sent->desync_frame_dumps()) {
            parts.push_back(std::to_string(dump.actor_i_d()));
        }
        EXPECT_EQ(base::Join(parts, " "), each.Sent);
        EXPECT_EQ(info.has_value(), !each.Sent.empty());
        // The replay travels compressed, so it has to be unzipped before it can be compared.
        if (sent->has_replay()) EXPECT_EQ(base::Gunzip(sent->replay().buffer()), "{}");
        // The result is discarded in each case, even if there was nothing to upload.
        EXPECT_FALSE(fighting.WaitingForFinalization());
    }
}

/// A server for tracking streams that behaves as the test demands.
class Tracker {
public:
    // Decides what happens to a new stream: `Refuses` fails it as unavailable, `Listens` accepts
    // and logs it. The mood is read when a stream opens, so a change doesn't affect those that are
    // already open.
    enum class Mood { Refuses, Listens };

    explicit Tracker(localserver::Server& server) : _server(server) {
        server.HandleDuplex(FightingServiceMethods::TrackFight, Handler());
    }

    /// Streams that are opened from now on stay open even after the client has completed them.
    void NeverAnswer() { _server.HandlePush(FightingServiceMethods::TrackFight, Handler()); }

    void Set(Mood mood) {
        const std::lock_guard lock(_state->Lock);
        _state->Now = mood;
    }
    int Opened() const {
        const std::lock_guard lock(_state->Lock);
        return _state->Opened;
    }
    // Returns a copy, which the caller can search without holding the lock.
    std::vector<std::string> Log() const {
        const std::lock_guard lock(_state->Lock);
        return _state->Log;
    }
    bool Has(const std::string& line) const {
        const auto log = Log();
        return std::ranges::find(log, line) != log.end();
    }
    // Breaks the latest stream as a lost connection would. The stream is taken out under the lock
    // but closed after its release, because closing may run the `OnEnd` callback, which locks the
    // same mutex and would block forever. There must be an accepted stream that hasn't been cut
    // yet, since `Latest` is null otherwise.
    void Cut() {
        StreamPtr stream;
        {
            const std::lock_guard lock(_state->Lock);
            stream = std::exchange(_state->Latest, nullptr);
        }
        stream->Close(grpc::UNAVAILABLE, "cut");
    }

private:
    using Request = TrackFightRequest;
    using Response = TrackFightResponse;
    using StreamPtr = std::shared_ptr<localserver::Stream<Request, Response>>;
    // The tracker and the callbacks of its streams share this object, so a stream that ends after
    // the tracker is gone can still write to the log.
    struct State {
        std::mutex Lock;
        Mood Now = Mood::Listens;
        int Opened = 0;
        std::vector<std::string> Log;
        StreamPtr Latest;
    };

    std::function<void(const StreamPtr&)> Handler() const {
        return [state = _state](const StreamPtr& stream) {
            const std::lock_guard lock(state->Lock);
            // Refused attempts use up a number as well. After two of them, the first accepted
            // stream is called "3" and `Opened` returns 3.
            const std::string name = std::to_string(++state->Opened);
            if (state->Now == Mood::Refuses) {
                throw localserver::Error(grpc::UNAVAILABLE, "not now");
            }
            state->Latest = stream;
            // Takes the lock itself, because the callbacks run it after the handler has returned.
            // The handler must not call it directly while it holds the lock.
            const auto tell = [state, name](const std::string& what) {
                const std::lock_guard lock(state->Lock);
                state->Log.push_back(name + what);
            };
            // The lines read like "1 starts f" for the first message and "1 at 3" for a sample
            // whose time is 3.
            stream->OnMessage([tell](const Request& message) {
                tell(message.has_start()
                         ? " starts " + message.start().fight_i_d()
                         : " at " + std::to_string(message.sample().time_seconds()));
            });
            // Completion means that the client has finished writing, and the end means that the
            // stream is closed. A stream that the client abandons ends without having been
            // complete, and the tests tell the two cases apart by these lines.
            stream->OnComplete([tell] { tell(" is complete"); });
            stream->OnEnd([tell] { tell(" ends"); });
        };
    }

    localserver::Server& _server;
    const std::shared_ptr<State> _state = std::make_shared<State>();
};

// Gives each tracking test a sampler and a scripted reply to the fight's end. The members below
// are the controls: `server` decides how streams behave and `result` what the sampler answers.
class FightTrackingTest : public FightingManagerTest {
protected:
    FightTrackingTest() {
        fighting.SetFightSampler([this](auto& sample) {
            // Each call takes a new number as its time, even if the sample is then skipped, so a
            // line in the log tells which call it came from.
            sample.set_time_seconds(++_samples);
            // Read anew at each call, so a test can change the answer between two ticks.
            return result;
        });
        Answer<ResolveStandaloneFightRequest>(fightingService, "ResolveStandaloneFight",
                                              ResolveStandaloneFightResponse());
    }

    // Predicts the name of the next stream before it opens: if one has been opened so far, it
    // waits for "2 starts g". This only works while no earlier fight is reconnecting, since that
    // attempt would take the number.
    void StartTracked(const std::string& fightID) {
        const std::string start = std::to_string(server.Opened() + 1) + " starts " + fightID;
        Start(fightID);
        AwaitServer(start);
        Settle();
    }
    void AwaitServer(const std::string& line) {
        base::RunFramesUntil([&] { return server.Has(line); });
    }
    /// Lets a second pass and waits for everything that it causes.
    void Tick() {
        client.Clock.Advance(1s);
        Settle();
    }
    /// Returns the number of seconds until the server receives something new.
    int TicksUntilHeard() {
        const size_t before = server.Log().size();
        int ticks = 0;
        // Refused attempts write nothing to the log, so they don't count as heard. The limit of
        // 100 ticks lets a silent client fail the caller's upper bound instead of hanging the
        // test.
        while (server.Log().size() == before && ticks < 100) {
            Tick();
            ++ticks;
        }
        return ticks;
    }

    Tracker server{client.Server};
    FightSampleResult result = FightSampleResult::Report;

private:
    int _samples = 0;
};

TEST_F(FightTrackingTest, ReconnectsABrokenStreamWithGrowingDelays) {
    server.Set(Tracker::Mood::Refuses);
    Start("f");
    Settle();
    // One attempt per second would make about 60. The loose bounds below only demand that the
    // client keeps trying and that its attempts become rarer, without fixing the exact delays.
    for (int i = 0; i < 60; ++i) Tick();
    EXPECT_GT(server.Opened(), 3);
    EXPECT_LT(server.Opened(), 40);

    server.Set(Tracker::Mood::Listens);
    // The client may first have to notice that its latest attempt was refused. Then it waits for up
    // to 30 s.
    EXPECT_LE(TicksUntilHeard(), 1 + 30 + 1);
    Tick();
    Tick();
    server.Cut();
    Settle();
    // The delay must have shrunk again after a stream that worked: 3 s at most, where the long
    // series of refusals allowed for 30.
    EXPECT_LE(TicksUntilHeard(), 3);
    EXPECT_TRUE(server.Has(std::to_string(server.Opened()) + " starts f"));

    // Ending the fight has to work while its stream is broken, because the result goes through a
    // separate call.
    server.Cut();
    EXPECT_TRUE(fighting.EndActiveFight(FightResultState::Loss, {}).Get());
}

// Once the client has completed the stream, it waits for the server to end it, but not forever.
// Four simulated seconds leave the stream open, and the fifth one ends it from the client's side.
TEST_F(FightTrackingTest, TimesOutAfterFiveSeconds) {
    server.NeverAnswer();
    StartTracked("f");
    EXPECT_TRUE(fighting.EndActiveFight(FightResultState::Win, {}).Get());
    // Waits for the completion first, so that the ticks below are counted from there.
    AwaitServer("1 is complete");
    for (int i = 0; i < 4; ++i) Tick();
    EXPECT_FALSE(server.Has("1 ends"));
    Tick();
    AwaitServer("1 ends");
}

TEST_F(FightTrackingTest, KeepsOneStreamPerFightUntilItsEnd) {
    StartTracked("f");
    // The first tick logs "1 at 1", the skipped second one only uses up the number 2, and the
    // third logs "1 at 3".
    Tick();
    result = FightSampleResult::Skip;
    Tick();
    result = FightSampleResult::Report;
    Tick();
    AwaitServer("1 at 3");
    EXPECT_FALSE(server.Has("1 at 2"));

    // Starting another fight ends the tracking at once.
    StartTracked("g");
    AwaitServer("1 ends");
    // The old stream is broken off and not completed, unlike the one below, whose fight ends with
    // a result.
    EXPECT_FALSE(server.Has("1 is complete"));
    fighting.EndActiveFight(FightResultState::Win, {}).Get();
    AwaitServer("2 is complete");

    for (const auto last : {FightSampleResult::ReportAndStop, FightSampleResult::Stop}) {
        const std::string name = std::to_string(server.Opened() + 1);
        StartTracked("h");
        result = last;
        const size_t before = server.Log().size();
        Tick();
        AwaitServer(name + " ends");
        // `Stop` only adds the line "ends", while `ReportAndStop` adds the last sample before it.
        // In neither case does the client complete the stream, which would add another line.
        EXPECT_EQ(server.Log().size() - before, last == FightSampleResult::Stop ? 1 : 2);
        result = FightSampleResult::Report;
        // Only the tracking has stopped; the fight is still active and gets its result here.
        fighting.EndActiveFight(FightResultState::Win, {}).Get();
    }
}

// Plays the same encounter several times and checks that each setup starts from the health in the
// previous report. The local server keeps that state in the mission's data, so this covers the way
// from the report through the mission to the next setup.
TEST_F(FightingManagerTest, HeroesAndOpponentsKeepTheirHealthBetweenFights) {
    PlayWithContent();
    FightingManager::CharacterList team;
    // The player doesn't own "nobody", so the team is expected to have one member fewer than this
    // list. The whole roster joins the mission, but only the first two heroes fight.
    FightingManager::Ids ids = {"nobody"};
    for (const auto& hero : client.Get<heroes::CharactersManager>().Characters()) {
        if (team.size() < 2) team.push_back(hero);
        ids.push_back(hero->ID());
    }
    const auto data = fighting.StartFightMission("harbor-lights", ids).Get();
    ASSERT_TRUE(data);
    EXPECT_EQ(data->team_characters_size(), ids.size() - 1);

    // Captures `team` by reference, so the change of the team near the end applies to the last
    // fight as well.
    const auto fight = [&] {
        return fighting.MoveToAndStartFight("harbor-lights", "brawl", team).Get().first;
    };
    const auto first = fight();
    ASSERT_TRUE(first);
    EXPECT_EQ(first->environment(), "harbour");
    EXPECT_EQ(first->left().main().identifier(), team[0]->ID());
    EXPECT_EQ(first->left().bench().template_i_d(), team[1]->TemplateID());
    EXPECT_GT(first->right().main().stats().health().base().value(), 0);
    EXPECT_TRUE(first->right().main().special_move2().has_q_asset());
    EXPECT_EQ(first->right().ai_profile().difficulty().value(), 19661);
    EXPECT_FALSE(first->left().has_ai_profile());
    const auto mission = client.Get<missions::MissionManager>().GetMission("harbor-lights");
    EXPECT_TRUE(fighting.HasFightOutstanding(mission));

    // The report gives the left main fighter 32768 and the right one 16384, and both values return
    // as starting health in the second fight. It says nothing about the right bench, whose fighter
    // therefore has no starting health there.
    const auto end =
        fighting
            .EndActiveFight(FightResultState::Loss, Parse<FightEncounterResolveData>(R"(
        left { main { health { value: 32768 } } bench { health { value: 65536 } } }
        right { main { character: 'torv' health { value: 16384 } } })"))
            .Get();
    EXPECT_EQ(end->FightID, first->fight_i_d());
    EXPECT_FALSE(fighting.HasFightOutstanding(mission));
    EXPECT_EQ(fighting.GetPreviouslyUsedCharacters(mission->MissionData()),
              (FightingManager::Ids{team[0]->ID(), team[1]->ID()}));

    const auto second = fight();
    ASSERT_TRUE(second);
    EXPECT_EQ(second->left().main().starting_health().value(), 32768);
    EXPECT_EQ(second->right().main().starting_health().value(), 16384);
    EXPECT_FALSE(second->right().bench().has_starting_health());

    // Opponents who were knocked out take no part in the next fight.
    for (const char* const right : {"main { character: 'torv' health {} } bench { character: "
                                    "'tock' health { value: 9000 } }",
                                    "main { character: 'tock' health { value: 9000 } }"}) {
        // In the first round "torv" has no health left, and "tock" moves up from the bench to
        // become the main fighter with 9000. The second report doesn't mention "torv" at all, yet
        // the next setup must still leave it out, so the knockout has to be remembered from the
        // earlier fight.
        fighting
            .EndActiveFight(FightResultState::Loss,
                            Parse<FightEncounterResolveData>("right {" + std::string(right) + "}"))
            .Get();
        const auto next = fight();
        ASSERT_TRUE(next);
        EXPECT_EQ(next->right().main().template_i_d(), "tock");
        EXPECT_EQ(next->right().main().starting_health().value(), 9000);
        EXPECT_FALSE(next->right().has_bench());
    }

    // Only the heroes of the last fight are preselected for the next one.
    team = {team[1]};
    ASSERT_TRUE(fight());
    fighting.EndActiveFight(FightResultState::Loss, {}).Get();
    // `team[0]` is now the hero who was `team[1]` in the earlier fights, so the former main
    // fighter is no longer listed.
    EXPECT_EQ(fighting.GetPreviouslyUsedCharacters(mission->MissionData()),
              FightingManager::Ids{team[0]->ID()});
}

TEST_F(FightingManagerTest, FightsAdvanceObjectivesByTheirStatistics) {
    using trov::assets::fighting::common::objectives::FightingStatsObjective;
    using zek::assets::objectives::common::Objective;
    PlayWithContent();
    client.Assets.Put("objectives", "c",
                      Parse<zek::assets::objectives::client::Category>(
                          "name: 'c' activation {mode: ACTIVATION_MODE_IMMEDIATE}"));
    // The objective sums up two statistics and is finished after 50 steps. The reports below only
    // contain "TotalHits", so the missing "Dodges" has to count as nothing.
    auto objective = Parse<Objective>(
        "category: 'c' name: 'hits' active: true num_steps: 50 objective_type: 'fighting:stats'");
    *objective.mutable_objective_data()->mutable_data() =
        Pack(Parse<FightingStatsObjective>("stats: ['TotalHits', 'Dodges']"));
    client.Assets.Put("objectives", "hits", objective);
    // Loads once more, because the category and the objective were added after `PlayWithContent`
    // had loaded the assets.
    client.LoadAssets();
    auto& objectives = client.Get<economy::objectives::ObjectivesManager>();
    objectives.OnLogin().Get();

    const FightingManager::CharacterList team = {
        client.Get<heroes::CharactersManager>().Characters().front()};
    fighting.StartFightMission("supply-run", team).Get();
    // The steps add up over the rounds: 17 hits give 17, a negative number and a NaN leave the
    // count as it is, and 1e300 stops at the 50 steps of the objective without overflowing.
    for (const auto& [hits, steps] :
         {std::pair("17", 17), {"-5", 17}, {"nan", 17}, {"1e300", 50}}) {
        fighting.MoveToAndStartFight("supply-run", "supply-run-fight", team).Get();
        const std::string stats =
            "stats {fields {key: 'TotalHits' value {number_value: " + std::string(hits) + "}}}";
        fighting
            .EndActiveFight(FightResultState::Loss,
                            Parse<FightEncounterResolveData>("left {" + stats + "}"))
            .Get();
        // The progress may arrive after the reply to the report, so the test waits for it.
        WaitFor([&, steps = steps] {
            return objectives.TryGetObjective("c/hits")->CompletedSteps() == steps;
        });
    }
}

TEST_F(FightingManagerTest, HeroesHaveTheirDisplayedStats) {
    client.Server.Get<localserver::FightingService>();
    PlayWithContent();
    auto& gears = client.Get<heroes::GearsManager>();
    gears.OnLogin().Get();
    const auto heroes = client.Get<heroes::CharactersManager>().Characters();
    // Dereferenced without a check, so the content has to give each new player the hero "aska".
    const auto hero = *std::ranges::find_if(
        heroes, [](const auto& each) { return each->TemplateID() == "aska"; });
    /// Returns the hero's stats in the fight, and those of them that differ from the hero's page.
    const auto strength = [&] {
        // Let the hero's stats update.
        for (int frame = 0; frame < 2; ++frame) base::MainThread::RunFrame();
        // A preview contains the same setup as a fight but starts none, so this can be repeated
        // after each change to the hero.
        const auto setup =
            fighting.PreviewMissionFight("harbor-lights", "brawl", {hero->ID()}).Get();
        std::pair<std::string, std::string> told;
        // The IDs of these stats directly follow those of the main stats, so the index starts at
        // their count and then moves along with the list. The order of `HeroStats()` has to match
        // the enumeration.
        int index = heroes::MainStatCount;
        for (const heroes::HeroStat& stat : heroes::HeroStats()) {
            const auto id = static_cast<heroes::CharacterStatId>(index++);
            const auto& value = (setup->left().main().stats().*stat.InStats)();
            // Brings the sum of base and bonus into the form in which the hero's page shows it.
            // The comparison below is exact, so both sides need the same form.
            const float fought = heroes::AsShown(id, ToFP(value.base()) + ToFP(value.bonus()));
            const float shown = hero->Stats().Total(id);
            const std::string line =
                base::CompositeFormat("{0} {1} ", std::string(stat.Id), fought);
            told.first += line;
            if (fought != shown) told.second += line;
        }
        return told;
    };
    const auto bare = strength();
    EXPECT_EQ(bare.second, "");
    for (const auto& [id, socket] : {std::pair("rune/harbour/might", "might"),
                                     {"rune/harbour/resilience", "resilience"},
                                     {"rune/single/agility", "agility"},
                                     {"rune/single/tactics", "tactics"}}) {
        const auto runes = gears.PlayerGears();
        const auto rune = std::ranges::find_if(
            runes, [id = id](const auto& each) { return each->Now()->TemplateID == id; });
        ASSERT_NE(rune, runes.end());
        gears.EquipGear((*rune)->ID(), hero->ID(), socket, false).Get();
    }
    // The hero's state may change only after the calls have returned, so the test waits until all
    // four runes are in it.
    WaitFor([&] { return hero->Now()->EquippedGears.size() == 4; });
    const auto armed = strength();
    EXPECT_NE(armed.first, bare.first);
    // The values are those of the fight: 1150 plus 10% is 1265. The hero's page leaves out the set
    // bonus, so health and its percentage are the only stats that differ.
    EXPECT_EQ(armed.second, "health 1265 percent_health 10 ")
        << "the set bonus of two runes adds 10% to 1150";

    Give("ab", "home-crowd", 1);
    WaitFor([&] { return hero->ActiveCharacterBuffs().size() == 1; });
    const auto cheered = strength();
    EXPECT_NE(cheered.first, armed.first);
    // The buff changes the fight and the hero's page alike, so the differences are still just
    // those of the set bonus.
    EXPECT_EQ(cheered.second, armed.second);
    // A day is enough for the buff to run out, after which the stats must return exactly to their
    // earlier values.
    client.Clock.Advance(std::chrono::hours(24));
    WaitFor([&] { return hero->ActiveCharacterBuffs().empty(); });
    EXPECT_EQ(strength(), armed);

    // A duel mode only changes the stats that it has rules for.
    using localserver::DuelSetups;
    const auto duel = client.Server.Players.Run(client.Id, [&](localserver::Player&) {
        DuelSetups::Side side{.PlayerID = client.Id};
        side.Heroes.mutable_main_character()->set_character_i_d(hero->ID());
        // A default mode has no rules, so the hero's data in the duel must equal that in the
        // mission byte for byte.
        const DuelSetups::GameMode mode;
        // The same side serves as both opponents, because only the left one is compared.
        return client.Server.Get<DuelSetups>().Make(side, side, "", &mode).fight_setup();
    });
    const auto mission = fighting.PreviewMissionFight("harbor-lights", "brawl", {hero->ID()}).Get();
    EXPECT_EQ(duel.left().main().SerializeAsString(), mission->left().main().SerializeAsString());
}

TEST_F(FightingManagerTest, ReadsTheFightDataOfMissions) {
    auto& missions = client.Get<missions::MissionManager>();
    // An active or a locked fight makes the mission outstanding by its mere presence, even if the
    // message is empty, as "active_fight {}" shows. The IDs keep the order of the data, so the
    // team reads "b a" and not "a b".
    const struct {
        std::string Data;
        bool IsOutstanding;
        const char* Locked;
        const char* Team;
    } cases[] = {
        {"", false, "", ""},
        {"team_characters {character: 'b'} team_characters {character: 'a'}", false, "", "b a"},
        {"active_fight {}", true, "", ""},
        {"locked_fight {character_i_ds: ['y', 'x']}", true, "y x", ""},
    };
    // Each applied state is a second newer than the one before, so that none of them counts as
    // outdated.
    int64_t time = 0;
    const auto apply = [&](const zek::assets::proto2any::common::Any& data) {
        MissionState state;
        state.set_mission_i_d("pier");
        state.mutable_generated_at()->set_seconds(++time);
        *state.mutable_mission_data() = data;
        missions.ApplyStateToMission(state);
        return missions.GetMission("pier");
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Data);
        const auto mission = apply(Pack(Parse<FightMissionData>(each.Data)));
        EXPECT_EQ(fighting.HasFightOutstanding(mission), each.IsOutstanding);
        EXPECT_EQ(base::Join(fighting.GetMissionCharacterIDs(mission), " "), each.Team);
        const auto locked = fighting.GetLockedFight(mission);
        EXPECT_EQ(locked ? base::Join(locked->character_i_ds(), " ") : "", each.Locked);
        EXPECT_EQ(fighting.IsCharacterLockedIn(mission, "x"), locked != nullptr);
        // The player doesn't own them.
        EXPECT_TRUE(fighting.GetLockedFightCharacters(mission).empty());
    }
    // There are two kinds of unusable data here: a message of another type, and the right type
    // with bytes that can't be parsed. Both must read as no data and not throw.
    auto damaged = Pack(FightMissionData());
    damaged.set_value("\xFF");
    for (const auto& none : {Pack(FightSetup()), damaged}) {
        EXPECT_FALSE(fighting.GetFightMissionFromData(apply(none)->MissionData()));
    }
    EXPECT_FALSE(fighting.HasFightOutstanding(nullptr));
}

}  // namespace
}  // namespace modes
