/*
 * Runs banners in a test document and checks the texts that a player would see, the messages that
 * are sent and which buttons can be pressed. Read turns the visible labels into one string, so a
 * single comparison finds missing, surplus and misplaced texts. MakeData fills the fields for all
 * the tested kinds at once, which means that a text from a field that a kind shouldn't show is
 * noticed too. Time passes only through Test.RunSeconds, so each check follows a wait that is long
 * enough for its animation.
 */
#include "base/Files.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/banners/Banner.h"
#include "ui/widgets/banners/BannerBodies.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/inputs/SelectableList.h"

namespace ui {
namespace {

using toolkit::Element;

// An element counts as seen if neither it nor an ancestor is removed from the layout, mostly
// transparent or shrunk below half its width. The values are tested one by one and not multiplied:
// an opacity of 0.6 inside another of 0.6 still counts as seen.
bool IsSeen(const Element& element) {
    for (const Element* at = &element; at; at = at->Parent()) {
        if (at->ResolvedStyle().Display == toolkit::Display::None) return false;
        if (at->ResolvedStyle().Opacity < 0.5f || at->TransformScale().x < 0.5f) return false;
    }
    return true;
}

class Banners : public WidgetTest {
protected:
    /// Returns all visible texts in the order of the document.
    std::string Read() {
        std::string text;
        for (const auto* const label : Document->All<toolkit::Label>()) {
            if (IsSeen(*label) && !label->Text().empty()) text += label->Text() + "|";
        }
        return text;
    }
    static BannerData MakeData() {
        BannerData data;
        data.Title = "Title";
        data.SubTitle = "Sub";
        data.Info = "Info";
        data.Buttons = {{StandardButtonStyle::Primary, "GO ON", [] {}}};
        data.Chest = {"icon-chest", Rewards()};
        data.Choices = Rewards();
        data.Heroes = {MakeHero("aska"), MakeHero("torv")};
        data.MaxSelections = 1;
        data.BattleStatsList = {std::make_shared<StatsLineData>("Hits", "41")};
        StatDeltaData stat;
        stat.StatTitle = "Health";
        stat.StatValue = 100;
        stat.StatDelta = 12.f;
        data.UpgradeStatsList = {stat};
        return data;
    }
    static economy::PresentationEntries Rewards() {
        economy::PresentationEntries all;
        for (const int quantity : {5, 7}) {
            all.push_back(std::make_shared<economy::StandardPresentationEntry>(
                nullptr, "icon-currencies-hard", quantity));
            // The indexes are 50 and 70, unlike the positions 0 and 1 or the quantities 5 and 7,
            // so a test can tell which of these a banner reports.
            all.back()->IndexInBrokerageList = 10 * quantity;
        }
        return all;
    }
    // Returns the first button of the document; there has to be one.
    StandardButton& Button() { return *Document->Q<StandardButton>(); }
    bool CanConfirm() { return Button().GetOrCreateData()->IsEnabled(); }
};

TEST_F(Banners, EachTypeReplacesTheContentOfThePreviousOne) {
    auto& banner = Show<Banner>("Banner");
    std::string heard;
    const auto messages = GameUIManager::OnUIMessage<TrovFteEventMessage>().Subscribe(
        [&](const TrovFteEventMessage& message) { heard = message.Context; });
    // The expected texts are in document order. "0/1 Info" stands for no selection out of the one
    // that MakeData allows, followed by the info text.
    const struct {
        BannerState State;
        const char *Name, *Text;
    } cases[] = {{BannerState::GENERIC, "generic", "Sub|Title|GO ON|"},
                 {BannerState::TITLE, "title", "Sub|Title|GO ON|"},
                 {BannerState::CHEST, "chestRewards", "Title|Sub|+1|+5|+7|GO ON|"},
                 {BannerState::REWARDS, "rewards", "Title|Sub|GO ON|"},
                 {BannerState::CHOOSE_REWARDS, "chooseRewards", "Title|Sub|+5|+7|0/1 Info|GO ON|"},
                 {BannerState::CHOOSE_HERO, "chooseHero", "Title|Sub|1|1|0/1 Info|GO ON|"},
                 {BannerState::UNLOCK, "unlock", "Sub|Title|Info|GO ON|"},
                 {BannerState::STATS_BATTLE, "stats", "BATTLE STATS|Hits|41|GO ON|"},
                 {BannerState::STATS_UPGRADE, "statsUpgrade", "Health|100|12|GO ON|"},
                 {BannerState::VICTORY, "victory", "Title|"},
                 {BannerState::DEFEAT, "defeat", "Title|"}};
    // Tutorials can only wait for events that have an entry in this file.
    const std::string texts = base::ReadFile("content/simulation/FrontEnd.json");
    // Each kind is shown after another one, first with and then without animations.
    for (const bool skipAnim : {false, true}) {
        // The second round begins with the generic banner right after the defeat of the first
        // round, so that change is covered as well.
        for (const auto& test : cases) {
            banner.Show(test.State, MakeData(), skipAnim);
            Test.RunSeconds(skipAnim ? 0.5f : 5);
            EXPECT_EQ(Read(), test.Text) << test.Name;
            EXPECT_EQ(heard, test.Name);
            // The closing quote is part of the search: without it, "stats" would also be found in
            // an entry for "statsUpgrade".
            EXPECT_NE(texts.find("/FTEEventMessages/" + heard + "\""), std::string::npos) << heard;
        }
    }
    bool isHidden = false;
    banner.Hide([&] { isHidden = true; });
    Test.RunSeconds(1);
    EXPECT_TRUE(isHidden);
    EXPECT_EQ(Read(), "");
}

TEST_F(Banners, AChoiceCanBeConfirmedOnceItIsComplete) {
    auto& banner = Show<Banner>("Banner");
    std::string chosen;
    BannerData data = MakeData();
    data.OnSelectionChanged = [&](const BannerData::Selected& selected, auto) {
        for (const int index : selected) chosen += std::to_string(index) + " ";
    };
    banner.ShowChooseRewards(data);
    Test.RunSeconds(3);
    EXPECT_FALSE(CanConfirm());
    // A list outside the banner with a limit of zero is complete without a selection. It must not
    // enable the banner's button.
    const auto other = std::make_shared<SelectableList>();
    other->SetMaxSelections(0);
    EXPECT_FALSE(CanConfirm());

    // The second item has the quantity 7, so its index in the brokerage list, 70, is expected and
    // not its position.
    Tap(*Document->All<SelectableItem>()[1]);
    EXPECT_EQ(chosen, "70 ");
    EXPECT_TRUE(CanConfirm());
    EXPECT_NE(Read().find("1/1 Info"), std::string::npos);
    // The next choice starts without a selection.
    banner.ShowChooseHero(data);
    Test.RunSeconds(3);
    EXPECT_NE(Read().find("0/1 Info"), std::string::npos);
    EXPECT_FALSE(CanConfirm());
}

// Two items are all that can be selected, so the choice has to count as complete at two although
// five are allowed. The secondary button can be pressed from the start, because a player may put
// off the choice.
TEST_F(Banners, AChoiceOfMoreThanAllItemsCanBeCompleted) {
    auto& banner = Show<Banner>("Banner");
    BannerData data = MakeData();
    data.Buttons.push_back({StandardButtonStyle::Secondary, "LATER", [] {}});
    data.MaxSelections = 5;  // there are only two
    banner.ShowChooseRewards(data);
    Test.RunSeconds(3);
    // Joins the labels of the enabled buttons, in document order.
    const auto canPress = [&] {
        std::string labels;
        for (auto* const button : Document->All<StandardButton>()) {
            const auto shown = button->GetOrCreateData();
            if (shown->IsEnabled()) labels += shown->LabelText() + " ";
        }
        return labels;
    };
    EXPECT_EQ(canPress(), "LATER ");
    for (auto* const item : Document->All<SelectableItem>()) Tap(*item);
    EXPECT_EQ(canPress(), "GO ON LATER ");
}

TEST_F(Banners, CardsLeaveBeforeTheBandHasClosed) {
    auto& banner = Show<Banner>("Banner");
    banner.ShowChooseRewards(MakeData());
    Test.RunSeconds(3);
    const BannerBody& body = *Document->Q<BannerChooseRewards>();
    EXPECT_EQ(body.ResolvedStyle().Opacity, 1);
    banner.Hide();
    Test.RunSeconds(0.2f);
    // After 0.2 s the cards have to be fully transparent, not just fading.
    EXPECT_EQ(body.ResolvedStyle().Opacity, 0);
}

TEST_F(Banners, ButtonsOfAClosingBannerDoNothing) {
    auto& banner = Show<Banner>("Banner");
    int taps = 0;
    BannerData data = MakeData();
    // The first tap opens the next banner and later ones are merely counted. The callback refers
    // to the data that contains it, so `data` has to live as long as the banner can call it.
    data.Buttons.front().Callback = [&] {
        if (++taps == 1) banner.ShowTitle(data, "Next", "");
    };
    banner.ShowTitle(data, "First", "");
    Test.RunSeconds(3);
    Tap(Button());
    // This tap comes while the first banner is closing and must not reach the callback, so the
    // count stays at 1.
    Tap(Button());
    EXPECT_EQ(taps, 1);
    Test.RunSeconds(3);
    EXPECT_EQ(Read(), "Next|GO ON|");
    Tap(Button());
    EXPECT_EQ(taps, 2);
}

TEST_F(Banners, ABannerDetachedDuringItsAnimationReappearsComplete) {
    auto& banner = Show<Banner>("Banner");
    banner.ShowVictory(MakeData());
    Test.RunSeconds(0.7f);  // while the colored copies are visible
    LeaveAndComeBack();
    Test.RunSeconds(2);
    // The copies carry the same text as the title, so a copy left visible would make this
    // "Title|Title|".
    EXPECT_EQ(Read(), "Title|");
}

}  // namespace
}  // namespace ui
