/*
 * Ties the life of the platform client to a node of the engine. The component publishes itself
 * through a shared subject when it is created, and the static accessors read that subject.
 * `InitRoot` then completes the config, creates the client and connects the game to it; until
 * then, frame updates do nothing. Changes of focus are turned into UI messages, and destruction
 * ends the subscriptions before it shuts down the client.
 */
#include "game/client/ZEK.h"

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "engine/core/CreateKept.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/client/Advertising.h"
#include "game/util/Extensions.h"
#include "platform/core/NorvuLogger.h"
#include "platform/core/Root.h"
#include "platform/core/storage/FileCache.h"
#include "platform/login/LoginManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/messages/PushNotificationMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace game {
namespace {

using engine::Log::Information;

/// Never destroyed, because it may be accessed during shutdown.
const base::BehaviorSubject<engine::Ref<ZEK>>& InstanceSubject() {
    // Only the reference is static, so no destructor runs for the subject at exit.
    static const auto& subject = *new base::BehaviorSubject<engine::Ref<ZEK>>;
    return subject;
}

}  // namespace

ZEK& ZEK::Instance() {
    ZEK* const instance = InstanceSubject().Value().Get();
    return instance ? *instance : throw NotInitialized();
}

bool ZEK::IsInitialized() { return static_cast<bool>(InstanceSubject().Value()); }

ZEK& ZEK::GetOrCreateInstance() {
    if (IsInitialized()) return Instance();
    return engine::CreateKept<ZEK>("ZEK");
}

void ZEK::DestoryIfInitialized() {
    const engine::Ref<ZEK> instance = InstanceSubject().Value();
    if (!instance) return;
    // Withdraws the instance before its node is destroyed, so that nobody can get hold of it
    // during the shutdown. Subscribers of `AsObservable` aren't told, because null is filtered out
    // there.
    InstanceSubject().OnNext(nullptr);
    engine::DestroyNow(instance->SceneNode());
}

base::Observable<engine::Ref<ZEK>> ZEK::AsObservable() { return InstanceSubject().WhereNotNull(); }

std::shared_ptr<platform::Root> ZEK::CurrentRoot() {
    const engine::Ref<ZEK> instance = InstanceSubject().Value();
    return instance ? instance->_root : nullptr;
}

void ZEK::OnCreate() {
    if (const auto& keepAwake = engine::Device::Current().KeepAwake) keepAwake(true);
    _subs.Add(engine::Device::Current().DeepLinks.Subscribe([this](const std::string& url) {
        // The log gets the link without its query, while subscribers get all of it.
        Information(std::string("Deep link activated: ").append(WithoutQuery(url)));
        _urls.OnNext(url);
    }));
    // Published last, so that observers meet an instance that already listens for links.
    InstanceSubject().OnNext(this);
}

std::shared_ptr<platform::Root> ZEK::InitRoot(platform::Config config,
                                              std::span<const ZEKOnInit> onInits) {
    using namespace platform;
    const engine::Device& device = engine::Device::Current();

    config.GlobalLogLevel = LogLevel::Info;
    config.ChannelLogLevels["login"] = LogLevel::Debug;
    // Takes its levels from the config, so they have to be set above.
    config.LoggerFactory =
        std::make_shared<NorvuLoggerFactory>(config.GlobalLogLevel, config.ChannelLogLevels);
    const auto cachePath = device.CachePath / "cache";
    Information("Cache path: " + cachePath.string());
    config.CacheFactory = std::make_shared<FileCacheFactory>(cachePath, 100);
    config.Downloader = std::make_shared<RetryDownloader>(std::make_shared<NorvuDownloader>(), 5);
    config.Store = "playstore";

    Information("ZEK.InitRoot: Root creating");
    // Reads the URL while the config still has it; the next statement moves the config away.
    engine::CrashReporter::Current().SetCustomKey("server", config.URL);
    _root = platform::Root::Create(std::move(config));
    Information("ZEK.InitRoot: Root created");

    ui::GameUIManager::Instance().Store.Dispatch(ui::SetZEKRoot(_root));
    // The hooks run when `_root` is set and the UI store knows the client, so they can use both.
    for (const ZEKOnInit hook : onInits) hook(*_root, _subs);
    // Zero or a negative number keeps the default of 60 seconds.
    if (const int seconds = _root->Config().FocusRegloginTimeout; seconds > 0) {
        _minLostFocusTime = std::chrono::seconds(seconds);
    }

    _subs.Add(
        _root->MustGetManagerOfType<PushNotificationsManager>()
            .DeviceRegistrationRequestObservable()
            .Subscribe([] { ui::GameUIManager::SendUIMessage(ui::TrovRequestDeviceToken()); }));
    Advertising::Init(*_root, _subs);
    return _root;
}

void ZEK::Update() {
    if (_root) _root->Update();
}

void ZEK::OnFocus(bool focused) {
    auto* const login = _root ? _root->GetManagerOfType<platform::LoginManager>() : nullptr;
    if (!focused) {
        // Remembers the state at the moment of leaving, so a player who wasn't logged in then is
        // not logged in again on return.
        _reloginOnFocus = login && login->IsLoggedIn();
        // This clock also counts the time in which the device sleeps, so a locked phone adds to
        // the absence.
        _lostFocusTime = base::Clock::UptimeWithSleep();
        return;
    }
    if (!login) return;
    // With a minimum of 60 s, an absence of 59 s only checks for an opened notification, and one
    // of 60 s renews the login. Gaining focus without having lost it before also ends in the
    // check.
    if (_reloginOnFocus && _lostFocusTime &&
        base::Clock::UptimeWithSleep() - *_lostFocusTime >= _minLostFocusTime) {
        ui::GameUIManager::SendUIMessage(ui::TrovZEKRelogin());
    } else {
        ui::GameUIManager::SendUIMessage(ui::TrovZEKCheckOpenNotification());
    }
}

void ZEK::OnDestroy() {
    // Ends the subscriptions first, so that the client's shutdown can't trigger their callbacks.
    _subs.Clear();
    // From here on `Root()` returns null, also for code that runs during the shutdown.
    const auto root = std::exchange(_root, nullptr);
    if (!root) return;
    const base::Task<> shutdown = root->Shutdown();
    // Waits five seconds at most, so that an unreachable server can't hold up the exit for longer.
    shutdown.Wait(std::chrono::milliseconds(5000));
    if (shutdown.Error()) engine::Log::Exception(shutdown.Error(), "Failed to shutdown the client");
}

bool ZEKUtils::IsLoggedIn() {
    const auto& root = ZEK::Instance().Root();
    auto* const login = root ? root->GetManagerOfType<platform::LoginManager>() : nullptr;
    // Goes by the player id. Before `InitRoot` the instance has no client yet, and the result is
    // false.
    return login && !login->LocalPlayerID().empty();
}

}  // namespace game
