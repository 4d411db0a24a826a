/*
 * Tests the sequence builder on its own, and then the screen with its banner, timing and
 * callbacks. Exchanges are written as protobuf text, from constants that can be joined. `Describe`
 * turns steps into short strings for comparison. In the fixture, `Show` opens an exchange and
 * counts its completions, `Shown` names what is on top, and `Press` works the buttons; time passes
 * only when a test runs it.
 */
#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include "economy/brokerage/SimpleBrokerage.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/brokerage/BrokerageTestScreen.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/modals/InventoryFullModal.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/banners/Banner.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/inputs/SelectableList.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace ui {
namespace {

using namespace BrokerageSequenceSteps;
using economy::ExchangeResult, economy::ExchangeResultPtr;

ExchangeResultPtr Exchange(const std::string& ledger) {
    return std::make_shared<const ExchangeResult>(platform::Parse<ExchangeResult::Message>(ledger));
}

// Each of these constants is one entry of the repeated field `ledger` and ends with a space, so
// they can be joined with `+` into a longer exchange.
constexpr const char* Coins = "ledger {type: 'rss' i_d: 'coins' q: 100 op: OP_GIVE} ";
// A cost has a negative quantity and `OP_TAKE`. It yields a step only if `ShowTakes` is set.
constexpr const char* Paid = "ledger {type: 'rss' i_d: 'gems' q: -5 op: OP_TAKE} ";
constexpr const char* Quest = "ledger {type: 'mission-complete' i_d: 'harbor' q: 1 op: OP_GIVE} ";
constexpr const char* Level = R"(ledger {type: 'plu' q: 1 op: OP_GIVE
    extra {fields {key: 'level' value {number_value: 5}}}} )";
constexpr const char* Feature = "ledger {type: 'ent' i_d: 'feature_pvp' q: 1 op: OP_GIVE} ";
// The line carries its rewards in the list "rew", with the quantity as a string. The builder is
// expected to show the potion twice: among the rewards and as overflow.
constexpr const char* Mail = R"(ledger {type: 'bul' i_d: 'full' q: 1 op: OP_GIVE
    extra {fields {key: 'rew' value {list_value {values {struct_value {
        fields {key: 'id' value {string_value: 'potion'}}
        fields {key: 't' value {string_value: 'itm'}}
        fields {key: 'q' value {string_value: '2'}}}}}}}}} )";

std::string Choice() {
    // The options of a choice travel as JSON inside the ID of the ledger line.
    const std::string list = economy::ToMinifiedJSON(
        economy::BrokerageList({std::make_shared<economy::SimpleBrokerageEntry>("itm", "a", 1),
                                std::make_shared<economy::SimpleBrokerageEntry>("itm", "b", 1)}));
    ExchangeResult::Message result;
    auto& line = *result.add_ledger();
    line.set_type("nofm");
    line.set_i_d(list);
    line.set_q(1);
    line.set_op(zek::services::brokerage::common::OP_GIVE);
    auto& fields = *line.mutable_extra()->mutable_fields();
    fields["picks"].set_number_value(1);
    fields["choiceID"].set_string_value("which");
    // The text format escapes the quotes in the JSON, so the result can be parsed again together
    // with other lines.
    return result.ShortDebugString() + " ";
}

// Gives "level 5" for a level, without entries, and "1 for which a b" for one pick from a and b.
// Other types, even a title, fall through to "rewards".
std::string Describe(const economy::BrokerageStepPtr& step) {
    std::string text;
    if (const auto* level = dynamic_cast<const LevelUpStep*>(step.get())) {
        return "level " + std::to_string(level->Level);
    }
    if (const auto* choice = dynamic_cast<const ChoiceStep*>(step.get())) {
        text = std::to_string(choice->NumPicks) + " for " + choice->ChoiceID;
    } else if (dynamic_cast<const FeatureUnlockStep*>(step.get())) {
        text = "unlocks";
    } else if (dynamic_cast<const InventoryOverflowStep*>(step.get())) {
        text = "overflow";
    } else {
        text = dynamic_cast<const CostsStep*>(step.get()) ? "costs" : "rewards";
    }
    for (const auto& entry : step->BrokerageEntries()) text += " " + entry->ID();
    return text;
}

