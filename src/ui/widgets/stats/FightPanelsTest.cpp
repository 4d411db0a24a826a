/*
 * Checks that the rewards panel shows the list it was given last, even if an earlier one is still
 * loading. `Catalog` holds back its presentations until the test completes `Loading`, which makes
 * the order of events certain. The visible labels are then read as one string.
 */
#include "ui/widgets/stats/FightPanels.h"

#include <gtest/gtest.h>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/SimpleBrokerage.h"
#include "platform/testing/TestClient.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

using economy::SimpleBrokerageEntry;

/// Has a presentation for every entry, once it is loaded.
struct Catalog : economy::IBrokeragePresentationProvider {
    // Has to be declared before `Loaded`, which is initialized from it.
    base::TaskCompletionSource<> Loading;
    base::Task<> Loaded = Loading.Task();

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override {
        co_await Loaded;
        co_return economy::PresentationEntries{
            std::make_shared<economy::StandardPresentationEntry>(entry, "icon-chest", quantity)};
    }
};

// The quantity also serves as the id, so entries with different quantities differ: 2 and 3 get the
// ids "2.000000" and "3.000000".
economy::BrokerageListPtr List(const std::vector<double>& quantities) {
    std::vector<economy::BrokerageEntryPtr> entries;
    for (const double q : quantities) {
        entries.push_back(std::make_shared<SimpleBrokerageEntry>("itm", std::to_string(q), q));
    }
    return std::make_shared<economy::BrokerageList>(std::move(entries));
}

TEST(FightPanels, ShowTheRewardsRequestedLast) {
    TestInterface test;
    platform::TestClient client{{platform::CreateManager<economy::BrokeragePresentationManager>}};
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    Catalog catalog;
    client.Get<economy::BrokeragePresentationManager>().RegisterBrokeragePresentationProvider(
        "itm", catalog);
    const auto instance = test.Interface.Documents().Instantiate("FightRewards");
    test.Interface.PanelOf({}).Root().Add(instance);
    auto& panel = *instance->Q<FightRewards>();
    const auto read = [&] {
        test.RunSeconds(0.2f);
        std::string text;
        for (const auto* const label : panel.All<toolkit::Label>()) {
            // Hidden labels are skipped, so the description drops out of the text once the rewards
            // are no longer a choice.
            if (label->ResolvedStyle().Display == toolkit::Display::Flex) {
                text += label->Text() + "|";
            }
        }
        return text;
    };
    // One entry stands for the whole choice: its id is the JSON of the options and its quantity,
    // 1, is the number of picks.
    const auto choice = std::make_shared<economy::BrokerageList>(
        std::vector<economy::BrokerageEntryPtr>{std::make_shared<SimpleBrokerageEntry>(
            "nofm", economy::ToMinifiedJSON(*List({2, 3})), 1)});
    // Both requests wait for the catalog. When it is loaded, "+7" of the first one must not appear
    // among the options of the second.
    panel.SetData(List({7}), "Old");
    panel.SetData(choice, "Rewards");
    EXPECT_EQ(read(), "Select 1 rewards from the options below.|Rewards|");
    catalog.Loading.SetResult();
    EXPECT_EQ(read(), "Select 1 rewards from the options below.|Rewards|+2|+3|");
    panel.SetData(List({5}), "Loot");
    EXPECT_EQ(read(), "Loot|+5|");
    panel.SetData(nullptr, "None");
    EXPECT_EQ(read(), "None|");
}

}  // namespace
}  // namespace ui
