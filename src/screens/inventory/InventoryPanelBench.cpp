/*
 * Measures how much longer the rune inventory takes to open and paint with 200 runes than with 20.
 * A helper builds a client whose local server hands out the requested number of gears, logs in,
 * publishes the client's root to the UI store and times the panel from its creation to its paint.
 * The benchmark calls the helper for both sizes and reports the ratio, which depends less on the
 * machine's speed than seconds would. The store is shared by the whole process, so the helper
 * destroys it before the next call fills it again.
 */
#include "base/Bench.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/gears/GearsManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "screens/ScreensTesting.h"
#include "screens/inventory/InventoryCard.h"
#include "screens/inventory/InventoryPanelData.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "trov/services/gears/common/v1/gears.pb.h"
#include "trov/services/gears/game/v1/gears.methods.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

using namespace ui;

namespace {

using heroes::GearsManager;
using platform::CreateManager;

double SecondsToOpen(int runes) {
    platform::TestClient client(
        {CreateManager<platform::NotificationsManager>, CreateManager<economy::BrokerageManager>,
         CreateManager<economy::BrokeragePresentationManager>,
         CreateManager<economy::InventoryManager>, CreateManager<platform::BuffsManager>,
         CreateManager<platform::StatTypesManager>, CreateManager<economy::GamestoreManager>,
         CreateManager<GearsManager>});
    // Both sizes share the same 20 templates and prices, so only the number of owned gears differs
    // between the two measurements.
    for (int i = 0; i < 20; ++i) {
        const std::string id = "rune/" + std::to_string(i);
        client.Assets.Put("gears", id,
                          platform::Parse<GearsManager::Template>(
                              "i_d: '" + id + "' presentable {name {translated: '" + id +
                              "'} icon: 'icon-gear-might-t1'}"));
        client.Assets.Put("gamestore", id,
                          platform::Parse<economy::GamestoreManager::Price>(
                              "i_d: '" + id + "' entry {type: 'ger' i_d: '" + id +
                              "'} sell_price {entries {type: 'rss' i_d: 'currency/sc' "
                              "quantity: '10'}}"));
    }
    client.LoadAssets();
    using namespace trov::services::gears::game::v1;
    // Gear IDs count up while templates repeat after 20: of 200 runes, the gears 0, 20, 40 and so
    // on up to 180 share "rune/0".
    client.Server.Handle(GearsServiceMethods::GetGears, [runes](const auto&, localserver::Call&) {
        GetGearsResponse all;
        for (int i = 0; i < runes; ++i) {
            auto& gear = *all.add_gears();
            gear.set_i_d(std::to_string(i));
            gear.set_template_i_d("rune/" + std::to_string(i % 20));
        }
        return all;
    });
    // The handler above has to be registered by now, because this login fetches the gears.
    client.Get<GearsManager>().OnLogin().Get();
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));

    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    panel.SetPixels({1280, 720});
    // Each round builds the panel anew with fresh data and removes it again, so no round finds the
    // elements of the one before.
    const double seconds = base::MedianSeconds(20, [&] {
        const auto document = test.Interface.Documents().Instantiate("GearInventoryPanel");
        document->AddClass("layer");
        document->Q("", "inventory-panel")
            ->SetDataSource(std::make_shared<InventoryPanelData>(InventoryUnitCategory::Gear));
        panel.Root().Add(document);
        test.Application.Run(3);
        panel.Paint();
        // Fewer than 20 cards would mean that the time is not that of a filled panel, so the run
        // stops instead of reporting it.
        if (document->All<InventoryCard>().size() < 20) std::abort();
        document->RemoveFromHierarchy();
    });
    GameUIManager::Destroy();
    return seconds;
}

}  // namespace

static void APanelWithTwoHundredRunesOpensAgainstTwenty(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) ratio = SecondsToOpen(200) / SecondsToOpen(20);
    // A cost proportional to the number of runes would give a ratio near 10, well above this 3.
    base::Goal(state, ratio, 3);
}
// One iteration is enough because each call of the helper already repeats the opening 20 times.
BENCHMARK(APanelWithTwoHundredRunesOpensAgainstTwenty)->Iterations(1);
