/*
 * Checks the manager against a local server. Tests write books and a campaign as assets, load them
 * and log in, then push events or call the manager, and compare the outcome. Dump shows the state
 * that the client has, while Evaluations shows what it asked the server. AwaitPushes has to come
 * between a push and the check of its effect.
 */
#include "missions/campaigns/CampaignManager.h"

#include "economy/objectives/ObjectivesManager.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/services/campaigns/game/v1/campaigns.methods.h"
#include "missions/services/campaigns/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.methods.h"
#include "missions/testing/MissionsTest.h"
#include "zek/assets/objectives/client/objectives.pb.h"
#include "zek/assets/objectives/common/objectives.pb.h"
#include "zek/services/objectives/game/v1/objectives.pb.h"

namespace missions::campaigns {
namespace {

using namespace services::campaigns::game::v1;
using namespace services::missions::game::v1;
using assets::campaigns::client::Book;
using assets::campaigns::client::Campaign;
using platform::Parse;

class CampaignManagerTest : public MissionsTest {
protected:
    // The asset is named book/a while its i_d is just a, and campaigns in these tests refer to it
    // either way. Calling this again with the same id replaces the definition.
    void PutBook(const std::string& id, const std::string& missions) {
        client.Assets.Put("campaigns", "book/" + id, Parse<Book>("i_d: '" + id + "' " + missions));
    }
    void PutCampaign(const std::string& volumes) {
        client.Assets.Put("campaigns", "campaign/c", Parse<Campaign>("i_d: 'c' " + volumes));
    }
    static std::string Mission(const std::string& id, int requirements = 0) {
        // The text ends with a space, so that several missions can be joined into one book. With
        // the two encounters x and y, completing one of them gives a progress of 0.5.
        std::string text =
            "missions {mission_i_d: '" + id + "' encounters: ['x', 'y'] requirements {";
        for (int i = 0; i < requirements; ++i) text += "requirement_data {type: 'r'} ";
        return text + "}} ";
    }
    /// Creates the evaluation of a mission's requirements, with "+" for each one that is met and
    /// "-" for each other.
    static MissionRequirementEvaluationEvent Evaluation(const std::string& id,
                                                        const std::string& results) {
        MissionRequirementEvaluationEvent event;
        event.set_mission_id(id);
        event.mutable_result()->set_mission_i_d(id);
        for (const char result : results) {
            auto& each = *event.mutable_result()->add_results();
            each.set_requirement_type("r");
            each.set_satisfied(result == '+');
        }
        return event;
    }
    /// Records which missions the client asks to evaluate. No results are pushed.
    void RecordEvaluations() {
        client.Server.Handle(
            MissionServiceMethods::EvaluateMissionsRequirements,
            [calls = _evaluations](const MissionsRequirementsEvaluationRequest& request,
                                   localserver::Player&) {
                // Separates requests, not ids: a request for m followed by one for n and o gives
                // "m | n o ".
                if (!calls->empty()) *calls += "| ";
                for (const auto& id : request.mission_i_d_s()) *calls += id + " ";
                return MissionsRequirementsEvaluationResponse();
            });
    }
    std::string Evaluations() {
        Settle();
        // Reading also clears the record, so each call returns just the requests since the one
        // before.
        return client.Server.Players.Run(
            client.Id, [this](localserver::Player&) { return std::exchange(*_evaluations, ""); });
    }

