/*
 * Checks how local notifications are merged, scheduled and reported, and how push messages, device
 * registration and muted categories behave, by running the manager in a `Root` that talks to a
 * local server. The fixture installs its own notification center and push messaging and sets the
 * time with a test clock. A test puts its assets on the server, calls `Login`, then drives the
 * manager through `Run`, which keeps frames going while a task is pending. Results come back as
 * compact strings from `Schedule` and `Reported`. The latter empties what it returns, so each call
 * covers just the events since the one before.
 */
#include "platform/push/PushNotificationsManager.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/MainThread.h"
#include "base/Operators.h"
#include "base/testing/Waiting.h"
#include "engine/device/Device.h"
#include "engine/services/DesktopNotificationCenter.h"
#include "localserver/AssetsService.h"
#include "localserver/NotificationsService.h"
#include "localserver/PushNotificationsService.h"
#include "localserver/Server.h"
#include "platform/assets/Any.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/util/AsyncItemBuffer.h"
#include "platform/data/AssetManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/SendTelemetry.h"
#include "platform/testing/TestClient.h"
#include "zek/assets/presentables/common/presentables.pb.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/assets/push_notifs/client/local_notifs.pb.h"
#include "zek/assets/push_notifs/client/push_notifs.pb.h"
#include "zek/assets/push_notifs/common/notification.pb.h"
#include "zek/services/errors/common/v1/errors.pb.h"
#include "zek/services/push_notifs/game/v1/push_notifs.methods.h"
#include "zek/services/telemetry/common/v1/client_telemetry.methods.h"
#include "zek/telemetry/push_notifs/client/push_notifs.pb.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using namespace zek::services::push_notifs::game::v1;
using namespace zek::services::telemetry::common::v1;
using Template = zek::assets::push_notifs::common::Notification;
using Rule = zek::assets::push_notifs::client::LocalNotification;
using Category = zek::assets::push_notifs::client::NotificationCategory;

TEST(LocalNotifications, MergeSimilarOnesWithinFiveMinutes) {
    // A letter is an asset and a digit its minute. "a0 a4 a8" keeps a8 because it is compared with
    // a0, the last one kept, and not with the dropped a4. A gap of exactly five minutes is enough
    // to keep both. Other assets don't count as similar, the result is sorted by time, and items
    // with equal times stay in the given order.
    const std::pair<std::string, std::string> cases[] = {
        {"a0 a4", "a0 "},       {"a0 a5", "a0 a5 "},       {"a0 a4 a8", "a0 a8 "},
        {"a0 b0 a1", "a0 b0 "}, {"a9 b3 a0", "a0 b3 a9 "}, {"b1 a1 c1", "b1 a1 c1 "},
    };
    NullLogger logger;
    for (const auto& [given, expected] : cases) {
        std::vector<LocalNotificationWithAsset> notifications;
        // Each item takes three characters with its separator. The last one has no trailing space,
        // which does no harm because only the first two are read.
        for (size_t at = 0; at < given.size(); at += 3) {
            notifications.push_back(
                {{.AssetID = given.substr(at, 1),
                  .ScheduledTime = base::UtcTime() + (given[at + 1] - '0') * 1min}});
        }
        std::string accepted;
        for (const auto& item : CollapseLocalNotifications(notifications, logger)) {
            const auto& [id, asset, time, data] = item.LocalNotification;
            accepted += asset + std::to_string(time.SinceYearOne() / 1min) + " ";
        }
        EXPECT_EQ(accepted, expected) << given;
    }
}

/// The phone's push messages to the app, which the test sends.
class Phone : public engine::PushMessaging {
public:
    base::Observable<Message> Received() const override { return Messages; }
    base::Task<std::string> GetToken() override { co_return "token"; }
    base::Observable<std::string> TokenReceived() const override { return {}; }

    const base::Subject<Message> Messages;
};

