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

/// Connects a part of the game to the platform's client as soon as that exists. What it subscribes
/// to goes into the collection, which ends with the client.
using ZEKOnInit = void (*)(platform::Root& root, base::DisposableCollection& subs);

/// Holds the platform's client for the game: makes it, updates it once a frame and shuts it down
/// with itself. A component of a node that outlives all scenes; there is one at most. Main thread.
class ZEK : public engine::Component {
public:
    class NotInitialized : public base::Exception {
    public:
        using Base = base::Exception;
        NotInitialized() : Exception("The platform's client doesn't exist") {}
    };

    static ZEK& Instance();
    static bool IsInitialized();
    static ZEK& GetOrCreateInstance();
    static void DestoryIfInitialized();
    /// The present one, if any, and each later one.
    static base::Observable<engine::Ref<ZEK>> AsObservable();
    /// The client for those who can do without: null where there is none.
    static std::shared_ptr<platform::Root> CurrentRoot();

    /// Completes the config with the device's services, makes the client and calls `onInits`. Once;
    /// `ConnectZEK` does it.
    std::shared_ptr<platform::Root> InitRoot(platform::Config config,
                                             std::span<const ZEKOnInit> onInits);
    /// Null before `InitRoot`.
    const std::shared_ptr<platform::Root>& Root() const { return _root; }

    /// Links by which the system opens the app.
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

/// A manager of the present client, for a call to it, during which the client stays. Throws where
/// there is none.
template <class T>
T& ManagerOf() {
    const auto root = ZEK::CurrentRoot();
    if (!root) throw ZEK::NotInitialized();
    return root->MustGetManagerOfType<T>();
}

/// The same for those who can do without: null where there is none.
template <class T>
T* FindManager() {
    const auto root = ZEK::CurrentRoot();
    return root ? root->GetManagerOfType<T>() : nullptr;
}

namespace ZEKUtils {

/// Throws `ZEK::NotInitialized` where there is no client.
bool IsLoggedIn();

}  // namespace ZEKUtils
}  // namespace game
