/*
 * Shows the current value on a button and, when that is clicked, adds a list of choices to the
 * panel's root instead of to itself, so that the list can lie over other elements. The value is a
 * text, and the index is looked up from it. `_menu` is set while the list is open and null
 * otherwise.
 */
#include "toolkit/controls/DropDown.h"

#include <algorithm>

#include "base/Text.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/core/Panel.h"

namespace toolkit {

DropDown::DropDown() {
    AddClass("ui-drop-down");
    _shown->AddClass("ui-drop-down__value");
    _shown->OnClicked([this] { Open(); }).Keep();
    AddPart(_shown);
    // The menu belongs to the root, so it wouldn't leave the panel together with this element.
    On<DetachEvent>([this](auto&) { Close(); }).Keep();
}

DropDown::~DropDown() { Close(); }

void DropDown::SetChoices(std::vector<std::string> choices) {
    if (choices == _choices) return;
    // The buttons of an open list refer to choices by index, so they must go before the choices
    // are replaced.
    Close();
    _choices = std::move(choices);
}

// If a text occurs more than once, the first index is returned.
int DropDown::Index() const {
    const auto found = std::find(_choices.begin(), _choices.end(), Value());
    return found == _choices.end() ? -1 : static_cast<int>(found - _choices.begin());
}

void DropDown::SetIndex(int index) {
    const bool known = index >= 0 && index < static_cast<int>(_choices.size());
    SetValue(known ? _choices[index] : "");
}

void DropDown::SetValueWithoutNotify(const std::string& value) {
    Field::SetValueWithoutNotify(value);
    _shown->SetText(value);
}

void DropDown::DeclareLimits(Attributes& attributes) const {
    attributes.Add<std::string>("choices", [](Element& element, const std::string& choices) {
        const auto all = base::Split(choices, ',');
        static_cast<DropDown&>(element).SetChoices({all.begin(), all.end()});
    });
}

void DropDown::Open() {
    if (_menu || !GetPanel() || _choices.empty()) return;
    Element& root = GetPanel()->Root();
    _menu = std::make_shared<Element>();
    _menu->AddClass("ui-drop-down__scrim");
    for (Element* e = this; e; e = e->Parent()) {  // use the same style sheets as here
        for (const StyleSheetPtr& sheet : e->StyleSheets()) _menu->AddStyleSheet(sheet);
    }
    auto list = std::make_shared<ScrollView>();
    list->AddClass("ui-drop-down__menu");
    for (size_t i = 0; i < _choices.size(); ++i) {
        auto choice = std::make_shared<Button>(_choices[i]);
        choice->AddClass("ui-drop-down__choice");
        choice->SetChecked(_choices[i] == Value());
        choice
            ->OnClicked([this, i] {
                Close();
                SetIndex(static_cast<int>(i));
            })
            .Keep();
        list->Add(std::move(choice));
    }
    const Rect bound = _shown->WorldBound();
    // The list opens on the side with more room. In a root 360 high with the button from 300 to
    // 320, only 40 are left below, so the list's bottom is placed 60 above the root's bottom and
    // its height is limited to 300.
    const float below = root.Layout().height - bound.Bottom();
    Style& style = list->InlineStyle();
    style.SetLeft(bound.x);
    style.SetWidth(bound.width);
    if (below >= bound.y) {
        style.SetTop(bound.Bottom());
        style.SetMaxHeight(below);
    } else {
        style.SetBottom(root.Layout().height - bound.y);
        style.SetMaxHeight(bound.y);
    }
    _menu
        ->On<PointerDownEvent>([this](PointerDownEvent& down) {
            // A press on the list has a different target and leaves it open.
            if (down.Target() == _menu.get()) Close();
        })
        .Keep();
    _menu->Add(std::move(list));
    root.Add(_menu);
}

void DropDown::Close() {
    if (const ElementPtr menu = std::exchange(_menu, nullptr)) menu->RemoveFromHierarchy();
}

}  // namespace toolkit
