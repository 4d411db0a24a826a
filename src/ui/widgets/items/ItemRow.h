#pragma once

#include "ui/foundation/tween/StillElement.h"
#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/inputs/Selector.h"

namespace ui {

struct ItemRowData {
    std::string Icon;            ///< its style class
    toolkit::ElementPtr IconVE;  ///< or what is shown in its place
    std::string Id;              ///< for the row's owner
    int CurAmount = 0;           ///< without those that are selected
    std::string ItemLabel, ItemSubLabel;
    std::optional<Rarity> ItemRarity;
    bool HasSelector = false, HasMaxButton = false;
    /// While it is, no more can be selected.
    std::optional<base::Observable<bool>> IsAtMax;
    bool UpdateIconLabelOnSelectorPressed = true;
};

/// An item of the player's, and how many of it are to be used. Its parts are "icon" and the label
/// "icon-label" in "icon-holder", the button "icon-button" over them, the labels "item-label" and
/// "item-sub-label", a `RarityTag`, a `MinMaxSelector`, and a `SelectorButton` in
/// "selector-max-button".
class ItemRow : public StillElement {
private:
    PressHandler _press;

public:
    ItemRow();

    PressHandler::Callback& ButtonCallback = _press.OnClick;  ///< of the icon
    bool& IsEnabled = _press.IsEnabled;
    /// After one more is selected, or one less.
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
    /// Shows nothing of it yet.
    void UpdateAmount(int amount) { _data.CurAmount = amount; }
    /// With none of them selected.
    void UpdateAmountAndLabel(int amount);
    void ResetSelections();
    /// Takes as many from the amount.
    void SetSelectedAmount(int amount);
    void IncrementSelectorAmount(int amount);
    void SetIconLabel(const std::string& text);
    /// The selector's steps go there, and change nothing here.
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
