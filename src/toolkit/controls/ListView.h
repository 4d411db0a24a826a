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

/// A list of rows of one height. Only the rows in view exist as elements; they are bound anew while
/// it scrolls, so its length costs nothing. `Q<ScrollView>()` finds its scroll view.
class ListView : public Element {
public:
    ListView();

    /// Rows are instances of the document, each with its item as its data source. The callbacks
    /// below overrule that; one that isn't set does what the document needs.
    void SetItemTemplate(const TemplatePtr& document);
    std::function<ElementPtr()> MakeItem;
    std::function<void(Element&)> DestroyItem;
    std::function<void(Element&, int)> BindItem;
    /// A row that is used again is unbound from its old index before it is bound to the new one.
    std::function<void(Element&, int)> UnbindItem;

    const ItemsPtr& ItemsSource() const { return _items; }
    /// Refreshes, and sends an `ItemsSourceChangedEvent`.
    void SetItemsSource(const ItemsPtr& items);
    void SetItemHeight(float height);

    /// Binds the rows in view again.
    void Refresh();
    /// Makes them again.
    void Rebuild();

    SelectionType Selection() const { return _selection; }
    void SetSelectionType(SelectionType selection) { _selection = selection; }
    int SelectedIndex() const { return _selected; }
    /// Sends a `SelectionChangedEvent` when it is another one; -1 selects none.
    void SetSelectedIndex(int index);
    void SetSelectedIndexWithoutNotify(int index);

    void ScrollTo(int index);
    /// None while it isn't in view.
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
