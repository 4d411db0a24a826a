/*
 * Runs the manager against a local server. In the first two tests, the Lookup handler puts the
 * running count of calls into the profile's name, so a name tells which call a profile came from.
 * The first test covers fetching and pushes, the second holds replies back so that they arrive out
 * of order, and the third changes a profile on the server before a login.
 */
#include "platform/notifications/PlayerProfileManager.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "localserver/NotificationsService.h"
#include "localserver/ProfileService.h"
#include "localserver/Server.h"
#include "platform/core/Root.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/profile/game/v1/playerprofile.methods.h"

namespace platform {
namespace {

using namespace zek::assets::profile::common;
using namespace zek::services::profile::game::v1;

class Login : public Manager, public ILocalEntityProvider {
public:
    explicit Login(platform::Root& root) : Manager(root, "login") {}
    std::string LocalEntityID() const override { return "me"; }
    std::string LocalParentID() const override { return ""; }
};

struct Name {
    std::string Value;
    // Joins id and name, so one string such as me1 shows whose profile was published and which
    // version it is.
    void FromPlayerProfile(const PlayerProfile& profile) {
        Value = profile.entity_i_d() + profile.details().fields().at("name").string_value();
    }
};

PlayerProfile Profile(const std::string& id, const std::string& name) {
    PlayerProfile profile;
    profile.set_entity_i_d(id);
    (*profile.mutable_details()->mutable_fields())["name"].set_string_value(name);
    return profile;
}

TEST(PlayerProfileManager, FetchesWhatItLacksAndFollowsChanges) {
    localserver::Server server;
    auto& pushes = server.Add<localserver::NotificationsService>();
    std::atomic<int> calls = 0;
    std::string asked;
    server.Handle(ProfileServiceMethods::Lookup,
                  [&](const LookupRequest& request, localserver::Call&) {
                      LookupResponse response;
                      ++calls;
                      asked = "";
                      for (const std::string& id : request.entity_i_ds()) {
                          asked += id + " ";
                          if (id != "nobody") {
                              *response.add_profiles() = Profile(id, std::to_string(calls));
                          }
                      }
                      return response;
                  });
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.ManagerTypes = {CreateManager<NotificationsManager>, CreateManager<Login>,
                           CreateManager<PlayerProfileManager>};
    const auto root = Root::Create(config);
    root->GetManagerOfType<NotificationsManager>()->OnLogin().Get();
    auto& manager = *root->GetManagerOfType<PlayerProfileManager>();
    AsyncItemBuffer local(manager.GetLocalTypedPlayer<Name>());

    manager.OnLogin().Get();
    EXPECT_EQ(local.PullNextAsync().Get().Value, "me1");

    manager.LookupPlayers({"me", "a", "nobody", "a"}).Get();
    // The login has already fetched me, so it is left out. LookupPlayers doesn't remove
    // duplicates, so a is asked for twice; both profiles carry the name 2 and the same number.
    EXPECT_EQ(asked, "a nobody a ");
    EXPECT_EQ(manager.GetPlayerAsync("nobody").Get(), nullptr);
    // The login, the lookup and the second request for nobody make three calls. The next lookup
    // finds both players known and returns before it calls the server.
    EXPECT_EQ(calls, 3);
    manager.LookupPlayers({"me", "a"}).Get();
    EXPECT_EQ(calls, 3);

    AsyncItemBuffer a(manager.ObserveTypedPlayer<Name>("a"));
    EXPECT_EQ(a.PullNextAsync().Get().Value, "a2");
    EXPECT_EQ(manager.GetPlayerAsync("a", true).Get()->details().fields().at("name").string_value(),
              "4");
    EXPECT_EQ(a.PullNextAsync().Get().Value, "a4");

    PlayerProfileChanged changed;
    // This change has no profile, so the manager skips it. Otherwise another item would come
    // before anew in the buffer.
    pushes.Push(changed);
    for (const std::string id : {"a", "me"}) {
        *changed.mutable_profile() = Profile(id, "new");
        pushes.Push(changed);
    }
    EXPECT_EQ(a.PullNextAsync().Get().Value, "anew");
    EXPECT_EQ(local.PullNextAsync().Get().Value, "menew");
    EXPECT_FALSE(a.HasBufferedItems());
    root->Shutdown().Get();
}

TEST(PlayerProfileManager, AnOlderReplyDoesNotReplaceANewerProfile) {
    TestClient client{{CreateManager<NotificationsManager>, CreateManager<PlayerProfileManager>}};
    client.Get<NotificationsManager>().OnLogin().Get();
    auto& manager = client.Get<PlayerProfileManager>();
    const auto name = [&] {
        const auto profile = manager.GetPlayer("a");
        return profile ? profile->details().fields().at("name").string_value() : "";
    };
    std::atomic<int> calls = 0;
    client.Server.Handle(ProfileServiceMethods::Lookup,
                         [&](const LookupRequest&, localserver::Call&) {
                             LookupResponse response;
                             *response.add_profiles() = Profile("a", std::to_string(++calls));
                             return response;
                         });
    const auto fetchLate = [&] {
        // Must come before the request whose reply it holds back until answer is called. The wait
        // below ensures that the handler has run, so the held profile has its name and a later
        // call gets a higher one.
        const auto answer = client.Server.HoldNext(ProfileServiceMethods::Lookup);
        const int before = calls;
        const auto late = manager.GetPlayerAsync("a", true);
        base::MainThread::PumpUntil([&] { return calls > before; });
        return std::pair(answer, late);
    };

    const auto [answer, late] = fetchLate();
    PlayerProfileChanged changed;
    *changed.mutable_profile() = Profile("a", "pushed");
    // The push gets its number after the request was sent, so it counts as newer although the
    // reply, with the name 1, arrives last.
    client.Pushes.Push(changed);
    base::MainThread::PumpUntil([&] { return name() == "pushed"; });
    answer();
    late.Get();
    EXPECT_EQ(name(), "pushed");

    const auto [answerToFirst, first] = fetchLate();
    // This is call 3. Its request is newer than the held call 2, so the late answer, with the name
    // 2, must not replace its profile.
    manager.GetPlayerAsync("a", true).Get();
    EXPECT_EQ(name(), "3");
    answerToFirst();
    first.Get();
    EXPECT_EQ(name(), "3");
}

TEST(PlayerProfileManager, ALoginFetchesWhatHasChangedInTheMeantime) {
    TestClient client{{CreateManager<NotificationsManager>, CreateManager<PlayerProfileManager>}};
    auto& manager = client.Get<PlayerProfileManager>();
    const auto rename = [&](const std::string& name) {
        client.Server.Players.Run("friend", [&](localserver::Player& player) {
            client.Server.Get<localserver::ProfileService>().Set(player, "name", name);
        });
    };
    rename("old");
    // The friend isn't known yet, so observing starts a fetch. The name must already be set on the
    // server, because Name reads it from the reply.
    AsyncItemBuffer names(manager.ObserveTypedPlayer<Name>("friend"));
    EXPECT_EQ(names.PullNextAsync().Get().Value, "friendold");
    rename("new");
    // Observing has given the friend an entry in the manager, so the login looks it up by force
    // together with the local player.
    manager.OnLogin().Get();
    EXPECT_EQ(names.PullNextAsync().Get().Value, "friendnew");
}

}  // namespace
}  // namespace platform
