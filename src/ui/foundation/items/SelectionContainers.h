#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/items/ItemListView.h"

namespace ui {

/// Chooses the item that is selected once the items are there.
using DefaultSelection = std::function<int(const std::vector<ItemDataPtr>& items)>;
namespace ItemListViewSingleSelectionUtils {
inline DefaultSelection SelectNthItem(int n) {
    return [n](const auto&) { return n; };
}
inline DefaultSelection SelectFirstItem() { return SelectNthItem(0); }
}  // namespace ItemListViewSingleSelectionUtils

/// What screens put around an item view of theirs to be told of the item that the player chooses.
/// Each has a class of its own, which names the view.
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

/// The view-model of a choice of several items. Derived ones publish "Items", "SelectedIndices" and
/// "MaxSelections" when they change them.
class MultiSelectDataContract : public VisualElementData {
public:
    virtual toolkit::ItemsPtr Items() const = 0;

    const std::vector<int>& SelectedIndices() const { return _selectedIndices; }
    void SetSelectedIndices(std::vector<int> indices) {
        _selectedIndices = std::move(indices);
        OnSelectedIndicesChanged(_selectedIndices);
    }
    /// 0 allows none, a negative number any.
    int MaxSelections = 1;

protected:
    virtual void OnSelectedIndicesChanged(const std::vector<int>& indices) {}

private:
    std::vector<int> _selectedIndices;
};

/// Keeps a horizontal list and the view-model of a choice in step, and holds the player to the
/// number of items that may be chosen.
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
    std::vector<int> _previous;  // the selection that was accepted last
    bool _isSyncing = false;
    Selected _selected;
    DefaultSelections _defaultSelection;
};

}  // namespace ui
