/*
 * Runs the entitlement flags against a local server and a clock that the tests move, and checks
 * exactly which values observers see. Each test sets up the server before it logs in, because the
 * login requests the entitlements. Observers append a digit to a string for each value, so 010
 * means off, on, off, and a needless repetition would show up as an extra digit.
 */
#include "pursuits/entitlements/EntitlementsManager.h"

#include "economy/brokerage/SimpleBrokerage.h"
#include "economy/testing/EconomyTest.h"
#include "localserver/EntitlementsService.h"
#include "player/assets/entitlements/client/entitlements.pb.h"
#include "player/services/entitlements/common/v1/entitlements.pb.h"
#include "player/services/entitlements/game/v1/entitlements.methods.h"

namespace pursuits {
namespace {

using namespace std::chrono_literals;
using platform::Parse;
using player::assets::entitlements::client::Entitlement;
using player::services::entitlements::common::v1::EntitlementInfo;
using player::services::entitlements::game::v1::GetEntitlementsRequest;
using player::services::entitlements::game::v1::GetEntitlementsResponse;

class EntitlementsManagerTest : public economy::EconomyTest {
protected:
    EntitlementsManagerTest() : EconomyTest({platform::CreateManager<EntitlementsManager>}) {}

    // Waits for the manager's own login too, so that the server's answer has been applied when
    // this returns.
    void Login() {
        EconomyTest::Login();
        flags.OnLogin().Get();
    }
    /// Makes the server answer from now on that the player has these entitlements permanently.
    void Answer(const std::vector<std::string>& ids) {
        GetEntitlementsResponse reply;
        for (const std::string& id : ids) reply.add_entitlements()->set_i_d(id);
        AnswerWith(reply);
    }
    // The handler captures a copy of the reply, so it can answer repeatedly after the caller's
    // object is gone.
    void AnswerWith(const GetEntitlementsResponse& reply) {
        client.Server.Handle(
            player::services::entitlements::game::v1::EntitlementsServiceMethods::GetEntitlements,
            [reply](const auto&, localserver::Call&) { return reply; });
    }
    /// Logs the current value of the flag and all later ones.
    base::Subscription Log(const std::string& id, std::string& log) {
        // The log is captured by reference and must outlive the subscription. The tests declare
        // their strings before whatever holds the subscriptions, so the strings are destroyed
        // last.
        return flags.ObserveEntitlementIsActive(id).Subscribe(
            [&log](bool isActive) { log += isActive ? '1' : '0'; });
    }

