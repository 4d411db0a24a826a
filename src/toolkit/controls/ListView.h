#pragma once

#include <map>

#include "toolkit/controls/ScrollView.h"

namespace toolkit {

struct ItemsSourceChangedEvent : Event {
    Travel GetTravel() const override { return Travel::TargetOnly; }
};
struct SelectionChangedEvent : Event {
    int Index = -1;
    Travel GetTravel() const override { return Travel::TargetOnly; }
};

enum class SelectionType : uint8_t { None, Single };
ENUM_NAMES(SelectionType, None, Single)

/// A list of rows of equal height. Only the visible rows exist as elements, which are reused while
/// scrolling, so the performance doesn't depend on the length of the list. `Q<ScrollView>()`
/// returns its scroll view.
class ListView : public Element {
public:
    ListView();

    /// Creates the rows from a document, with the row's item as data source. The callbacks below
    /// take precedence over this; the default behavior applies where no callback is set.
    void SetItemTemplate(const TemplatePtr& document);
    std::function<ElementPtr()> MakeItem;
    std::function<void(Element&)> DestroyItem;
    std::function<void(Element&, int)> BindItem;
    /// Called with the old index before a row is reused for another index or removed.
    std::function<void(Element&, int)> UnbindItem;

    const ItemsPtr& ItemsSource() const { return _items; }
    /// Refreshes the list and sends an `ItemsSourceChangedEvent`.
    void SetItemsSource(const ItemsPtr& items);
    void SetItemHeight(float height);

    /// Binds the visible rows again.
    void Refresh();
    /// Removes the visible rows and creates new ones.
    void Rebuild();

    SelectionType Selection() const { return _selection; }
    void SetSelectionType(SelectionType selection) { _selection = selection; }
    int SelectedIndex() const { return _selected; }
    /// Sends a `SelectionChangedEvent` if the selection changes. -1 clears the selection.
    void SetSelectedIndex(int index);
    void SetSelectedIndexWithoutNotify(int index);

    void ScrollTo(int index);
    /// Returns null if the row isn't visible.
    Element* RowAt(int index);

    void DeclareAttributes(Attributes& attributes) const override;

private:
    void Update();
    void UpdateRows();
    void Bind(const ElementPtr& row, int index);
    void Unbind(const ElementPtr& row, int index);
    void Drop();
    int Count() const { return _items ? _items->Count() : 0; }

    std::shared_ptr<ScrollView> _scroll = std::make_shared<ScrollView>();
    ItemsPtr _items;
    TemplatePtr _template;
    float _height = 100;
    std::map<int, ElementPtr> _rows;  // by index
    SelectionType _selection = SelectionType::Single;
    int _selected = -1;
    bool _updating = false;
    bool _outdated = false;
};

}  // namespace toolkit
