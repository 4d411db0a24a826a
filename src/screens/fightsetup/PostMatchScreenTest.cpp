/*
 * Checks that the post-match screen leaves the fight exactly once when the player continues, and
 * not at all when something else closes it. Each case opens the screen with a transaction parsed
 * from text, compares the number of reward cards, and then counts the messages sent while the
 * screen goes away. A provider that fails on purpose covers rewards whose card can't be loaded.
 */
#include "screens/fightsetup/PostMatchScreen.h"

#include <gtest/gtest.h>

#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {
namespace {

// This is a plain function and not a coroutine, so the exception comes straight out of the call
// and not from awaiting the task.
struct Broken : IBrokerageCardDataProvider {
    base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
        economy::PresentationEntryPtr) override {
        throw base::FormatError("no card");
    }
};

TEST(PostMatchScreen, ContinuesOnceAndOnlyWhenThePlayerPressesTheButton) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    int left = 0;
    // Counts messages of any basic type, so an unexpected one would fail the test as well.
    const auto leaving = GameUIManager::OnUIMessage<TrovBasicMessage>().Subscribe(
        [&](const TrovBasicMessage&) { ++left; });
    const auto broken = std::make_shared<Broken>();
    BrokerageCardDataManager::Get().RegisterBrokerageTemplateProvider("broken", broken);

    // The third case gives the same item twice, as 1 and 2, and expects one card. The last expects
    // a card even though its provider throws, so a failed lookup must neither lose the reward nor
    // block the way out.
    const struct {
        const char* Rewards;
        bool Continues;
        size_t Cards;  // equal rewards share a card
    } cases[] = {
        {"", false, 0},
        {"", true, 0},
        {"ledger {type: 'itm' i_d: 'icon-chest' q: 1 op: OP_GIVE}"
         "ledger {type: 'itm' i_d: 'icon-chest' q: 2 op: OP_GIVE}",
         true, 1},
        {"ledger {type: 'broken' i_d: 'x' q: 1 op: OP_GIVE}", true, 1},
    };
    for (const auto& [rewards, continues, cards] : cases) {
        SCOPED_TRACE(rewards);
        left = 0;
        const auto data = std::make_shared<PostMatchScreenData>();
        if (*rewards) {
            data->SetTransaction(std::make_shared<const economy::ExchangeResult>(
                platform::Parse<economy::ExchangeResult::Message>(rewards)));
        }
        screens.ShowOverlay<PostMatchScreen>(data);
        // Gives the show sequence and the asynchronous cards time to finish before the cards are
        // counted.
        test.RunSeconds(1);
        const auto screen = screens.OverlayScreens().back();
        EXPECT_EQ(data->Rewards->Count(), cards);
        if (continues) {
            const auto button = screen->Q("post-match-screen__continue-button")
                                    ->Q<StandardButton>()
                                    ->GetOrCreateData();
            // The second press comes before anything has had time to close, and still must not
            // lead to a second message.
            for (int i = 0; i < 2; ++i) button->OnClick(*button);
        } else {
            // Closing from outside never reaches OnContinue, so `_isLeaving` stays false and the
            // expected count is 0.
            screens.CloseAllOverlays();
        }
        test.RunSeconds(2);
        EXPECT_EQ(screens.TopOfOverlayStackID(), "");
        EXPECT_EQ(left, continues ? 1 : 0);
    }
    // The card manager is reached through a static accessor, so the failing provider is taken out
    // again to keep it away from later tests.
    BrokerageCardDataManager::Get().UnregisterBrokerageTemplateProvider(broken);
    GameUIManager::Destroy();
}

}  // namespace
}  // namespace ui
