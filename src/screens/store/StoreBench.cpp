/*
 * Measures how the cost of handling a purchase's notifications grows with the number of pieces
 * bought. Customer logs in to a local server and opens the store's currency tab, so the frames it
 * times include a live screen. SecondsToBuy then buys and runs frames until each piece has been
 * reported.
 */
#include "base/Bench.h"
#include "base/Operators.h"
#include "economy/offers/OffersManager.h"
#include "localserver/OffersService.h"
#include "monetization/assets/offers/client/offers.pb.h"
#include "platform/notifications/NotificationsManager.h"
#include "screens/ScreensTesting.h"
#include "screens/store/OfferCard.h"
#include "screens/store/StoreScreen.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

using namespace ui;

namespace {

using economy::OffersManager;
using monetization::assets::offers::client::OfferPurchasedNotification;

/// A player who buys currency in the store.
class Customer : public HeroCatalogTest {
public:
    Customer()
        : HeroCatalogTest({platform::CreateManager<OffersManager>}, {"offers", "server-offers"}) {
        client.Server.Get<localserver::OffersService>();
        Give("rss", "currency/hc", 1e6);
        Login();
        _offers.OnLogin().Get();
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        _player.Show<StoreScreen>(
            std::make_shared<StoreScreenData>(StoreScreenData::OfferContext(), "currencies"));
        // Frame returns false, so each failed check advances the game by one frame before the
        // condition is tried again.
        WaitFor([&] { return _player.Screens->CurrentScreen()->Q<OfferCard>() || Frame(); });
    }

    /// Measures the frames in which the device handles the notifications of a purchase.
    double SecondsToBuy(int pieces) {
        int heard = 0;
        // Subscribes before the purchase, so that no notification is missed. The handler runs on
        // the main thread, within the frames, so the plain counter is enough.
        const auto pushes = client.Get<platform::NotificationsManager>()
                                .ObserveNotification<OfferPurchasedNotification>()
                                .ObserveOnMainThread()
                                .Subscribe([&](const auto&) { ++heard; });
        const auto tab = base::FirstAsync(_offers.ObserveOffers({}, "currencies")).Get();
        _offers.PurchaseOffer(tab->OfferGroups[1].Offers[0], "gems", pieces).Get();
        // The clock starts once the purchase has completed, which leaves the request itself out of
        // the result.
        const auto start = std::chrono::steady_clock::now();
        while (heard < pieces) Frame();
        // Five more frames take in work that the handlers put off. They are part of both
        // measurements.
        for (int i = 0; i < 5; ++i) Frame();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }

private:
    // GoogleTest declares this as pure virtual. The empty body lets the benchmark create the class
    // directly.
    void TestBody() override {}
    bool Frame() {
        client.Root->Update();
        _player.Test.RunSeconds(1 / 60.f);
        return false;
    }

    OffersManager& _offers = client.Get<OffersManager>();
    TestScreens _player;
};

}  // namespace

// Divides the median time for 100 pieces by that for one, with the same customer. With 2 ms for
// one piece and 15 ms for a hundred the ratio is 7.5, which is compared with the goal of 10.
static void APurchaseOfAHundredPiecesAgainstOne(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        Customer customer;
        const double one = base::MedianSeconds(9, [&] { customer.SecondsToBuy(1); });
        ratio = base::MedianSeconds(9, [&] { customer.SecondsToBuy(100); }) / one;
    }
    base::Goal(state, ratio, 10);
}
// The result is a ratio of medians taken inside the loop, so repeating the costly setup isn't
// needed.
BENCHMARK(APurchaseOfAHundredPiecesAgainstOne)->Iterations(1);
