#pragma once

#include "ui/foundation/tween/StillElement.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/inputs/Selector.h"

namespace ui {

struct ItemRowData {
    std::string Icon;            ///< style class
    toolkit::ElementPtr IconVE;  ///< shown instead of the icon
    std::string Id;              ///< for use by the row's owner
    int CurAmount = 0;           ///< without the selected ones
    std::string ItemLabel, ItemSubLabel;
    std::optional<Rarity> ItemRarity;
    bool HasSelector = false, HasMaxButton = false;
    /// While this is true, no more items can be selected.
    std::optional<base::Observable<bool>> IsAtMax;
    bool UpdateIconLabelOnSelectorPressed = true;
};

/// A row for an item that the player owns, in which a quantity can be selected. Its parts are
/// "icon" and the label "icon-label" in "icon-holder", the button "icon-button" on top of them, the
/// labels "item-label" and "item-sub-label", a `RarityTag`, a `MinMaxSelector`, and a
/// `SelectorButton` in "selector-max-button".
class ItemRow : public StillElement {
private:
    PressHandler _press;

public:
    ItemRow();

    PressHandler::Callback& ButtonCallback = _press.OnClick;  ///< called when the icon is pressed
    bool& IsEnabled = _press.IsEnabled;
    /// Called after the player has selected one more or one less.
    std::function<void(int step)> SelectorCallback;
    std::function<void()> OnMaxPressed;

    const ItemRowData& Data() const { return _data; }
    void SetData(ItemRowData data);
    void SetShowRarity(bool show);
    void SetShowSelector(bool show);
    void SetSelectorBackgroundStyle(SelectorBackgroundStyle style);
    void SetSelectorSize(SelectorSize size);

    void SetRange(int min, int max);
    int NumSelected();
    /// Changes the amount without updating the row.
    void UpdateAmount(int amount) { _data.CurAmount = amount; }
    /// Changes and shows the amount, and clears the selection.
    void UpdateAmountAndLabel(int amount);
    void ResetSelections();
    /// Selects this many items, and subtracts them from the amount.
    void SetSelectedAmount(int amount);
    void IncrementSelectorAmount(int amount);
    void SetIconLabel(const std::string& text);
    /// Passes the selector's steps to `action`, instead of changing the selection.
    void OverrideOnSelectorPressed(std::function<void(int step)> action);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void OnAttach() override { UpdateRow(); }

private:
    MinMaxSelector* Selector() { return Q<MinMaxSelector>(); }
    void UpdateRow();
    void OnSelectorPressed(int step);

    ItemRowData _data;
    bool _showRarity = false, _showSelector = false;
    SelectorBackgroundStyle _selectorBackgroundStyle = SelectorBackgroundStyle::DARK;
    SelectorSize _selectorSize = SelectorSize::SMALL;
    std::function<void(int)> _selectorAction;
};

}  // namespace ui
