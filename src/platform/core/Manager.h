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

/// One feature of the platform's client. The root makes one of each class and gives it itself, the
/// constructor's only argument; managers find each other through the root. They live as long as the
/// root does, and their state belongs to the main thread. `ClockManager` is the example to copy.
class Manager : public std::enable_shared_from_this<Manager> {
public:
    /// `name` is a short word in lower case: the channel of the manager's log, and the system whose
    /// config data is its own.
    Manager(Root& root, std::string name);
    Manager(const Manager&) = delete;
    Manager& operator=(const Manager&) = delete;
    virtual ~Manager() = default;

    /// Keeps the manager and its root alive, past a shutdown too, until the result is dropped. The
    /// first line of every coroutine that uses them after a `co_await`:
    ///     const auto hold = Hold();
    [[nodiscard]] std::shared_ptr<void> Hold();

    platform::Root& Root() const { return _root; }
    platform::Logger& Logger() const { return *_logger; }
    const std::string& Name() const { return _name; }

    void Initialize();
    bool IsInitialized() const { return IsInitializedSubject.Value(); }

    /// Runs once all managers are made and those before this one are initialised: registers error
    /// converters and subscribes to what it needs.
    virtual void Init() {}
    /// Ends what it has begun; the root waits for all managers together.
    virtual base::Task<> Shut() { co_return; }

protected:
    const base::BehaviorSubject<bool> IsInitializedSubject{false};

private:
    platform::Root& _root;
    const std::shared_ptr<platform::Logger> _logger;
    const std::string _name;
};

// What a manager may also be. The root and other managers find them by these classes.

class IUpdateable {
public:
    virtual ~IUpdateable() = default;
    /// Once a frame.
    virtual void Update() = 0;
};

/// After a login or logout, all are started in the managers' order and then awaited together.
class LoginCallbacks {
public:
    virtual ~LoginCallbacks() = default;
    virtual base::Task<> OnLogin() = 0;
    virtual base::Task<> OnLogout() = 0;
};

/// Follows once every `OnLogin` has ended.
class PostLoginCallbacks {
public:
    virtual ~PostLoginCallbacks() = default;
    virtual base::Task<> OnPostLogin() = 0;
};

/// Follows a login before all others do, and a relogin: takes the new index of the config data.
class LoginDataCallbacks {
public:
    virtual ~LoginDataCallbacks() = default;
    virtual void OnLoginData(
        std::shared_ptr<const zek::services::data::game::v1::GetAssetsResponse> assets) = 0;
};

/// Knows whose things this client handles: the player and the account that owns the player. Both
/// are empty while nobody is logged in. Any thread.
class ILocalEntityProvider {
public:
    virtual ~ILocalEntityProvider() = default;
    virtual std::string LocalEntityID() const = 0;
    virtual std::string LocalParentID() const = 0;
};

class INotificationTimeProvider {
public:
    virtual ~INotificationTimeProvider() = default;
    /// Pushes with an older time than this are skipped.
    virtual int64_t MinNotificationID() const = 0;
};

}  // namespace platform
