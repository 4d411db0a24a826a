/*
 * Shows items in a grid by giving a virtualizing list one entry per grid row and filling that row
 * with one template instance per column. A new size leads through `CheckDimensions` to `Rebuild`,
 * after which the list calls back to make, bind and unbind rows. Entry n shows the items from n *
 * `_columns` on, so rows made for one column count don't fit another. `_bound` holds the rows that
 * are bound at the moment, so that new contents or another class name can reach them without a
 * rebuild.
 */
#include "ui/foundation/items/ItemGridView.h"

#include <algorithm>
#include <cmath>

#include "toolkit/controls/Documents.h"
#include "toolkit/controls/ListView.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/Readiness.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

using toolkit::Length;

namespace ui {

namespace {

// The result becomes part of a class name, so an unknown value is replaced by `otherwise` instead
// of being passed on.
std::string KnownJustify(const std::string& justify, const char* otherwise) {
    constexpr std::string_view Known[] = {"start", "center", "end", "between", "around", "evenly"};
    return std::find(std::begin(Known), std::end(Known), justify) != std::end(Known) ? justify
                                                                                     : otherwise;
}

// Gives at least 1, also when `each` is 0 and the quotient is infinite or not a number. The small
// addition makes up for rounding: 299.9999 / 100 counts as 3, not 2.
int HowMany(float room, float each) {
    const float count = room / each;
    return std::isfinite(count) ? std::max(1, static_cast<int>(count + 1e-3f)) : 1;
}

}  // namespace

// Cells past the last item lose their data and become invisible. With 7 items and a row of 3 that
// starts at 6, the first cell shows item 6 and the other two are empty.
void ItemGridRow::SetItems(const toolkit::ItemsPtr& items, int startIndex) {
    _names.Clear();
    _startIndex = startIndex;
    for (size_t i = 0; i < _targets.size(); ++i) {
        const int index = startIndex + static_cast<int>(i);
        const bool isThere = items && index < items->Count();
        const toolkit::DataPtr item = isThere ? items->At(index) : nullptr;
        _targets[i]->SetDataSource(item);
        SetVisible(_targets[i].get(), isThere);
        // Does nothing for an empty cell, which therefore follows no name, as the listeners were
        // cleared above.
        _names.AddOrReplace(std::dynamic_pointer_cast<ItemVisualElementData>(item),
                            *_containers[i]);
        Show(_containers[i].get());
    }
}

// Lets go of the data and the name listeners, since an unbound row may be bound again to other
// items.
void ItemGridRow::ClearItems() {
    _names.Clear();
    _startIndex = 0;
    for (const toolkit::ElementPtr& root : _targets) {
        if (auto* own = dynamic_cast<VisualElementWithSubscriptions*>(root.get())) {
            own->ReleaseDataSource();
        } else {
            root->SetDataSource(nullptr);
        }
        Hide(root.get());
    }
}

void ItemGridRow::Dispose() {
    ClearItems();
    VisualElementWithSubscriptions::Dispose();
}

ItemGridView::ItemGridView()
    : ItemViewWithScrollbar(100, 100), _list(std::make_shared<toolkit::ListView>()) {
    // The list's entries are whole rows, so its own selection would be of no use. The cells handle
    // the clicks.
    _list->SetSelectionType(toolkit::SelectionType::None);
    _list->MakeItem = [this] { return MakeRow(); };
    _list->BindItem = [this](toolkit::Element& element, int index) {
        auto& row = static_cast<ItemGridRow&>(element);
        // With 4 columns, entry 2 starts at item 8.
        row.SetItems(ItemsSource(), index * _columns);
        _bound.push_back(std::static_pointer_cast<ItemGridRow>(row.shared_from_this()));
    };
    _list->UnbindItem = [this](toolkit::Element& element, int) {
        static_cast<ItemGridRow&>(element).ClearItems();
        std::erase_if(_bound, [&](const auto& row) { return row.get() == &element; });
    };
    _list->SetPicking(toolkit::Picking::Ignore);
    _list->InlineStyle().SetWidth(Length::Percent(100));
    _list->InlineStyle().SetHeight(Length::Percent(100));
    AddPart(_list);
}

// The class for it is given in `MakeRow`, so existing rows have to be made again. An unknown value
// means "around".
void ItemGridView::SetJustify(const std::string& justify) {
    const std::string known = KnownJustify(justify, "around");
    if (std::exchange(_justify, known) != known) RebuildItems();
}

// Changes a class of the scroll content, which outlives the rows, so no rebuild is needed. "start"
// is the state without a class.
void ItemGridView::SetContainerJustify(const std::string& justify) {
    toolkit::Element& content = Q<toolkit::ScrollView>()->ContentContainer();
    const std::string prefix = "item-grid-view__scroll-view-container-justify-";
    content.RemoveClass(prefix + _containerJustify);
    _containerJustify = KnownJustify(justify, "start");
    if (_containerJustify != "start") content.AddClass(prefix + _containerJustify);
}

void ItemGridView::SetLeftToRight(bool leftToRight) {
    if (std::exchange(_leftToRight, leftToRight) != leftToRight) RebuildItems();
}

void ItemGridView::OnAttach() {
    _sizeChanges = On<toolkit::GeometryEvent>([this](auto&) {
        const toolkit::Rect content = ContentRect();
        CheckDimensions(content.width, content.height, false);
    });
    // Readiness events from inside the view stop here. Only the view's own travel further up.
    _readiness = On<ReadinessChangedEvent>([this](auto& event) {
        if (event.Target() != this) event.StopPropagation();
    });
    ItemViewWithScrollbar::OnAttach();
}

void ItemGridView::OnDetach() {
    _sizeChanges.End();
    _readiness.End();
    ItemViewWithScrollbar::OnDetach();
}

// Before the first layout the width is 0 and nothing happens; the geometry event then does the
// work. The check is forced because a new item size or justification matters even if the numbers
// of columns and rows stay the same.
void ItemGridView::OnFixedItemDimensionsChanged() {
    if (!IsInitialized() || !ItemTemplate()) return;
    const toolkit::Rect content = ContentRect();
    if (content.width > 0) {  // the height may depend on the items
        CheckDimensions(content.width, content.height, true);
    }
}

// A change of size that leaves both counts as they are costs no rebuild. For example, items 100
// wide with gaps of 5 on both sides take 110, so widths of 320 and 325 both give 2 columns.
void ItemGridView::CheckDimensions(float width, float height, bool force) {
    const int columns =
        HowMany(width, FixedItemWidth() + ResolvedColumnGapLeft() + ResolvedColumnGapRight());
    const int rows =
        HowMany(height, FixedItemHeight() + ResolvedRowGapTop() + ResolvedRowGapBottom());
    if (columns == _columns && rows == _rows && !force) return;
    // Must be set before `Rebuild`, because making and binding rows read it.
    _columns = columns;
    _rows = rows;
    Rebuild();
}

// Rounds up: 7 items in 3 columns fill (7 + 2) / 3 = 3 rows. The result is 0 while the columns are
// unknown.
int ItemGridView::FilledRows() const {
    return _columns ? (ItemCount() + _columns - 1) / _columns : 0;
}

void ItemGridView::Rebuild() {
    if (!IsInitialized() || !ItemTemplate()) return;
    _list->SetItemHeight(FixedItemHeight() + ResolvedRowGapTop() + ResolvedRowGapBottom());
    // There are at least as many rows as fit in the view. Where 5 fit and 3 are filled, the other
    // 2 have empty cells, which later items can use without a rebuild.
    _list->SetItemsSource(toolkit::MakeItems(std::max(_rows, FilledRows())));
    _list->Rebuild();
}

// If the same source has new contents and they fit in the view, the bound rows are just filled
// again. With 3 columns and 4 rows that holds for 10 items, while 13 need a fifth row and thus a
// rebuild.
void ItemGridView::OnItemsSourceChanged(const toolkit::ItemsPtr& previous) {
    if (ItemsSource() != previous || (_columns && _rows < FilledRows())) return Rebuild();
    for (const auto& row : _bound) row->SetItems(ItemsSource(), row->ItemStartIndex());
}

std::shared_ptr<ItemGridRow> ItemGridView::MakeRow() {
    auto row = std::make_shared<ItemGridRow>();
    row->AddClass("item-grid-view__row");
    if (!_leftToRight) row->AddClass("item-grid-view__row-rtl");
    if (_justify != "around") row->AddClass("item-grid-view__row-justify-" + _justify);
    for (int i = 0; i < _columns; ++i) {
        // The item is worked out at the time of the click, as a row is bound to different items
        // over time. The raw pointer keeps the row from owning itself through its cell's callback.
        const toolkit::ElementPtr cell =
            MakeItem([this, i, row = row.get()] { Clicked(row->ItemStartIndex() + i); });
        Hide(cell.get());
        // If the view is narrower than a cell, for example beside a notch, the cell shrinks.
        if (_columns == 1) cell->InlineStyle().SetMinWidth(std::nullopt);
        cell->AddClass("item-grid-view__item");
        if (i == 0) {
            cell->AddClass("item-grid-view__item-first");
        } else if (i == _columns - 1) {
            cell->AddClass("item-grid-view__item-last");
        }
        row->_containers.push_back(cell);
        row->_targets.push_back(VisualElementFromTemplate(cell.get())->shared_from_this());
        row->Add(cell);
    }
    ForgetTargets();  // each row keeps its own list
    return row;
}

// `MakeRow` empties the base class's list of roots, so they are reached through the rows here.
void ItemGridView::OnItemClassNameChanged(const std::string& previous, const std::string& name) {
    for (const auto& row : _bound) {
        for (const toolkit::ElementPtr& root : row->_targets) {
            root->RemoveClass(previous);
            root->AddClass(name);
        }
    }
}

// With `AutoAdjustItemSelected`, the items are still marked as selected or not.
void ItemGridView::Clicked(int index) { Select({index}); }

void ItemGridView::DeclareAttributes(toolkit::Attributes& attributes) const {
    ItemViewWithScrollbar::DeclareAttributes(attributes);
    attributes.Add("justify", &ItemGridView::SetJustify);
    attributes.Add("container-justify", &ItemGridView::SetContainerJustify);
    attributes.Add("left-to-right", &ItemGridView::SetLeftToRight);
}

}  // namespace ui
