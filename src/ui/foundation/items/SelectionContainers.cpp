/*
 * Connects an item view inside a container with its screen: selections are passed to a callback,
 * and a default selection can follow shortly after items arrive. The container for several items
 * also works with a data contract. Changes of the contract reach the list through `SyncList` and
 * `SyncSelection`; changes in the list go through `ListSelectionChanged`, which applies the limit
 * and writes the result to both sides.
 */
#include "ui/foundation/items/SelectionContainers.h"

#include <algorithm>
#include <set>

#include "base/ScopeGuard.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

namespace {

std::vector<ItemDataPtr> AllItems(const ItemView& view) {
    std::vector<ItemDataPtr> items;
    for (int i = 0; i < view.ItemCount(); ++i) {
        if (const ItemDataPtr item = view.ItemAt(i)) items.push_back(item);
    }
    return items;
}

// Order and duplicates don't count: {1, 3} equals {3, 1}.
bool SameSelection(const std::vector<int>& a, const std::vector<int>& b) {
    return std::set(a.begin(), a.end()) == std::set(b.begin(), b.end());
}

}  // namespace

void ItemViewSingleSelectionContainer::SetupForScreenInit(const VisualElementDataPtr& data,
                                                          Selected selected,
                                                          DefaultSelection defaultSelection) {
    // The callbacks are stored before the data source is set, because the new source may lead to
    // notifications that use them.
    _selected = std::move(selected);
    _defaultSelection = std::move(defaultSelection);
    SetDataSource(data);
}

void ItemViewSingleSelectionContainer::Bind() {
    _view = &MustQ<ItemView>(*this, _viewName);
    AddSubscription(_view->SelectedItem().Subscribe([this](const SelectedItem& selected) {
        if (_selected) _selected(selected.Index, selected.Item);
    }));
    AddSubscription(_view->ItemsSourceChanged().Subscribe([this] {
        if (!_defaultSelection || !_view->ItemsSource()) return;
        Schedule([this](auto) { SelectDefault(); })->StartingIn(_delay);
    }));
}

void ItemViewSingleSelectionContainer::SelectDefault() {
    const std::vector<ItemDataPtr> items = AllItems(*_view);
    const int index = _defaultSelection(items);
    // This also covers an empty list, where index 0 is already too high. A negative index passes
    // and reaches `SetSelection` if something is selected.
    if (index >= static_cast<int>(items.size())) return;
    // The index may now refer to another item than when it was selected.
    const bool isNew =
        _view->AutoAdjustItemSelected && index >= 0 && !items[index]->IsItemSelected();
    if (isNew || index != _view->SelectedIndex()) _view->SetSelection(index);
}

void ItemHorizontalListViewMultiSelectionContainer::SetupForScreenInit(
    const std::shared_ptr<MultiSelectDataContract>& data, Selected selected,
    DefaultSelections defaultSelection) {
    _selected = std::move(selected);
    _defaultSelection = std::move(defaultSelection);
    SetDataSource(data);
}

void ItemHorizontalListViewMultiSelectionContainer::Bind() {
    _list = &MustQ<ItemHorizontalListView>(*this, _listViewName);
    _list->AutoAdjustItemSelected = false;
    _list->SetSelectionMode(ItemSelectionMode::Multiple);
    AddSubscription(_list->SelectionChanged().Subscribe(
        [this](const auto& indices) { ListSelectionChanged(indices); }));
    RegisterPropertyChangeCallback("Items", [this](auto& data) { SyncList(&data, true); });
    for (const char* property : {"SelectedIndices", "MaxSelections"}) {
        RegisterPropertyChangeCallback(property, [this](auto& data) { SyncList(&data, false); });
    }
    AddSubscription(_list->ItemsSourceChanged().Subscribe([this] {
        if (!_defaultSelection || !_list->ItemsSource()) return;
        Schedule([this](auto) {
            // The data source may be gone once the delay is over. A default selection takes the
            // same path as a click, so the limit applies to it and the callback hears of it.
            if (DataSourceOfType()) ListSelectionChanged(_defaultSelection(AllItems(*_list)));
        })->StartingIn(_delay);
    }));
}

bool ItemHorizontalListViewMultiSelectionContainer::OnDataSourceChanged(
    MultiSelectDataContract* data) {
    SyncList(data, true);
    return VisualElementWithEditorConfigSwitch::OnDataSourceChanged(data);
}

void ItemHorizontalListViewMultiSelectionContainer::SyncList(MultiSelectDataContract* data,
                                                             bool rebuildItems) {
    // The data source can change before `Bind` has found the list.
    if (!_list) return;
    if (data) {
        if (rebuildItems) _list->SetItemsSource(data->Items());
        return SyncSelection(*data);
    }
    // Marks the clearing as the container's own doing, so that `ListSelectionChanged` doesn't take
    // it for a choice of the player.
    _isSyncing = true;
    const base::ScopeGuard done([this] { _isSyncing = false; });
    _list->SetItemsSource(nullptr);
    _list->ClearSelection();
}

void ItemHorizontalListViewMultiSelectionContainer::SyncSelection(
    const MultiSelectDataContract& data) {
    const std::vector<int> wanted = NormalizeIndices(data.SelectedIndices(), _list->ItemCount());
    // Stopping here when both sides agree avoids setting the list's selection needlessly.
    if (SameSelection(wanted, _list->SelectedIndices())) return;
    _isSyncing = true;
    const base::ScopeGuard done([this] { _isSyncing = false; });
    _list->SetSelection(wanted);
    _previous = wanted;
}

void ItemHorizontalListViewMultiSelectionContainer::ListSelectionChanged(
    const std::vector<int>& indices) {
    MultiSelectDataContract* data = DataSourceOfType();
    if (_isSyncing || !data) return;
    const toolkit::ItemsPtr items = data->Items();
    // `Cap` needs the old `_previous`, so that is replaced only afterwards. With a limit of 2 and
    // {1, 3} accepted before, {1, 3, 4} becomes {1, 3}; the final `SyncSelection` then takes 4 out
    // of the list again.
    const std::vector<int> accepted =
        Cap(NormalizeIndices(indices, items ? items->Count() : 0), data->MaxSelections);
    data->SetSelectedIndices(accepted);
    if (_selected) _selected(accepted);
    _previous = accepted;
    SyncSelection(*data);
}

std::vector<int> ItemHorizontalListViewMultiSelectionContainer::Cap(const std::vector<int>& indices,
                                                                    int most) const {
    if (most == 0) return {};
    if (most < 0 || static_cast<int>(indices.size()) <= most) return indices;
    // With room for several items it is unclear which one should give way, so the new choice is
    // refused as a whole.
    if (most > 1) return _previous;
    for (const int index : indices) {  // the new item replaces the old one
        if (std::find(_previous.begin(), _previous.end(), index) == _previous.end()) return {index};
    }
    // Reached when all the indices were accepted before, such as {1, 3} after the limit has
    // dropped from 2 to 1.
    return {indices.front()};
}

}  // namespace ui
