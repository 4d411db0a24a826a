#include "economy/offers/OffersManager.h"
#include "localserver/BattlepassesService.h"
#include "localserver/GamestoreService.h"
#include "localserver/OffersService.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "screens/ScreensTesting.h"
#include "screens/battlepass/BattlePassButton.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/battlepass/BattlePassSideMenu.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

using pursuits::BattlepassesManager;

/// The program's own season, which the player climbs on a server.
class BattlePassScreenTest : public HeroCatalogTest {
protected:
    BattlePassScreenTest()
        : HeroCatalogTest({platform::CreateManager<BattlepassesManager>,
                           platform::CreateManager<economy::OffersManager>},
                          {"battlepasses", "offers", "server-offers"}) {
        client.Server.Get<localserver::BattlepassesService>();
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::OffersService>();
        Login();
        Passes().OnLogin().Get();
    }
    ~BattlePassScreenTest() override { _following.End(); }

    BattlepassesManager& Passes() { return client.Get<BattlepassesManager>(); }
    void Follow() {
        GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
        _following = Passes().ActiveBattlepassAsObservable().Subscribe([](const auto& pass) {
            GameUIManager::Instance().Store.Dispatch(SetActiveBattlepass(pass));
        });
    }
    void Reach(uint32_t level, uint32_t xp) {
        Passes().DebugAddLevels(level - 1).Get();
        Passes().DebugAddXP(xp).Get();
        WaitFor([&] {
            return Passes().ActiveBattlepass()->Progress() == pursuits::Progress{level, xp};
        });
    }

private:
    base::Subscription _following;
};

TEST_F(BattlePassScreenTest, LooksAsItShould) {
    Reach(4, 64);
    EXPECT_TRUE(LooksInEachShape("screens/battlepass/testing/Track", [&](float width) {
        TestScreens player({}, TestScreens::Outputs::Offscreen, width);
        const auto ground = std::make_shared<AsyncImage>();
        ground->AddClass("layer");
        ground->AddClass("background");
        ground->SetImageKey("screen_bg_gacha_regular");
        player.Screens->Root()->Insert(0, ground);
        Follow();
        player.Show<BattlePassScreen>();
        player.Run(2);
        return player.Test.Application.ReadScreen();
    }));
}

}  // namespace
}  // namespace ui
