#include "economy/objectives/DebugObjectivesManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/offers/OffersManager.h"
#include "localserver/BattlepassesService.h"
#include "localserver/GamestoreService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/OffersService.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "screens/ScreensTesting.h"
#include "screens/battlepass/BattlePassButton.h"
#include "screens/battlepass/BattlePassObjectivesScreen.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/battlepass/BattlePassSideMenu.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

using economy::objectives::DebugObjectivesManager;
using economy::objectives::ObjectivesManager;
using pursuits::BattlepassesManager;

/// The program's own season, which the player climbs on a server.
class BattlePassScreenTest : public HeroCatalogTest {
protected:
    BattlePassScreenTest()
        : HeroCatalogTest({platform::CreateManager<BattlepassesManager>,
                           platform::CreateManager<economy::OffersManager>,
                           platform::CreateManager<ObjectivesManager>,
                           platform::CreateManager<DebugObjectivesManager>},
                          {"battlepasses", "objectives", "offers", "server-offers"}) {
        client.Server.Get<localserver::ObjectivesService>();
        client.Server.Get<localserver::BattlepassesService>();
        client.Server.Get<localserver::GamestoreService>();
        client.Server.Get<localserver::OffersService>();
        Login();
        Passes().OnLogin().Get();
        Objectives().OnLogin().Get();
    }
    ~BattlePassScreenTest() override { Subs.Clear(); }

    BattlepassesManager& Passes() { return client.Get<BattlepassesManager>(); }
    ObjectivesManager& Objectives() { return client.Get<ObjectivesManager>(); }
    void Fulfil(const std::string& id) {
        client.Get<DebugObjectivesManager>().Debug_SetObjectiveToClaimable(id).Get();
        WaitFor([&] { return Objectives().TryGetObjective(id)->CanClaim(); });
    }
    /// Each player has an interface of his own, which has to know all that.
    void Follow() {
        Subs.Clear();
        auto& store = GameUIManager::Instance().Store;
        store.Dispatch(SetZEKRoot(client.Root));
        Subs.Add(Passes().ActiveBattlepassAsObservable().Subscribe(
            [&store](const auto& pass) { store.Dispatch(SetActiveBattlepass(pass)); }));
        Subs.Add(RootSelectors::ObjectivesConnector.RegisterForAddAll(
            store, Objectives().ObjectivesAsObservable()));
        Subs.Add(RootSelectors::ObjectiveCategoriesConnector.RegisterForAddAll(
            store, Objectives().CategoriesAsObservable()));
    }
    void Reach(uint32_t level, uint32_t xp) {
        Passes().DebugAddLevels(level - 1).Get();
        Passes().DebugAddXP(xp).Get();
        WaitFor([&] {
            return Passes().ActiveBattlepass()->Progress() == pursuits::Progress{level, xp};
        });
    }

    base::DisposableCollection Subs;
};

TEST_F(BattlePassScreenTest, LooksAsItShould) {
    Reach(4, 64);
    Fulfil("season/harbor/duels-5");
    Fulfil("season/harbor/wins-20");
    Objectives().ClaimObjective("season/harbor/wins-20").Get();
    Passes().DebugReset().Get();
    Reach(4, 64);
    const auto look = [&]<class Screen>(const char* name, const std::shared_ptr<Screen>&) {
        const std::string path = std::string("screens/battlepass/testing/") + name;
        EXPECT_TRUE(LooksInEachShape(path, [&](float width) {
            TestScreens player({}, TestScreens::Outputs::Offscreen, width);
            const auto ground = std::make_shared<AsyncImage>();
            ground->AddClass("layer");
            ground->AddClass("background");
            ground->SetImageKey("screen_bg_gacha_regular");
            player.Screens->Root()->Insert(0, ground);
            Follow();
            const auto data = Screen().MakeData();
            if (const auto objectives =
                    std::dynamic_pointer_cast<BattlePassObjectivesScreenData>(data)) {
                objectives->SelectedCategory = "season";
            }
            player.Show<Screen>(data);
            player.Run(2);
            return player.Test.Application.ReadScreen();
        }));
    };
    look("Track", std::shared_ptr<BattlePassScreen>());
    look("Objectives", std::shared_ptr<BattlePassObjectivesScreen>());
}

}  // namespace
}  // namespace ui
