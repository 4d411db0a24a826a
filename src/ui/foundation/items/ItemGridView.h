#pragma once

#include "ui/foundation/items/ItemView.h"

namespace toolkit {
class ListView;
}

namespace ui {

/// A row of cells in a grid.
class ItemGridRow final : public VisualElementWithSubscriptions {
public:
    /// Shows the items from `startIndex` on. Cells without an item are empty.
    void SetItems(const toolkit::ItemsPtr& items, int startIndex);
    void ClearItems();
    int ItemStartIndex() const { return _startIndex; }

protected:
    void Dispose() override;

private:
    friend class ItemGridView;

    int _startIndex = 0;
    std::vector<toolkit::ElementPtr> _containers;  // the instances of the item template
    std::vector<toolkit::ElementPtr> _targets;     // their root elements
    ItemDataNameChangeListenerCollection _names;
};

/// A grid of cells of one size, with as many columns as fit in its width. Only the visible rows
/// exist as elements. `ItemsSourceChanged` never emits. A click emits `SelectedItem` without
/// changing `SelectedIndex`; `SetSelection` does the opposite.
class ItemGridView final : public ItemViewWithScrollbar {
public:
    ItemGridView();

    /// The alignment of the cells within a row, and of the rows within the view: "start", "center",
    /// "end", "between", "around" or "evenly".
    void SetJustify(const std::string& justify);
    void SetContainerJustify(const std::string& justify);
    void SetLeftToRight(bool leftToRight);
    void SetSelection(int index) override { SetSelectedIndices({index}); }
    int NumColumns() const { return _columns; }
    int NumRows() const { return _rows; }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnAttach() override;
    void OnDetach() override;
    void RebuildItems() override { OnFixedItemDimensionsChanged(); }
    void OnFixedItemDimensionsChanged() override;
    void OnItemsSourceChanged(const toolkit::ItemsPtr& previous) override;
    void OnItemClassNameChanged(const std::string& previous, const std::string& name) override;

private:
    void CheckDimensions(float width, float height, bool force);
    int FilledRows() const;
    void Rebuild();
    std::shared_ptr<ItemGridRow> MakeRow();
    void Clicked(int index);

    std::string _justify = "around", _containerJustify = "start";
    bool _leftToRight = true;
    int _columns = 0, _rows = 0;
    std::vector<std::shared_ptr<ItemGridRow>> _bound;
    std::shared_ptr<toolkit::ListView> _list;
    base::Subscription _sizeChanges, _readiness;
};

}  // namespace ui
