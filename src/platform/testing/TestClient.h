#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/Clock.h"
#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "platform/core/Config.h"
#include "platform/core/Root.h"

namespace platform {

/// What tests of managers stand on: a server and a client of it that isn't logged in. Time stands
/// still.
///
///     TestClient client({CreateManager<LocalizationManager>});
///     client.Assets.Put("localize", "days", term);
///     client.LoadAssets();
class TestClient {
public:
    /// The clock and the config data are managed too.
    explicit TestClient(std::vector<std::shared_ptr<Manager> (*)(platform::Root&)> managers);
    ~TestClient();

    template <class T>
    T& Get() const {
        return Root->MustGetManagerOfType<T>();
    }

    /// Gives the managers the present config data.
    void LoadAssets();

    base::TestClock Clock;
    localserver::Server Server;
    localserver::AssetsService& Assets = Server.Add<localserver::AssetsService>();
    std::shared_ptr<platform::Root> Root;
};

/// Runs frame after frame until `frame`, which updates the client, returns true. It doesn't wait
/// for jobs in between: what ends within an update may show in the next one only.
void RunFramesUntil(const std::function<bool()>& frame);

}  // namespace platform
