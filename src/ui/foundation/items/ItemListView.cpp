/*
 * Shows items as instances of one template in three ways: a virtualizing vertical list, a
 * horizontally scrolling list and a flex container. The vertical list binds its rows to items on
 * demand, with the index kept in the row. The other two create an element for each item and start
 * over whenever the template or the items source is set. Clicks lead to the selection in all
 * three, but only the horizontal list can hold several selected items, and its changes all pass
 * through `Change`.
 */
#include "ui/foundation/items/ItemListView.h"

#include <algorithm>

#include "toolkit/controls/ListView.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"

using toolkit::Length;

namespace ui {

namespace {

// The index follows, as in "item-list-view__item-3". The vertical and the horizontal list share
// it.
constexpr const char* IndexClass = "item-list-view__item-";

void Fill(toolkit::Element& element) {
    element.SetPicking(toolkit::Picking::Ignore);
    element.InlineStyle().SetWidth(Length::Percent(100));
    element.InlineStyle().SetHeight(Length::Percent(100));
}

}  // namespace

// `ItemListView`

ItemListView::ItemListView()
    : ItemViewWithScrollbar(0, 100), _list(std::make_shared<toolkit::ListView>()) {
    _list->SetSelectionType(toolkit::SelectionType::None);
    _list->MakeItem = [this] { return MakeRow(); };
    // Undoes what `MakeItem` and `ShowItem` have recorded. The base class's list would otherwise
    // keep the root alive, and the name listener is stored under the row's address.
    _list->DestroyItem = [this](toolkit::Element& row) {
        ForgetTarget(*VisualElementFromTemplate(&row));
        ItemNames.RemoveForVisualElement(row);
    };
    _list->BindItem = [this](toolkit::Element& row, int index) { BindRow(row, index); };
    _list->UnbindItem = [this](toolkit::Element& row, int index) { UnbindRow(row, index); };
    Fill(*_list);
    AddPart(_list);
}

// Without a template the list still gets an element, a plain one that `BindRow` leaves empty.
toolkit::ElementPtr ItemListView::MakeRow() {
    if (!ItemTemplate()) return std::make_shared<toolkit::Element>();
    // `BindRow` stores the current index in the row's user data.
    const auto at = std::make_shared<std::weak_ptr<toolkit::Element>>();
    // The callback needs the row, which exists only once `MakeItem` has returned, so it looks into
    // a holder that is filled afterwards. The weak pointer keeps the row from owning itself
    // through its callback.
    const toolkit::ElementPtr row = MakeItem([this, at] {
        const auto clicked = at->lock();
        // The cast of a pointer gives null if no index has been stored yet, and the selection is
        // then -1.
        const int* index = clicked ? std::any_cast<int>(&clicked->UserData()) : nullptr;
        SetSelection(index ? *index : -1);
    });
    *at = row;
    return row;
}

// A row is reused for different items. `ShowItem` adds the class of the current index and
// `UnbindRow` removes it, so a row that goes from item 2 to item 9 doesn't keep the class of item
// 2.
void ItemListView::BindRow(toolkit::Element& row, int index) {
    row.UserData() = index;
    if (!ItemTemplate()) return;
    ShowItem(row, index, IndexClass);
    // The list has set the row's height to that of a whole row, including the gaps.
    ApplySize(row);
    ApplyGaps(row);
}

// Takes the same index that the row was bound with. The data source stays until the next binding
// replaces it.
void ItemListView::UnbindRow(toolkit::Element& row, int index) {
    VisualElementFromTemplate(&row)->RemoveClass(IndexClass + std::to_string(index));
}

// The list gets a source made from the count alone. `BindRow` fetches the actual items by their
// index.
void ItemListView::Refresh() { _list->SetItemsSource(toolkit::MakeItems(ItemCount())); }

// The list's row height includes the gaps: a height of 40 with gaps of 4 above and 6 below gives
// 50. `BindRow` then sets the element back to 40 and has the gaps as margins.
void ItemListView::RebuildItems() {
    if (!IsInitialized() || !ItemTemplate()) return;
    Refresh();
    _list->SetItemHeight(FixedItemHeight() + ResolvedRowGapTop() + ResolvedRowGapBottom());
    _list->Rebuild();
}

void ItemListView::OnItemsSourceChanged(const toolkit::ItemsPtr& previous) {
    Refresh();
    ItemViewWithScrollbar::OnItemsSourceChanged(previous);
}

void ItemListView::Dispose() {
    ItemNames.Clear();
    ItemViewWithScrollbar::Dispose();
}

// `ItemHorizontalListView`

ItemHorizontalListView::ItemHorizontalListView()
    : ItemViewWithScrollbar(100, 0), _scroll(std::make_shared<toolkit::ScrollView>()) {
    _scroll->SetMode(toolkit::ScrollMode::Horizontal);
    _scroll->SetVerticalScrollerVisibility(toolkit::ScrollerVisibility::Hidden);
    Fill(*_scroll);
    _container->AddClass("item-horizontal-list-view__items-container");
    _container->InlineStyle().SetFlexDirection(toolkit::FlexDirection::Row);
    _scroll->Add(_container);
    AddPart(_scroll);
}

// The base class switches the vertical scroller, which stays hidden here.
void ItemHorizontalListView::OnIncludeScrollBarChanged() {
    _scroll->SetHorizontalScrollerVisibility(IncludeScrollBar()
                                                 ? toolkit::ScrollerVisibility::Auto
                                                 : toolkit::ScrollerVisibility::Hidden);
}

// The old elements go before the template is checked, so the view is empty if there is no
// template.
void ItemHorizontalListView::RebuildItems() {
    _container->Clear();
    ForgetTargets();
    ItemNames.Clear();
    if (!ItemTemplate()) return;
    for (int i = 0; i < ItemCount(); ++i) {
        // The index can be captured, unlike in `ItemListView`, because each new items source
        // creates the elements again.
        const toolkit::ElementPtr item = MakeItem([this, i] {
            if (_mode == ItemSelectionMode::Single) return SetSelection(i);
            PlayAudioEvent(AudioEvents::Click);
            ToggleSelection(i);
        });
        _container->Add(item);
        ShowItem(*item, i, IndexClass);
    }
}

// Sizes can be changed on the existing elements. Gaps are applied when an element is made and need
// `RebuildItems`.
void ItemHorizontalListView::OnFixedItemDimensionsChanged() {
    for (const auto& item : _container->Children()) ApplySize(*item);
}

void ItemHorizontalListView::OnItemsSourceChanged(const toolkit::ItemsPtr& previous) {
    RebuildItems();
    ItemViewWithScrollbar::OnItemsSourceChanged(previous);
}

// Of several selected items, `Single` mode keeps the one that `SelectedIndex` gives. This goes
// through `SetSelection`, so observers are told.
void ItemHorizontalListView::SetSelectionMode(ItemSelectionMode mode) {
    _mode = mode;
    if (mode == ItemSelectionMode::Single && SelectedIndices().size() > 1) {
        SetSelection(SelectedIndex());
    }
}

void ItemHorizontalListView::SetSelection(int index) {
    if (index < 0 || index >= ItemCount()) {
        ClearSelection();
    } else {
        SetSelection(std::vector{index});
    }
}

// With 5 items, {3, 9, 3, 1} becomes {3, 1}, or just {3} in `Single` mode. Nothing is emitted if
// the result equals the current selection, where the order counts too.
void ItemHorizontalListView::SetSelection(const std::vector<int>& indices) {
    std::vector<int> kept = NormalizeIndices(indices, ItemCount());
    if (_mode == ItemSelectionMode::Single && kept.size() > 1) kept.resize(1);
    if (kept != SelectedIndices()) Change(std::move(kept));
}

// A newly selected index goes to the end, which keeps the order of selection: toggling 4 turns {2,
// 0} into {2, 0, 4}, and toggling 2 then leaves {0, 4}. In `Single` mode a second click doesn't
// deselect.
void ItemHorizontalListView::ToggleSelection(int index) {
    if (index < 0 || index >= ItemCount()) return;
    if (_mode == ItemSelectionMode::Single) return SetSelection(index);
    std::vector<int> indices = SelectedIndices();
    if (std::erase(indices, index) == 0) indices.push_back(index);
    SetSelection(indices);
}

// Observers of `SelectedItem` get -1 and no item, but only if something was selected.
void ItemHorizontalListView::ClearSelection() {
    if (!SelectedIndices().empty()) Change({});
}

// The indices are stored before anything is emitted, so observers that ask for the selection get
// the new one. `SelectedItem` emits before `SelectionChanged`.
void ItemHorizontalListView::Change(std::vector<int> indices) {
    SetSelectedIndices(indices);
    indices = NormalizeIndices(indices, ItemCount());
    Select(indices);
    _selectionChanged.OnNext(indices);
}

void ItemHorizontalListView::DeclareAttributes(toolkit::Attributes& attributes) const {
    ItemViewWithScrollbar::DeclareAttributes(attributes);
    attributes.Add<bool>("left-to-right", [](toolkit::Element& e, bool leftToRight) {
        static_cast<ItemHorizontalListView&>(e).LeftToRight = leftToRight;
    });
    attributes.Add("selection-mode", &ItemHorizontalListView::SetSelectionMode);
}

// `ItemFlexView`

ItemFlexView::ItemFlexView() {
    _container->InlineStyle().SetWidth(Length::Percent(100));
    _container->InlineStyle().SetHeight(Length::Percent(100));
    _container->AddClass("item-flex-view__items-container");
    AddPart(_container);
}

// A value that the style doesn't accept lays the items out as a column, but `FlexDirection` still
// returns it as given.
void ItemFlexView::SetFlexDirection(const std::string& direction) {
    _direction = direction;
    if (!_container->SetProperty("flex-direction", direction)) {
        _container->InlineStyle().SetFlexDirection(toolkit::FlexDirection::Column);
    }
}

void ItemFlexView::RebuildItems() {
    _container->Clear();
    ForgetTargets();
    ItemNames.Clear();
    if (!ItemTemplate()) return;
    for (int i = 0; i < ItemCount(); ++i) {
        const toolkit::ElementPtr item = MakeItem([this, i] { SetSelection(i); });
        _container->Add(item);
        // The index class has a prefix of its own, different from that of the container's class.
        // Style sheets have to use it as it is.
        ShowItem(*item, i, "item-column-view__item-");
    }
}

void ItemFlexView::OnFixedItemDimensionsChanged() {
    for (const auto& item : _container->Children()) ApplySize(*item);
}

void ItemFlexView::OnItemsSourceChanged(const toolkit::ItemsPtr& previous) {
    RebuildItems();
    ItemView::OnItemsSourceChanged(previous);
}

// Ends the name listeners before the base class cleans up.
void ItemFlexView::Dispose() {
    ItemNames.Clear();
    ItemView::Dispose();
}

void ItemFlexView::DeclareAttributes(toolkit::Attributes& attributes) const {
    ItemView::DeclareAttributes(attributes);
    attributes.Add("flex-direction", &ItemFlexView::SetFlexDirection);
}

}  // namespace ui
