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

/// One player's client of a test's server, which knows whose calls these are without a login. Tests
/// where players meet have several, also of the server of a `TestGame`.
class TestPlayer {
public:
    using ManagerTypes = std::vector<std::shared_ptr<Manager> (*)(platform::Root&)>;

    /// The clock and the config data are managed too.
    TestPlayer(localserver::Server& server, std::string id, ManagerTypes managers);
    ~TestPlayer();

    template <class T>
    T& Get() const {
        return Root->MustGetManagerOfType<T>();
    }

    /// From now on the calls are another player's, or nobody's without an id.
    void PlayAs(const std::string& id);
    /// Gives the managers the present config data.
    void LoadAssets();

    const std::string Id;  // the first player's
    std::shared_ptr<platform::Root> Root;

private:
    localserver::Server& _server;
};

/// What a `TestClient` brings along. Time stands still.
struct TestPlatform {
    base::TestClock Clock;
    localserver::Server Server;
    localserver::AssetsService& Assets = Server.Get<localserver::AssetsService>();
    localserver::NotificationsService& Pushes = Server.Get<localserver::NotificationsService>();
};

/// What tests of managers stand on: a server and the client of its player "me".
///
///     TestClient client({CreateManager<LocalizationManager>});
///     client.Assets.Put("localize", "days", term);
///     client.LoadAssets();
class TestClient : public TestPlatform, public TestPlayer {
public:
    explicit TestClient(ManagerTypes managers) : TestPlayer(Server, "me", std::move(managers)) {}
};

}  // namespace platform