// Sets up server, device services and managers anew for each test. The tests share the
// process-wide device, so what they change there must be put back.
class PushNotificationsManagerTest : public testing::Test {
protected:
    PushNotificationsManagerTest() {
        // Both must be current before the root creates the managers, so that a manager that looks
        // them up gets the test's instances.
        engine::NotificationCenter::SetCurrent(center);
        engine::PushMessaging::SetCurrent(phone);

        // Takes the place of the server's telemetry method, so that the events end up in
        // `reported`.
        server.Handle(ClientTelemetryServiceMethods::SendEvents,
                      [this](const SendEventsRequest& request, localserver::Call&) {
                          OnEvents(request);
                          return SendEventsResponse();
                      });
        Config config;
        config.URL = server.Url();
        config.Cert = server.Authority();
        config.AdditionalHeaders["authorization"] = "Bearer " + server.Players.Admit("me");
        config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<NotificationsManager>,
                               CreateManager<AssetManager>, CreateManager<ClientTelemetryManager>,
                               CreateManager<PushNotificationsManager>};
        root = Root::Create(config);
        manager = root->GetManagerOfType<PushNotificationsManager>();
    }
    ~PushNotificationsManagerTest() override {
        root->Shutdown().Get();
        // The scheduling test takes the focus away. Without this, later tests would start with the
        // app in the background.
        engine::Device::Current().HasFocus.SetValue(true);
    }

    // Stores an asset, given in protobuf text format, under its own id. A failed assertion leaves
    // only this function, not the calling test.
    template <class T>
    void Put(const std::string& text) {
        T asset;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &asset)) << text;
        assets.Put("push_notifs", asset.id(), asset);
    }

    // Updates the root each frame until the task is done. `Get` then returns the result or
    // rethrows the task's exception, which the `EXPECT_THROW` checks rely on.
    template <class T>
    T Run(base::Task<T> task) {
        base::RunFramesUntil([&] {
            root->Update();
            return task.IsDone();
        });
        return task.Get();
    }

    // Logs the managers in one after another, in the root's order. Only the manager under test
    // gets the post-login call, and it comes last.
    void Login() {
        const auto managers = root->GetManagersOfType<LoginCallbacks>();
        for (LoginCallbacks* const each : managers) Run(each->OnLogin());
        Run(manager->OnPostLogin());
    }

    // Writes one line per scheduled notification: title, body, delay in whole seconds, category,
    // badge and data. An empty body leaves nothing after the colon, as in "News: 0s".
    std::string Schedule() const {
        std::string text;
        for (const auto& [id, item] : center->Schedule()) {
            const auto& [_, title, body, data, badge, inForeground] = item.Notification;
            text += base::CompositeFormat("{0}:{1} {2}s {3} {4} {5}\n", title, body,
                                          item.Delay / 1s, item.Category, badge, data);
        }
        return text;
    }

    /// Returns the events reported since the last call.
    std::string Reported() {
        // Events must be sent to the server first, as `reported` is filled only when they arrive
        // there.
        SendTelemetry(*root);
        return std::exchange(reported, "");
    }

    void OnEvents(const SendEventsRequest& request) {
        using zek::telemetry::push_notifs::client::ClientPushNotificationEventData;
        for (const EventWithTime& each : request.events()) {
            const auto event =
                zek::assets::proto2any::common::Unpack<ClientPushNotificationEventData>(
                    each.event());
            // An empty notification id still leaves its separator, hence the two spaces in
            // "received m1  here remote".
            reported += event.action() + " " + event.message_id() + " " + event.notification_id();
            if (event.in_foreground()) reported += " here";
            if (event.is_remote()) reported += " remote";
            for (const auto& pair : event.extra_data()) {
                reported += " " + pair.key() + "=" + pair.value();
            }
            reported += "\n";
        }
    }

    // Notification ids contain the due time in Unix seconds, so the start value shows up in them:
    // rule 1 with a delay of 60 seconds gives "1_1060".
    base::TestClock clock{base::UtcTime::FromUnix(1000)};
    // Must be declared before the services, which are references obtained from it.
    localserver::Server server;
    localserver::AssetsService& assets = server.Add<localserver::AssetsService>();
    localserver::NotificationsService& pushes = server.Add<localserver::NotificationsService>();
    localserver::PushNotificationsService& service =
        server.Add<localserver::PushNotificationsService>();
    const std::shared_ptr<engine::DesktopNotificationCenter> center =
        std::make_shared<engine::DesktopNotificationCenter>();
    const std::shared_ptr<Phone> phone = std::make_shared<Phone>();
    std::string reported;
    std::shared_ptr<Root> root;
    PushNotificationsManager* manager = nullptr;
};

