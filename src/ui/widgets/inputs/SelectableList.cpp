/*
 * Carries a selection from a button press up to the owner of the list. The press toggles the item,
 * which updates its own look and its button and then reports its index; the list records the
 * index, enables or disables the other items, and finally notifies the banner and its own
 * callback. The items hold their own selected state, while the list holds only the order of
 * indices, so the two stay in step through the callback that the list installs in each item.
 */
#include "ui/widgets/inputs/SelectableList.h"

#include <algorithm>

#include "toolkit/controls/Documents.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/UserInterface.h"
#include "ui/widgets/base/BannerEvents.h"

namespace ui {

using engine::Ease;

void SelectableButton::Bind() {
    if (auto* const icon = Q("selectable-button__icon")) AnimatedContainer = icon;
    AnimatedButtonBase::Bind();
}

void SelectableButton::SetSelectedState(bool selected) {
    SetIsSelected(selected);
    selected ? AnimateSelect() : AnimateUnselect();
}

void SelectableButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    AnimatedButtonBase::DeclareAttributes(attributes);
    attributes.Add("is-selected", &SelectableButton::SetIsSelected);
}

void SelectableItem::Bind() {
    if (auto* const button = Q<SelectableButton>()) {
        button->ButtonCallback = [this] { ToggleSelection(); };
    }
    TrovVisualElement::Bind();
}

void SelectableItem::UpdateElement() {
    // Sets only the class, unlike `SetSelectedState`, so a refresh neither animates nor notifies.
    if (auto* const button = Q<SelectableButton>()) button->SetIsSelected(_isSelected);
}

// Notifies even if the state is unchanged; the list copes with that by ignoring an index it has
// already recorded or removed.
void SelectableItem::SetIsSelected(bool selected) {
    _isSelected = selected;
    EnableClass("selectable-item--selected", selected);
    const auto pop = _animSelect.Begin();
    if (auto* const holder = Q("content-holder")) {
        if (selected && IsAttached()) {
            // Shrinks to 0.75 until 0.12, then grows past full size and settles at 1 by 0.42.
            // Without an animation the scale is set directly, so that nothing remains of an
            // earlier pop.
            pop->Insert(0, MarbolenTween::Scale(*holder, 0.75f, 0.12f));
            pop->Insert(0.12f, MarbolenTween::Scale(*holder, 1, 0.3f, Ease::OutBack));
        } else {
            holder->SetTransformScale({1, 1, 1});
        }
    }
    if (auto* const button = Q<SelectableButton>()) button->SetSelectedState(selected);
    // Called through a copy, because the callback may lead to `ClearItems`, which resets the
    // member while it runs.
    if (const auto changed = OnSelectionChanged) changed(index, selected);
}

void SelectableItem::AddItem(toolkit::ElementPtr content) {
    auto* const holder = Q("content-holder");
    if (!holder) return;
    holder->Clear();
    if (content) holder->Add(std::move(content));
}

void SelectableItem::SetSelectability(bool selectable) {
    // With a maximum of 2 and two items selected, those two stay enabled so that the player can
    // free a place, and the others are disabled.
    if (auto* const button = Q<SelectableButton>()) button->SetIsEnabled(_isSelected || selectable);
}

MarbolenTween::Sequence SelectableItem::Show(bool skipAnim) {
    auto* const button = Q<SelectableButton>();
    return button ? button->Show(skipAnim) : nullptr;
}

MarbolenTween::Sequence SelectableItem::Hide(bool skipAnim) {
    auto* const button = Q<SelectableButton>();
    return button ? button->Hide(skipAnim) : nullptr;
}

void SelectableItem::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("is-selected", &SelectableItem::SetIsSelected);
}