    /// Lists the volumes with their books and missions. "#" marks locked ones, "+" those that were
    /// ever completed.
    std::string Dump() const {
        const auto marked = [](const std::string& id, const auto& thing) {
            return id + (thing->IsLocked() ? "#" : "") + (thing->HasEverBeenCompleted() ? "+" : "");
        };
        std::string text;
        for (const VolumePtr& volume : campaigns.Campaigns().at(0)->Volumes()) {
            text += marked(volume->ID(), volume) + "(";
            for (const BookPtr& book : volume->BooksDetails()) {
                text += marked(book->ID(), book) + "(";
                for (const MissionPtr& mission : book->Missions()) {
                    text += marked(mission->MissionID(), mission) + " ";
                }
                // Turns the space after the last mission into the closing parenthesis, so "a(m n "
                // becomes "a(m n)". This needs at least one mission in each book and, further
                // down, one book in each volume.
                text.back() = ')';
                text += " ";
            }
            text.back() = ')';
            text += " ";
        }
        return text;
    }

private:
    /// Shared, because the server can still write to it after the test has ended.
    const std::shared_ptr<std::string> _evaluations = std::make_shared<std::string>();
};

TEST_F(CampaignManagerTest, LocksFollowTheServersResults) {
    PutBook("a", Mission("m", 2) + Mission("n", 1));
    PutBook("b", Mission("o", 1) + Mission("M", 2));
    PutBook("free", Mission("p"));
    PutCampaign(
        "volumes {i_d: 'v' books: ['book/a', 'b']} volumes {i_d: 'w' books: ['free', 'b']}");
    RecordEvaluations();
    client.LoadAssets();
    Login();
    // A mission is locked once one of its results is unmet, a book once all its missions are
    // locked, and a volume once all its books are. So after n, the doubly unmet m leaves book a
    // locked, but v stays open until b is locked too. Volume w stays open throughout, since p has
    // no requirements. Results for m and M must not affect each other, although the manager's
    // index ignores case.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"n", "-", "v(a(m n#) b(o M)) w(free(p) b(o M)) "},
        {"m", "+-", "v(a(m# n#) b(o M)) w(free(p) b(o M)) "},
        {"m", "--", "v(a#(m# n#) b(o M)) w(free(p) b(o M)) "},
        {"o", "-", "v(a#(m# n#) b(o# M)) w(free(p) b(o# M)) "},
        {"M", "--", "v#(a#(m# n#) b#(o# M#)) w(free(p) b#(o# M#)) "},
        {"n", "+-", "v#(a#(m# n#) b#(o# M#)) w(free(p) b#(o# M#)) "},
        {"nobody", "+", "v#(a#(m# n#) b#(o# M#)) w(free(p) b#(o# M#)) "},
        {"n", "+", "v(a(m# n) b#(o# M#)) w(free(p) b#(o# M#)) "},
        {"m", "++", "v(a(m n) b#(o# M#)) w(free(p) b#(o# M#)) "},
    };
    for (const auto& [mission, results, expected] : cases) {
        client.Pushes.Push(Evaluation(mission, results));
        AwaitPushes();
        EXPECT_EQ(Dump(), expected) << mission << results;
    }

