/*
 * Builds the rows of the developer menu: labels, buttons, input fields, lists and nested panels.
 * The functions create a row, fill it, connect it and hand it to `Place`, which inserts it into
 * the `Container` of the panel; for a `DebugPanel` with a heading that is its foldout. Rows own
 * their controls and their subscriptions, so removing a row from the menu, with no other owner
 * left, also ends its updates. Initial values are set without notification, so handlers hear only
 * of later changes.
 */
#include "devtools/panels/IDebugMenuPanel.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "screens/prototype/FormControls.h"
#include "toolkit/controls/DropDown.h"
#include "toolkit/controls/Slider.h"
#include "toolkit/controls/TextField.h"
#include "ui/foundation/cache/AsyncImage.h"

namespace devtools {

using toolkit::ChangeEvent;
using toolkit::Element;
using toolkit::Label;
using Row = ui::VisualElementWithSubscriptions;
using RowPtr = std::shared_ptr<Row>;

namespace {

// The label also gives the row its element name, for example "SpeedContainer" for "Speed". A wide
// row pushes its children to opposite ends; a compact one leaves them side by side.
RowPtr MakeRow(const std::string& label, bool isWide = true) {
    const auto row = std::make_shared<Row>();
    row->SetName(label + "Container");
    row->AddClass("flex-row");
    row->AddClass("flex-grow");
    if (isWide) row->AddClass("justify-between");
    return row;
}

// The returned label belongs to `row`, so the reference is valid only while the row keeps it.
Label& AddText(Element& row, const std::string& text, const char* name) {
    const auto label = std::make_shared<Label>(text);
    label->SetName(name);
    row.Add(label);
    return *label;
}

std::shared_ptr<toolkit::Button> MakeButton(const std::string& name, std::function<void()> action) {
    const auto button = std::make_shared<toolkit::Button>(name);
    button->SetName(name);
    button->OnClicked(std::move(action)).Keep();
    return button;
}

/// Calls `onChanged` with each value that the developer enters.
template <class T>
void Follow(Element& field, std::function<void(T)> onChanged) {
    // An empty `std::function` throws when called, so without a handler nothing is connected.
    if (!onChanged) return;
    field
        .On<ChangeEvent<std::decay_t<T>>>(
            [onChanged = std::move(onChanged)](const auto& change) { onChanged(change.New); })
        .Keep();
}

/// Shows each new text in the label, for as long as the row exists.
void FollowText(Row& row, Label& label, const base::Observable<std::string>& text) {
    // Capturing the label by reference requires it to be a child of `row`: the row then owns both
    // the label and the subscription. Values may arrive on other threads, but controls are changed
    // on the main thread.
    row.AddSubscription(text.ObserveOnMainThread().Subscribe(
        [&label](const std::string& value) { label.SetText(value); }));
}

}  // namespace

void IDebugMenuPanel::Place(toolkit::ElementPtr element, const AddToOptions& options) {
    // Only the sign of the priority counts. Negative ones go to the top, so of two added in turn,
    // the later one is first; zero and positive ones go to the end.
    Container().Insert(options.Priority < 0 ? 0 : Container().ChildCount(), std::move(element));
}

DebugPanel& IDebugMenuPanel::AddPanel(const std::string& title, const AddToOptions& options) {
    const auto panel = std::make_shared<DebugPanel>(title);
    // A second panel with the same title replaces the first instead of appearing beside it.
    // `_panels` doesn't own the panels, so `lock` gives null for a new title and for a panel that
    // has since been destroyed. The new panel is placed by its own options, not where the earlier
    // one was.
    if (const auto earlier = std::exchange(_panels[title], panel).lock()) {
        earlier->RemoveFromHierarchy();
    }
    Place(panel, options);
    return *panel;
}

Element& IDebugMenuPanel::AddResourceImage(const std::string& key, float width, float height,
                                           const AddToOptions& options) {
    const auto row = MakeRow(key);
    // The image gets its key and size before it joins the row. The caller receives the row, not
    // the image.
    const auto image = std::make_shared<ui::AsyncImage>();
    image->SetImageKey(key);
    image->InlineStyle().SetWidth(width);
    image->InlineStyle().SetHeight(height);
    row->Add(image);
    Place(row, options);
    return *row;
}

toolkit::Button& IDebugMenuPanel::AddButton(const std::string& name, std::function<void()> action) {
    const auto button = MakeButton(name, std::move(action));
    Place(button, {});
    return *button;
}

Element& IDebugMenuPanel::AddLabel(const std::string& text, const AddToOptions& options) {
    const auto row = MakeRow(text);
    AddText(*row, text, "label");
    Place(row, options);
    return *row;
}

Element& IDebugMenuPanel::AddLabelledValue(const std::string& label,
                                           const base::Observable<std::string>& value,
                                           const AddLabelledValueOptions& options) {
    const auto row = MakeRow(label, !options.Compact);
    AddText(*row, label, "title-label");
    // The value is blank until the observable delivers its first text.
    FollowText(*row, AddText(*row, "", "value-label"), value);
    Place(row, options);
    return *row;
}

Element& IDebugMenuPanel::AddSlider(const std::string& label, float min, float max, float current,
                                    std::function<void(float)> onChanged,
                                    const AddToOptions& options) {
    const auto row = MakeRow(label);
    const auto slider = std::make_shared<toolkit::Slider>();
    slider->SetLabel(label);
    slider->SetLow(min);
    slider->SetHigh(max);
    slider->SetValueWithoutNotify(current);
    row->Add(slider);
    // Shows at most two decimals and no trailing zeros: 2 gives "2", 0.5 gives "0.5" and 1.239
    // gives "1.24".
    const auto text = [](float value) { return base::CompositeFormat("{0:0.##}", value); };
    Label& value = AddText(*row, text(current), "value-label");
    value.AddClass("w-12");
    // Connected even without a handler, because the number beside the slider must follow it; hence
    // the check for an empty `onChanged` inside. The label and the slider belong to the same row,
    // so the reference lasts as long as the events do.
    Follow<float>(*slider, [&value, text, onChanged = std::move(onChanged)](float changed) {
        value.SetText(text(changed));
        if (onChanged) onChanged(changed);
    });
    Place(row, options);
    return *row;
}

Element& IDebugMenuPanel::AddToggle(const std::string& label, bool current,
                                    std::function<void(bool)> onChanged,
                                    const AddToOptions& options) {
    const auto row = MakeRow(label);
    const auto toggle = std::make_shared<toolkit::Toggle>();
    toggle->SetLabel(label);
    // Precedes the connection of the handler and doesn't notify, so building the menu can't
    // trigger the caller's action.
    toggle->SetValueWithoutNotify(current);
    Follow(*toggle, std::move(onChanged));
    row->Add(toggle);
    Place(row, options);
    return *row;
}

Element& IDebugMenuPanel::AddDropDown(const std::string& label, std::vector<std::string> choices,
                                      std::function<void(const std::string&)> onChanged,
                                      const std::string& selected) {
    const auto row = MakeRow(label);
    const auto field = std::make_shared<toolkit::DropDown>();
    field->SetLabel(label);
    const bool isKnown = std::ranges::find(choices, selected) != choices.end();
    // An empty selection means that the caller has no preference, so it causes no warning.
    if (!isKnown && !selected.empty()) {
        engine::Log::Warning(base::CompositeFormat(
            "Invalid selected option '{0}' for dropdown '{1}'", selected, label));
    }
    // Falls back to the first choice: with "A" and "B" offered and "C" selected, the field shows
    // "A". The handler isn't told, so the caller's own value remains "C". Read `choices` here,
    // before the next line moves it away.
    const std::string shown = isKnown ? selected : choices.empty() ? "" : choices[0];
    field->SetChoices(std::move(choices));
    field->SetValueWithoutNotify(shown);
    Follow(*field, std::move(onChanged));
    row->Add(field);
    Place(row, {});
    return *row;
}

Element& IDebugMenuPanel::AddRadioButtonGroup(const std::string& label,
                                              const std::vector<std::string>& choices,
                                              int selectedIndex,
                                              std::function<void(const std::string&)> onChanged) {
    const auto row = MakeRow(label);
    AddText(*row, label, "title-label");
    const auto radio = std::make_shared<ui::UIRadio>();
    radio->AddClass("flex-row");
    radio->DrawButtons(choices);
    // An index outside the buttons, such as -1, leaves them all off. The check must follow
    // `DrawButtons`, which provides the children that are counted.
    if (selectedIndex >= 0 && selectedIndex < radio->ChildCount()) {
        radio->Children()[selectedIndex]->AddClass("ui-radio--on");
    }
    // Replaces the control's single handler rather than adding a listener, and comes after the
    // preselection so that only the developer's choices are reported.
    radio->ValueChangeEvent = std::move(onChanged);
    row->Add(radio);
    Place(row, {});
    return *row;
}

Element& IDebugMenuPanel::AddTextBox(const std::string& label, const std::string& value,
                                     std::function<void(const std::string&)> onChanged,
                                     const AddLabelledValueOptions& options) {
    const auto row = MakeRow(label, !options.Compact);
    AddText(*row, label, "label");
    const auto field = std::make_shared<toolkit::TextField>();
    field->SetName("value");
    // Tests `onChanged` before the next line moves it into `Follow`.
    if (onChanged) field->SetValueWithoutNotify(value);
    Follow(*field, std::move(onChanged));
    row->Add(field);
    Place(row, options);
    return *row;
}

Element& IDebugMenuPanel::AddLabelledList(
    const std::string& label, const base::Observable<std::vector<DebugListEntry>>& entries) {
    const auto row = std::make_shared<Row>();
    AddText(*row, label, "label");
    const auto list = std::make_shared<toolkit::Foldout>();
    row->Add(list);
    // A plain pointer suffices, because the row owns both the list and the subscription that calls
    // this function.
    const auto show = [list = list.get()](const std::vector<DebugListEntry>& things) {
        // Each new vector rebuilds the whole list. Dropping the old rows also ends the
        // subscriptions to their texts, which would otherwise pile up with every update.
        list->Clear();
        // The heading is the number of entries, so it can be read while the list is folded; an
        // empty list shows "0".
        list->SetText(std::to_string(things.size()));
        for (const DebugListEntry& thing : things) {
            // The row stays subscribed to its text until the next list replaces it.
            const auto entry = MakeRow("entry");
            // Each entry follows its own text, so a change of one text doesn't need a new list.
            FollowText(*entry, AddText(*entry, "", "label"), thing.Text);
            const auto buttons = std::make_shared<Element>();
            buttons->AddClass("flex-row");
            for (const auto& [name, run] : thing.Operations) buttons->Add(MakeButton(name, run));
            entry->Add(buttons);
            list->Add(entry);
        }
    };
    row->AddSubscription(entries.ObserveOnMainThread().Subscribe(show));
    Place(row, {});
    return *row;
}

DebugPanel::DebugPanel(std::string title, Heading heading) : Title(std::move(title)) {
    // Without a heading `_foldout` stays null, and `Container` and `Open` depend on that.
    if (heading == Heading::None) return;
    const auto wrapper = std::make_shared<Element>();
    Add(wrapper);
    _foldout = std::make_shared<toolkit::Foldout>();
    _foldout->SetText(Title);
    // Panels start folded, to keep a long menu short.
    _foldout->SetValueWithoutNotify(false);
    wrapper->Add(_foldout);
}

// Decides where `Place` puts rows: inside the foldout if there is one, so that they fold with the
// heading, or else directly in the panel.
Element& DebugPanel::Container() {
    if (_foldout) return *_foldout;
    return *this;
}

void DebugPanel::Open() {
    // A panel without a heading has nothing to unfold, so the call does nothing there. Unlike the
    // constructor, this uses the notifying setter.
    if (_foldout) _foldout->SetValue(true);
}

}  // namespace devtools
