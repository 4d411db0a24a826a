#pragma once

#include <gtest/gtest.h>

#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "economy/inventory/InventoryManager.h"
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
    explicit EconomyTest(const ManagerTypes& more = {});

    // Config as text: the rules, and what else there is.
    void PutItem(const std::string& id, const std::string& rules = "",
                 const std::string& shown = "presentable {}");
    void PutResource(const std::string& id, const std::string& info = "",
                     const std::string& shown = "presentable {}");

    void Login();

    /// Gives the player something on the server; the client hears of it by a push.
    void Give(const std::string& type, const std::string& id, double quantity);

    /// Waits until pushes have made it so.
    void WaitFor(const std::function<bool()>& condition);

    /// Waits until all calls have ended, and those to which they lead.
    void Settle();

    /// Gives the client config data that is another one once what `watched` names has reached
    /// `value`. From now on `ConfigRefreshes` tells how often it was fetched for that reason.
    void WatchConfig(const std::string& watched, int value);
    /// How often config data were fetched, once that is as often as expected or more.
    int ConfigRefreshes(int expected);

    int64_t ItemQuantity(const std::string& id) const;
    double ResourceQuantity(const std::string& id) const;

    platform::TestClient client;
    InventoryManager& inventory = client.Get<InventoryManager>();

private:
    const std::shared_ptr<std::atomic<int>> _refreshes = std::make_shared<std::atomic<int>>(0);
};

}  // namespace economy
