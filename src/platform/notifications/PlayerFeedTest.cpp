/*
 * Tests what a feed delivers to its manager and in which order. Diary owns the feed and appends
 * what arrives to one string, with a vertical bar whenever it is told to forget the player. The
 * tests complete the replies by hand, through the source that Diary::Login returns, and so decide
 * whether a push, a logout or another login comes first.
 */
#include "platform/notifications/PlayerFeed.h"

#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "localserver/NotificationsService.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace platform {
namespace {

using zek::assets::profile::common::PlayerProfile;

class Login : public Manager, public ILocalEntityProvider {
public:
    explicit Login(platform::Root& root) : Manager(root, "login") {}
    std::string LocalEntityID() const override { return Player; }
    std::string LocalParentID() const override { return ""; }
    std::string Player = "a";
};

/// Records what its feed delivers.
class Diary : public Manager {
public:
    explicit Diary(platform::Root& root) : Manager(root, "diary") {}
    void Init() override {
        Feed.Follow<PlayerProfile>([this](const PlayerProfile& push) {
            // Throws before anything is appended, so the text shows whether the pushes after this
            // one still arrive.
            if (push.entity_i_d() == "bad") throw base::InvalidOperationError("bad");
            Text += push.entity_i_d();
        });
    }

    /// Starts a fetch and returns its reply, which the test completes.
    base::TaskCompletionSource<std::string> Login() {
        const base::TaskCompletionSource<std::string> reply;
        Fetched = Feed.Fetch(reply.Task(), [this](const std::string& all) { Text += all; });
        return reply;
    }

    std::string Text;
    base::Task<> Fetched;
    PlayerFeed Feed{*this, [this] { Text += "|"; }};
};

class PlayerFeedTest : public testing::Test {
protected:
    // The text travels as the entity id of a profile. Pumping is needed because Follow observes on
    // the main thread.
    void Push(const std::string& text) {
        PlayerProfile profile;
        profile.set_entity_i_d(text);
        NotificationsManager::Notification notification;
        localserver::Pack(profile, notification);
        client.Get<NotificationsManager>().InternalNotify(notification);
        base::MainThread::Pump();
    }
    std::string Told() {
        base::MainThread::Pump();
        return std::exchange(diary.Text, "");
    }

    TestClient client{
        {CreateManager<NotificationsManager>, CreateManager<Login>, CreateManager<Diary>}};
    Diary& diary = client.Get<Diary>();
};

TEST_F(PlayerFeedTest, PushesDuringAFetchAreAppliedAfterwards) {
    Push("x");  // nobody is logged in
    const auto reply = diary.Login();
    Push("1");
    Push("bad");
    Push("2");
    EXPECT_EQ(Told(), "");
    reply.SetResult("all ");
    EXPECT_EQ(Told(), "all 12");
    Push("3");
    EXPECT_EQ(Told(), "3");

    const auto relogin = diary.Login();
    Push("4");
    // The cancelled call makes the await in Fetch throw. The Fetching object is destroyed all the
    // same, which releases push 4, while the task keeps the error.
    relogin.TrySetCancelled();
    EXPECT_EQ(Told(), "4");
    EXPECT_TRUE(diary.Fetched.Error());
}

TEST_F(PlayerFeedTest, OnlyTheLastOfSeveralLoginsApplies) {
    const auto first = diary.Login();
    Push("1");
    // The same player logs in again, so End isn't called and push 1 stays in the queue until the
    // second fetch ends.
    const auto second = diary.Login();
    first.SetResult("old");
    EXPECT_EQ(Told(), "");
    second.SetResult("new ");
    EXPECT_EQ(Told(), "new 1");
}

TEST_F(PlayerFeedTest, IgnoresPushesAndRepliesAfterALogout) {
    const auto reply = diary.Login();
    Push("1");
    diary.Feed.End();
    reply.SetResult("late");
    Push("2");
    EXPECT_EQ(Told(), "|");
    diary.Login().SetResult("next");
    EXPECT_EQ(Told(), "next");
}

TEST_F(PlayerFeedTest, ALoginOfAnotherPlayerImpliesALogout) {
    diary.Login().SetResult("1");
    EXPECT_EQ(Told(), "1");
    diary.Login().SetResult("2");
    EXPECT_EQ(Told(), "2");
    client.Get<Login>().Player = "b";
    diary.Login().SetResult("3");
    EXPECT_EQ(Told(), "|3");
}

TEST_F(PlayerFeedTest, RepliesDuringALoginAreAppliedLikePushes) {
    const auto ask = [this] {
        const base::TaskCompletionSource<std::string> reply;
        (void)diary.Feed.Ask(reply.Task(), [this](const std::string& part) { diary.Text += part; });
        return reply;
    };
    diary.Login().SetResult("all ");
    ask().SetResult("1");
    EXPECT_EQ(Told(), "all 1");

    const auto before = ask();
    const auto relogin = diary.Login();
    // The request named before was sent ahead of the second login, but only a logout voids it.
    // Both replies join the queue in the order of their arrival, 2 and then 3.
    ask().SetResult("2");
    before.SetResult("3");
    EXPECT_EQ(Told(), "");
    relogin.SetResult("all ");
    EXPECT_EQ(Told(), "all 23");

    const auto late = ask();
    diary.Feed.End();
    diary.Login().SetResult("all");
    late.SetResult("4");
    EXPECT_EQ(Told(), "|all");
}

TEST_F(PlayerFeedTest, AnOlderReplyDoesNotOverrideANewerOne) {
    PlayerFeed& feed = diary.Feed;
    diary.Login().SetResult("");
    EXPECT_EQ(Told(), "");
    // The login's fetch took number 1, so first is 2 and second is 3. Gold remembers 3 and rejects
    // 2, while energy accepts 2 and then 3.
    const int first = feed.NextNews(), second = feed.NextNews();
    EXPECT_TRUE(feed.IsNews("gold", second));
    EXPECT_FALSE(feed.IsNews("gold", first));
    EXPECT_TRUE(feed.IsNews("energy", first));
    EXPECT_TRUE(feed.IsNews("energy", second));

    // The data fetched at a login is newer than the replies to all earlier requests.
    const int before = feed.NextNews();
    const auto relogin = diary.Login();
    const int meanwhile = feed.NextNews();
    relogin.SetResult("");
    EXPECT_EQ(Told(), "");
    // The number before is 4, the fetch took 5 and meanwhile is 6. The reply has cleared the
    // numbers of the things and set the lower limit to 5, so 4 is rejected and 6 passes.
    EXPECT_FALSE(feed.IsNews("energy", before));
    EXPECT_TRUE(feed.IsNews("energy", meanwhile));
}

}  // namespace
}  // namespace platform
