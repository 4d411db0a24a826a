/*
 * Runs the manager in a Root against a local server and checks which profiles reach a subscriber.
 * The fixture subscribes first, and the tests that need the manager's stream call OnLogin
 * themselves. Before a test calls Received, it sends a profile named "end", because Received
 * blocks until that arrives; a profile missing before it was dropped and isn't just late. The test
 * clock drives the reconnections. One test reads from the server directly, to check the repetition
 * that the manager relies on.
 */
#include "platform/notifications/NotificationsManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Encoding.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "platform/core/Root.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/clock/common/v1/clock.client.h"
#include "zek/services/clock/common/v1/clock.methods.h"
#include "zek/services/notifications/common/v1/notifications.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using zek::assets::profile::common::PlayerProfile;
using Notification = NotificationsManager::Notification;

// IsNew finds this manager by its interface and takes 100 as the oldest timestamp to accept.
class Login : public Manager, public INotificationTimeProvider {
public:
    explicit Login(platform::Root& root) : Manager(root, "login") {}
    int64_t MinNotificationID() const override { return 100; }
};

Notification Push(const std::string& id, int64_t timestamp, const std::string& player) {
    PlayerProfile profile;
    profile.set_entity_i_d(player);
    Notification notification;
    localserver::Pack(profile, notification);
    notification.set_id(id);
    notification.set_timestamp(timestamp);
    return notification;
}

class NotificationsManagerTest : public testing::Test {
protected:
    NotificationsManagerTest() {
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        config.AdditionalHeaders["authorization"] = "Bearer " + server.Players.Admit("me");
        config.ManagerTypes = {CreateManager<NotificationsManager>, CreateManager<Login>};
        root = Root::Create(config);
        manager = root->GetManagerOfType<NotificationsManager>();
        // The observable passes on what is published from now on, so this must exist before the
        // first push.
        profiles.emplace(manager->ObserveNotification<PlayerProfile>());
    }
    ~NotificationsManagerTest() override { root->Shutdown().Get(); }

    /// Returns the players of all profiles received before the one named "end".
    std::string Received() {
        std::string players;
        while (true) {
            const std::string player = profiles->PullNextAsync().Get().entity_i_d();
            if (player == "end") return players;
            players += player;
        }
    }

    base::TestClock clock;
    localserver::Server server;
    localserver::NotificationsService& service = server.Add<localserver::NotificationsService>();
    std::shared_ptr<Root> root;
    NotificationsManager* manager;
    std::optional<AsyncItemBuffer<PlayerProfile>> profiles;
};

TEST_F(NotificationsManagerTest, HandlesNewNotificationsOfTheStreamAndAcknowledgesThem) {
    AsyncItemBuffer requests(service.Requests());
    manager->OnLogin().Get();
    Notification empty;
    empty.set_id("empty");
    // Has an id and a payload, but of a type that nobody observes: it is acknowledged and doesn't
    // show up among the profiles.
    Notification other = Push("other", 0, "");
    localserver::Pack(zek::services::clock::common::v1::GetNowRequest(), other);

    service.Push(Push("1", 100, "a"));
    service.Push(Push("2", 99, "b"));   // too old
    service.Push(Push("1", 100, "c"));  // already handled
    service.Push(Push("3", 0, "d"));    // without a time
    service.Push(Push("", 0, "e"));     // without an id: delivered every time
    service.Push(Push("", 0, "e"));
    service.Push(empty);
    service.Push(other);
    service.Push(Push("end", 0, "end"));
    EXPECT_EQ(Received(), "adee");
    // No acknowledgement is expected for the old one, the repeated one, those without an id and
    // the one without a payload.
    for (const std::string id : {"1", "3", "other", "end"}) {
        const auto request = requests.PullNextAsync().Get();
        EXPECT_EQ(request.id(), id);
        EXPECT_EQ(request.op(), zek::services::notifications::common::v1::STREAM_OP_ACK);
    }
}

TEST_F(NotificationsManagerTest, UnacknowledgedNotificationsAreRepeatedInOrder) {
    using namespace zek::services::notifications::common::v1;
    const auto push = [this](const std::string& player) {
        PlayerProfile profile;
        profile.set_entity_i_d(player);
        player == "b" ? service.Push(profile) : service.Push("me", profile);
    };
    const NotificationsServiceClient client{root->CallInvoker()};
    std::vector<std::string> ids;
    const auto readUntil = [&](const auto& stream, const std::string& last) {
        std::string players;
        while (!players.ends_with(last)) {
            const Notification next = *stream.Next().Get();
            ids.push_back(next.id());
            players +=
                zek::assets::proto2any::common::Unpack<PlayerProfile>(next.payload()).entity_i_d();
        }
        return players;
    };
    push("a");
    push("b");
    {
        // Goes away without acknowledging anything. It reads a and b, which were queued before it
        // opened, and c, which is pushed while it is open.
        const auto broken = client.Stream();
        EXPECT_EQ(readUntil(broken, "a"), "a");
        push("c");
        EXPECT_EQ(readUntil(broken, "c"), "bc");
    }
    push("d");
    const auto second = client.Stream();
    EXPECT_EQ(readUntil(second, "d"), "abcd");
    AsyncItemBuffer requests(service.Requests());
    // ids holds those of a, b, c from the first stream, then a, b, c, d from the second.
    // Acknowledging ids[0] and ids[1] on the second stream works only if repeated notifications
    // keep their ids.
    for (int i = 0; i < 2; ++i) {
        StreamRequest request;
        request.set_op(STREAM_OP_ACK);
        request.set_id(ids[i]);
        second.Write(request).Get();
        // Waits until the server has the acknowledgement; otherwise the next stream could still
        // repeat a and b.
        requests.PullNextAsync().Get();
    }
    EXPECT_EQ(readUntil(client.Stream(), "d"), "cd");
}

