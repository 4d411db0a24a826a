#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/Observable.h"
#include "base/Task.h"
#include "platform/core/Logger.h"
#include "zek/services/data/game/v1/assets.fwd.h"

namespace platform {

class Root;

/// Base class for the features of the platform client. The root creates one instance of each
/// configured class and passes itself as the constructor's only argument; managers find each other
/// through the root. They live as long as the root, and their state belongs to the main thread. See
/// `ClockManager` for an example.
class Manager : public std::enable_shared_from_this<Manager> {
public:
    /// `name` is a short lowercase word. It names the manager's log channel and the system to which
    /// the manager's config data belongs.
    Manager(Root& root, std::string name);
    Manager(const Manager&) = delete;
    Manager& operator=(const Manager&) = delete;
    virtual ~Manager() = default;

    /// Keeps the manager and its root alive, even past a shutdown, until the result is dropped.
    /// This must be the first line of every coroutine that uses them after a `co_await`:
    ///     const auto hold = Hold();
    [[nodiscard]] std::shared_ptr<void> Hold();

    platform::Root& Root() const { return _root; }
    platform::Logger& Logger() const { return *_logger; }
    const std::string& Name() const { return _name; }

    void Initialize();
    bool IsInitialized() const { return IsInitializedSubject.Value(); }

    /// Called once all managers have been created and those before this one are initialized.
    /// Override it to register error converters and to subscribe to other managers.
    virtual void Init() {}
    /// Stops what the manager has started. The root shuts all managers down concurrently and waits
    /// for them.
    virtual base::Task<> Shut() { co_return; }

protected:
    const base::BehaviorSubject<bool> IsInitializedSubject{false};

private:
    platform::Root& _root;
    const std::shared_ptr<platform::Logger> _logger;
    const std::string _name;
};

// Interfaces that a manager may also implement. The root and other managers look managers up by
// them.

class IUpdateable {
public:
    virtual ~IUpdateable() = default;
    /// Called once per frame.
    virtual void Update() = 0;
};

/// Called after each login and logout. The calls to all managers are started in the managers' order
/// and then awaited together.
class LoginCallbacks {
public:
    virtual ~LoginCallbacks() = default;
    virtual base::Task<> OnLogin() = 0;
    virtual base::Task<> OnLogout() = 0;
};

/// Called after a login, once every `OnLogin` has completed.
class PostLoginCallbacks {
public:
    virtual ~PostLoginCallbacks() = default;
    virtual base::Task<> OnPostLogin() = 0;
};

/// Called after a login, before all other callbacks, and after a relogin, with the new index of the
/// config data.
class LoginDataCallbacks {
public:
    virtual ~LoginDataCallbacks() = default;
    virtual void OnLoginData(
        std::shared_ptr<const zek::services::data::game::v1::GetAssetsResponse> assets) = 0;
};

/// Provides the ids of the logged-in player and of the account that owns the player. Both are empty
/// while nobody is logged in. Thread-safe.
class ILocalEntityProvider {
public:
    virtual ~ILocalEntityProvider() = default;
    virtual std::string LocalEntityID() const = 0;
    virtual std::string LocalParentID() const = 0;
};

class INotificationTimeProvider {
public:
    virtual ~INotificationTimeProvider() = default;
    /// Notifications older than this time are skipped.
    virtual int64_t MinNotificationID() const = 0;
};

}  // namespace platform
