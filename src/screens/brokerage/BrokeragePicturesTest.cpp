/*
 * Compares brokerage overlays, drawn offscreen, with reference pictures. `Looks` receives a
 * function that opens an overlay and draws it over a fixed background once for each shape. One
 * test goes through the normal entry point of `BrokerageScreen`, the other builds the data of the
 * modal by hand.
 */
#include "economy/brokerage/SimpleBrokerage.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "screens/brokerage/BrokerageItemDetailsModal.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {
namespace {

/// Compares the overlay that `show` opens with the reference picture `name`.
testing::AssertionResult Looks(const std::string& name,
                               const std::function<void(ScreenManager&)>& show) {
    // Each call makes its own player, so that nothing from one shape is left over in the picture
    // of the next.
    const auto picture = [&](float width) {
        TestScreens player({}, TestScreens::Outputs::Offscreen, width);
        const auto ground = std::make_shared<AsyncImage>();
        ground->AddClass("layer");
        ground->AddClass("background");
        ground->SetImageKey("screen_bg_08");
        // Index 0 puts the background behind the layers that the screen manager has already added.
        player.Screens->Root()->Insert(0, ground);
        show(*player.Screens);
        // Gives the overlay time to open before the screen is read.
        player.Run(2);
        return player.Test.Application.ReadScreen();
    };
    return LooksInEachShape("screens/brokerage/testing/" + name, picture);
}

TEST(BrokeragePictures, Rewards) {
    EXPECT_TRUE(Looks("Rewards", [](ScreenManager&) {
        // Needs no screen manager from the test, because it finds the current one through
        // `ScreenManager::Instance`. The four IDs differ, so no two lines are added up into one
        // card.
        BrokerageScreen::ShowIfPresentable(
            std::make_shared<BrokerageData>(std::make_shared<const economy::ExchangeResult>(
                platform::Parse<economy::ExchangeResult::Message>(
                    "ledger {type: 'rss' i_d: 'icon-currencies-soft' q: 1200 op: OP_GIVE}"
                    "ledger {type: 'rss' i_d: 'icon-currencies-hard' q: 45 op: OP_GIVE}"
                    "ledger {type: 'itm' i_d: 'icon-rewards-bottle-3' q: 12 op: OP_GIVE}"
                    "ledger {type: 'itm' i_d: 'icon-chest' q: 1 op: OP_GIVE}"))));
    }));
}

TEST(BrokeragePictures, ItemDetails) {
    EXPECT_TRUE(Looks("ItemDetails", [](ScreenManager& screens) {
        const auto entry = std::make_shared<economy::StandardPresentationEntry>(
            std::make_shared<economy::SimpleBrokerageEntry>("itm", "icon-rewards-bottle-3", 12),
            "icon-rewards-bottle-3", 12);
        // The texts are set before the conversion below, which makes the card from this entry.
        entry->Title = "Harbor Tonic";
        entry->Description =
            "Heals one hero of your team between two fights. Tastes of salt and lemons.";
        // `front` requires a card in the result; one entry is passed in for it.
        const auto card =
            BrokerageCardDataManager::Get().ConvertToPresentationAsync({entry}).Get().front();
        const auto data = std::make_shared<BrokerageItemDetailsModalData>(card);
        data->IncludeBlockingScrim = true;
        screens.ShowOverlay<BrokerageItemDetailsModal>(data);
    }));
}

}  // namespace
}  // namespace ui