TEST_F(PushNotificationsManagerTest, SchedulesNotificationsByTheirRules) {
    Put<Template>(
        "id: 'energy/full' base {title {translated: 'Energy'} body {translated: 'Full'}}");
    Put<Template>("id: 'news/day' base {title {translated: 'News'} body {} category: 'c'}");
    Put<Template>("id: 'broken' base {title {}}");
    Put<Rule>("id: '1' notification_id: 'energy/full' trigger_id: 'login' delay {seconds: 60}");
    Put<Rule>("id: '2' notification_id: 'news/day' trigger_id: 'last_activity'");
    // Rules 3 to 6 must not schedule anything: the template is unknown, the template has no text,
    // the trigger is unknown, or the time has passed (1000 - 600 = 400). Rule 2 is due at exactly
    // 1000 and still counts.
    Put<Rule>("id: '3' notification_id: 'unknown' trigger_id: 'login'");
    Put<Rule>("id: '4' notification_id: 'broken' trigger_id: 'login'");
    Put<Rule>("id: '5' notification_id: 'news/day' trigger_id: 'unknown'");
    Put<Rule>("id: '6' notification_id: 'news/day' trigger_id: 'login' delay {seconds: -600}");
    Login();
    const std::string energy = R"({"Link":"","ID":"1_1060","NID":"energy/full"})";
    EXPECT_EQ(Schedule(),
              "News: 0s c 0 {\"Link\":\"\",\"ID\":\"2_1000\",\"NID\":\"news/day\"}\n"
              "Energy:Full 60s default 0 " +
                  energy + "\n");
    // Here the last field is the id of the rule, whereas an "opened" event carries the id of the
    // template.
    EXPECT_EQ(Reported(), "scheduled 2_1000 2\nscheduled 1_1060 1\n");

    // The schedule is renewed when the player mutes categories and when the player leaves the app.
    clock.Advance(10s);
    Run(manager->SetMutedCategories({"news"}));
    // The due time stays at 1060, so at 1010 there are 50 seconds left. The id is unchanged too,
    // so no second "scheduled" event follows.
    EXPECT_EQ(Schedule(), "Energy:Full 50s default 0 " + energy + "\n");
    EXPECT_EQ(Reported(), "received 2_1000  here\n");
    // With the schedule emptied, only a new pass can fill it again. That pass runs in the
    // background, so the test has to wait for it.
    center->CancelScheduled();
    engine::Device::Current().HasFocus.SetValue(false);
    base::MainThread::PumpUntil([&] { return !center->Schedule().empty(); });
}

TEST_F(PushNotificationsManagerTest, PublishesReceivedNotificationsAndKeepsTheOpenedOne) {
    Put<Template>(
        "id: 'energy/full' base {title {translated: 'Energy'} body {translated: 'Full'}}");
    Put<Rule>("id: '1' notification_id: 'energy/full' trigger_id: 'login' delay {seconds: 60}");
    AsyncItemBuffer foreground(manager->ForegroundNotifications());
    // A second login must not double anything: below, the notification is received and reported
    // just once.
    for (int login = 0; login < 2; ++login) Login();
    Reported();

    clock.Advance(60s);
    EXPECT_EQ(foreground.PullNextAsync().Get().NotificationId, "energy/full");
    center->Open(center->Delivered().begin()->first);
    Run(manager->CheckOpenNotification());
    EXPECT_EQ(manager->OpenNotification()->Id, "1_1060");
    manager->ClearOpenNotification();
    // The notification center may still name the same notification as opened. Once cleared, it
    // must neither come back nor be reported again.
    Run(manager->CheckOpenNotification());
    EXPECT_FALSE(manager->OpenNotification());
    EXPECT_EQ(Reported(), "received 1_1060  here\nopened 1_1060 energy/full\n");

    phone->Messages.OnNext({.Id = "m1", .Title = "Hello"});
    EXPECT_EQ(foreground.PullNextAsync().Get().Title, "Hello");
    // A message that opened the app becomes the open notification and isn't published as a
    // foreground one. Its "link" and "nid" entries supply the link and the template id, and the
    // event repeats them as extra data.
    phone->Messages.OnNext(
        {.Id = "m2", .Data = {{"link", "shop"}, {"nid", "a/b"}}, .Opened = true});
    // The message is processed asynchronously, and the first value pulled may be the empty one, so
    // the loop goes on until a notification is there.
    AsyncItemBuffer opened(manager->OpenNotificationObservable());
    while (!manager->OpenNotification()) opened.PullNextAsync().Get();
    EXPECT_EQ(manager->OpenNotification()->Link, "shop");
    EXPECT_EQ(Reported(), "received m1  here remote\nopened m2 a/b remote link=shop nid=a/b\n");
    EXPECT_FALSE(foreground.HasBufferedItems());
}

