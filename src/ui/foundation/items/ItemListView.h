#pragma once

#include "ui/foundation/items/ItemView.h"

namespace toolkit {
class ListView;
class ScrollView;
}  // namespace toolkit

namespace ui {

/// A vertical list for many items. Only the visible ones exist as elements.
class ItemListView final : public ItemViewWithScrollbar {
public:
    ItemListView();

protected:
    void Dispose() override;
    void RebuildItems() override;
    void OnFixedItemDimensionsChanged() override { RebuildItems(); }
    void OnItemsSourceChanged(const toolkit::ItemsPtr& previous) override;

private:
    void Refresh();
    toolkit::ElementPtr MakeRow();
    void BindRow(toolkit::Element& row, int index);
    void UnbindRow(toolkit::Element& row, int index);

    std::shared_ptr<toolkit::ListView> _list;
};

enum class ItemSelectionMode { Single, Multiple };
ENUM_NAMES(ItemSelectionMode, Single, Multiple)

/// A horizontal list. In `Multiple` mode a click selects or deselects an item. The selection is in
/// the order in which the items were selected.
class ItemHorizontalListView final : public ItemViewWithScrollbar {
public:
    ItemHorizontalListView();

    /// Only stored, without any effect.
    bool LeftToRight = true;
    ItemSelectionMode SelectionMode() const { return _mode; }
    void SetSelectionMode(ItemSelectionMode mode);

    /// -1 clears the selection.
    void SetSelection(int index) override;
    /// Ignores duplicate and invalid indices.
    void SetSelection(const std::vector<int>& indices);
    void ToggleSelection(int index);
    void ClearSelection();
    /// Emits all selected indices after each change.
    base::Observable<std::vector<int>> SelectionChanged() const { return _selectionChanged; }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void RebuildItems() override;
    void OnFixedItemDimensionsChanged() override;
    void OnItemsSourceChanged(const toolkit::ItemsPtr& previous) override;
    void OnIncludeScrollBarChanged() override;

private:
    void Change(std::vector<int> indices);

    ItemSelectionMode _mode = ItemSelectionMode::Single;
    std::shared_ptr<toolkit::ScrollView> _scroll;
    toolkit::ElementPtr _container = std::make_shared<toolkit::Element>();
    base::Subject<std::vector<int>> _selectionChanged;
};

/// Shows one element per item in a column or a row, optionally in reverse order. A style sheet can
/// make the items wrap.
class ItemFlexView final : public ItemView {
public:
    ItemFlexView();

    const std::string& FlexDirection() const { return _direction; }
    /// "column", "column-reverse", "row" or "row-reverse". Any other value means "column".
    void SetFlexDirection(const std::string& direction);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Dispose() override;
    void RebuildItems() override;
    void OnFixedItemDimensionsChanged() override;
    void OnItemsSourceChanged(const toolkit::ItemsPtr& previous) override;

private:
    std::string _direction = "column";
    toolkit::ElementPtr _container = std::make_shared<toolkit::Element>();
};

}  // namespace ui
