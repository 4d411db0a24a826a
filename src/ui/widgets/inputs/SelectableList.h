#pragma once

#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// A button that can be selected. A press scales its part "selectable-button__icon".
class SelectableButton : public AnimatedButtonBase {
public:
    bool IsSelected() const { return HasClass("selectable-button--selected"); }
    void SetIsSelected(bool selected) { EnableClass("selectable-button--selected", selected); }
    void SetSelectedState(bool selected);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;

    virtual void AnimateSelect() {}
    virtual void AnimateUnselect() {}
};

/// An item that can be selected, with any content in "content-holder" and a `SelectableButton`.
class SelectableItem final : public TrovVisualElement {
public:
    int index = 0;  ///< identifies the item in its list
    std::function<void(int index, bool isSelected)> OnSelectionChanged;

    bool IsSelected() const { return _isSelected; }
    void SetIsSelected(bool selected);
    void ToggleSelection() { SetIsSelected(!_isSelected); }
    /// Replaces the previous content.
    void AddItem(toolkit::ElementPtr content);
    /// Sets whether the item can be selected. A selected item can always be deselected.
    void SetSelectability(bool selectable);

    // These return null if the item has no button.
    MarbolenTween::Sequence Show(bool skipAnim = false);
    MarbolenTween::Sequence Hide(bool skipAnim = false);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    bool _isSelected = false;
    Animation _animSelect{*this};
};

/// Lets the player select up to a maximum number of items, each an instance of the document
/// "SelectableItem". It notifies `BannerEvents` when the maximum is reached, and when it no longer
/// is.
class SelectableList final : public VisualElementWithSubscriptions {
public:
    using Selections = std::vector<int>;

    /// Called with the indices of the selected items, in the order in which they were selected.
    std::function<void(const Selections& selected, std::optional<int> max)> OnSelectionChanged;

    std::optional<int> MaxSelections() const { return _maxSelections; }
    /// Without a maximum, all items can be selected.
    void SetMaxSelections(std::optional<int> max);
    int NumCurrentSelections() const { return static_cast<int>(_currentSelections.size()); }

    SelectableItem* AddItem(int index, toolkit::ElementPtr content);
    /// Removes all items without notifying anyone.
    void ClearItems();
    void DeselectAllItems();

    // These animate one item after the other.
    MarbolenTween::Sequence Show(bool skipAnim = false);
    MarbolenTween::Sequence Hide(bool skipAnim = false);

private:
    void HandleItemSelectionChanged(int index, bool isSelected);
    void UpdateSelectability();
    MarbolenTween::Sequence Play(MarbolenTween::Sequence (SelectableItem::*part)(bool),
                                 float stagger, bool skipAnim);

    std::vector<std::shared_ptr<SelectableItem>> _items;
    std::optional<int> _maxSelections = 0;
    Selections _currentSelections;
    Animation _animShowHide{*this};
};

}  // namespace ui
