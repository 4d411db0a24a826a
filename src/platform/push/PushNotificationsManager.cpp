/*
 * Brings together the notifications pushed to the device and those it shows by itself. Init
 * subscribes to the assets and the device's notification center, OnLogin adds pushed messages, and
 * OnPostLogin does the work that needs a player: it registers the token, publishes the
 * notification that opened the game and fetches the muted categories before it schedules local
 * notifications. Both kinds are converted to one type, reported through SendEvent and published.
 * The requests for muted categories compare _logouts before and after their wait, so that a reply
 * for one player isn't stored for the next.
 */
#include "platform/push/PushNotificationsManager.h"

#include "base/Clock.h"
#include "base/Json.h"
#include "base/MainThread.h"
#include "base/Operators.h"
#include "engine/device/Device.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/services/ClientTelemetryManager.h"
#include "zek/assets/push_notifs/client/local_notifs.pb.h"
#include "zek/assets/push_notifs/client/push_notifs.pb.h"
#include "zek/assets/push_notifs/common/notification.pb.h"
#include "zek/services/push_notifs/game/v1/push_notifs.pb.h"
#include "zek/telemetry/push_notifs/client/push_notifs.pb.h"

namespace platform {

using namespace std::chrono_literals;
using namespace zek::services::push_notifs::game::v1;
using engine::NotificationCenter;
using zek::assets::push_notifs::client::RequestPushNotificationTokenNotification;

namespace {

/// Converts a notification that the device shows or has shown, using the data that was stored in it
/// when it was scheduled.
INotifiction ToNotification(const NotificationCenter::Notification& shown) {
    INotifiction result{
        .Id = shown.Id ? std::to_string(*shown.Id) : "", .Title = shown.Title, .Body = shown.Text};
    try {
        const base::Json data = base::ParseJson(shown.Data);
        // All three are read before the result changes. If one can't be read, the notification
        // keeps the device's id and an empty link and template, rather than a mixture.
        const std::string id = data.at("ID"), link = data.at("Link"), templateId = data.at("NID");
        if (!id.empty()) result.Id = id;
        result.Link = link;
        result.NotificationId = templateId;
    } catch (const std::exception&) {
        // The notification isn't one of ours, so it has neither a link nor a template.
    }
    return result;
}

INotifiction ToNotification(const engine::PushMessaging::Message& message) {
    const auto data = [&](const char* key) {
        const auto found = message.Data.find(key);
        return found == message.Data.end() ? "" : found->second;
    };
    return {.Id = message.Id,
            .Link = data("link"),
            .Title = message.Title,
            .Body = message.Body,
            .NotificationId = data("nid")};
}

}  // namespace

const std::string& PushNotifications::NotificationCategory::Id() const { return Asset->id(); }

PushNotificationsManager::PushNotificationsManager(platform::Root& root)
    : Manager(root, "push_notifs"), _client{root.CallInvoker()} {}
PushNotificationsManager::~PushNotificationsManager() = default;

void PushNotificationsManager::Init() {
    _clock = &Root().MustGetManagerOfType<ClockManager>();
    _telemetry = Root().GetManagerOfType<ClientTelemetryManager>();

    // The values are passed on through _templates and _rules, two subjects of this manager's own
    // that Shut can complete.
    _templateAssets.emplace(*this);
    _subs.Add(_templateAssets->AllValues().Subscribe(
        [this](const Values<Template>& templates) { _templates.OnNext(templates); }));
    _ruleAssets.emplace(*this);
    _subs.Add(_ruleAssets->AllValues().Subscribe(
        [this](const Values<Rule>& rules) { _rules.OnNext(rules); }));
    _categoryAssets.emplace(*this);

    _subs.Add(Root()
                  .MustGetManagerOfType<NotificationsManager>()
                  .ObserveNotification<RequestPushNotificationTokenNotification>()
                  .ObserveOnMainThread()
                  .Subscribe([this](const RequestPushNotificationTokenNotification& request) {
                      Logger().Logf(LogLevel::Info,
                                    "Received request push notification token notification {0}",
                                    request.request_id());
                      // Stored before the subscribers are told, because one of them may answer
                      // with RegisterDevice at once, and the registration sends this id along.
                      _deviceTokenRequestSource = request.request_id();
                      _deviceRegistration.OnNext(request.request_id());
                  }));

    // A failure of the notification center is only logged, so the manager still starts, but the
    // steps after the failing one are left out.
    try {
        auto& center = NotificationCenter::Current();
        center.Initialize(
            {.Id = "default", .Name = "Notifications", .Description = "Main notifications"});
        center.ClearBadge();
        _subs.Add(center.ReceivedInForeground().Subscribe(
            [this](const NotificationCenter::Notification& received) { OnReceived(received); }));
        _subs.Add(engine::Device::Current().HasFocus.Subscribe([this](bool focused) {
            if (!focused) OnAppBackgrounded();
        }));
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Error, "Failed to initialize push notifications: {0}", error);
    }
}