    // When a book's definition changes, the known results are kept.
    PutBook("b", Mission("q") + Mission("o", 1) + Mission("M", 1));
    client.LoadAssets();
    // M had two unmet results but now has one requirement, so these no longer apply and it opens.
    // The requirement of o is the same, which keeps it locked.
    EXPECT_EQ(Dump(), "v(a(m n) b(q o# M)) w(free(p) b(q o# M)) ");
    client.Pushes.Push(Evaluation("M", "-"));
    AwaitPushes();
    EXPECT_EQ(Dump(), "v(a(m n) b(q o# M#)) w(free(p) b(q o# M#)) ");
}

TEST_F(CampaignManagerTest, TheLastSelectedVolumeWins) {
    for (const char* book : {"a", "b"}) PutBook(book, Mission(book));
    PutCampaign("volumes {i_d: 'v' books: 'a'} volumes {i_d: 'w' books: 'b'}");
    client.LoadAssets();
    Login();
    // One of the two replies is held back until the other call is done. If it is the first call's,
    // it arrives last with the older selection v, and must not replace w.
    const auto answer = client.Server.HoldNext(
        missions::services::campaigns::game::v1::CampaignServiceMethods::SelectVolume);
    const auto first = campaigns.SelectVolume("c", "v");
    const auto second = campaigns.SelectVolume("c", "w");
    WaitFor([&] { return first.IsDone() || second.IsDone(); });
    answer();
    first.Get();
    second.Get();
    EXPECT_EQ(campaigns.Campaigns()[0]->CurrentVolume()->ID(), "w");
}

TEST_F(CampaignManagerTest, ChangedRequirementsAreEvaluatedAgain) {
    const auto put = [this](const std::string& data) {
        // Only the data of m varies. The requirement of n stays the same, so its result should
        // outlive each change.
        PutBook("a", Mission("n", 1) +
                         "missions {mission_i_d: 'm' requirements {requirement_data {type: 'r' "
                         "type_data {data {type_url_any: '" +
                         data + "'}}}}}");
        client.LoadAssets();
    };
    PutCampaign("volumes {i_d: 'v' books: 'book/a'}");
    RecordEvaluations();
    put("one");
    Login();
    campaigns.SelectVolume("c", "v").Get();
    campaigns.SelectBook("c", "v", "a").Get();
    EXPECT_EQ(Evaluations(), "n m ");
    const auto answer = [this](const char* result) {
        for (const char* id : {"m", "n"}) client.Pushes.Push(Evaluation(id, result));
        AwaitPushes();
    };
    answer("-");
    put("other");
    // Only m is asked again, as its data has changed. Until the new result arrives, the old one
    // keeps it locked, as the next check shows.
    EXPECT_EQ(Evaluations(), "m ");
    EXPECT_EQ(Dump(), "v#(a#(n# m#)) ");
    answer("-");
    put("other");
    EXPECT_EQ(Evaluations(), "");
}

TEST_F(CampaignManagerTest, TheRequirementsOverrideOpensMissions) {
    LoadContent();
    Login();
    const std::string id = "night-market";
    const auto evaluate = [&] {
        // RecordEvaluations isn't used in this test, so the local server evaluates the
        // requirements and pushes the results itself.
        campaigns.EvaluateMissionsRequirements({id}, false).Get();
        AwaitPushes();
        return campaigns.TryGetMissionDetails(id);
    };
    EXPECT_TRUE(evaluate()->IsLocked());
    EXPECT_EQ(evaluate()->PrereqMissions(), CampaignManager::Ids{"harbor-lights"});
    Give("ent", "missions-requirements-override", 1);
    EXPECT_FALSE(evaluate()->IsLocked());
    EXPECT_EQ(evaluate()->PrereqMissions(), CampaignManager::Ids());
}

TEST_F(CampaignManagerTest, MissionsCountTheObjectivesOfTheirCategory) {
    // The mission is Cave and the category cave, because the match has to ignore case.
    PutBook("a", Mission("Cave"));
    client.Assets.Put("objectives", "cave",
                      Parse<zek::assets::objectives::client::Category>("name: 'cave'"));
    for (const char* text : {"name: 'win' num_steps: 2 objective_type: 'w'",
                             "name: 'run' num_steps: 1 objective_type: 'r'", "name: 'plain'"}) {
        client.Assets.Put("objectives", text,
                          Parse<zek::assets::objectives::common::Objective>("category: 'cave' " +
                                                                            std::string(text)));
    }
    client.LoadAssets();
    Login();
    client.Get<economy::objectives::ObjectivesManager>().OnLogin().Get();
    const auto count = [this] {
        const auto info = campaigns.TryGetMissionDetails("cave")->MissionObjectiveCompletionInfo();
        return std::pair(info.NumCompletedObjectives, info.NumObjectivesThatContributeToProgress);
    };
    EXPECT_EQ(count(), std::pair(0, 0));
    using namespace zek::services::objectives::game::v1;
    client.Pushes.Push(Parse<ObjectivesUpdate>(R"(
        objective_states {objective_i_d: 'cave/win' num_completed_steps: 2}
        objective_states {objective_i_d: 'cave/run'}
        objective_states {objective_i_d: 'cave/plain'})"));
    AwaitPushes();
    // The objective win has 2 of 2 steps and is completed, while run has 0 of 1. The third, plain,
    // has no steps and doesn't contribute, hence 1 of 2.
    EXPECT_EQ(count(), std::pair(1, 2));
    PutBook("a", Mission("x") + Mission("Cave"));
    client.LoadAssets();
    // The mission still has its objectives after the book has changed, without another push.
    EXPECT_EQ(count(), std::pair(1, 2));
    client.Pushes.Push(
        Parse<DeletedObjectives>("objective_i_ds: ['cave/win', 'cave/run', 'cave/plain']"));
    AwaitPushes();
    // The empty list of objectives has to reach the mission too, or it would keep its old counts.
    EXPECT_EQ(count(), std::pair(0, 0));

    // Logs out in the middle of a notification, which clears the maps that the manager works with.
    // The first value is skipped, so that this happens during the push and not on subscribing.
    const auto sub = campaigns.TryGetMissionDetails("cave")->Changed().Skip(1).Subscribe(
        [&] { campaigns.OnLogout().Get(); });
    client.Pushes.Push(Parse<ObjectivesUpdate>("objective_states {objective_i_d: 'cave/run'}"));
    AwaitPushes();
    EXPECT_TRUE(campaigns.Books().empty());
}

TEST_F(CampaignManagerTest, InvalidRecordsAreSkipped) {
    PutBook("a", Mission("m") + Mission("n"));
    PutBook("b", Mission("m"));
    PutCampaign(R"(volumes {i_d: 'v' books: 'a'} volumes {i_d: 'w' books: 'a'}
                   volumes {i_d: 'v' books: ['b', 'unheard of']})");
    client.LoadAssets();
    Login();
    // The second definition of v replaces the first but keeps its place, and the unknown book is
    // left out.
    EXPECT_EQ(Dump(), "v(b(m)) w(a(m n)) ");

    client.Server.Handle(CampaignServiceMethods::GetBookStatuses,
                         [](const auto&, localserver::Player&) {
                             // For book a, m is listed twice, and the later record, without
                             // completions, counts. Book b has a record of its own, so only the m
                             // in b is marked as completed.
                             return Parse<BookStatusesResponse>(R"(
                book_statuses {book_id: 'unheard of'}
                book_statuses {book_id: 'a' missions {mission_id: 'm' successful_completions: 1}
                                            missions {mission_id: 'm'}}
                book_statuses {book_id: 'b' missions {mission_id: 'm' successful_completions: 1}})");
                         });
    campaigns.RefreshBookStatuses({"a", "b"}).Get();
    EXPECT_EQ(Dump(), "v+(b+(m+)) w(a(m n)) ");

    client.Pushes.Push(MissionRequirementEvaluationEvent());
    client.Pushes.Push(
        Parse<MissionCompletionHistoricalEvent>("mission_id: 'N' completed_encounters: 'x'"));
    client.Pushes.Push(Parse<MissionCompletionHistoricalEvent>(
        "mission_id: 'n' completed_encounters: ['x', 'z']"));
    AwaitPushes();
    // The mission has the encounters x and y. Of the pushed ones, x is among them and z isn't, so
    // the progress is 1 / 2. The lookup finds n under the id N.
    EXPECT_EQ(campaigns.TryGetMissionDetails("N")->Progress(), 0.5f);
}

TEST_F(CampaignManagerTest, AReloginKeepsTheStateThatALogoutClears) {
    PutBook("a", Mission("m", 1));
    PutCampaign("volumes {i_d: 'v' books: 'book/a'}");
    RecordEvaluations();
    client.LoadAssets();
    Login();
    campaigns.SelectVolume("campaign/c", "v").Get();
    const CampaignPtr campaign = campaigns.SelectBook("campaign/c", "v", "a").Get();
    EXPECT_EQ(Evaluations(), "m ");
    Login();
    EXPECT_EQ(Evaluations(), "m ");  // the result may have been lost
    client.Pushes.Push(Evaluation("m", "-"));
    AwaitPushes();

    Login();
    EXPECT_EQ(Evaluations(), "m ");  // the requirement may be met by now
    EXPECT_EQ(campaigns.Campaigns(), std::vector{campaign});
    EXPECT_EQ(campaign->CurrentVolume()->CurrentBook(), "a");
    EXPECT_EQ(Dump(), "v#(a#(m#)) ");

    campaigns.OnLogout().Get();
    EXPECT_TRUE(campaigns.Campaigns().empty());
    EXPECT_EQ(campaigns.TryGetMissionDetails("m"), nullptr);
    Login();
    // The client doesn't get the selection back by logging in, but only when RefreshCampaignState
    // asks the server for it.
    EXPECT_EQ(campaigns.Campaigns()[0]->CurrentVolume(), nullptr);
    campaigns.RefreshCampaignState("c", true).Get();
    EXPECT_EQ(campaigns.Campaigns()[0]->CurrentVolume()->CurrentBook(), "a");
    // The unmet result went with the logout, so m counts as open until it is evaluated again.
    EXPECT_EQ(Dump(), "v(a(m)) ");

    client.PlayAs("other");
    Login();
    ASSERT_EQ(campaigns.Campaigns().size(), 1);
    // The second player gets the same campaign from the assets, but not the first player's
    // selection.
    EXPECT_EQ(campaigns.Campaigns()[0]->CurrentVolume(), nullptr);
}

TEST_F(CampaignManagerTest, ASubscriberToABookMayLogOut) {
    for (const char* book : {"a", "b"}) PutBook(book, Mission("m", 1));
    PutCampaign("volumes {i_d: 'v' books: ['a', 'b']}");
    RecordEvaluations();
    client.LoadAssets();
    Login();
    // Logging out on the new status of the first book clears all books while a reply that also
    // concerns the second is still being applied.
    const auto sub = campaigns.Books()[0]->StatusAsObservable().Skip(1).Subscribe(
        [&] { campaigns.OnLogout().Get(); });
    campaigns.RefreshBookStatuses({"a", "b"}).Get();
    EXPECT_TRUE(campaigns.Books().empty());
}

TEST_F(CampaignManagerTest, EvaluatesMissingMissionsOnceAndInBatches) {
    std::string many;
    for (int i = 0; i < 45; ++i) many += Mission("m" + std::to_string(i), 1);
    PutBook("a", many + Mission("free"));
    PutBook("b", Mission("o", 1) + Mission("p", 1));
    PutCampaign("volumes {i_d: 'v' books: ['a', 'b']} volumes {i_d: 'w' books: 'b'}");
    RecordEvaluations();
    client.LoadAssets();
    Login();
    const auto volumes = campaigns.Campaigns()[0]->Volumes();
    campaigns.EvaluateMissionRequirementsForVolumes(volumes, false, true).Get();
    const std::string asked = Evaluations();
    // Three separators mean four requests: three for the 45 missions of book a and one for o and
    // p. Book b is in both volumes but is asked for once, and the mission free isn't asked for, as
    // it has no requirements.
    EXPECT_EQ(std::ranges::count(asked, '|'), 3);
    EXPECT_TRUE(asked.ends_with("m44 | o p ")) << asked;

    client.Pushes.Push(Evaluation("o", "+"));
    AwaitPushes();
    campaigns.EvaluateMissionRequirementsForVolumes({volumes[1]}, false, true).Get();
    EXPECT_EQ(Evaluations(), "p ");
    campaigns.EvaluateMissionRequirementsForVolumes({volumes[1]}, true, true).Get();
    EXPECT_EQ(Evaluations(), "o p ");
    client.Get<MissionManager>().SetRequirementsOverride(true);
    // Changing the override makes the manager evaluate everything again, including o, which
    // already has a result.
    EXPECT_TRUE(Evaluations().ends_with("m44 | o p "));

    // Progress in a mission can affect the requirements of the other missions in its book.
    std::string handled;
    const auto sub = campaigns.MissionProgressHandledAsObservable().Subscribe(
        [&](const std::string& id) { handled = id; });
    client.Pushes.Push(Parse<MissionProgressEvent>("mission_id: 'O'"));
    WaitFor([&] { return handled == "O"; });
    // The event names O while the book has o, so the id is matched regardless of case, and
    // `handled` gets it as it was sent.
    EXPECT_EQ(Evaluations(), "p ");
}

}  // namespace
}  // namespace missions::campaigns
