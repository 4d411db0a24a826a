#pragma once

#include "base/Observable.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

class SelectorButton;

enum class SelectorBackgroundStyle : int32_t { LIGHT, DARK };
ENUM_NAMES(SelectorBackgroundStyle, LIGHT, DARK)
enum class SelectorSize : int32_t { MEDIUM, SMALL };
ENUM_NAMES(SelectorSize, MEDIUM, SMALL)

/// A text between two arrows, with which the player steps through values that the owner provides.
/// Its parts are the label "selector__label", and "selector-left-button" and
/// "selector-right-button" with a `SelectorButton` in each.
class Selector : public TrovVisualElement {
public:
    using Locks = base::Observable<bool>;

    /// Called with -1 or 1.
    std::function<void(int step)> SelectorButtonCallback;

    void SetBackgroundStyle(SelectorBackgroundStyle style);
    void SetSize(SelectorSize size);
    void SetIsDisabled(bool disabled);
    /// `removeCallback` also removes the callback, for a selector that stays disabled.
    void SetDisabled(bool isDisabled, bool removeCallback = true);
    virtual void SetLabel(const std::string& text);

    // An arrow is locked while the value of its source is true.
    void SetLeftLockedSource(std::optional<Locks> source);
    void SetRightLockedSource(std::optional<Locks> source);
    bool LeftLocked() const { return _left.IsLocked.Value(); }
    bool RightLocked() const { return _right.IsLocked.Value(); }
    Locks LeftLockedAsObservable() const { return _left.IsLocked; }
    Locks RightLockedAsObservable() const { return _right.IsLocked; }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Dispose() override;
    void UpdateElement() override;

    virtual void OnRightPressed() { Step(1); }
    virtual void OnLeftPressed() { Step(-1); }
    /// Returns whether a step in that direction is possible.
    virtual bool MayStep(int step) const { return true; }
    void UpdateButtons();

    SelectorButton *LeftButton = nullptr, *RightButton = nullptr;

private:
    struct Side {
        std::optional<Locks> Source;
        base::BehaviorSubject<bool> IsLocked{false};
        base::Subscription Following;
    };
    void Follow(Side& side);
    void Step(int step);

    SelectorBackgroundStyle _backgroundStyle = SelectorBackgroundStyle::DARK;
    SelectorSize _size = SelectorSize::SMALL;
    bool _isDisabled = false;
    Side _left, _right;
};

/// Selects an amount between two bounds. Holding an arrow repeats the step. It can have a third
/// button, in "selector__max-button".
class MinMaxSelector final : public Selector {
public:
    std::function<void()> MaxButtonCallback;

    std::optional<int> Min() const { return _min; }
    std::optional<int> Max() const { return _max; }
    int Amount() const { return _amount; }
    // Without a value there is no bound.
    void SetMin(std::optional<int> min);
    void SetMax(std::optional<int> max);
    /// The bounds only limit the arrows, not this function.
    void SetAmount(int amount);
    void UpdateAmount(int delta) { SetAmount(_amount + delta); }
    void SetShowMaxButton(bool show) { EnableClass("selector--max-button", show); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;
    bool MayStep(int step) const override;

private:
    std::optional<int> _min = 0, _max;
    int _amount = 0;
};

}  // namespace ui