base::Task<> PushNotificationsManager::Shut() {
    _messages.End();
    _subs.Clear();
    // Ends the scheduling passes that are waiting for templates or rules.
    _templates.OnCompleted();
    _rules.OnCompleted();
    co_return;
}

base::Task<> PushNotificationsManager::OnLogin() {
    _messages = engine::PushMessaging::Current().Received().ObserveOnMainThread().Subscribe(
        [this](const engine::PushMessaging::Message& message) { OnMessage(message); });
    _loginTime = _clock->ServerNow();
    _loggedIn = true;
    co_return;
}

base::Task<> PushNotificationsManager::OnPostLogin() {
    const auto hold = Hold();
    // The token may have arrived before the login, when RegisterDevice only stored it. It is kept
    // across logouts, so the next login registers it again for the player who is then logged in.
    if (!_deviceToken.empty()) co_await RegisterDeviceInternal(_deviceToken);
    co_await CheckOpenNotification();
    co_await GetMutedCategories();

    // The config data may arrive late. Don't let that delay the login.
    const auto pass = RescheduleLocalNotifications();
    base::CancellationSource waiting;
    co_await base::WhenAny(pass, base::Delay(10s, waiting.Token()));
    waiting.Cancel();
    // Awaiting a finished pass doesn't wait, but it hands a failure to the caller. A pass that is
    // still running goes on after the login and is given to LogFailure, because nobody awaits it
    // any more.
    if (pass.IsDone()) co_return co_await pass;
    Logger().Logf(LogLevel::Warn, "Local notifications are still waiting for their config data");
    LogFailure(pass);
}

base::Task<> PushNotificationsManager::OnLogout() {
    _loggedIn = false;
    // Requests for muted categories that are still running find that this number has changed and
    // drop their reply. Checking _loggedIn wouldn't be enough, since a quick next login sets it
    // again.
    ++_logouts;
    // Lets go of a fetch that may still be running. Otherwise RequestMutedCategories would return
    // it after the next login, although its reply is going to be dropped.
    _mutedCategoryFetch = base::Task<>::FromResult();
    _mutedCategoryIds.OnNext(std::nullopt);
    ClearOpenNotification();
    co_return;
}

base::Task<> PushNotificationsManager::RegisterDevice(std::string token) {
    // A token counts as settled while it waits for a login, while it is being registered and once
    // it is registered. Calling this again with the same token then does nothing.
    if (token.empty() || token == _settledToken) co_return;
    _deviceToken = token;
    if (_loggedIn) {
        co_await RegisterDeviceInternal(std::move(token));
    } else {
        _settledToken = std::move(token);
    }
}

base::Task<> PushNotificationsManager::RegisterDeviceInternal(std::string token) {
    const auto hold = Hold();
    Logger().Log(LogLevel::Info, "Registering the device's token");
    _settledToken = token;
    RegisterRequest request;
    request.set_device_token(token);
    request.set_from_id(_deviceTokenRequestSource);
    request.set_platform(zek::assets::device::common::PLATFORM_ANDROID);
    request.set_bundle_id(engine::Device::Current().AppId);
    try {
        co_await _client.Register(std::move(request));
    } catch (...) {
        // Allows another attempt with the same token. If a newer token has been settled during the
        // call, that one must stay, hence the comparison.
        if (_settledToken == token) _settledToken.clear();
        throw;
    }
}

