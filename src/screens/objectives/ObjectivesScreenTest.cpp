/*
 * Tests the objective tabs against the local server, and the checklist against the store alone. In
 * the fixture, Fulfil makes an objective claimable, Open feeds the client's objectives into the
 * store of a new screen and answers its claim messages, and Dump turns the items shown into text
 * to compare. A claim thus travels from the button through a message to the server, and returns to
 * the screen through the objective's state.
 */
#include "economy/brokerage/BrokerageChoicesManager.h"
#include "economy/objectives/DebugObjectivesManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "localserver/ObjectivesService.h"
#include "screens/ScreensTesting.h"
#include "screens/objectives/ObjectivesComponent.h"
#include "screens/objectives/ReworkedObjectiveStates.h"
#include "screens/objectives/ReworkedObjectivesScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemView.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"

namespace ui {
namespace {

using economy::objectives::DebugObjectivesManager;
using economy::objectives::ObjectivesManager;
using Claim = TrovClaimObjectiveMessage;

/// Uses the game's own objectives. Claims are sent to the server.
class ObjectivesScreenTest : public HeroCatalogTest {
protected:
    ObjectivesScreenTest()
        : HeroCatalogTest({platform::CreateManager<economy::BrokerageChoicesManager>,
                           platform::CreateManager<ObjectivesManager>,
                           platform::CreateManager<DebugObjectivesManager>},
                          {"objectives"}) {
        client.Server.Get<localserver::ObjectivesService>();
        Login();
        // Waits for the objectives' own login step, so that tests can look up objectives right
        // away.
        Objectives().OnLogin().Get();
    }
    // The callbacks use the fixture and its client, so they end before the base class is torn
    // down.
    ~ObjectivesScreenTest() override { Subs.Clear(); }

    ObjectivesManager& Objectives() { return client.Get<ObjectivesManager>(); }
    void Fulfil(const std::string& id) {
        client.Get<DebugObjectivesManager>().Debug_SetObjectiveToClaimable(id).Get();
        // Also waits until the client's own objective has the change. The ID must exist, since the
        // result is dereferenced.
        WaitFor([&] { return Objectives().TryGetObjective(id)->CanClaim(); });
    }
    /// Each `TestScreens` has its own store, which needs the objectives.
    ReworkedObjectivesScreen& Open(TestScreens& player, const std::string& tab) {
        // Ends the feeds into the store of a former screen; MatchesItsPictures opens a new screen
        // for each picture.
        Subs.Clear();
        auto& store = GameUIManager::Instance().Store;
        store.Dispatch(SetZEKRoot(client.Root));
        Subs.Add(RootSelectors::ObjectivesConnector.RegisterForAddAll(
            store, Objectives().ObjectivesAsObservable()));
        Subs.Add(RootSelectors::ObjectiveCategoriesConnector.RegisterForAddAll(
            store, Objectives().CategoriesAsObservable()));
        // Answers the claim messages of the buttons: the type Claim names a single objective,
        // while the other branch takes the ID as a category. Messages of other classes are
        // ignored.
        Subs.Add(GameUIManager::OnUIMessage().Subscribe([this](const UICommand& command) {
            const auto* const claim = dynamic_cast<const Claim*>(command.Message.get());
            if (!claim) return;
            (claim->Type == Claim::ClaimType::Claim
                 ? Objectives().ClaimObjective(claim->ID)
                 : Objectives().ClaimObjectivesByCategory(claim->ID))
                .Get();
            // Called after Get, so the claim has been handled when the sender hears of it.
            if (command.OnComplete) command.OnComplete(*command.Message);
        }));
        return player.Show<ReworkedObjectivesScreen>(
            std::make_shared<ReworkedObjectivesScreenData>("", tab, true));
    }

