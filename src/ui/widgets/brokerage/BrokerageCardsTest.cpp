/*
 * Tests the way from entries to cards and from cards to the widgets that show them. The first
 * tests use the card manager alone and compare the data of the cards. The tests with
 * BrokerageCardElements show widgets, change their data and check classes and texts. The last one
 * fills a document with cards and buttons in various states and compares it as a picture. Entry,
 * Convert and Price build the data for them.
 */
#include "economy/brokerage/SimpleBrokerage.h"
#include "platform/assets/StandardPresentables.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"
#include "ui/widgets/brokerage/BrokerageItemCard.h"
#include "ui/widgets/brokerage/BrokerageLists.h"
#include "ui/widgets/brokerage/BrokeragePresentations.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "zek/assets/brokerage/common/presentables/presentables.pb.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {
namespace {

using economy::PresentationEntries, economy::PresentationEntryPtr;
using economy::SimpleBrokerageEntry, economy::StandardPresentationEntry;
using namespace zek::assets::brokerage::common::presentables;

// The icon also serves as the ID, so tests can recognize a card by its EntryId. A rarity of 0 adds
// no rarity to the entry.
PresentationEntryPtr Entry(const std::string& type, const std::string& icon, double quantity,
                           int rarity = 0) {
    const auto entry = std::make_shared<StandardPresentationEntry>(
        std::make_shared<SimpleBrokerageEntry>(type, icon, quantity), icon, quantity);
    if (rarity != 0) {
        zek::assets::presentables::common::presentables::RarityPresentable rare;
        rare.set_rarity(rarity);
        entry->AddPresentables(rare);
    }
    return entry;
}

BrokerageItemCards Convert(PresentationEntries entries) {
    // Get returns the finished cards, so that tests can use them without being coroutines.
    return BrokerageCardDataManager::Get().ConvertToPresentationAsync(std::move(entries)).Get();
}

TEST(BrokerageCards, UseTheProviderOfEachTypeOrAnItemCard) {
    // Covers the three ways a provider can respond: a card for aska, null for unknown names and an
    // exception for broken.
    struct Heroes : IBrokerageCardDataProvider {
        base::Task<BrokerageItemCardDataPtr> TryGetBrokerageCardData(
            PresentationEntryPtr entry) override {
            if (entry->Icon == "broken") throw base::NotFoundError("no such hero");
            if (entry->Icon != "aska") co_return nullptr;
            const auto card = std::make_shared<BrokerageItemCardData>();
            card->SetTemplateKey("Hero");
            co_return card;
        }
    };
    const auto heroes = std::make_shared<Heroes>();
    auto& cards = BrokerageCardDataManager::Get();
    cards.RegisterBrokerageTemplateProvider("chr", heroes);
    // No provider is registered for this type, so the claimed state has to reach a standard card.
    const PresentationEntryPtr claimed = Entry("itm", "chest", 2);
    claimed->AddPresentables(BrokerageClaimedPresentable());
    std::string made;
    // The objective comes first in the input and must be missing from the result.
    for (const auto& card :
         Convert({Entry("obj", "wins", 1), Entry("chr", "aska", 1), Entry("chr", "nobody", 1),
                  Entry("chr", "broken", 1), claimed})) {
        // The hero's card shows x0, because the provider sets no quantity and the manager doesn't
        // add one. The source does come from the manager, which is why EntryId is aska.
        made += card->TemplateKey() + " " + card->EntryId() + " x" + card->QuantityLabel() +
                (card->IsItemSelected() ? " claimed\n" : "\n");
    }
    // The manager is shared by the whole process, so a provider left behind would affect other
    // tests.
    cards.UnregisterBrokerageTemplateProvider(heroes);
    EXPECT_EQ(made,
              "Hero aska x0\n"
              "StandardBrokeragePresentation nobody x1\n"
              "StandardBrokeragePresentation broken x1\n"
              "StandardBrokeragePresentation chest x2 claimed\n");
}

TEST(BrokerageCards, IdenticalCardsAreMerged) {
    // The equal cards are not adjacent, so merging has to search the whole result: 2 + 3 gives 5
    // in the first card.
    const auto merged = BrokerageCardDataManager::MergeEquivalentCards(
        Convert({Entry("itm", "a", 2), Entry("itm", "b", 1), Entry("itm", "a", 3)}));
    ASSERT_EQ(merged.size(), 2u);
    EXPECT_EQ(merged[0]->Quantity(), 5);
}

TEST(BrokerageCards, OmitCostsOfZero) {
    // The gem comes before the gold but costs nothing. It must be dropped before the resource is
    // chosen, or it would take the place of the gold.
    const BrokerageCostData cost(
        Convert({Entry("itm", "shard", 3), Entry("rss", "gem", 0), Entry("rss", "gold", 100)}));
    ASSERT_TRUE(cost.ResourceCostItemData());
    EXPECT_EQ(cost.ResourceCostItemData()->EntryId(), "gold");
    ASSERT_EQ(cost.BrokerageCostItems().size(), 1u);
    EXPECT_EQ(cost.BrokerageCostItems()[0]->EntryId(), "shard");
}

class BrokerageCardElements : public WidgetTest {};

TEST_F(BrokerageCardElements, FollowTheirData) {
    auto& card = Show<BrokerageItemCard>("BrokerageItemCard");
    // A quantity of 0 hides the number, and the rarity of 5 leads to the class card--t5 on the
    // frame.
    const auto data = Convert({Entry("itm", "icon-chest", 0, 5)})[0];
    card.SetDataSource(data);
    Test.Application.Run(1);
    EXPECT_TRUE(card.HasClass("brokerage-item-card--no-quantity"));
    EXPECT_TRUE(card.Q<BrokerageItemCardFrame>()->HasClass("card--t5"));
    EXPECT_EQ(card.Q<TrovImage>({}, "brokerage-presentation__icon")->ImageKey(), "icon-chest");
    // No run follows these setters, so the class and the text must change as soon as the data
    // does. 1200 is less than the required 1500, so the requirement isn't met.
    data->SetQuantity(1200);
    data->SetRequiredQuantity(1500);
    EXPECT_FALSE(card.HasClass("brokerage-item-card--requirement-met"));
    EXPECT_EQ(card.Q<toolkit::Label>("brokerage-item-card__quantity")->Text(), "1,200");
    LeaveAndComeBack();
    // A second presentation here would mean that the content was built again without removing the
    // first.
    EXPECT_EQ(card.All<StandardBrokeragePresentation>().size(), 1u);
    // Without data, the card must also remove the presentation it made for the old data.
    card.SetDataSource(nullptr);
    Test.Application.Run(1);
    EXPECT_FALSE(card.Q<StandardBrokeragePresentation>());
}

TEST_F(BrokerageCardElements, AListShowsOnlyItsLatestRewards) {
    auto& list = Show<BrokerageList>("BrokerageList");
    const auto data = std::make_shared<BrokerageListData>();
    list.SetDataSource(data);
    // The second list is set before the application runs again, so a conversion of the first may
    // still be under way. Its card must not appear beside or instead of the chest.
    for (const char* const id : {"icon-ticket", "icon-chest"}) {
        data->SetBrokerageList(
            std::make_shared<economy::BrokerageList>(std::vector<economy::BrokerageEntryPtr>{
                std::make_shared<SimpleBrokerageEntry>("itm", id, 2)}));
    }
    Test.RunSeconds(0.1f);
    const auto icons = list.All<TrovImage>({}, "brokerage-presentation__icon");
    ASSERT_EQ(icons.size(), 1u);
    EXPECT_EQ(icons[0]->ImageKey(), "icon-chest");
}

// Builds a button's data with the owned amount as quantity and the price as required quantity, as
// a requirement card has them. Price(40, 100) is a price the player can't pay.
std::shared_ptr<StandardResourceCostButtonData> Price(int32_t owned, int32_t required) {
    const auto price = Convert({Entry("rss", "icon-currencies-soft", owned)}).front();
    price->SetRequiredQuantity(required);
    const auto data = std::make_shared<StandardResourceCostButtonData>();
    data->SetLabelText("Upgrade");
    data->SetSize(StandardButtonSize::Medium);
    data->SetRequirementCardData(price);
    return data;
}

TEST_F(BrokerageCardElements, AButtonsPriceShowsWhetherThePlayerCanPay) {
    auto& button = Show<StandardResourceCostButton>("StandardResourceCostButton");
    const auto data = Price(40, 100);
    data->SetResourceDisplayStyle(BrokerageResourceDisplayStyle::XofY);
    button.SetDataSource(data);
    Test.Application.Run(1);
    auto& price = *button.Q<BrokerageResourceDisplay>();
    // Joins the labels, so the test doesn't depend on how the price is divided among them.
    const auto text = [&] {
        std::string all;
        for (auto* const label : price.All<toolkit::Label>()) all += label->Text();
        return all;
    };
    EXPECT_EQ(text(), "40/100");
    EXPECT_TRUE(price.HasClass("resource-display-style--x-of-y"));
    EXPECT_FALSE(price.HasClass("brokerage-resource-display--requirement-met"));
    // Changes the card that is already shown, not the button's data. The display has to follow the
    // card itself: 1200 covers the price of 100.
    data->RequirementCardData()->SetQuantity(1200);
    EXPECT_EQ(text(), "1,200/100");
    EXPECT_TRUE(price.HasClass("brokerage-resource-display--requirement-met"));
    data->SetIsEnabled(false);
    EXPECT_TRUE(button.HasClass("resource-cost-button--disabled"));
}

// Fills the document for the picture test. It needs elements named rewards and states, and at
// least two cost buttons, because prices is indexed without a check.
void Fill(toolkit::Element& widgets) {
    const auto list = std::make_shared<BrokerageListData>();
    list->SetCards(Convert(
        {Entry("rss", "icon-currencies-soft", 1200), Entry("rss", "icon-currencies-hard", 45, 3),
         Entry("itm", "icon-chest", 1, 5), Entry("itm", "icon-rewards-bottle-3", 12, 3)}));
    widgets.Q("rewards")->Q<BrokerageList>()->SetDataSource(list);
    // Each card comes from its own instance of the document and is added before it gets its data.
    const auto add = [&](const char* into, const BrokerageItemCardDataPtr& data) {
        const auto card = UserInterface::Current().Documents().Instantiate("BrokerageItemCard");
        widgets.Q(into)->Add(card);
        card->Q<BrokerageItemCard>()->SetDataSource(data);
        return card;
    };
    // The first three get one state each. The fourth stays unchanged and shows a card with a
    // quantity of 0.
    const auto states = Convert({Entry("itm", "icon-energy", 3), Entry("itm", "icon-ticket", 3, 4),
                                 Entry("itm", "icon-gift", 1, 5), Entry("itm", "icon-dust", 0)});
    states[0]->SetIsItemSelected(true);
    states[1]->SetHighlight(true);
    states[2]->SetOverflow(true);
    for (const auto& data : states) add("states", data);
    const auto prices = widgets.All<StandardResourceCostButton>();
    // The first button shows a price the player can pay, 1200 of 900, and the second one that is
    // too high, 40 of 100.
    prices[0]->SetDataSource(Price(1200, 900));
    const auto tooDear = Price(40, 100);
    tooDear->SetResourceDisplayStyle(BrokerageResourceDisplayStyle::XofY);
    tooDear->SetStyle(StandardButtonStyle::Tertiary);
    prices[1]->SetDataSource(tooDear);
}

TEST(BrokerageCardPictures, RewardsInEveryState) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/brokerage", "ItemCards", Fill));
}

}  // namespace
}  // namespace ui
