/*
 * Shows a list with only about as many rows as fit into the viewport. The content container gets
 * the height of all items, and rows that scroll out of view are bound again to items that come
 * into view. Scrolling, resizing and new items lead to `Update`, which repeats `UpdateRows` if a
 * callback asked for another update meanwhile. `_rows` maps item indices to the existing rows, and
 * the selection is kept as an index, independent of them.
 */
#include "toolkit/controls/ListView.h"

#include <algorithm>

#include "toolkit/controls/Documents.h"

namespace toolkit {

ListView::ListView() {
    AddClass("ui-list-view");
    _scroll->InlineStyle().SetFlexGrow(1);
    // Keeps the container at the full height of all items instead of letting it shrink to the
    // viewport.
    _scroll->ContentContainer().InlineStyle().SetFlexShrink(0);
    AddPart(_scroll);
    _scroll->VerticalScroller().On<ChangeEvent<float>>([this](auto&) { Update(); }).Keep();
    _scroll->Viewport().On<GeometryEvent>([this](auto&) { Update(); }).Keep();
}

void ListView::SetItemTemplate(const TemplatePtr& document) {
    if (document == _template) return;
    _template = document;
    Rebuild();
}

void ListView::SetItemsSource(const ItemsPtr& items) {
    _items = items;
    if (_selected >= Count()) SetSelectedIndex(-1);
    Refresh();
    Send(ItemsSourceChangedEvent());
}

void ListView::SetItemHeight(float height) {
    // The negated comparison also rejects NaN. The height must be positive because `UpdateRows`
    // divides by it.
    if (height == _height || !(height > 0)) return;
    _height = height;
    Rebuild();
}

void ListView::Refresh() {
    // Iterates over a copy, because the callbacks can change `_rows`.
    const auto rows = _rows;
    for (const auto& [index, row] : rows) {
        Unbind(row, index);
        if (index < Count()) Bind(row, index);
    }
    Update();
}

void ListView::Rebuild() {
    Drop();
    Update();
}

void ListView::Drop() {
    for (const auto& [index, row] : std::exchange(_rows, {})) {
        Unbind(row, index);
        if (DestroyItem) DestroyItem(*row);
        row->RemoveFromHierarchy();
    }
}

void ListView::Bind(const ElementPtr& row, int index) {
    row->InlineStyle().SetTranslate(Translation{0, _height * static_cast<float>(index)});
    // Also removes the class, which a reused row may still have from its previous item.
    row->EnableClass("ui-list-view__row--selected", index == _selected);
    if (BindItem) {
        BindItem(*row, index);
    } else {
        row->SetDataSource(_items->At(index));
    }
}

void ListView::Unbind(const ElementPtr& row, int index) {
    if (UnbindItem) UnbindItem(*row, index);
}

void ListView::Update() {
    _outdated = true;
    if (_updating) return;  // called by a callback; the outer call updates again
    struct Done {
        bool& updating;
        ~Done() { updating = false; }
    } done{_updating = true};
    // The limit keeps a callback that requests an update every time from causing an endless loop.
    for (int round = 0; round < 10 && std::exchange(_outdated, false); ++round) UpdateRows();
}

void ListView::UpdateRows() {
    const int count = Count();
    Element& content = _scroll->ContentContainer();
    content.InlineStyle().SetHeight(_height * static_cast<float>(count));
    const float view = _scroll->Viewport().Layout().height;
    // Without a height there is no range to compute. The viewport's next GeometryEvent tries
    // again.
    if (std::isnan(view) || (!MakeItem && !_template)) return;

    // With rows 20 high, a view of 100 and an offset of 50, `first` is 2 and `last` is 2 + 5 + 1 =
    // 8. Rows 2 to 7 cover 40 to 160. The extra row is needed when the view cuts through rows at
    // both ends.
    const int first = std::clamp(static_cast<int>(_scroll->ScrollOffset().y / _height), 0, count);
    const int last = std::min(count, first + static_cast<int>(std::ceil(view / _height)) + 1);
    std::vector<std::pair<int, ElementPtr>> spare;
    std::erase_if(_rows, [&](const auto& row) {
        const bool gone = row.first < first || row.first >= last;
        if (gone) spare.push_back(row);
        return gone;
    });
    for (int index = first; index < last && !_outdated; ++index) {
        if (_rows.contains(index)) continue;
        ElementPtr row;
        if (!spare.empty()) {
            const auto [old, element] = spare.back();
            spare.pop_back();
            row = element;
            _rows[index] = row;
            // `Refresh` has already unbound the rows beyond the end of a shortened list.
            if (old < count) Unbind(row, old);
        } else {
            row = MakeItem ? MakeItem() : _template->Instantiate();
            Style& style = row->InlineStyle();
            style.SetPosition(Position::Absolute);
            style.SetLeft(0), style.SetRight(0), style.SetTop(0);
            style.SetHeight(_height);
            row->AddClass("ui-list-view__row");
            // Rows are reused for other items, so the handler looks up the row's present index.
            row->On<ClickEvent>([this, at = row.get()](auto&) {
                   if (_selection == SelectionType::None) return;
                   for (const auto& [i, element] : _rows) {
                       if (element.get() == at) return SetSelectedIndex(i);
                   }
               })
                .Keep();
            _rows[index] = row;
            content.Add(row);
        }
        Bind(row, index);
    }
    for (const auto& [index, row] : spare) {
        if (index < count) Unbind(row, index);
        if (DestroyItem) DestroyItem(*row);
        row->RemoveFromHierarchy();
    }
}

void ListView::SetSelectedIndex(int index) {
    const int old = _selected;
    SetSelectedIndexWithoutNotify(index);
    if (_selected == old) return;
    SelectionChangedEvent event;
    event.Index = _selected;
    Send(event);
}

void ListView::SetSelectedIndexWithoutNotify(int index) {
    if (index < 0 || index >= Count()) index = -1;
    // A selected row that is out of view isn't found here. `Bind` sets its class when it appears.
    if (Element* row = RowAt(_selected)) row->RemoveClass("ui-list-view__row--selected");
    _selected = index;
    if (Element* row = RowAt(_selected)) row->AddClass("ui-list-view__row--selected");
}

void ListView::ScrollTo(int index) {
    const float view = _scroll->Viewport().Layout().height;
    const float top = _height * static_cast<float>(index);
    const float now = _scroll->ScrollOffset().y;
    // Scrolls only as far as needed: with rows 20 high and a view of 100, going from offset 0 to
    // index 9 gives 100, which puts the row at the bottom edge.
    _scroll->SetScrollOffset({0, std::clamp(now, top + _height - view, top)});
}

Element* ListView::RowAt(int index) {
    const auto row = _rows.find(index);
    return row == _rows.end() ? nullptr : row->second.get();
}

void ListView::DeclareAttributes(Attributes& attributes) const {
    Element::DeclareAttributes(attributes);
    attributes.Add("fixed-item-height", &ListView::SetItemHeight);
    attributes.Add("item-template", &ListView::SetItemTemplate);
    attributes.Add("selection-type", &ListView::SetSelectionType);
    attributes.Add("items-source", &ListView::SetItemsSource);
}

}  // namespace toolkit