    base::DisposableCollection Subs;
};

/// Describes the visible objectives, in order, with the actions that they offer.
std::string Dump(ReworkedObjectivesScreen& screen) {
    std::string text;
    for (auto* const item : screen.All<ReworkedObjectivesItem>()) {
        const auto* const data = item->DataSourceOfType();
        if (!data || !item->Q<toolkit::Label>()) continue;  // skip the steps of a task
        // An objective that waits for its claim reads, for example, "Clear the tier Springs 0/1
        // claim".
        text += data->Title() + " " + data->ProgressTxt() +
                (data->CanClaimReward() ? " claim" : "") + (data->IsClaimed() ? " done" : "") +
                (data->ShowCallToAction() ? " go\n" : "\n");
    }
    return text;
}

TEST_F(ObjectivesScreenTest, SortsClaimableObjectivesFirstAndClaimedOnesLast) {
    // Both become claimable and share the first rank, where the IDs decide: "clockwork" comes
    // before "embers", so Springs is above Kindling.
    Fulfil("trials_challenges/clockwork/springs");
    Fulfil("trials_challenges/embers/kindling");
    TestScreens player;
    auto& screen = Open(player, "trials_challenges");
    const std::string others =
        "Clear the tier Last Stroke 0/1 go\nClear the tier Wheels 0/1 go\n"
        "Clear the tier Blaze 0/1 go\n";
    // Fulfil changes the state and not the steps, hence 0/1 beside "claim".
    EXPECT_EQ(Dump(screen),
              "Clear the tier Springs 0/1 claim\n"
              "Clear the tier Kindling 0/1 claim\n" +
                  others);
    // Presses the claim button of Springs, the first in the list, which then drops below the open
    // objectives.
    player.Press("objectives-state-item__button-claim");
    player.Run(0.5f);
    EXPECT_EQ(Dump(screen),
              "Clear the tier Kindling 0/1 claim\n" + others + "Clear the tier Springs 0/1 done\n");
    // Claims what is left in the category, which is Kindling. Both are now claimed and in the
    // order of their IDs again.
    player.Press("objective-claim-all-button__button");
    player.Run(0.5f);
    EXPECT_EQ(Dump(screen), others +
                                "Clear the tier Springs 0/1 done\n"
                                "Clear the tier Kindling 0/1 done\n");
}

TEST_F(ObjectivesScreenTest, ArrowsLeadFromTaskToTask) {
    TestScreens player;
    auto& screen = Open(player, "voyage");
    // The selected task comes first, then its parts in the order of their IDs. The task offers no
    // "go" because it has no link of its own.
    EXPECT_EQ(Dump(screen),
              "Into the storm 0/3\nLight the lighthouse 0/1 go\nCross the night market 0/1 go\n"
              "Find a way through the reef 0/1 go\n");
    player.Tap(MustQ(screen, "objectives-state-tasks__next-task"));
    player.Run(0.5f);
    EXPECT_EQ(Dump(screen),
              "Out with the tide 0/3\nWin 5 duels 0/5 go\nComplete 3 rifts 0/3 go\n"
              "Complete 8 missions 0/8 go\n");
}

TEST(ObjectivesComponent, ShowsTheObjectivesOfTheStore) {
    // Needs no login, because the checklist lives in the store.
    TestScreens player;
    const auto list =
        player.Test.Interface.Documents().Layout("ObjectivesComponent")->Instantiate();
    player.Screens->Root()->Add(list);
    ObjectivesComponent::AddObjective({"Light the lamp", true});
    ObjectivesComponent::AddObjective({"Ring the bell"});
    // Removes nothing, since the flag differs.
    ObjectivesComponent::RemoveObjective({"Ring the bell", true});
    player.Run(0.1f);
    const auto labels = list->All<toolkit::Label>();
    ASSERT_EQ(labels.size(), 2);
    EXPECT_EQ(labels[1]->Text(), "Ring the bell");
    auto& lamp = *list->Q<ObjectivesCheckbox>();
    const auto hasCheckMark = [&] {
        // Lets the screen update first, so that the resolved style reflects the latest change.
        player.Run(0.1f);
        return lamp.Q("icon")->ResolvedStyle().Display != toolkit::Display::None;
    };
    EXPECT_TRUE(hasCheckMark());
    lamp.ToggleCheckbox();
    EXPECT_FALSE(hasCheckMark());
    // Still equals the store's entry, since the toggle changed the check box and not the store.
    ObjectivesComponent::RemoveObjective({"Light the lamp", true});
    player.Run(0.1f);
    EXPECT_EQ(list->All<toolkit::Label>().size(), 1);
    // The bell has moved up to index 0.
    ObjectivesComponent::RemoveObjective(0);
    player.Run(0.1f);
    EXPECT_FALSE(list->Q<toolkit::Label>());
}

TEST_F(ObjectivesScreenTest, MatchesItsPictures) {
    // Gives the pictures a claimable and a claimed achievement; the second is made claimable
    // first, so that it can be claimed.
    Fulfil("achievement/travelling/missions-05");
    Fulfil("achievement/fighting/wins-050");
    Objectives().ClaimObjective("achievement/fighting/wins-050").Get();
    Fulfil("voyage/storm#1");
    const auto daily = Objectives().Objectives();
    // Makes the first daily objective claimable, whichever it is.
    for (const auto& objective : daily) {
        if (objective->Category() == "daily") {
            Fulfil(objective->ID());
            break;
        }
    }
    const std::pair<const char*, const char*> cases[] = {
        {"Daily", "daily"}, {"Achievements", "achievement"}, {"Tasks", "voyage"}};
    for (const auto& [name, tab] : cases) {
        EXPECT_TRUE(
            LooksInEachShape(std::string("screens/objectives/testing/") + name, [&](float width) {
                // Every width gets a new screen with its own store, which Open fills.
                TestScreens player({}, TestScreens::Outputs::Offscreen, width);
                const auto ground = std::make_shared<AsyncImage>();
                ground->AddClass("layer");
                ground->AddClass("background");
                ground->SetImageKey("screen_bg_03");
                player.Screens->Root()->Insert(0, ground);
                Open(player, tab);
                player.Run(2);
                return player.Test.Application.ReadScreen();
            }));
    }
}

}  // namespace
}  // namespace ui
