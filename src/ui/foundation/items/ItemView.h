#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/items/ItemNames.h"

namespace ui {

/// An item selected by the player. `Item` is null if there is no such item.
struct SelectedItem {
    int Index = -1;
    ItemDataPtr Item;
};

/// Returns the indices without duplicates, and without those outside of [0, `count`).
std::vector<int> NormalizeIndices(const std::vector<int>& indices, int count);

/// The base of elements that show a collection of items. Each item is an instance of a layout
/// document with one root element. A click on an item selects it.
///
/// Style sheets can set the sizes, too: "--item-width", "--item-height", "--row-gap" and
/// "--column-gap".
class ItemView : public VisualElementWithSubscriptions {
public:
    /// A size of 0 leaves it to the item.
    explicit ItemView(float fixedItemWidth = 0, float fixedItemHeight = 0);

    /// The key of the items' layout document. Setting it loads the document, which is held while
    /// the view is attached.
    const std::string& ItemTemplateKey() const { return _templateKey; }
    void SetItemTemplateKey(const std::string& key);
    const toolkit::TemplatePtr& ItemTemplate() const { return _template; }
    void SetItemTemplate(const toolkit::TemplatePtr& layout);
    /// Adds a style class to the root element of each item, in place of the previous one.
    void SetItemClassName(const std::string& name);

    float FixedItemWidth() const { return _fixedItemWidth; }
    void SetFixedItemWidth(float width);
    float FixedItemHeight() const { return _fixedItemHeight; }
    void SetFixedItemHeight(float height);
    // The gaps between items. Half of `RowGap` or `ColumnGap` is applied to each side of an item,
    // unless that side has a gap of its own. Negative values are ignored.
    void SetRowGap(float gap) { SetGap(_rowGap, gap); }
    void SetRowGapTop(float gap) { SetGap(_rowGapTop, gap); }
    void SetRowGapBottom(float gap) { SetGap(_rowGapBottom, gap); }
    void SetColumnGap(float gap) { SetGap(_columnGap, gap); }
    void SetColumnGapLeft(float gap) { SetGap(_columnGapLeft, gap); }
    void SetColumnGapRight(float gap) { SetGap(_columnGapRight, gap); }
    float ResolvedRowGapTop() const { return Side(_rowGapTop, _rowGap); }
    float ResolvedRowGapBottom() const { return Side(_rowGapBottom, _rowGap); }
    float ResolvedColumnGapLeft() const { return Side(_columnGapLeft, _columnGap); }
    float ResolvedColumnGapRight() const { return Side(_columnGapRight, _columnGap); }

    /// Whether the view updates the items' `IsItemSelected`.
    bool AutoAdjustItemSelected = true;
    /// Whether each item's root element gets a style class that contains its index.
    void SetIncludeIndexClasses(bool include);

    /// If the list itself has changed, set it again.
    void SetItemsSource(const toolkit::ItemsPtr& items);
    const toolkit::ItemsPtr& ItemsSource() const { return _items; }
    int ItemCount() const { return _items ? _items->Count() : 0; }
    /// Returns null if there is no such item.
    ItemDataPtr ItemAt(int index) const;
    base::Observable<base::Unit> ItemsSourceChanged() const { return _itemsSourceChanged; }

    /// -1 when nothing is selected.
    int SelectedIndex() const { return _selected.empty() ? -1 : _selected.front(); }
    const std::vector<int>& SelectedIndices() const { return _selected; }
    virtual void SetSelection(int index);
    base::Observable<ui::SelectedItem> SelectedItem() const { return _selectedItem; }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnAttach() override;
    void OnDetach() override;
    void PostAwake() override { OnFixedItemDimensionsChanged(); }

    /// Called when the template, a gap or the index classes have changed.
    virtual void RebuildItems() = 0;
    /// Called when the fixed size has changed, and at the first layout.
    virtual void OnFixedItemDimensionsChanged() = 0;
    virtual void OnItemsSourceChanged(const toolkit::ItemsPtr& previous) {
        _itemsSourceChanged.OnNext({});
    }
    virtual void OnItemClassNameChanged(const std::string& previous, const std::string& name);

    /// Creates an instance of the template with the right size and gaps. `clicked` is called when
    /// its root element is clicked.
    toolkit::ElementPtr MakeItem(std::function<void()> clicked);
    /// Makes an instance show the item at `index`.
    void ShowItem(toolkit::Element& container, int index, const char* indexClass);
    void ApplySize(toolkit::Element& container) const;
    void ApplyGaps(toolkit::Element& container) const;
    /// For views that discard instances, or keep track of them themselves.
    void ForgetTargets() { _targets.clear(); }
    void ForgetTarget(const toolkit::Element& root);

    /// Updates the items' `IsItemSelected` and emits `SelectedItem`.
    void Select(const std::vector<int>& indices);
    void SetSelectedIndices(std::vector<int> indices) { _selected = std::move(indices); }
    const std::string& ItemClassName() const { return _itemClassName; }

    ItemDataNameChangeListenerCollection ItemNames;

private:
    void ReadStyle();
    static float Side(float own, float both) { return own == 0 && both > 0 ? both / 2 : own; }
    void SetGap(float& gap, float value);
    void LoadTemplate();
    void ReleaseTemplate();

    std::string _templateKey, _heldTemplateKey;
    toolkit::TemplatePtr _template;
    std::string _itemClassName;
    float _fixedItemWidth, _fixedItemHeight;
    float _rowGap = 0, _rowGapTop = 0, _rowGapBottom = 0;
    float _columnGap = 0, _columnGapLeft = 0, _columnGapRight = 0;
    bool _includeIndexClasses = false;
    toolkit::ItemsPtr _items;
    std::vector<toolkit::ElementPtr> _targets;  // the root elements of the items
    std::vector<int> _selected;
    base::Subject<base::Unit> _itemsSourceChanged;
    base::Subject<ui::SelectedItem> _selectedItem;
};

/// An item view that can scroll.
class ItemViewWithScrollbar : public ItemView {
public:
    using ItemView::ItemView;

    bool IncludeScrollBar() const { return _includeScrollBar; }
    void SetIncludeScrollBar(bool include);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    virtual void OnIncludeScrollBarChanged();

private:
    bool _includeScrollBar = true;
};

}  // namespace ui
