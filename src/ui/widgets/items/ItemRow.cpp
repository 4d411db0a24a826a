/*
 * Shows an owned item and lets the player move a quantity of it into a selection. The amount is
 * kept in two places: `_data.CurAmount` has what is left, and the selector has what is selected. A
 * step takes from one and adds to the other, so with 12 items and 3 selected they hold 9 and 3.
 * `Bind` connects the buttons, `SetData` replaces the item, and `UpdateRow` applies the display
 * settings, which are kept in fields and applied again on attaching.
 */
#include "ui/widgets/items/ItemRow.h"

#include "toolkit/controls/Label.h"
#include "toolkit/core/Attributes.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/buttons/ShapeButtons.h"
#include "ui/widgets/items/RarityTag.h"

namespace ui {

namespace {

constexpr PressLook Look{.Ground = "icon-holder",
                         .Top = "icon",
                         .DownSound = AudioEvents::Select,
                         .DisabledSound = AudioEvents::NonActive};

}  // namespace

// `_press` is declared first in the class, so it is constructed before the references
// `ButtonCallback` and `IsEnabled` are bound to its members.
ItemRow::ItemRow() : _press(*this, Look) {}

void ItemRow::Bind() {
    _press.SetTarget(Q("icon-button"));
    if (auto* const selector = Selector()) {
        selector->SelectorButtonCallback = [this](int step) {
            // The action is looked up at each press, so it can be set after `Bind`. Calling a copy
            // lets it replace `_selectorAction` while it runs.
            if (const auto action = _selectorAction) return action(step);
            OnSelectorPressed(step);
        };
    }
    if (auto* const max = TryQFromInstance<SelectorButton>(*this, "selector-max-button")) {
        max->SetLabel(CommonStrings::Max);
        max->ButtonCallback = [this] {
            if (const auto callback = OnMaxPressed) callback();
        };
    }
}

void ItemRow::SetData(ItemRowData data) {
    if (Element* const icon = Q("icon")) {
        // `_data` still holds the previous item here and names the class to remove, so this must
        // come before the move below.
        ReplaceClass(icon, _data.Icon, data.IconVE ? "" : data.Icon);
        icon->Clear();
        if (data.IconVE) icon->Add(data.IconVE);
    }
    // `data` is moved from here on, so everything below reads `_data`.
    _data = std::move(data);
    EnableClass("special-move", _data.IconVE != nullptr);
    EnableClass("item-row--has-max", _data.HasMaxButton);
    SetIconLabel(StringUtils::FormatNumber(_data.CurAmount));
    WriteText(*this, "item-label", _data.ItemLabel);
    ShowText(*this, "item-sub-label", _data.ItemSubLabel);
    const Rarity rarity = _data.ItemRarity.value_or(Rarity::Unspecified);
    SetRarityClass(*this, "rarity-", rarity, &RarityLook::KeyEnding);
    if (auto* const tag = Q<RarityTag>()) tag->SetRarity(rarity);
    if (auto* const selector = Selector()) selector->SetRightLockedSource(_data.IsAtMax);
    // Overwrites what `SetShowSelector` or the attribute set before. It also runs `UpdateRow`,
    // which applies the other settings too.
    SetShowSelector(_data.HasSelector);
}

void ItemRow::UpdateRow() {
    // The tag's parent is hidden with it, so that no empty frame or gap of that parent remains.
    if (auto* const tag = Q<RarityTag>()) SetVisible(tag->Parent(), _showRarity);
    auto* const selector = Selector();
    SetVisible(selector, _showSelector);
    if (!selector) return;
    selector->SetBackgroundStyle(_selectorBackgroundStyle);
    selector->SetSize(_selectorSize);
}

void ItemRow::SetShowRarity(bool show) {
    _showRarity = show;
    UpdateRow();
}

void ItemRow::SetShowSelector(bool show) {
    _showSelector = show;
    UpdateRow();
}

void ItemRow::SetSelectorBackgroundStyle(SelectorBackgroundStyle style) {
    _selectorBackgroundStyle = style;
    UpdateRow();
}

void ItemRow::SetSelectorSize(SelectorSize size) {
    _selectorSize = size;
    UpdateRow();
}

void ItemRow::SetRange(int min, int max) {
    auto* const selector = Selector();
    // Unlike the display settings, the range is not kept in the row, so a call without a selector
    // has no effect later.
    if (!selector) return;
    selector->SetMin(min);
    selector->SetMax(max);
}

int ItemRow::NumSelected() {
    const auto* const selector = Selector();
    return selector ? selector->Amount() : 0;
}

void ItemRow::UpdateAmountAndLabel(int amount) {
    _data.CurAmount = amount;
    SetIconLabel(StringUtils::FormatNumber(amount));
    ResetSelections();
}

void ItemRow::ResetSelections() {
    // The selected items are not added back to `CurAmount`: 9 left and 3 selected become 9 and 0.
    // `UpdateAmountAndLabel` relies on this, as it has already stored the new amount.
    if (auto* const selector = Selector()) selector->SetAmount(0);
}

void ItemRow::SetSelectedAmount(int amount) {
    auto* const selector = Selector();
    if (!selector) return;
    // Subtracts the full number, not the difference from an earlier selection, so it fits a row in
    // which nothing is selected yet.
    _data.CurAmount -= amount;
    selector->SetAmount(amount);
    if (_data.UpdateIconLabelOnSelectorPressed)
        SetIconLabel(StringUtils::FormatNumber(_data.CurAmount));
}

void ItemRow::IncrementSelectorAmount(int amount) {
    if (auto* const selector = Selector()) selector->UpdateAmount(amount);
}

void ItemRow::SetIconLabel(const std::string& text) { WriteText(*this, "icon-label", text); }

void ItemRow::OverrideOnSelectorPressed(std::function<void(int step)> action) {
    // An empty function brings back the row's own handling.
    _selectorAction = std::move(action);
}

void ItemRow::OnSelectorPressed(int step) {
    // Adding needs an item that is left, and removing needs one that is selected. Comparing with 1
    // is enough because a step is one item.
    if (step > 0 ? _data.CurAmount < 1 : NumSelected() < 1) return;
    // A negative step gives items back: with 9 left and 3 selected, -1 leads to 10 and 2.
    _data.CurAmount -= step;
    IncrementSelectorAmount(step);
    if (_data.UpdateIconLabelOnSelectorPressed)
        SetIconLabel(StringUtils::FormatNumber(_data.CurAmount));
    // Called last, so the callback already sees the new numbers in `Data` and `NumSelected`.
    if (const auto callback = SelectorCallback) callback(step);
}

void ItemRow::DeclareAttributes(toolkit::Attributes& attributes) const {
    StillElement::DeclareAttributes(attributes);
    attributes.Add("show-rarity", &ItemRow::SetShowRarity);
    attributes.Add("show-selector", &ItemRow::SetShowSelector);
    attributes.Add("selector-background-style", &ItemRow::SetSelectorBackgroundStyle);
    attributes.Add("selector-size", &ItemRow::SetSelectorSize);
}

}  // namespace ui
