/*
 * Puts the item views and selection containers into small documents with numbered cards, and
 * checks which elements exist, how they are laid out and what gets selected. Each test starts with
 * `Show`, which puts the markup on a panel and assigns the template; `Cards` then supplies the
 * items. The fixture keeps those cards in `Items`, so that tests can read the selected state
 * written into them.
 */
#include <gtest/gtest.h>

#include "toolkit/controls/Dump.h"
#include "toolkit/controls/ListView.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/items/SelectionContainers.h"

namespace ui {

class CardData : public ItemVisualElementData {
public:
    explicit CardData(int number) : Number_(std::to_string(number)) {
        // An item's element is named after prefix and specifier, so card 5 is found as "card-5".
        SetItemVisualElementNamePrefix("card-");
        SetItemVisualElementNameSpecifier(Number_);
    }
    UI_PROP(std::string, Number)
};

struct Card : VisualElementWithSubscriptionsOf<CardData> {};

struct CardsData : MultiSelectDataContract {
    toolkit::ItemsPtr All;
    toolkit::ItemsPtr Items() const override { return All; }
    // `SetSelectedIndices` alone does not publish the property, so a test calls this afterwards to
    // make the picker copy the selection to its list.
    void Changed() { NotifyAndPublish("SelectedIndices"); }
};

struct CardPicker : ItemHorizontalListViewMultiSelectionContainer {
    // The container finds its list by this name, so the markup must use the same one.
    CardPicker() : ItemHorizontalListViewMultiSelectionContainer("cards") {}
};
struct CardChooser : ItemViewSingleSelectionContainer {
    CardChooser() : ItemViewSingleSelectionContainer("cards") {}
};

namespace {

class ItemViews : public testing::Test {
protected:
    ItemViews() { Test.Interface.Documents().Registry().Add<Card, CardPicker, CardChooser>(); }

    toolkit::ItemsPtr Cards(int count) {
        Items.clear();
        for (int i = 0; i < count; ++i) Items.push_back(std::make_shared<CardData>(i));
        return toolkit::MakeItems(Items);
    }

    /// Shows markup in a box of 360 by 500.
    template <class View>
    View& Show(const std::string& markup) {
        const auto document =
            Test.Interface.Documents()
                .Parse("<ui:Document><ui:Style src=\"base\"/>" + markup + "</ui:Document>", "test")
                ->Instantiate();
        document->InlineStyle().SetWidth(360);
        document->InlineStyle().SetHeight(500);
        // Without this, a smaller panel could shrink the box, and the expected counts of rows and
        // columns depend on its size.
        document->InlineStyle().SetFlexShrink(0);
        Test.Interface.PanelOf({.FixedScale = 1}).Root().Add(document);
        auto& view = *document->Q<View>();
        view.SetItemTemplate(Test.Interface.Documents().Layout("Card"));
        Test.Application.Run(1);
        return view;
    }
    void Click(toolkit::Element& view, int card) {
        view.Q("card-" + std::to_string(card))->Q<Card>()->Send(toolkit::ClickEvent());
    }
    std::string Selected() const {
        std::string text;
        for (const auto& item : Items) text += item->IsItemSelected() ? item->Number() + " " : "";
        return text;
    }

