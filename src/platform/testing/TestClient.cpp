/*
 * Builds a real client for a test and logs its player in without a login procedure. The
 * constructor creates the root with its managers and then calls `PlayAs`, which obtains a token
 * from the server and hands it to a substitute login manager. That manager adds the token to
 * outgoing calls.
 */
#include "platform/testing/TestClient.h"

#include "base/testing/Waiting.h"
#include "platform/core/ClockManager.h"
#include "platform/core/net/OutgoingCall.h"
#include "platform/data/AssetManager.h"

namespace platform {

namespace {

/// Takes the place of the program's `LoginManager`. If a test adds a login manager of its own, that
/// one is found first.
class TestLogin : public Manager, public ILocalEntityProvider, public IOutgoingCallInterceptor {
public:
    explicit TestLogin(platform::Root& root) : Manager(root, "login") {}

    /// Locks, because pending calls may still read the player.
    void Set(std::string player, std::string token) {
        const std::lock_guard lock(_mutex);
        _player = std::move(player);
        _token = std::move(token);
    }

    std::string LocalEntityID() const override {
        const std::lock_guard lock(_mutex);
        return _player;
    }
    std::string LocalParentID() const override { return ""; }

    base::Task<> InterceptOutgoing(const std::string&, const std::string&,
                                   Metadata& headers) override {
        // Leaves calls alone that need no login or already carry their own header.
        if (!OutgoingCall::IsAuthSkipped(headers) && !headers.ContainsKey("Authorization")) {
            const std::lock_guard lock(_mutex);
            headers.Add("Authorization", "Bearer " + _token);
        }
        co_return;
    }

private:
    mutable std::mutex _mutex;
    std::string _player;
    std::string _token;
};

}  // namespace

TestPlayer::TestPlayer(localserver::Server& server, std::string id, ManagerTypes managers)
    : Id(std::move(id)), _server(server) {
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<AssetManager>};
    config.ManagerTypes.insert(config.ManagerTypes.end(), managers.begin(), managers.end());
    // Comes last so that a login manager among `managers` precedes it.
    config.ManagerTypes.push_back(CreateManager<TestLogin>);
    Root = Root::Create(std::move(config));
    // Needs the finished root, since it looks up the login manager there.
    PlayAs(Id);
}

// Waits for the end of the shutdown. In a TestClient the server belongs to an earlier base class,
// so it still exists at this point.
TestPlayer::~TestPlayer() { Root->Shutdown().Get(); }

void TestPlayer::PlayAs(const std::string& id) {
    // An empty id isn't admitted by the server and leaves the token empty.
    Get<TestLogin>().Set(id, id.empty() ? "" : _server.Players.Admit(id));
}

void TestPlayer::LoadAssets() {
    auto& manager = Get<AssetManager>();
    manager.OnLoginData(std::make_shared<const AssetManager::GetAssetsResponse>(
        _server.Get<localserver::AssetsService>().Index()));
    const auto idle = manager.WaitUntilIdle(1);
    // Updates the root while waiting instead of blocking on the task, so that work done in updates
    // can proceed.
    base::RunFramesUntil([&] {
        Root->Update();
        return idle.IsDone();
    });
}

}  // namespace platform
