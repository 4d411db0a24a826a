/*
 * Checks how ActivitiesManager follows the local server's activities and how it answers whether
 * another one can start. The Debug calls change the server's state, and the tests then wait with
 * WaitFor, because a finished call doesn't prove that the resulting push has been handled. State
 * is compared as short strings, so a failed expectation shows the complete picture.
 */
#include "pursuits/activities/ActivitiesManager.h"

#include "economy/testing/EconomyTest.h"
#include "localserver/ActivitiesService.h"
#include "localserver/EntitlementsService.h"
#include "player/assets/activities/common/activities.pb.h"
#include "player/services/activities/common/activities.pb.h"
#include "player/services/activities/game/v1/activities.methods.h"
#include "pursuits/entitlements/EntitlementsManager.h"

namespace pursuits {
namespace {

using namespace player::services::activities::game::v1;
using platform::Parse;

class ActivitiesManagerTest : public economy::EconomyTest {
protected:
    ActivitiesManagerTest()
        : EconomyTest({platform::CreateManager<EntitlementsManager>,
                       platform::CreateManager<ActivitiesManager>}) {
        client.Server.Get<localserver::EntitlementsService>();
        client.Server.Get<localserver::ActivitiesService>();
    }
    // Also waits for both managers' OnLogin, so that a test starts with the server's replies
    // already handled.
    void Login() {
        EconomyTest::Login();
        client.Get<EntitlementsManager>().OnLogin().Get();
        activities.OnLogin().Get();
    }
    // The order is that of the manager's set, by category and then by id, not the order of
    // starting. Every entry ends with a space, the last one too.
    std::string Seen() const {
        std::string text;
        for (const auto& [category, id] : activities.Activities())
            text += category + ":" + id + " ";
        return text;
    }

    ActivitiesManager& activities = client.Get<ActivitiesManager>();
};

TEST_F(ActivitiesManagerTest, CategoriesLimitTheNumberOfActivities) {
    for (const char* category : {"i_d: 'rifts' max_active: 2", "i_d: 'prg'"}) {
        const auto asset = Parse<ActivitiesManager::Category>(category);
        client.Assets.Put("activities", asset.i_d(), asset);
    }
    Login();
    EXPECT_FALSE(activities.CanStartActivity("prg", "a")) << "the config data isn't there yet";
    client.LoadAssets();
    std::string published;
    // The handler ignores the emitted list and reads the manager instead, so the wait below also
    // requires that the manager's own list is current when it emits.
    const auto sub = activities.ActivitiesAsObservable().Subscribe([&] { published = Seen(); });
    for (const char* category : {"rifts", "prg"})
        activities.DebugStartActivity(category, "a").Get();
    WaitFor([&] { return published == "prg:a rifts:a "; });

    // Gives one character per pair, in the order listed. At first rifts:a and prg:a are running,
    // so both are refused; rifts has one of its 2 places left, prg sets no limit, and none isn't
    // in the config data. That makes "-+-+-".
    const auto answers = [&] {
        std::string text;
        for (const auto& [category, id] : std::vector<std::pair<const char*, const char*>>{
                 {"rifts", "a"}, {"rifts", "b"}, {"prg", "a"}, {"prg", "b"}, {"none", "a"}}) {
            text += activities.CanStartActivity(category, id) ? '+' : '-';
        }
        return text;
    };
    EXPECT_EQ(answers(), "-+-+-");
    // Takes the second rifts place, so rifts:b is now refused as well, while prg:b stays possible.
    activities.DebugStartActivity("rifts", "c").Get();
    WaitFor([&] { return answers() == "---+-"; });
    // The entitlement lifts only the limit. Activities that are already running and the unknown
    // category are still refused.
    activities.DebugGrantActivityCategoryMaxActiveBypassEntitlement().Get();
    WaitFor([&] { return answers() == "-+-+-"; });
    activities.DebugRevokeActivityCategoryMaxActiveBypassEntitlement().Get();
    WaitFor([&] { return answers() == "---+-"; });
    // Leaves only rifts:c against the limit of 2, so both a and b can start.
    activities.DebugEndActivity("rifts", "a").Get();
    WaitFor([&] { return answers() == "++-+-"; });
}

TEST_F(ActivitiesManagerTest, ActivitiesLastUntilTheServerOrALogoutEndsThem) {
    // No config data is loaded in this test: the list of running activities doesn't depend on it.
    Login();
    activities.DebugStartActivity("rifts", "a").Get();
    WaitFor([&] { return Seen() == "rifts:a "; });
    // Makes the next fetch fail, to show that a failed login keeps the list from the earlier one.
    client.Server.Handle(ActivitiesServiceMethods::GetActivities,
                         [](const auto&, localserver::Call&) -> GetActivitiesResponse {
                             throw localserver::BadRequest("no");
                         });
    EXPECT_ANY_THROW(activities.OnLogin().Get());
    EXPECT_EQ(Seen(), "rifts:a ");
    // Names rifts:b but sets nothing else, and must not add it to the list. Starting c afterwards
    // gives the test a visible change to wait for, which an unchanged list couldn't provide.
    client.Pushes.Push(Parse<player::services::activities::common::ActivityNotification>(
        "category: 'rifts' activity_i_d: 'b'"));
    activities.DebugStartActivity("rifts", "c").Get();
    WaitFor([&] { return Seen() == "rifts:a rifts:c "; });
    activities.OnLogout().Get();
    EXPECT_EQ(Seen(), "");
}

}  // namespace
}  // namespace pursuits
