/*
 * Measures how the time to open the track screen grows with the length of the season. A made-up
 * season is put into the store, the screen is opened 20 times, and the median for 100 levels is
 * divided by the median for 10.
 */
#include "screens/battlepass/BattlePassScreen.h"

#include "base/Bench.h"
#include "base/MainThread.h"
#include "economy/assets/inventory/client/inventory.pb.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/inventory/InventoryManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

using namespace ui;
using platform::CreateManager;
using platform::Parse;

namespace {

// Each level gets the same free and premium reward, 10 coins, so the seasons compared differ only
// in their length.
std::shared_ptr<pursuits::BattlepassWithState> Season(int levels) {
    using Season = pursuits::assets::battlepasses::client::Battlepass;
    auto season = Parse<Season>("i_d: 'season' max_level: " + std::to_string(levels));
    for (int level = 1; level <= levels; ++level) {
        auto& added = *season.add_levels();
        added.set_level(level);
        for (auto* const reward : {added.mutable_free_reward(), added.mutable_premium_reward()}) {
            *reward->mutable_rewards()->add_entries() =
                Parse<zek::assets::brokerage::common::BrokerageEntryAsset>(
                    "type: 'rss' i_d: 'coins' quantity: '10'");
        }
    }
    auto pass = std::make_shared<pursuits::BattlepassWithState>("season");
    pass->OnData({platform::AssetId::Create("season", Season::descriptor()->full_name(), ""),
                  std::make_shared<const Season>(season)});
    return pass;
}

double SecondsToOpen(int levels) {
    platform::TestClient client({CreateManager<platform::NotificationsManager>,
                                 CreateManager<economy::BrokerageManager>,
                                 CreateManager<economy::BrokeragePresentationManager>,
                                 CreateManager<economy::InventoryManager>});
    client.Assets.Put("inventory", "coins",
                      Parse<economy::InventoryResourceKind::Asset>(
                          "resource {info {i_d: 'coins'}} presentable {icon: 'icon-embers'}"));
    client.LoadAssets();
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    panel.SetPixels({1280, 720});
    auto& store = GameUIManager::Instance().Store;
    store.Dispatch(SetZEKRoot(client.Root));
    store.Dispatch(SetActiveBattlepass(Season(levels)));
    // Only the opening is timed, from instantiating to painting and removal. The client, its
    // assets and the season are prepared once beforehand.
    const double seconds = base::MedianSeconds(20, [&] {
        const auto screen = test.Interface.Documents().Instantiate("BattlePassScreen");
        screen->AddClass("layer");
        screen->Q<ScreenBase>()->Setup("BattlePassScreen", std::make_shared<BattlePassScreenData>(),
                                       false);
        panel.Root().Add(screen);
        // FollowScroll creates columns only after a layout has given them a size, so the screen
        // needs more than one step. Four ticks cover 0.064 s, less than the opening animation.
        for (int frame = 0; frame < 4; ++frame) {
            base::MainThread::RunFrame();
            panel.Tick(0.016f);
        }
        panel.Paint();
        screen->RemoveFromHierarchy();
    });
    // The store belongs to a singleton, so it is destroyed here for the next measurement to begin
    // without this season.
    GameUIManager::Destroy();
    return seconds;
}

}  // namespace

// Every level gets a frame, but columns are created only near the viewport. At 86 pixels each, a
// view of 1280 reaches 30 of the 100 columns and all 10 of the short season.
static void ASeasonOfAHundredLevelsOpensAgainstTen(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) ratio = SecondsToOpen(100) / SecondsToOpen(10);
    base::Goal(state, ratio, 3);
}
BENCHMARK(ASeasonOfAHundredLevelsOpensAgainstTen)->Iterations(1);