base::Task<> PushNotificationsManager::RequestPermission() {
    const auto hold = Hold();
    const bool granted = co_await NotificationCenter::Current().RequestPermission();
    Logger().Logf(LogLevel::Info, "Notification permission request completed with status: {0}",
                  granted ? "granted" : "denied");
}

void PushNotificationsManager::OnReceived(const NotificationCenter::Notification& received) {
    const INotifiction notification = ToNotification(received);
    INotifiction reported = notification;
    reported.NotificationId.clear();
    SendEvent("received", reported, true, false);
    _foreground.OnNext(notification);
}

void PushNotificationsManager::OnMessage(const engine::PushMessaging::Message& message) {
    const INotifiction notification = ToNotification(message);
    SendEvent(message.Opened ? "opened" : "received", notification, !message.Opened, true,
              message.Data);
    if (!message.Opened) {
        _foreground.OnNext(notification);
        Logger().Logf(LogLevel::Info, "Received push notification while app is open, ignoring");
        return;
    }
    Logger().Logf(LogLevel::Info,
                  "Received push notification open event, storing notification for later "
                  "processing");
    // GetOpenNotification takes this message in preference to one from the device, and the check
    // started below publishes it without waiting for a login.
    _openedMessage = notification;
    // The handler has a hold of its own, because it uses the logger after the hold inside
    // CheckOpenNotification has ended.
    base::FireAndForget(
        CheckOpenNotification(), [hold = Hold(), this](const std::exception_ptr& error) {
            Logger().Logf(LogLevel::Warn, "Failed to publish opened push notification: {0}", error);
        });
}

base::Task<> PushNotificationsManager::CheckOpenNotification() {
    const auto hold = Hold();
    Logger().Logf(LogLevel::Info, "Checking for open notification");
    const std::optional<INotifiction> notification = co_await GetOpenNotification();
    if (notification) {
        Logger().Logf(LogLevel::Info, "Game opened from notification {0}", notification->Id);
        _openNotification.OnNext(notification);
    } else {
        Logger().Logf(LogLevel::Info, "Game not opened from a notification");
    }
}

base::Task<std::optional<INotifiction>> PushNotificationsManager::GetOpenNotification() {
    const auto hold = Hold();
    // Handing the message out also removes it, so it is published once. OnMessage has already sent
    // its event, so none is sent here.
    if (_openedMessage) co_return std::exchange(_openedMessage, std::nullopt);

    const auto opened = co_await NotificationCenter::Current().GetLastOpened();
    if (!opened) co_return std::nullopt;
    INotifiction notification = ToNotification(*opened);
    // The device may name the same notification again at a later check, for example after a second
    // login. Comparing the id keeps it from being reported and published twice in a row.
    if (notification.Id == _lastOpenedId) co_return std::nullopt;
    _lastOpenedId = notification.Id;
    SendEvent("opened", notification, false, false);
    co_return notification;
}

void PushNotificationsManager::SendEvent(std::string action, const INotifiction& notification,
                                         bool inForeground, bool isRemote,
                                         const std::map<std::string, std::string>& data,
                                         std::optional<base::UtcTime> scheduledAt) {
    if (!_telemetry) return;
    zek::telemetry::push_notifs::client::ClientPushNotificationEventData event;
    event.set_action(std::move(action));
    event.set_message_id(notification.Id);
    event.set_notification_id(notification.NotificationId);
    if (scheduledAt) *event.mutable_scheduled_at() = base::ToTimestamp(*scheduledAt);
    event.set_in_foreground(inForeground);
    event.set_is_remote(isRemote);
    for (const auto& [key, value] : data) {
        auto& pair = *event.add_extra_data();
        pair.set_key(key);
        pair.set_value(value);
    }
    _telemetry->SendEvent(event);
}

