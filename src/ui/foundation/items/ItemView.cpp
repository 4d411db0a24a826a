/*
 * Holds what item views have in common: the template, the items, their size and gaps, and the
 * selection. A template key is loaded asynchronously from a shared cache, and the arriving
 * template triggers `RebuildItems`, in which derived views create their elements. They call
 * `MakeItem` for a new element, which needs a template, and `ShowItem` to fill it with an item,
 * which needs an items source. `_heldTemplateKey` pairs each load with one release across key
 * changes, detaching and attaching.
 */
#include "ui/foundation/items/ItemView.h"

#include <algorithm>

#include "toolkit/controls/Documents.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"

using toolkit::Length;

namespace ui {

// Keeps the first occurrence of each valid index, in the given order: with a count of 5, {4, 1, 4,
// 7, -1} becomes {4, 1}.
std::vector<int> NormalizeIndices(const std::vector<int>& indices, int count) {
    std::vector<int> kept;
    for (const int index : indices) {
        const bool known = std::find(kept.begin(), kept.end(), index) != kept.end();
        if (index >= 0 && index < count && !known) kept.push_back(index);
    }
    return kept;
}

ItemView::ItemView(float fixedItemWidth, float fixedItemHeight)
    : _fixedItemWidth(fixedItemWidth), _fixedItemHeight(fixedItemHeight) {
    On<toolkit::CustomStyleEvent>([this](auto&) { ReadStyle(); }).Keep();
}

// A property that the style doesn't define leaves the current value alone, so a size set by an
// attribute survives.
void ItemView::ReadStyle() {
    constexpr std::pair<const char*, void (ItemView::*)(float)> sizes[] = {
        {"--item-width", &ItemView::SetFixedItemWidth},
        {"--item-height", &ItemView::SetFixedItemHeight},
        {"--row-gap", &ItemView::SetRowGap},
        {"--column-gap", &ItemView::SetColumnGap}};
    for (const auto& [name, set] : sizes) {
        if (const auto size = CustomStyle<float>(name)) (this->*set)(*size);
    }
}

void ItemView::SetItemTemplateKey(const std::string& key) {
    if (key == _templateKey) return;
    _templateKey = key;
    LoadTemplate();
}

// Gives up the previous key first. With an empty key it stops there, and the current template
// stays in use.
void ItemView::LoadTemplate() {
    ReleaseTemplate();
    if (_templateKey.empty()) return;
    // Recorded with the request rather than the answer, so that detaching while the load is
    // pending also releases the key.
    _heldTemplateKey = _templateKey;
    AsyncVisualTreeAssetCacheManager::GetCache().LoadLayoutTemplate(
        _templateKey, WhileAlive(*this, [this](const std::string& key, const auto& layout) {
            // The key may have changed since the request. If A is requested and then B, a late
            // answer for A is ignored.
            if (key == _templateKey) SetItemTemplate(layout);
        }));
}

// Emptying the held key makes a second call do nothing. `_template` isn't touched, so the existing
// elements stay.
void ItemView::ReleaseTemplate() {
    if (_heldTemplateKey.empty()) return;
    AsyncVisualTreeAssetCacheManager::GetCache().ReleaseLayoutTemplate(
        std::exchange(_heldTemplateKey, {}));
}

// Attaching again loads the same key. If the cache returns the same layout, the elements are kept.
void ItemView::SetItemTemplate(const toolkit::TemplatePtr& layout) {
    if (layout == _template) return;
    _template = layout;
    RebuildItems();
}

void ItemView::SetItemClassName(const std::string& name) {
    if (name == _itemClassName) return;
    const std::string previous = std::exchange(_itemClassName, name);
    OnItemClassNameChanged(previous, name);
}

// Reaches the roots that `MakeItem` has recorded. A view that keeps its roots elsewhere has to
// override this.
void ItemView::OnItemClassNameChanged(const std::string& previous, const std::string& name) {
    for (const toolkit::ElementPtr& root : _targets) {
        root->RemoveClass(previous);
        root->AddClass(name);
    }
}

void ItemView::SetFixedItemWidth(float width) {
    if (std::exchange(_fixedItemWidth, width) != width) OnFixedItemDimensionsChanged();
}

void ItemView::SetFixedItemHeight(float height) {
    if (std::exchange(_fixedItemHeight, height) != height) OnFixedItemDimensionsChanged();
}

// Negative values are ignored. `MakeItem` applies the gaps, so a new one needs new elements.
void ItemView::SetGap(float& gap, float value) {
    if (value < 0 || value == gap) return;
    gap = value;
    RebuildItems();
}

void ItemView::SetIncludeIndexClasses(bool include) {
    if (std::exchange(_includeIndexClasses, include) != include) RebuildItems();
}

// Tells the view even if the source is the same object as before. That is how a caller shows
// changes made within it; `previous` then equals the current source.
void ItemView::SetItemsSource(const toolkit::ItemsPtr& items) {
    const toolkit::ItemsPtr previous = std::exchange(_items, items);
    OnItemsSourceChanged(previous);
}

// Gives null for an index out of range and also for an item of another type.
ItemDataPtr ItemView::ItemAt(int index) const {
    if (index < 0 || index >= ItemCount()) return nullptr;
    return std::dynamic_pointer_cast<ItemVisualElementData>(_items->At(index));
}

// Emits even if the index is already selected, so views that don't override this report each click
// on the same item.
void ItemView::SetSelection(int index) {
    _selected = {index};
    Select(_selected);
}

// Emits only the first index: {3, 1} gives 3 and its item, and an empty list gives -1 and null.
// The items are marked before that, so observers find them up to date. The stored selection isn't
// changed here.
void ItemView::Select(const std::vector<int>& indices) {
    const ui::SelectedItem selected{indices.empty() ? -1 : indices.front(),
                                    indices.empty() ? nullptr : ItemAt(indices.front())};
    if (AutoAdjustItemSelected) {
        for (int i = 0; i < ItemCount(); ++i) {
            const bool isSelected = std::find(indices.begin(), indices.end(), i) != indices.end();
            if (const ItemDataPtr item = ItemAt(i)) item->SetIsItemSelected(isSelected);
        }
    }
    _selectedItem.OnNext(selected);
}

void ItemView::OnAttach() {
    // A key that was set before attaching is already held and isn't loaded twice. After a detach
    // none is held, so it is loaded again.
    if (!_templateKey.empty() && _heldTemplateKey.empty()) LoadTemplate();
}

void ItemView::OnDetach() { ReleaseTemplate(); }

// Returns the container, to which size and gaps apply, while the click, the class and the entry in
// `_targets` belong to the template's root. The entry owns the root, so the view must call
// `ForgetTarget` or `ForgetTargets` when it drops the element.
toolkit::ElementPtr ItemView::MakeItem(std::function<void()> clicked) {
    const toolkit::ElementPtr container = _template->Instantiate();
    toolkit::Element& root = *VisualElementFromTemplate(container.get());
    root.On<toolkit::ClickEvent>([this, clicked = std::move(clicked)](auto&) {
            // Without an observer of `SelectedItem` a click makes no sound here.
            if (_selectedItem.HasObservers()) PlayAudioEvent(AudioEvents::Click);
            clicked();
        })
        .Keep();
    root.AddClass(_itemClassName);
    _targets.push_back(root.shared_from_this());
    ApplySize(*container);
    ApplyGaps(*container);
    return container;
}

// The root gets the data and the container gets the name. `index` must be valid, as it isn't
// checked before the item is fetched. Index classes add up, so a view that reuses an element has
// to remove the old one.
void ItemView::ShowItem(toolkit::Element& container, int index, const char* indexClass) {
    toolkit::Element& root = *VisualElementFromTemplate(&container);
    root.SetDataSource(_items->At(index));
    ItemNames.AddOrReplace(ItemAt(index), container);
    if (_includeIndexClasses) root.AddClass(indexClass + std::to_string(index));
}

// A size of 0 or less is left unset, for the style sheet or the layout to decide. Otherwise
// minimum and maximum are set too, so that the layout can neither stretch nor shrink the item. The
// vertical list starts with 0 and 100: free in width, exactly 100 high.
void ItemView::ApplySize(toolkit::Element& container) const {
    const auto size = [](float fixed) {
        return fixed > 0 ? std::optional(Length(fixed)) : std::nullopt;
    };
    toolkit::Style& style = container.InlineStyle();
    style.SetWidth(size(_fixedItemWidth));
    style.SetMinWidth(size(_fixedItemWidth));
    style.SetMaxWidth(size(_fixedItemWidth));
    style.SetHeight(size(_fixedItemHeight));
    style.SetMinHeight(size(_fixedItemHeight));
    style.SetMaxHeight(size(_fixedItemHeight));
}

void ItemView::ApplyGaps(toolkit::Element& container) const {
    toolkit::Style& style = container.InlineStyle();
    style.SetMarginTop(Length(ResolvedRowGapTop()));
    style.SetMarginBottom(Length(ResolvedRowGapBottom()));
    style.SetMarginLeft(Length(ResolvedColumnGapLeft()));
    style.SetMarginRight(Length(ResolvedColumnGapRight()));
}

// Compares addresses, and does nothing if the root isn't recorded.
void ItemView::ForgetTarget(const toolkit::Element& root) {
    std::erase_if(_targets, [&](const auto& target) { return target.get() == &root; });
}

void ItemView::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add("item-template-key", &ItemView::SetItemTemplateKey);
    attributes.Add("item-class-name", &ItemView::SetItemClassName);
    attributes.Add("fixed-item-width", &ItemView::SetFixedItemWidth);
    attributes.Add("fixed-item-height", &ItemView::SetFixedItemHeight);
    attributes.Add("row-gap", &ItemView::SetRowGap);
    attributes.Add("row-gap-top", &ItemView::SetRowGapTop);
    attributes.Add("row-gap-bottom", &ItemView::SetRowGapBottom);
    attributes.Add("column-gap", &ItemView::SetColumnGap);
    attributes.Add("column-gap-left", &ItemView::SetColumnGapLeft);
    attributes.Add("column-gap-right", &ItemView::SetColumnGapRight);
    attributes.Add<bool>("auto-adjust-item-selected", [](toolkit::Element& e, bool adjust) {
        static_cast<ItemView&>(e).AutoAdjustItemSelected = adjust;
    });
    attributes.Add("include-index-classes", &ItemView::SetIncludeIndexClasses);
    // Bindings set it whenever any property of the data has changed.
    attributes.Add<toolkit::ItemsPtr>(
        "items-source", [](toolkit::Element& element, const toolkit::ItemsPtr& items) {
            auto& view = static_cast<ItemView&>(element);
            if (items != view.ItemsSource()) view.SetItemsSource(items);
        });
}

void ItemViewWithScrollbar::SetIncludeScrollBar(bool include) {
    if (std::exchange(_includeScrollBar, include) != include) OnIncludeScrollBarChanged();
}

// Looks for the scroll view among the view's parts and does nothing if there is none.
void ItemViewWithScrollbar::OnIncludeScrollBarChanged() {
    if (auto* scroll = Q<toolkit::ScrollView>()) {
        scroll->SetVerticalScrollerVisibility(_includeScrollBar
                                                  ? toolkit::ScrollerVisibility::Auto
                                                  : toolkit::ScrollerVisibility::Hidden);
    }
}

void ItemViewWithScrollbar::DeclareAttributes(toolkit::Attributes& attributes) const {
    ItemView::DeclareAttributes(attributes);
    attributes.Add("include-scroll-bar", &ItemViewWithScrollbar::SetIncludeScrollBar);
}

}  // namespace ui
