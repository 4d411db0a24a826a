/*
 * Connects a client to a local server and gives tests the means to add config, hand out goods and
 * wait for the effects. A test first adds its config, then loads the assets and logs in, and after
 * that changes things on the server. The waiting methods run the main thread's work themselves, so
 * nothing reaches the client's managers unless a test waits.
 */
#include "economy/testing/EconomyTest.h"

#include "base/MainThread.h"
#include "base/WorkerPool.h"
#include "base/testing/Waiting.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "localserver/BrokerageService.h"
#include "localserver/InventoryService.h"
#include "platform/core/ClockManager.h"
#include "platform/data/AssetManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/data/game/v1/assets.methods.h"

namespace economy {

namespace {

platform::TestPlayer::ManagerTypes Managers(const platform::TestPlayer::ManagerTypes& more) {
    using platform::CreateManager;
    platform::TestPlayer::ManagerTypes all = {
        CreateManager<platform::NotificationsManager>, CreateManager<BrokerageManager>,
        CreateManager<BrokeragePresentationManager>, CreateManager<DebugBrokerageManager>,
        CreateManager<InventoryManager>};
    // Duplicates aren't removed, so `more` should not name one of the managers above.
    all.insert(all.end(), more.begin(), more.end());
    return all;
}

}  // namespace

EconomyTest::EconomyTest(const ManagerTypes& more) : client(Managers(more)) {
    client.Server.Get<localserver::NotificationsService>();
    client.Server.Get<localserver::InventoryService>();
}

// The arguments are pasted into the text unescaped, so a quote in `id` breaks it. `PutItem("gem")`
// yields "item {info {i_d: 'gem'} } presentable {}".
void EconomyTest::PutItem(const std::string& id, const std::string& rules,
                          const std::string& shown) {
    client.Assets.Put(
        "inventory", id,
        platform::Parse<ItemAsset>("item {info {i_d: '" + id + "'} " + rules + "} " + shown));
}

// Unlike the rules in `PutItem`, `info` lands inside the inner braces, next to the id.
void EconomyTest::PutResource(const std::string& id, const std::string& info,
                              const std::string& shown) {
    client.Assets.Put("inventory", id,
                      platform::Parse<ResourceAsset>("resource {info {i_d: '" + id + "' " + info +
                                                     "}} " + shown));
}

// Logs in just these two managers. A test that needs the login of another one has to call it as
// well.
void EconomyTest::Login() {
    client.Get<platform::NotificationsManager>().OnLogin().Get();
    inventory.OnLogin().Get();
}

void EconomyTest::Give(const std::string& type, const std::string& id, double quantity) {
    BrokerageListAsset::Message list;
    *list.add_entries() = zek::assets::brokerage::common::NewBrokerageEntry(type, id, quantity);
    // The server's state has changed when this returns, but the client may not know yet, so a test
    // should call `WaitFor` before it checks the inventory.
    client.Server.Players.Run(client.Id, [&](localserver::Player& player) {
        client.Server.Get<localserver::BrokerageService>().Give(player, list);
    });
}

void EconomyTest::WaitFor(const std::function<bool()>& condition) {
    base::MainThread::PumpUntil(condition);
}

void EconomyTest::Settle() {
    // Asks for 10 idle rounds in a row, since a single one may fall between the end of a call and
    // the start of the next one that it causes. A busy round after 9 idle ones starts the count
    // again at 0.
    for (int idle = 0; idle < 10; idle = client.Root->IsIdle() ? idle + 1 : 0) {
        client.Get<platform::ClockManager>().Sync().Get();  // its response arrives after all others
        // Workers finish first, so that the frame can handle what they have passed to the main
        // thread.
        base::WorkerPool::WaitIdle();
        base::MainThread::RunFrame();
    }
}

void EconomyTest::WatchConfig(const std::string& watched, int value) {
    auto index = std::make_shared<platform::AssetManager::GetAssetsResponse>(client.Assets.Index());
    auto& watch = *index->add_watches();
    watch.set_name(watched);
    watch.set_op(zek::assets::conditions::common::COMPARISON_OP_GTE);
    watch.set_value(value);
    auto& config = client.Get<platform::AssetManager>();
    // The login data has to be there before the login, which then works with the watch.
    config.OnLoginData(index);
    config.OnLogin().Get();
    // Installed after the login, so that only later fetches count. The handler shares ownership of
    // the counter and the index, and thus doesn't depend on the life of this object. It returns
    // the same index each time, so the watch stays in place.
    client.Server.Handle(zek::services::data::game::v1::AssetsServiceMethods::GetAssets,
                         [refreshes = _refreshes, index](const auto&, localserver::Call&) {
                             ++*refreshes;
                             return *index;
                         });
}

int EconomyTest::ConfigRefreshes(int expected) {
    base::RunFramesUntil([&] {
        client.Root->Update();
        base::WorkerPool::WaitIdle();
        return *_refreshes >= expected;
    });
    // May be more than `expected`, which lets a test notice surplus fetches.
    return *_refreshes;
}

int64_t EconomyTest::ItemQuantity(const std::string& id) const {
    const auto item = inventory.GetItem(id);
    // -1 tells an item that the client doesn't know from one with quantity 0.
    return item ? item->Quantity() : -1;
}

double EconomyTest::ResourceQuantity(const std::string& id) const {
    const auto resource = inventory.GetResource(id);
    return resource ? resource->Quantity() : -1;
}

}  // namespace economy