SelectableItem* SelectableList::AddItem(int index, toolkit::ElementPtr content) {
    const auto document = UserInterface::Current().Documents().Instantiate("SelectableItem");
    auto* const found = document ? document->Q<SelectableItem>() : nullptr;
    if (!found) return nullptr;
    // Shares ownership with the element found in the document, so the item outlives the document,
    // which is local to this function. The returned raw pointer relies on the list or its tree
    // keeping the item.
    const auto item = std::static_pointer_cast<SelectableItem>(found->shared_from_this());
    item->index = index;
    item->AddItem(std::move(content));
    item->OnSelectionChanged = [this](int changed, bool isSelected) {
        HandleItemSelectionChanged(changed, isSelected);
    };
    _items.push_back(item);
    Add(item);
    UpdateSelectability();
    return found;
}

void SelectableList::ClearItems() {
    // Detached first, since somebody else may still hold an item, and a late change would
    // otherwise enter its index into the emptied selection.
    for (const auto& item : _items) item->OnSelectionChanged = nullptr;
    _currentSelections.clear();
    _items.clear();
    Clear();
}

void SelectableList::UpdateSelectability() {
    // Without a maximum there is always room; with a maximum of 0, the initial value, there never
    // is.
    const bool hasRoom = !_maxSelections || NumCurrentSelections() < *_maxSelections;
    for (const auto& item : _items) item->SetSelectability(hasRoom);
}

void SelectableList::HandleItemSelectionChanged(int index, bool isSelected) {
    // A callback below may drop the last other reference to the list, which is still used after
    // it.
    const auto keep = shared_from_this();
    const int before = NumCurrentSelections();
    if (!isSelected) {
        std::erase(_currentSelections, index);
    } else if (std::ranges::find(_currentSelections, index) == _currentSelections.end()) {
        _currentSelections.push_back(index);
    }
    UpdateSelectability();
    if (const int now = NumCurrentSelections(); _maxSelections && now != before) {
        // Reports only a crossing of the limit: with a maximum of 3, going from 2 to 3 sends true,
        // from 3 to 2 sends false, and from 1 to 2 sends nothing.
        const bool wasMax = before >= *_maxSelections, isMax = now >= *_maxSelections;
        if (wasMax != isMax) BannerEvents::TriggerMaxSelectionsChanged(*this, isMax);
    }
    if (const auto changed = OnSelectionChanged) changed(_currentSelections, _maxSelections);
}

void SelectableList::SetMaxSelections(std::optional<int> max) {
    _maxSelections = max;
    UpdateSelectability();
    // Sent even if the answer is the same as before. Lowering the maximum deselects nothing, so
    // the count may exceed it.
    BannerEvents::TriggerMaxSelectionsChanged(*this, max && NumCurrentSelections() >= *max);
}

void SelectableList::DeselectAllItems() {
    const auto keep = shared_from_this();
    const auto items = _items;  // a callback may clear the list
    for (const auto& item : items) {
        if (item->IsSelected()) item->SetIsSelected(false);
    }
    // With a maximum of 0 any count is at the limit, so the handler never sees a crossing and the
    // state is reported here instead.
    if (_maxSelections == 0) BannerEvents::TriggerMaxSelectionsChanged(*this, true);
}

MarbolenTween::Sequence SelectableList::Play(MarbolenTween::Sequence (SelectableItem::*part)(bool),
                                             float stagger, bool skipAnim) {
    const auto sequence = _animShowHide.Begin();
    float at = 0;
    for (const auto& item : _items) {
        // Parts are always asked for their full animation; skipping completes the whole sequence
        // at the end. The start time advances even for an item without a button, so with a stagger
        // of 0.15 the third item starts at 0.3 regardless.
        if (auto animation = ((*item).*part)(false)) sequence->Insert(at, std::move(animation));
        at += stagger;
    }
    if (skipAnim) sequence->Complete();
    return sequence;
}

MarbolenTween::Sequence SelectableList::Show(bool skipAnim) {
    return Play(&SelectableItem::Show, 0.15f, skipAnim);
}

MarbolenTween::Sequence SelectableList::Hide(bool skipAnim) {
    return Play(&SelectableItem::Hide, 0.05f, skipAnim);
}

}  // namespace ui
