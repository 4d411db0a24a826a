#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "localserver/AssetsService.h"
#include "localserver/NotificationsService.h"
#include "localserver/Server.h"
#include "platform/core/Config.h"
#include "platform/core/Root.h"

namespace platform {

/// A player's client, connected to a test's server, which recognizes the player without a login.
/// Tests in which players meet use several of them, also with the server of a `TestGame`.
class TestPlayer {
public:
    using ManagerTypes = std::vector<std::shared_ptr<Manager> (*)(platform::Root&)>;

    /// In addition to `managers`, the client has those for the clock and the config data.
    TestPlayer(localserver::Server& server, std::string id, ManagerTypes managers);
    ~TestPlayer();

    template <class T>
    T& Get() const {
        return Root->MustGetManagerOfType<T>();
    }

    /// Makes all further calls as another player, or as nobody if `id` is empty.
    void PlayAs(const std::string& id);
    /// Passes the current config data to the managers.
    void LoadAssets();

    const std::string Id;  // the initial player; not changed by `PlayAs`
    std::shared_ptr<platform::Root> Root;

private:
    localserver::Server& _server;
};

/// The environment of a `TestClient`. Time advances only through `Clock`.
struct TestPlatform {
    base::TestClock Clock;
    localserver::Server Server;
    localserver::AssetsService& Assets = Server.Get<localserver::AssetsService>();
    localserver::NotificationsService& Pushes = Server.Get<localserver::NotificationsService>();
};

/// The basis for tests of managers: a server, and the client of its player "me".
///
///     TestClient client({CreateManager<LocalizationManager>});
///     client.Assets.Put("localize", "days", term);
///     client.LoadAssets();
class TestClient : public TestPlatform, public TestPlayer {
public:
    explicit TestClient(ManagerTypes managers) : TestPlayer(Server, "me", std::move(managers)) {}
};

}  // namespace platform