    // The base fixture is constructed first, so its client already exists here.
    EntitlementsManager& flags = client.Get<EntitlementsManager>();
};

TEST_F(EntitlementsManagerTest, EntitlementsStartAndEndByTime) {
    struct Case {
        std::optional<int> Start, End;  // in seconds
        const char* Now;
        const char* Seen;
    };
    // A start is inclusive and an end exclusive: with a start of 0 the flag is on at once, but
    // with start and end both 0 it stays off.
    const Case cases[] = {{{}, {}, "1", "1"},  {{}, 10, "1", "10"},  {0, {}, "1", "1"},
                          {0, 0, "0", "0"},    {-20, -10, "0", "0"}, {-10, 10, "1", "10"},
                          {10, {}, "0", "01"}, {10, 20, "0", "010"}, {10, 10, "0", "0"},
                          {20, 10, "0", "0"}};
    const base::UtcTime now = base::Clock::Now();
    GetEntitlementsResponse reply;
    for (const Case& each : cases) {
        auto& info = *reply.add_entitlements();
        // The new element is already counted, so subtracting 1 gives the index of the case as its
        // id.
        info.set_i_d(std::to_string(reply.entitlements_size() - 1));
        // A field that is left out means that there is no limit on that side.
        if (each.Start) *info.mutable_start() = base::ToTimestamp(now + 1s * *each.Start);
        if (each.End) *info.mutable_end() = base::ToTimestamp(now + 1s * *each.End);
    }
    AnswerWith(reply);
    Login();
    std::string seen[std::size(cases)];
    base::DisposableCollection subs;
    for (size_t i = 0; i < std::size(cases); ++i) {
        subs.Add(Log(std::to_string(i), seen[i]));
        EXPECT_EQ(seen[i], cases[i].Now) << i;
    }
    // Stops at 9.999 s, 10 s and 20 s after the login. The case from 10 to 20 thus goes on at the
    // second stop and off at the third, which gives 010, while the case from 10 to 10 must not
    // flicker.
    for (const base::Ticks step : std::initializer_list<base::Ticks>{10s - 1ms, 1ms, 10s})
        client.Clock.Advance(step);
    for (size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(seen[i], cases[i].Seen) << i;
}

TEST_F(EntitlementsManagerTest, AReloginChangesOnlyWhatHasChanged) {
    std::string kept, lost, late;
    base::DisposableCollection subs;
    subs.Add(Log("kept", kept));
    subs.Add(Log("lost", lost));
    Answer({"kept", "lost"});
    Login();
    Answer({"kept"});
    flags.OnLogin().Get();
    subs.Add(Log("kept", late));
    // The second login must not emit another 1 for the kept flag, hence 01 and not 011. The late
    // observer gets just the current value.
    EXPECT_EQ(kept + " " + lost + " " + late, "01 010 1");

    // Holds back the answer so that the logout happens while the login is still waiting for it.
    // The final 0 comes from the logout, and the outdated answer must not switch the flag on
    // again.
    const auto answer = client.Server.HoldNext(
        player::services::entitlements::game::v1::EntitlementsServiceMethods::GetEntitlements);
    const auto login = flags.OnLogin();
    flags.OnLogout().Get();
    answer();
    login.Get();
    EXPECT_EQ(kept, "010");
}

TEST_F(EntitlementsManagerTest, ANewEntitlementRefreshesTheConfig) {
    WatchConfig("ent.ent.a", 1);
    Answer({});
    Login();
    client.Pushes.Push(Parse<EntitlementInfo>("i_d: 'a'"));
    // Changes the data of an entitlement that is already known, which must not cause a second
    // refresh. The count is checked again after settling to notice a late one.
    client.Pushes.Push(Parse<EntitlementInfo>("i_d: 'a' start {seconds: 1}"));
    EXPECT_EQ(ConfigRefreshes(1), 1);
    Settle();
    EXPECT_EQ(ConfigRefreshes(1), 1);
}

TEST_F(EntitlementsManagerTest, DevelopersCanAddAndRemoveEntitlements) {
    client.Server.Get<localserver::EntitlementsService>();
    client.Assets.Put("entitlements", "pvp",
                      Parse<Entitlement>("i_d: 'pvp' presentable {icon: 'sword'}"));
    client.LoadAssets();
    Login();
    // The config data alone makes the entitlement known. The player doesn't have it yet, so the
    // log starts with 0.
    EXPECT_EQ(flags.Entitlements().size(), 1);
    std::string pvp;
    const auto sub = Log("pvp", pvp);
    flags.DebugGrantEntitlement("pvp").Get();
    WaitFor([&] { return pvp == "01"; });
    flags.DebugRevokeEntitlement("pvp").Get();
    WaitFor([&] { return pvp == "010"; });
    flags.DebugGrantEntitlement("pvp", 1h + 30min).Get();
    WaitFor([&] { return pvp == "0101"; });
    // Exactly the granted 1 h 30 min, so the flag must go off at the very moment of its end.
    client.Clock.Advance(90min);
    EXPECT_EQ(pvp, "01010");

    const auto shown = [&](const char* type, const char* id) {
        const auto entries =
            flags
                .TryGetPresentationEntry(
                    std::make_shared<economy::SimpleBrokerageEntry>(type, id, 1), 1)
                .Get();
        return entries ? entries->at(0)->Icon : "none";
    };
    // Only the first lookup has both the right type and a known id. The other two yield no
    // entries.
    EXPECT_EQ(shown("ent", "pvp") + shown("itm", "pvp") + shown("ent", "other"), "swordnonenone");
}

}  // namespace
}  // namespace pursuits
