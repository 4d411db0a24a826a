#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/items/ItemNames.h"

namespace ui {

/// An item that the player chose; none where there is no such item.
struct SelectedItem {
    int Index = -1;
    ItemDataPtr Item;
};

/// Without repeated ones and those below 0 or from `count` on.
std::vector<int> NormalizeIndices(const std::vector<int>& indices, int count);

/// The base of the elements that show a collection of items, each as an instance of a layout
/// document with one root element. A click on an item selects it.
///
/// Style sheets may give the items' sizes, too: "--item-width" and "--item-height", "--row-gap" and
/// "--column-gap".
class ItemView : public VisualElementWithSubscriptions {
public:
    /// 0 leaves the size to the item.
    explicit ItemView(float fixedItemWidth = 0, float fixedItemHeight = 0);

    /// The document's key. It is loaded at once, and held while the view is attached.
    const std::string& ItemTemplateKey() const { return _templateKey; }
    void SetItemTemplateKey(const std::string& key);
    const toolkit::TemplatePtr& ItemTemplate() const { return _template; }
    void SetItemTemplate(const toolkit::TemplatePtr& layout);
    /// One more class for each item's root.
    void SetItemClassName(const std::string& name);

    float FixedItemWidth() const { return _fixedItemWidth; }
    void SetFixedItemWidth(float width);
    float FixedItemHeight() const { return _fixedItemHeight; }
    void SetFixedItemHeight(float height);
    // Half of a gap lies on each side of an item, unless that side has its own. Negative ones are
    // ignored.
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

    /// Whether the view tells the items that they are selected.
    bool AutoAdjustItemSelected = true;
    /// Whether each item's root gets a class with its index.
    void SetIncludeIndexClasses(bool include);

    /// A list that has changed is set again.
    void SetItemsSource(const toolkit::ItemsPtr& items);
    const toolkit::ItemsPtr& ItemsSource() const { return _items; }
    int ItemCount() const { return _items ? _items->Count() : 0; }
    /// None where there is none.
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

    /// The template, a gap or the index classes changed.
    virtual void RebuildItems() = 0;
    /// Also at the first layout.
    virtual void OnFixedItemDimensionsChanged() = 0;
    virtual void OnItemsSourceChanged(const toolkit::ItemsPtr& previous) {
        _itemsSourceChanged.OnNext({});
    }
    virtual void OnItemClassNameChanged(const std::string& previous, const std::string& name);

    /// An instance of the template, sized and with its gaps. `clicked` runs when its root is
    /// clicked.
    toolkit::ElementPtr MakeItem(std::function<void()> clicked);
    /// Makes the instance show the item.
    void ShowItem(toolkit::Element& container, int index, const char* indexClass);
    void ApplySize(toolkit::Element& container) const;
    void ApplyGaps(toolkit::Element& container) const;
    /// For those who keep several instances.
    void ForgetTargets() { _targets.clear(); }
    void ForgetTarget(const toolkit::Element& root);

    /// Marks the items and tells who follows the selection.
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
    std::vector<toolkit::ElementPtr> _targets;  // the items' roots
    std::vector<int> _selected;
    base::Subject<base::Unit> _itemsSourceChanged;
    base::Subject<ui::SelectedItem> _selectedItem;
};

/// One that can scroll.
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
