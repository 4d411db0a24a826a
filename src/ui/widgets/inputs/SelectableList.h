#pragma once

#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace ui {

/// A button that is selected or not. Its part "selectable-button__icon" is what a press scales.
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

/// Anything that can be selected, in "content-holder", with a `SelectableButton`.
class SelectableItem final : public TrovVisualElement {
public:
    int index = 0;  ///< its list's name for it
    std::function<void(int index, bool isSelected)> OnSelectionChanged;

    bool IsSelected() const { return _isSelected; }
    void SetIsSelected(bool selected);
    void ToggleSelection() { SetIsSelected(!_isSelected); }
    /// In the place of what was there.
    void AddItem(toolkit::ElementPtr content);
    /// What is selected can always be given back.
    void SetSelectability(bool selectable);

    // None where it has no button.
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

/// Lets the player select up to a maximum of its items, each in a "SelectableItem" document. It
/// tells `BannerEvents` when the maximum is reached, and when it no longer is.
class SelectableList final : public VisualElementWithSubscriptions {
public:
    using Selections = std::vector<int>;

    /// The items' indices in the order in which they were selected.
    std::function<void(const Selections& selected, std::optional<int> max)> OnSelectionChanged;

    std::optional<int> MaxSelections() const { return _maxSelections; }
    /// None: all of them.
    void SetMaxSelections(std::optional<int> max);
    int NumCurrentSelections() const { return static_cast<int>(_currentSelections.size()); }

    SelectableItem* AddItem(int index, toolkit::ElementPtr content);
    /// Tells nobody.
    void ClearItems();
    void DeselectAllItems();

    // One item after the other.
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