TEST(BrokerageSequence, HasAStepForEachTypeOfReward) {
    // The first case shows that the order of the steps doesn't follow the ledger: the coins come
    // first there, but after the level and the feature in the sequence. An unreadable choice
    // yields no step instead of an error.
    const struct {
        std::string Ledger;
        bool ShowTakes;
        const char* Steps;
        bool IsPresentable;
    } cases[] = {
        {std::string(Coins) + Choice() + Level + Feature, false,
         "level 5, unlocks feature_pvp, rewards coins, 1 for which a b", true},
        {std::string(Coins) + Mail, false, "rewards coins potion, overflow potion", true},
        {Paid, false, "", false},
        {Paid, true, "costs gems", true},
        {Quest, false, "", false},
        {"ledger {type: 'nofm' i_d: 'unreadable' q: 1 op: OP_GIVE}", false, "", false},
        {"", false, "", false},
    };
    for (const auto& [ledger, showTakes, expected, isPresentable] : cases) {
        const BrokerageSequenceBuilder::Options options{.ShowTakes = showTakes};
        const auto sequence = BrokerageSequenceBuilder::CreateSequence(Exchange(ledger), options);
        std::string steps;
        for (const auto& step : sequence.Get()->Steps()) {
            steps += (steps.empty() ? "" : ", ") + Describe(step);
        }
        EXPECT_EQ(steps, expected);
        // Must agree with the steps above, because the screen relies on this answer to decide
        // whether to open.
        EXPECT_EQ(BrokerageSequenceBuilder::HasPresentableContent(Exchange(ledger), options).Get(),
                  isPresentable)
            << expected;
    }
}

class BrokerageScreenTest : public ScreenTest {
protected:
    void Show(const std::string& ledger, const std::string& title = {},
              BrokerageSequenceBuilder::Filter filter = {}) {
        const auto data = std::make_shared<BrokerageData>(Exchange(ledger));
        data->Title = title;
        data->EntryFilter = std::move(filter);
        // Counts the calls instead of setting a flag, so that a second completion of the same
        // exchange would be noticed.
        data->OnSequenceComplete = [this](const auto&) { ++Completed; };
        BrokerageScreen::ShowIfPresentable(data);
        // Lets the asynchronous check finish and the first step appear.
        Test.RunSeconds(1.5f);
    }
    // Returns the state of the banner on the top overlay, or the ID of an overlay without a
    // banner, such as "InventoryFullModal". The tests expect an empty string when no overlay is
    // open.
    std::string Shown() {
        auto* const top = Screens->TopOfOverlayStackInternal();
        auto* const banner = top ? top->Q<Banner>() : nullptr;
        return banner ? std::string(base::TextOf(banner->CurState()))
                      : Screens->TopOfOverlayStackID();
    }
    /// Presses the banner's last button twice.
    void Press() {
        // The first press may close the overlay, so it is held here while its buttons are in use.
        const toolkit::ElementPtr hold = Screens->TopOfOverlayStackInternal()->shared_from_this();
        const auto& buttons = hold->Q<StandardButtonRow>()->GetButtons();
        ASSERT_FALSE(buttons.empty());
        const auto data = buttons.back()->GetOrCreateData();
        // The second press stands for an impatient player and must have no effect of its own.
        for (int i = 0; i < 2; ++i) data->OnClick(*data);
    }

    int Completed = 0;
};

TEST_F(BrokerageScreenTest, StepsWithoutRewardsContinueAutomatically) {
    Show(std::string(Coins) + Level, "WELL DONE");
    EXPECT_EQ(Shown(), "TITLE");
    // The title gives way without a press, whereas the level below gets one.
    Test.RunSeconds(1.5f);
    EXPECT_EQ(Shown(), "LEVEL_UP");
    Press();
    Test.RunSeconds(6);
    EXPECT_EQ(Shown(), "REWARDS");
    // The rewards are on the screen, but the player hasn't confirmed them yet.
    EXPECT_EQ(Completed, 0);
    Press();
    // The press only starts the closing; the overlay leaves the stack, and the completion is
    // counted, after the time that runs next.
    EXPECT_EQ(Screens->OverlayScreens().size(), 1u);  // until the banner has closed
    Test.RunSeconds(1.5f);
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(Completed, 1);
}

