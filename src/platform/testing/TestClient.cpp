#include "platform/testing/TestClient.h"

#include "base/testing/Waiting.h"
#include "platform/core/ClockManager.h"
#include "platform/core/net/OutgoingCall.h"
#include "platform/data/AssetManager.h"

namespace platform {

namespace {

/// Stands where the program has its `LoginManager`; one that the test brings along goes first.
class TestLogin : public Manager, public ILocalEntityProvider, public IOutgoingCallInterceptor {
public:
    explicit TestLogin(platform::Root& root) : Manager(root, "login") {}

    std::string LocalEntityID() const override {
        return std::any_cast<std::string>(Root().Config().CustomData.at("player"));
    }
    std::string LocalParentID() const override { return ""; }

    base::Task<> InterceptOutgoing(const std::string&, const std::string&,
                                   Metadata& headers) override {
        if (!OutgoingCall::IsAuthSkipped(headers) && !headers.ContainsKey("Authorization")) {
            const auto token = std::any_cast<std::string>(Root().Config().CustomData.at("token"));
            headers.Add("Authorization", "Bearer " + token);
        }
        co_return;
    }
};

}  // namespace

TestPlayer::TestPlayer(localserver::Server& server, std::string id, ManagerTypes managers)
    : Id(std::move(id)), _server(server) {
    Config config;
    config.URL = server.Url();
    config.Cert = server.Authority();
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<AssetManager>};
    config.ManagerTypes.insert(config.ManagerTypes.end(), managers.begin(), managers.end());
    config.ManagerTypes.push_back(CreateManager<TestLogin>);
    config.CustomData = {{"player", Id}, {"token", server.Players.Admit(Id)}};
    Root = Root::Create(std::move(config));
}

TestPlayer::~TestPlayer() { Root->Shutdown().Get(); }

void TestPlayer::LoadAssets() {
    auto& manager = Get<AssetManager>();
    manager.OnLoginData(std::make_shared<const AssetManager::GetAssetsResponse>(
        _server.Get<localserver::AssetsService>().Index()));
    const auto idle = manager.WaitUntilIdle(1);
    base::RunFramesUntil([&] {
        Root->Update();
        return idle.IsDone();
    });
}

}  // namespace platform
