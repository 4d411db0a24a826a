#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>

#include "base/DisposableCollection.h"
#include "base/Exception.h"
#include "base/Observable.h"
#include "base/UtcTime.h"
#include "engine/core/Component.h"
#include "platform/core/Config.h"
#include "platform/core/Root.h"

namespace game {

/// Connects a part of the game to a new platform client. Subscriptions are added to `subs` and end
/// with the client.
using ZEKOnInit = void (*)(platform::Root& root, base::DisposableCollection& subs);

/// Owns the platform's client: creates it, updates it once a frame and shuts it down. There is at
/// most one instance, whose node outlives all scenes. Main thread only.
class ZEK : public engine::Component {
public:
    /// Thrown if there is no client. Tasks that are still running when the game exits also fail
    /// with this error, so it counts as a cancellation.
    class NotInitialized : public base::CancelledError {
    public:
        using Base = base::CancelledError;
        NotInitialized() : CancelledError("There is no platform client") {}
    };

    static ZEK& Instance();
    static bool IsInitialized();
    static ZEK& GetOrCreateInstance();
    static void DestoryIfInitialized();
    /// Emits the current instance, if there is one, and each new one.
    static base::Observable<engine::Ref<ZEK>> AsObservable();
    /// Returns null if there is no client.
    static std::shared_ptr<platform::Root> CurrentRoot();

    /// Adds the device's services to the config, creates the client and calls `onInits`. Call it
    /// only once, by means of `ConnectZEK`.
    std::shared_ptr<platform::Root> InitRoot(platform::Config config,
                                             std::span<const ZEKOnInit> onInits);
    /// Returns null before `InitRoot`.
    const std::shared_ptr<platform::Root>& Root() const { return _root; }

    /// Emits the links with which the system opens the app.
    base::Observable<std::string> DeepLinkObservable() const { return _urls; }

    void OnCreate() override;
    void Update() override;
    void OnFocus(bool focused) override;
    void OnDestroy() override;

private:
    std::shared_ptr<platform::Root> _root;
    const base::Subject<std::string> _urls;
    bool _reloginOnFocus = false;
    std::optional<base::Ticks> _lostFocusTime;
    base::Ticks _minLostFocusTime = std::chrono::seconds(60);
    base::DisposableCollection _subs;
};

/// Returns a manager of the current client. Use the reference only for an immediate call, because
/// the client may be replaced. Throws `ZEK::NotInitialized` if there is no client.
template <class T>
T& ManagerOf() {
    const auto root = ZEK::CurrentRoot();
    if (!root) throw ZEK::NotInitialized();
    return root->MustGetManagerOfType<T>();
}

/// Like `ManagerOf`, but returns null if there is no client or no such manager.
template <class T>
T* FindManager() {
    const auto root = ZEK::CurrentRoot();
    return root ? root->GetManagerOfType<T>() : nullptr;
}

namespace ZEKUtils {

/// Throws `ZEK::NotInitialized` if there is no client.
bool IsLoggedIn();

}  // namespace ZEKUtils
}  // namespace game
