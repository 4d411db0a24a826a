#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemListView.h"

namespace ui {

/// Returns the index of the item to select by default, once there are items.
using DefaultSelection = std::function<int(const std::vector<ItemDataPtr>& items)>;
namespace ItemListViewSingleSelectionUtils {
inline DefaultSelection SelectNthItem(int n) {
    return [n](const auto&) { return n; };
}
inline DefaultSelection SelectFirstItem() { return SelectNthItem(0); }
}  // namespace ItemListViewSingleSelectionUtils

/// Wraps an item view and reports the item that the player selects. Each screen derives its own
/// class, which gives the name of the item view.
class ItemViewSingleSelectionContainer
    : public VisualElementWithEditorConfigSwitch<VisualElementData> {
public:
    using Selected = std::function<void(int index, const ItemDataPtr& item)>;

    explicit ItemViewSingleSelectionContainer(std::string viewName, int defaultSelectionDelay = 50)
        : _viewName(std::move(viewName)), _delay(defaultSelectionDelay) {}

    void SetupForScreenInit(const VisualElementDataPtr& data, Selected selected,
                            DefaultSelection defaultSelection = {});

protected:
    void Bind() override;
    ItemView& View() const { return *_view; }

private:
    void SelectDefault();

    const std::string _viewName;
    const int _delay;  // milliseconds
    ItemView* _view = nullptr;
    Selected _selected;
    DefaultSelection _defaultSelection;
};

/// The view-model of a selection of several items. Derived classes must publish "Items",
/// "SelectedIndices" and "MaxSelections" when they change these.
class MultiSelectDataContract : public VisualElementData {
public:
    virtual toolkit::ItemsPtr Items() const = 0;

    const std::vector<int>& SelectedIndices() const { return _selectedIndices; }
    void SetSelectedIndices(std::vector<int> indices) {
        _selectedIndices = std::move(indices);
        OnSelectedIndicesChanged(_selectedIndices);
    }
    /// 0 allows no selection; a negative number means no limit.
    int MaxSelections = 1;

protected:
    virtual void OnSelectedIndicesChanged(const std::vector<int>& indices) {}

private:
    std::vector<int> _selectedIndices;
};

/// Keeps the selections of a horizontal list and a `MultiSelectDataContract` in sync, and enforces
/// the limit `MaxSelections`.
class ItemHorizontalListViewMultiSelectionContainer
    : public VisualElementWithEditorConfigSwitch<MultiSelectDataContract> {
public:
    using Selected = std::function<void(const std::vector<int>& indices)>;
    using DefaultSelections = std::function<std::vector<int>(const std::vector<ItemDataPtr>&)>;

    explicit ItemHorizontalListViewMultiSelectionContainer(std::string listViewName,
                                                           int defaultSelectionDelay = 50)
        : _listViewName(std::move(listViewName)), _delay(defaultSelectionDelay) {}

    void SetupForScreenInit(const std::shared_ptr<MultiSelectDataContract>& data, Selected selected,
                            DefaultSelections defaultSelection = {});

protected:
    void Bind() override;
    bool OnDataSourceChanged(MultiSelectDataContract* data) override;

private:
    void SyncList(MultiSelectDataContract* data, bool rebuildItems);
    void SyncSelection(const MultiSelectDataContract& data);
    void ListSelectionChanged(const std::vector<int>& indices);
    std::vector<int> Cap(const std::vector<int>& indices, int most) const;

    const std::string _listViewName;
    const int _delay;  // milliseconds
    ItemHorizontalListView* _list = nullptr;
    std::vector<int> _previous;  // the selection accepted last
    bool _isSyncing = false;
    Selected _selected;
    DefaultSelections _defaultSelection;
};

}  // namespace ui
