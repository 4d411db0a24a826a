#include <gtest/gtest.h>

#include "fight/session/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "game/fight/FightControls.h"
#include "game/fight/FightStart.h"
#include "game/handlers/FightEndHandlers.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateManager.h"
#include "localserver/Interceptor.h"
#include "modes/fighting/FightingManager.h"
#include "platform/testing/Parse.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "simulation/session/Runners.h"
#include "trov/services/fighting/game/v1/fighting.pb.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalConfirmationScreenData.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace game {
namespace {

using namespace trov::services::fighting::game::v1;

/// A player in one of the server's fights.
class FightEnds : public testing::Test {
protected:
    FightEnds() {
        EXPECT_TRUE(Game.RunWhile([this] { return States.IsTransitioning(); }));
        const auto setup =
            ManagerOf<modes::FightingManager>().StartStandaloneFight("", "standalonefight/fte", 0);
        EXPECT_TRUE(Game.RunWhile([&] { return !setup.IsDone(); }));
        base::FireAndForget(StartFight(setup.Get()));
        EXPECT_TRUE(Game.RunWhile([this] {
            return States.IsTransitioning() ||
                   States.CurrentStateName() != GameStateGameplay::StateName ||
                   !Fight()->VerifiedFrame();
        }));
    }

    void RefuseTheReport() {
        Game.Server.Handle<ResolveStandaloneFightRequest, ResolveStandaloneFightResponse>(
            "trov.services.fighting.game.v1.FightingService", "ResolveStandaloneFight",
            [](const ResolveStandaloneFightRequest&,
               localserver::Call&) -> ResolveStandaloneFightResponse {
                throw localserver::Error(grpc::INTERNAL, "out of ink");
            });
    }
    static std::shared_ptr<simulation::Session> Fight() {
        return simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    }
    static uint32_t Left() { return fight::GameBehaviour::GetLeftTeam()->ID(); }
    static ui::ScreenManager& Screens() { return *ui::ScreenManager::Instance(); }

    /// Reads and confirms what lies over the result.
    std::string Read() {
        std::string title;
        const auto top = Screens().TopOfOverlayStack();
        const auto modal =
            top ? std::dynamic_pointer_cast<ui::ModalConfirmationScreenData>(top->Data) : nullptr;
        if (modal) {
            title = modal->Title;
            Tap("confirmation-modal__confirm-button");
        }
        return title;
    }
    void Tap(const char* button) {
        Screens().Root()->Q(button)->Q<ui::StandardButton>()->Send(toolkit::ClickEvent());
    }
    bool IsHome() const {
        return States.CurrentStateName() == GameStateHome::StateName && !States.IsTransitioning();
    }

    TestGame Game{
        {{"FirstGameState", GameStateHome::StateName}, {"Debug", {{"SkipTutorials", true}}}}};
    GameStateManager& States = *GameStateManager::Instance();
};

TEST_F(FightEnds, WithoutTheServerToo) {
    RefuseTheReport();
    ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(Fight(), Left(), Left()));
    std::string read;
    EXPECT_TRUE(Game.RunWhile([&] {
        if (read.empty()) read = Read();
        return read.empty() || !CompleteResult();
    }));
    EXPECT_EQ(read, "UH OH!");
    EXPECT_TRUE(CompleteResult()->DidWin());
    EXPECT_FALSE(CompleteResult()->Transaction());

    // Another time there is something, which has no room: its way home leads to the inbox.
    CompleteResult()->SetTransaction(std::make_shared<const economy::ExchangeResult>(
        platform::Parse<economy::ExchangeResult::Message>(
            R"(ledger {type: 'bul' i_d: 'full' q: 1 op: OP_GIVE
               extra {fields {key: 'rew' value {list_value {values {struct_value {
                   fields {key: 'id' value {string_value: 'currency/sc'}}
                   fields {key: 't' value {string_value: 'rss'}}
                   fields {key: 'q' value {string_value: '2'}}}}}}}}})")));
    auto* const button = Screens().Root()->Q("post-match-screen__continue-button");
    const auto hold = Screens().OverlayScreens().back();
    const auto data = button->Q<ui::StandardButton>()->GetOrCreateData();
    for (int i = 0; i < 2; ++i) data->OnClick(*data);
    for (const char* const screen : {"BrokerageScreen", "InventoryFullModal"}) {
        const auto buttons = [screen] {
            auto* const top = Screens().TopOfOverlayStackInternal();
            auto* const row =
                top && top->Id() == screen ? top->Q<ui::StandardButtonRow>() : nullptr;
            return row ? row->GetButtons() : std::vector<ui::StandardButton*>();
        };
        ASSERT_TRUE(Game.RunWhile([&] { return buttons().empty(); })) << screen;
        Game.Application->Run(60);
        buttons().back()->Send(toolkit::ClickEvent());
    }
    EXPECT_TRUE(Game.RunWhile([&] { return !IsHome(); }));
    EXPECT_TRUE(Game.RunWhile([] { return Screens().ActiveScreen() != "InboxScreen"; }));
}

TEST_F(FightEnds, AreNotCountedByAServerThatSaysNothing) {
    const localserver::Interceptor first(
        [](const std::string& path, localserver::Call&) -> std::optional<std::string> {
            if (path.ends_with("/ResolveStandaloneFight")) return "";
            return std::nullopt;
        });
    ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(Fight(), Left(), Left()));
    EXPECT_TRUE(Game.ReadNotice().starts_with("UH OH!"));
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "PostMatchScreen");
}

TEST_F(FightEnds, OnceForWhoeverHasGivenUp) {
    const auto fight = Fight();
    const uint32_t left = Left();
    FightControls::Forfeit();
    // The last blow falls before the server has heard of it.
    ui::GameUIManager::SendUIMessage(ui::TrovFightOverMessage(fight, left, left + 1));
    EXPECT_TRUE(Game.RunWhile([&] { return !IsHome(); }));
    EXPECT_EQ(Screens().TopOfOverlayStackID(), "");
}

TEST_F(FightEnds, ForWhoeverGivesUp) {
    RefuseTheReport();
    bool left = false;
    ui::GameUIManager::SendUIMessage(
        ui::TrovFightForfeitedMessage(Fight(), Left(), [&] { left = true; }));
    EXPECT_TRUE(Game.RunWhile([&] { return !left; }));
}

}  // namespace
}  // namespace game