base::Observable<std::vector<PushNotifications::NotificationCategory>>
PushNotificationsManager::NotificationCategories() {
    using Categories = std::vector<PushNotifications::NotificationCategory>;
    // Everything is built per subscription, so a new subscriber also starts a fetch if the muted
    // categories aren't known, for example because the last fetch failed.
    return base::Defer([this] {
        // Turns a failure into an error of the stream. The function never returns a value; its
        // declared type gives this stream the same type as the two it is merged with.
        const auto failure = _mutedCategoryFailures.Select(
            [](const std::exception_ptr& error) -> Categories { std::rethrow_exception(error); });
        // Emits nothing until both the assets and the muted ids are known. A logout sets the ids
        // to null, which is filtered out, so it doesn't publish a list.
        const auto categories = base::CombineLatest(
            [](const Values<Category>& assets, const std::vector<std::string>& muted) {
                Categories categories;
                for (const auto& asset : assets) {
                    categories.push_back({asset, std::ranges::count(muted, asset->id()) > 0});
                }
                std::ranges::sort(categories, {}, &PushNotifications::NotificationCategory::Id);
                return categories;
            },
            _categoryAssets->AllValues(),
            _mutedCategoryIds.SelectNotNull([](const auto& muted) { return muted; }));
        // Subscribe to this last, because it may fail immediately.
        const auto ask = base::Create<Categories>([this](const auto&) {
            (void)RequestMutedCategories();
            return base::Subscription();
        });
        return base::Merge(categories, failure, ask);
    });
}

base::Task<> PushNotificationsManager::SetMutedCategories(std::vector<std::string> categoryIds) {
    const auto hold = Hold();
    const int logouts = _logouts;
    SetMutedCategoriesRequest request;
    request.mutable_muted_category_ids()->Assign(categoryIds.begin(), categoryIds.end());
    const auto response = co_await _client.SetMutedCategories(std::move(request));
    if (logouts != _logouts) co_return;
    const auto& muted = response.muted_category_ids();
    // Stores what the server answered rather than what was sent. A fetch that is still running
    // finds this value and drops its own reply.
    _mutedCategoryIds.OnNext(std::vector(muted.begin(), muted.end()));
    co_await RescheduleLocalNotifications();
}

base::Task<std::vector<std::string>> PushNotificationsManager::GetMutedCategories() {
    const auto hold = Hold();
    co_await RequestMutedCategories();
    // If the fetch failed, the list is still unknown and the result is empty, just as if nothing
    // were muted.
    co_return _mutedCategoryIds.Value().value_or(std::vector<std::string>());
}

/// Returns the running fetch of the muted categories. Starts one if they aren't known yet.
base::Task<> PushNotificationsManager::RequestMutedCategories() {
    // While a fetch is running, all callers share it. If none is running and there is no list, for
    // example after a failure, another one is started.
    if (_mutedCategoryFetch.IsDone() && !_mutedCategoryIds.Value()) {
        _mutedCategoryFetch = FetchMutedCategories();
    }
    return _mutedCategoryFetch;
}

base::Task<> PushNotificationsManager::FetchMutedCategories() {
    const auto hold = Hold();
    const int logouts = _logouts;
    try {
        const auto response = co_await _client.GetMutedCategories({});
        // A list that is already there was stored by SetMutedCategories during this fetch, and
        // this reply may be older than that change.
        if (logouts != _logouts || _mutedCategoryIds.Value()) co_return;
        const auto& muted = response.muted_category_ids();
        _mutedCategoryIds.OnNext(std::vector(muted.begin(), muted.end()));
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Error, "Failed to fetch muted notification categories: {0}", error);
        // After a logout, don't report the error: the next login fetches the categories again.
        if (_loggedIn && logouts == _logouts) {
            _mutedCategoryFailures.OnNext(std::current_exception());
        }
    }
}

}  // namespace platform
