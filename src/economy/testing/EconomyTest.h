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

/// A player's client and a local server that follows the config provided by the test.
class EconomyTest : public testing::Test {
protected:
    using ManagerTypes = platform::TestPlayer::ManagerTypes;
    using ItemAsset = InventoryItemKind::Asset;
    using ResourceAsset = InventoryResourceKind::Asset;

    /// Creates the managers for the inventory and, in addition, `more`.
    explicit EconomyTest(const ManagerTypes& more = {});

    // These add config data in text format: the rules, and what is shown to the player.
    void PutItem(const std::string& id, const std::string& rules = "",
                 const std::string& shown = "presentable {}");
    void PutResource(const std::string& id, const std::string& info = "",
                     const std::string& shown = "presentable {}");

    void Login();

    /// Gives the player something on the server. The client learns of it through a push.
    void Give(const std::string& type, const std::string& id, double quantity);

    /// Handles pushes until the condition is true.
    void WaitFor(const std::function<bool()>& condition);

    /// Waits until all calls have ended, including those that they cause.
    void Settle();

    /// Gives the client config data that depends on whether the quantity named `watched` has
    /// reached `value`. From then on, `ConfigRefreshes` returns how often the config was fetched
    /// for that reason.
    void WatchConfig(const std::string& watched, int value);
    /// Waits until the config has been fetched at least `expected` times, and returns how often it
    /// was.
    int ConfigRefreshes(int expected);

    int64_t ItemQuantity(const std::string& id) const;
    double ResourceQuantity(const std::string& id) const;

    platform::TestClient client;
    InventoryManager& inventory = client.Get<InventoryManager>();

private:
    const std::shared_ptr<std::atomic<int>> _refreshes = std::make_shared<std::atomic<int>>(0);
};

}  // namespace economy