TEST_F(BrokerageScreenTest, AddsUpRewardsOfTheSameKind) {
    Show(std::string(Coins) + Coins);
    const auto cards = Screens->TopOfOverlayStackInternal()->All<BrokerageItemCard>();
    ASSERT_EQ(cards.size(), 1u);
    // Two lines of 100 coins end up on one card with 200.
    EXPECT_EQ(cards[0]->DataSourceOfType()->Quantity(), 200);
}

TEST_F(BrokerageScreenTest, IsNotShownIfThereIsNothingToPresent) {
    // The title doesn't count as content, so the screen stays closed, yet the owner still hears of
    // the completion.
    Show(Quest, "WELL DONE");
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(Completed, 1);
    // Coins would be shown, but this filter rejects standard rewards, which leaves nothing.
    Show(Coins, {},
         [](const auto& line) { return !BrokerageSequenceBuilder::IsStandardReward(line); });
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(Completed, 2);
}

TEST_F(BrokerageScreenTest, ReportsRewardsThatDidNotFitIntoTheInventory) {
    // The second exchange is shown while the notice of the first is still open, so two notices
    // pile up.
    for (int exchange = 0; exchange < 2; ++exchange) {
        Show(Mail);
        EXPECT_EQ(Shown(), "REWARDS");
        Press();
        Test.RunSeconds(1.5f);
    }
    for (int read = 1; read <= 2; ++read) {
        EXPECT_EQ(Shown(), "InventoryFullModal");
        Screens->TopOfOverlayStackInternal()->Q<ModalCloseButton>()->ButtonCallback();
        Test.RunSeconds(1.5f);
        // An exchange counts as completed only when its notice is closed: one after the first, two
        // after the second.
        EXPECT_EQ(Completed, read);
    }
    EXPECT_EQ(Shown(), "");
}

TEST_F(BrokerageScreenTest, DevelopersHaveASimplifiedScreen) {
    const auto data = std::make_shared<BrokerageTestScreenData>();
    data->SimpleBrokerageList->SetBrokerageList(
        std::make_shared<economy::BrokerageList>(std::vector<economy::BrokerageEntryPtr>{
            std::make_shared<economy::SimpleBrokerageEntry>("itm", "icon-chest", 2)}));
    // This is a screen and not an overlay, so the card is looked up in `CurrentScreen`.
    Screens->ShowScreen<BrokerageTestScreen>(data);
    Test.RunSeconds(1);
    EXPECT_EQ(Screens->CurrentScreen()->All<BrokerageItemCard>().size(), 1u);
}

TEST_F(BrokerageScreenTest, AFailedChoiceCanBeRepeated) {
    std::vector<UICommand> sent;
    // Takes the place of the receiver: it keeps the commands, so the test can decide when each one
    // fails or succeeds.
    const auto listening = GameUIManager::OnUIMessage().Subscribe([&](const UICommand& command) {
        if (dynamic_cast<const TrovResolveChoiceMessage*>(command.Message.get())) {
            sent.push_back(command);
        }
    });
    const auto choose = [this] {
        // Index 1 is the second option, "b".
        Screens->TopOfOverlayStackInternal()->All<SelectableItem>()[1]->SetIsSelected(true);
        Press();
    };
    Show(Choice());
    EXPECT_EQ(Shown(), "CHOOSE_REWARDS");
    Press();
    EXPECT_EQ(sent.size(), 0u) << "nothing is selected";
    choose();
    // `choose` presses twice, but only one message may go out while the answer is pending.
    ASSERT_EQ(sent.size(), 1u);
    // After the failure the choice must accept a selection and a press again; otherwise the second
    // `choose` would send nothing.
    sent[0].OnError(*sent[0].Message, nullptr);
    Test.RunSeconds(1.5f);
    choose();
    ASSERT_EQ(sent.size(), 2u);
    // The cast is valid because the listener stores only messages of this type.
    const auto& message = static_cast<const TrovResolveChoiceMessage&>(*sent[1].Message);
    EXPECT_EQ(message.ChoiceID, "which");
    // The message names the selected options by index, not by their IDs.
    EXPECT_EQ(message.Selected, std::vector{1});
    // Reports success, which ends the only step and so completes the exchange.
    message.Callback();
    Test.RunSeconds(1.5f);
    EXPECT_EQ(Completed, 1);
}

}  // namespace
}  // namespace ui
