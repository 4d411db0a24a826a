#pragma once

#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <string>

#include "base/MainThread.h"
#include "base/WorkerPool.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "localserver/Features.h"
#include "platform/core/ClockManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"

namespace economy {

/// A player's client of a server that plays by whatever config the test puts there.
class EconomyTest : public testing::Test {
protected:
    using ManagerTypes = platform::TestPlayer::ManagerTypes;
    using ItemAsset = InventoryItemKind::Asset;
    using ResourceAsset = InventoryResourceKind::Asset;

    /// With `more` managers than the inventory's.
    explicit EconomyTest(const ManagerTypes& more = {}) : client(Managers(more)) {
        client.Server.Get<localserver::NotificationsService>();
        client.Server.Get<localserver::InventoryService>();
    }

    // Config as text: the rules, and what else there is.
    void PutItem(const std::string& id, const std::string& rules = "",
                 const std::string& shown = "presentable {}") {
        client.Assets.Put(
            "inventory", id,
            platform::Parse<ItemAsset>("item {info {i_d: '" + id + "'} " + rules + "} " + shown));
    }
    void PutResource(const std::string& id, const std::string& info = "",
                     const std::string& shown = "presentable {}") {
        client.Assets.Put("inventory", id,
                          platform::Parse<ResourceAsset>("resource {info {i_d: '" + id + "' " +
                                                         info + "}} " + shown));
    }

    void Login() {
        client.Get<platform::NotificationsManager>().OnLogin().Get();
        inventory.OnLogin().Get();
    }

    /// On the server; the client hears of it by a push.
    void Give(const std::string& type, const std::string& id, double quantity) {
        BrokerageListAsset::Message list;
        *list.add_entries() = zek::assets::brokerage::common::NewBrokerageEntry(type, id, quantity);
        client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
            client.Server.Get<localserver::BrokerageService>().Give(player, list);
        });
    }

    /// Until the pushes have come that make it so.
    void WaitFor(const std::function<bool()>& condition) { base::MainThread::PumpUntil(condition); }

    /// Until all calls have ended, and those to which they lead.
    void Settle() {
        for (int idle = 0; idle < 10; idle = client.Root->IsIdle() ? idle + 1 : 0) {
            client.Get<platform::ClockManager>().Sync().Get();  // its reply follows all others
            base::WorkerPool::WaitIdle();
            base::MainThread::RunFrame();
        }
    }

    /// Gives the client config data that is another one once what `watched` names has reached
    /// `value`. From now on `ConfigRefreshes` tells how often it was fetched for that reason.
    void WatchConfig(const std::string& watched, int value) {
        auto index =
            std::make_shared<platform::AssetManager::GetAssetsResponse>(client.Assets.Index());
        auto& watch = *index->add_watches();
        watch.set_name(watched);
        watch.set_op(zek::assets::conditions::common::COMPARISON_OP_GTE);
        watch.set_value(value);
        auto& config = client.Get<platform::AssetManager>();
        config.OnLoginData(index);
        config.OnLogin().Get();
        client.Server.Handle<zek::services::data::game::v1::GetAssetsRequest,
                             platform::AssetManager::GetAssetsResponse>(
            "zek.services.data.game.v1.AssetsService", "GetAssets",
            [refreshes = _refreshes, index](const auto&, localserver::Call&) {
                ++*refreshes;
                return *index;
            });
    }
    /// Once there are as many as expected, or more.
    int ConfigRefreshes(int expected) {
        platform::RunFramesUntil([&] {
            client.Root->Update();
            base::WorkerPool::WaitIdle();
            return *_refreshes >= expected;
        });
        return *_refreshes;
    }

    int64_t ItemQuantity(const std::string& id) const {
        const auto item = inventory.GetItem(id);
        return item ? item->Quantity() : -1;
    }
    double ResourceQuantity(const std::string& id) const {
        const auto resource = inventory.GetResource(id);
        return resource ? resource->Quantity() : -1;
    }

    platform::TestClient client;
    InventoryManager& inventory = client.Get<InventoryManager>();

private:
    const std::shared_ptr<std::atomic<int>> _refreshes = std::make_shared<std::atomic<int>>(0);

    static ManagerTypes Managers(const ManagerTypes& more) {
        using platform::CreateManager;
        ManagerTypes all = {CreateManager<platform::NotificationsManager>,
                            CreateManager<BrokerageManager>,
                            CreateManager<BrokeragePresentationManager>,
                            CreateManager<DebugBrokerageManager>, CreateManager<InventoryManager>};
        all.insert(all.end(), more.begin(), more.end());
        return all;
    }
};

}  // namespace economy
