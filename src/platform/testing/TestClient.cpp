#include "platform/testing/TestClient.h"

#include <thread>

#include "base/MainThread.h"
#include "platform/core/ClockManager.h"
#include "platform/data/AssetManager.h"

namespace platform {

TestClient::TestClient(std::vector<std::shared_ptr<Manager> (*)(platform::Root&)> managers) {
    Config config;
    config.URL = Server.Url();
    config.Cert = Server.Authority();
    config.ManagerTypes = {CreateManager<ClockManager>, CreateManager<AssetManager>};
    config.ManagerTypes.insert(config.ManagerTypes.end(), managers.begin(), managers.end());
    Root = Root::Create(std::move(config));
}

TestClient::~TestClient() { Root->Shutdown().Get(); }

void TestClient::LoadAssets() {
    auto& manager = Get<AssetManager>();
    manager.OnLoginData(std::make_shared<const AssetManager::GetAssetsResponse>(Assets.Index()));
    const auto idle = manager.WaitUntilIdle(1);
    RunFramesUntil([&] {
        Root->Update();
        return idle.IsDone();
    });
}

void RunFramesUntil(const std::function<bool()>& frame) {
    while (!frame()) {
        base::MainThread::RunFrame();
        std::this_thread::yield();
    }
}

}  // namespace platform