    TestInterface Test{{{"cards.css",
                         ".cards { --item-width: 60px; --item-height: 40px; "
                         "--row-gap: 10; --column-gap: 12 }"},
                        {"Card.xml",
                         "<ui:Document><Card><ui:Label><ui:Bind property=\"text\" path=\"Number\"/>"
                         "</ui:Label></Card></ui:Document>"}}};
    std::vector<std::shared_ptr<CardData>> Items;
};

TEST_F(ItemViews, AListCreatesOnlyVisibleRows) {
    auto& list = Show<ItemListView>(
        "<ItemListView class=\"h-full\" row-gap=\"10\" include-index-classes=\"true\"/>");
    list.SetItemsSource(Cards(1000));
    Test.Application.Run(1);
    // A row takes 100 plus a gap of 10, so parts of up to 6 rows can be visible in a height of
    // 500. Half of the gap lies above the card, which gives the 5 below.
    EXPECT_EQ(list.All<Card>().size(), 6u);
    EXPECT_EQ(list.Q("card-1")->Layout(), toolkit::Rect(0, 5, 360, 100));
    // Row 500 starts at 500 * 110 = 55000, so this offset brings it to the top.
    list.Q<toolkit::ScrollView>()->SetScrollOffset({0, 110 * 500});
    Test.Application.Run(1);
    ASSERT_TRUE(list.Q("card-500"));
    EXPECT_TRUE(list.Q("card-500")->Q<Card>()->HasClass("item-list-view__item-500"));
    Click(list, 501);
    EXPECT_EQ(Selected(), "501 ");
    EXPECT_TRUE(list.Q("card-501")->Q<Card>()->HasClass("item--selected"));
}

TEST_F(ItemViews, AGridFillsItsRows) {
    auto& grid = Show<ItemGridView>("<ItemGridView class=\"h-full\" column-gap=\"20\"/>");
    grid.SetItemsSource(Cards(7));
    Test.Application.Run(1);
    EXPECT_EQ(grid.NumColumns(), 3);
    EXPECT_EQ(grid.NumRows(), 5);
    int shown = 0;
    // The grid may hold more cells than there are items, so only the displayed ones are counted.
    for (Card* card : grid.All<Card>()) {
        shown += card->InlineStyle().Display() == toolkit::Display::Flex;
    }
    EXPECT_EQ(shown, 7);
    const int selected = [&] {
        int index = -1;
        const auto following =
            grid.SelectedItem().Subscribe([&](const SelectedItem& s) { index = s.Index; });
        Click(grid, 5);
        return index;
    }();
    EXPECT_EQ(selected, 5);
    // A click reports the index through `SelectedItem` but leaves `SelectedIndex` alone.
    // `SetSelection` does the reverse: the index becomes 2, while card 5 stays the one marked as
    // selected.
    EXPECT_EQ(grid.SelectedIndex(), -1);
    grid.SetSelection(2);
    EXPECT_EQ(grid.SelectedIndex(), 2);
    EXPECT_EQ(Selected(), "5 ") << "the selection callback must not be called";
}

TEST_F(ItemViews, AGridAsHighAsItsItemsMayGetItsTemplateLate) {
    auto& grid = Show<ItemGridView>("<ItemGridView/>");
    grid.SetItemTemplate(nullptr);
    grid.SetItemsSource(Cards(7));
    Test.Application.Run(1);
    grid.SetItemTemplate(Test.Interface.Documents().Layout("Card"));
    Test.Application.Run(2);
    // Without a height of its own the grid is as high as its content: 7 cards in 3 columns need 3
    // rows of 100.
    EXPECT_EQ(grid.Layout().height, 300);
    EXPECT_TRUE(grid.Q("card-6"));
}

TEST_F(ItemViews, AStyleSheetCanSetTheItemSize) {
    auto& grid =
        Show<ItemGridView>("<ui:Style src=\"cards\"/><ItemGridView class=\"h-full cards\"/>");
    grid.SetItemsSource(Cards(7));
    Test.Application.Run(1);
    // A column takes 60 + 12 = 72, and 360 / 72 = 5. A row takes 40 + 10 = 50, and 500 / 50 = 10,
    // though 7 cards need only two rows.
    EXPECT_EQ(grid.NumColumns(), 5);
    EXPECT_EQ(grid.NumRows(), 10);
    EXPECT_EQ(grid.Q("card-0")->Layout().height, 40);
}

TEST_F(ItemViews, AMultipleSelectionRespectsItsLimit) {
    auto& list = Show<ItemHorizontalListView>(
        "<CardPicker><ItemHorizontalListView name=\"cards\"/></CardPicker>");
    auto& picker = *static_cast<CardPicker*>(list.Parent());
    // The limit, the selection before the click, the item that is clicked, and the selection after
    // it.
    const struct {
        int Most;
        std::vector<int> Before;
        int Click;
        std::vector<int> After;
    } cases[] = {{1, {2}, 4, {4}},
                 {2, {1, 3}, 4, {1, 3}},
                 {2, {1, 3}, 3, {1}},
                 {0, {}, 1, {}},
                 {-1, {0, 1, 2}, 3, {0, 1, 2, 3}}};
    // With a limit of 1, the clicked card replaces the old one. With 2, a third card is refused,
    // but clicking a selected card removes it. 0 refuses everything, and -1 lets the selection
    // grow.
    for (const auto& [most, before, click, after] : cases) {
        const auto data = std::make_shared<CardsData>();
        data->All = Cards(5);
        data->MaxSelections = most;
        std::vector<int> told;
        picker.SetupForScreenInit(data, [&](const auto& indices) { told = indices; });
        Test.Application.Run(1);
        data->SetSelectedIndices(before);
        data->Changed();
        EXPECT_EQ(list.SelectedIndices(), before);
        Click(list, click);
        EXPECT_EQ(told, after);
        EXPECT_EQ(data->SelectedIndices(), after);
        EXPECT_EQ(list.SelectedIndices(), after);
    }
}

TEST_F(ItemViews, AReleasedElementKeepsItsName) {
    auto& list = Show<ItemHorizontalListView>("<ItemHorizontalListView/>");
    list.SetItemsSource(Cards(1));
    Test.Application.Run(1);
    // Keeping the old item and its element allows renaming the item after the view has moved on to
    // other cards. A listener left on the element would turn its name into "card-7".
    const auto item = Items[0];
    const toolkit::ElementPtr old = list.Q("card-0")->shared_from_this();
    list.SetItemsSource(Cards(1));
    item->SetItemVisualElementNameSpecifier("7");
    item->UpdateComputedProperties();
    EXPECT_EQ(old->Name(), "card-0");
}

TEST_F(ItemViews, TheFirstItemIsSelectedOnceItExists) {
    auto& view = Show<ItemFlexView>("<CardChooser><ItemFlexView name=\"cards\"/></CardChooser>");
    std::string told;
    static_cast<CardChooser*>(view.Parent())
        ->SetupForScreenInit(
            nullptr, [&](int index, const ItemDataPtr&) { told += std::to_string(index) + " "; },
            ItemListViewSingleSelectionUtils::SelectFirstItem());
    view.SetItemsSource(Cards(3));
    // The default selection waits for 50 ms, so nothing is reported yet; the 0.1 s below are long
    // enough.
    EXPECT_EQ(told, "");
    Test.RunSeconds(0.1f);
    EXPECT_EQ(told, "0 ");
    Click(view, 2);
    EXPECT_EQ(told, "0 2 ");
    EXPECT_EQ(Selected(), "2 ");

    Click(view, 0);
    // The new card 0 is not marked as selected, so the default selects it although index 0 was
    // selected before. That adds the last "0 ".
    view.SetItemsSource(Cards(2));
    Test.RunSeconds(0.1f);
    EXPECT_EQ(told, "0 2 0 0 ");
    EXPECT_EQ(Selected(), "0 ") << "another item has taken the place of the selected one";
}

}  // namespace
}  // namespace ui
