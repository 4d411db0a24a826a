#pragma once

#include "ui/foundation/items/ItemView.h"

namespace toolkit {
class ListView;
}

namespace ui {

/// The cells of one row of a grid.
class ItemGridRow final : public VisualElementWithSubscriptions {
public:
    /// A cell without an item stays empty.
    void SetItems(const toolkit::ItemsPtr& items, int startIndex);
    void ClearItems();
    int ItemStartIndex() const { return _startIndex; }

protected:
    void Dispose() override;

private:
    friend class ItemGridView;

    int _startIndex = 0;
    std::vector<toolkit::ElementPtr> _containers;  // the instances of the template
    std::vector<toolkit::ElementPtr> _targets;     // their roots
    ItemDataNameChangeListenerCollection _names;
};

/// As many cells of one size side by side as there is room for. Only the rows in view exist as
/// elements. It doesn't tell of new items. A click is published and leaves `SelectedIndex` alone;
/// `SetSelection` only stores it.
class ItemGridView final : public ItemViewWithScrollbar {
public:
    ItemGridView();

    /// How the cells stand in a row, and the rows in the view: "start", "center", "end", "between",
    /// "around" or "evenly".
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