TEST_F(NotificationsManagerTest, SkipsMalformedNotifications) {
    manager->OnLogin().Get();
    // The clock isn't advanced in this test, so the delay before a reconnection would never end: b
    // can arrive only if the stream survives this message.
    service.Push(Push("\xff", 0, "a"));  // the id isn't valid UTF-8
    service.Push(Push("1", 0, "b"));
    service.Push(Push("", 0, "end"));
    EXPECT_EQ(Received(), "b");
}

TEST_F(NotificationsManagerTest, ReconnectsTheStreamUntilTheLogout) {
    manager->OnLogin().Get();
    service.Push(Push("1", 0, "a"));
    service.Push(Push("", 0, "end"));
    EXPECT_EQ(Received(), "a");

    // Both rounds wait 40 ms, not 40 and then 80, because the notifications received in between
    // set the counter back to zero. A regular end of the stream waits just like an error.
    for (const auto& [code, wait] : {std::pair(grpc::UNAVAILABLE, 40ms), {grpc::OK, 40ms}}) {
        service.Close(code);
        clock.WaitForTimers(1);
        service.Push(Push("1", 0, "a"));
        service.Push(Push("", 0, "b"));
        service.Push(Push("", 0, "end"));
        clock.Advance(wait - 1ms);
        EXPECT_FALSE(profiles->HasBufferedItems());
        clock.Advance(1ms);
        EXPECT_EQ(Received(), "b");
    }

    service.Close(grpc::UNAVAILABLE);
    clock.WaitForTimers(1);
    // Logs out during the delay. The reader must end now instead of reconnecting when the clock
    // moves on.
    manager->OnLogout().Get();
    service.Push(Push("1", 0, "a"));
    service.Push(Push("", 0, "end"));
    clock.Advance(1min);
    EXPECT_FALSE(profiles->HasBufferedItems());

    // Notifications that were handled in one login are delivered again in the next.
    manager->OnLogin().Get();
    EXPECT_EQ(Received(), "a");
}

TEST(ReconnectDelay, DoublesUpToFiveSeconds) {
    // Attempts 7 and 8 lie on either side of the limit, and 1000 would overflow a shift without a
    // bound.
    const std::pair<int, base::Ticks> cases[] = {
        {1, 40ms}, {2, 80ms}, {7, 2560ms}, {8, 5s}, {1000, 5s}};
    for (const auto& [attempt, delay] : cases) EXPECT_EQ(ReconnectDelay(attempt), delay) << attempt;
}

TEST_F(NotificationsManagerTest, HandlesTheValidNotificationsInReplyHeaders) {
    Notification malformed = Push("", 0, "");
    malformed.mutable_payload()->set_value("\xff");
    // Throws for each profile it gets, which must not stop the later ones from being delivered.
    const auto failing = manager->ObserveNotification<PlayerProfile>().Subscribe(
        [] { throw base::InvalidOperationError("not now"); });
    using namespace zek::services::clock::common::v1;
    server.Handle(ClockServiceMethods::GetNow, [&](const GetNowRequest&, localserver::Call& call) {
        // Delivered twice, although the id repeats and the timestamp 1 is below the minimum of
        // 100, because headers bypass IsNew.
        const std::string same = base::ToBase64(Push("1", 1, "a").SerializeAsString());
        // The bad values fail at different steps: the question mark isn't Base64, the single
        // encoded byte isn't a Notification, and the malformed one parses but its payload doesn't.
        for (const std::string& value : {same, std::string("?"), base::ToBase64("\xff"), same,
                                         base::ToBase64(malformed.SerializeAsString()),
                                         base::ToBase64(Push("", 0, "end").SerializeAsString())}) {
            call.ReplyHeaders.emplace_back("zek-notifications", value);
        }
        return GetNowResponse();
    });
    ClockServiceClient{root->CallInvoker()}.GetNow({}).Response().Get();
    EXPECT_EQ(Received(), "aa");
}

}  // namespace
}  // namespace platform