TEST_F(PushNotificationsManagerTest, RetriesTheRegistrationOfTheDevice) {
    AsyncItemBuffer registered(service.Registered());
    const auto next = [&] { return registered.PullNextAsync().Get(); };
    Put<Template>("id: 'a'");
    Put<Rule>("id: 'a'");

    // Before a login nothing is sent. The token is kept, and each of the two logins below sends it
    // once. The part after the slash is the request id, still empty here.
    for (const std::string token : {"", "one", "one"}) Run(manager->RegisterDevice(token));
    for (int login = 0; login < 2; ++login) {
        Login();
        EXPECT_EQ(next(), "one/");
    }

    AsyncItemBuffer requests(manager->DeviceRegistrationRequestObservable());
    zek::assets::push_notifs::client::RequestPushNotificationTokenNotification request;
    request.set_request_id("r");
    pushes.Push(request);
    EXPECT_EQ(requests.PullNextAsync().Get(), "r");
    // The server already has "one", so it isn't sent again and the request id stays for "two". The
    // repeated "two" is skipped as well.
    for (const std::string token : {"one", "two", "two"}) Run(manager->RegisterDevice(token));
    EXPECT_EQ(next(), "two/r");
    EXPECT_FALSE(registered.HasBufferedItems());

    std::atomic<int> refused = 0;
    server.Handle(PushNotificationsServiceMethods::Register,
                  [&](const RegisterRequest&, localserver::Call&) -> RegisterResponse {
                      ++refused;
                      throw localserver::Error(grpc::NOT_FOUND, "")
                          .With(zek::services::errors::common::v1::LocalizedErrorDetails());
                  });
    // A refused token must not count as registered, so the same token reaches the server again on
    // the second attempt.
    for (int attempt = 1; attempt <= 2; ++attempt) {
        EXPECT_THROW(Run(manager->RegisterDevice("three")), CustomException);
        EXPECT_EQ(refused, attempt);
    }
}

TEST_F(PushNotificationsManagerTest, ReportsThatTheMutedCategoriesAreUnavailable) {
    server.Handle(PushNotificationsServiceMethods::GetMutedCategories,
                  [](const auto&, auto&) -> GetMutedCategoriesResponse {
                      // An error with these details reaches the caller as `CustomException`. The
                      // failure after the shutdown has none and arrives as `RpcException`.
                      throw localserver::Error(grpc::NOT_FOUND, "no")
                          .With(zek::services::errors::common::v1::LocalizedErrorDetails());
                  });
    manager->OnLogin().Get();
    EXPECT_THROW(Run(base::FirstAsync(manager->NotificationCategories())), CustomException);
    root->Shutdown().Get();  // from now on, calls fail immediately
    // The different exception type proves that a new subscription asks again instead of repeating
    // the earlier failure.
    EXPECT_THROW(Run(base::FirstAsync(manager->NotificationCategories())), RpcException);
}

TEST_F(PushNotificationsManagerTest, TellsWhichCategoriesThePlayerHasMuted) {
    for (const char* id : {"id: 'b'", "id: 'a'", "id: 'c'"}) Put<Category>(id);
    Put<Template>("id: 'a'");
    Put<Rule>("id: 'a'");
    std::string seen;
    const auto subscription =
        manager->NotificationCategories().Subscribe([&](const auto& categories) {
            seen = "";
            for (const auto& category : categories) {
                seen += category.Id() + (category.Muted ? "! " : " ");
            }
        });
    // Waits until the published text matches, since assets and muted categories arrive at their
    // own pace.
    const auto expect = [&](const std::string& categories) {
        base::RunFramesUntil([&] {
            root->Update();
            return seen == categories;
        });
    };
    Login();
    expect("a b c ");
    // "gone" has no asset, so it doesn't appear in the published list.
    Run(manager->SetMutedCategories({"b", "gone"}));
    expect("a b! c ");

    // A reply that arrives after the logout is for another player and must be ignored.
    std::atomic<int> calls = 0;
    std::function<void()> release;
    const base::Subject<base::Unit> called;
    AsyncItemBuffer asked(called);
    server.Handle(PushNotificationsServiceMethods::GetMutedCategories,
                  [&](const GetMutedCategoriesRequest&, localserver::Call& call) {
                      GetMutedCategoriesResponse response;
                      response.add_muted_category_ids(++calls == 1 ? "a" : "c");
                      // Holds back the first reply until `release` is called. It must be assigned
                      // before `called` fires, because the test then goes on and uses it.
                      if (calls == 1) release = call.Hold();
                      called.OnNext({});
                      return response;
                  });
    // Logging out makes the manager forget the muted categories, so the pass that follows has to
    // ask the server for them.
    manager->OnLogout().Get();
    const auto late = manager->RescheduleLocalNotifications();
    // The request must have reached the server before the second logout, or its reply wouldn't be
    // a late one.
    asked.PullNextAsync().Get();
    manager->OnLogout().Get();
    seen = "";
    release();
    // The pass has to finish even though its reply is dropped. Had "a" been accepted, `seen` would
    // no longer be empty.
    Run(late);
    EXPECT_EQ(seen, "");
    Login();
    expect("a b c! ");
    // One call was the late one. The login made the other, and the open subscription is served by
    // it without a third.
    EXPECT_EQ(calls, 2);
}

}  // namespace
}  // namespace platform
