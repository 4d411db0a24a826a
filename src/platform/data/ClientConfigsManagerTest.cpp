/*
 * Puts two configs into a test client and checks that they reach a store through the connector in
 * their original order.
 */
#include "platform/data/ClientConfigsManager.h"

#include <gtest/gtest.h>

#include "platform/testing/TestClient.h"

namespace platform {
namespace {

struct State {
    EntityState<std::string, ClientConfig> Configs;
    bool operator==(const State&) const = default;
};

TEST(ClientConfigsManager, MirrorsTheConfigsIntoAStore) {
    TestClient client({CreateManager<ClientConfigsManager>});
    const ClientConfigs connector(&State::Configs);
    ReduxStore<State> store(connector.CreateReducers());
    auto& manager = client.Get<ClientConfigsManager>();
    // The connection is made before the assets load, so the configs have to arrive as a later
    // update.
    const auto subscription =
        connector.RegisterForAddAll(store, manager.ClientConfigsAsObservable());

    for (const char* id : {"telemetry", "menu"}) {
        ClientConfig::Asset asset;
        asset.set_i_d(id);
        client.Assets.Put("client_configs", id, asset);
    }
    client.LoadAssets();
    // "telemetry" before "menu" isn't alphabetical, so a state sorted by id would fail here.
    const std::vector<std::string> ids = {"telemetry", "menu"};
    EXPECT_EQ(store.State()->Configs.Ids(), ids);
    EXPECT_EQ(store.State()->Configs.Find("menu"), manager.ClientConfigs().Find("menu"));
}

}  // namespace
}  // namespace platform
