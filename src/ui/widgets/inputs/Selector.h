#pragma once

#include "base/Observable.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

class SelectorButton;

enum class SelectorBackgroundStyle : int32_t { LIGHT, DARK };
ENUM_NAMES(SelectorBackgroundStyle, LIGHT, DARK)
enum class SelectorSize : int32_t { MEDIUM, SMALL };
ENUM_NAMES(SelectorSize, MEDIUM, SMALL)

/// A text between two arrows, by which its owner steps through anything. Its parts are the label
/// "selector__label", and "selector-left-button" and "selector-right-button" with a
/// `SelectorButton` in each.
class Selector : public TrovVisualElement {
public:
    using Locks = base::Observable<bool>;

    /// Gets -1 or 1.
    std::function<void(int step)> SelectorButtonCallback;

    void SetBackgroundStyle(SelectorBackgroundStyle style);
    void SetSize(SelectorSize size);
    void SetIsDisabled(bool disabled);
    /// Whoever disables it for good takes its callback too.
    void SetDisabled(bool isDisabled, bool removeCallback = true);
    virtual void SetLabel(const std::string& text);

    // An arrow is locked while its source says so.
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
    /// Whether an arrow has somewhere to go.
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

/// Picks an amount between two bounds. Its arrows go on while they are held. It may have a third
/// button, in "selector__max-button".
class MinMaxSelector final : public Selector {
public:
    std::function<void()> MaxButtonCallback;

    std::optional<int> Min() const { return _min; }
    std::optional<int> Max() const { return _max; }
    int Amount() const { return _amount; }
    // None: without end.
    void SetMin(std::optional<int> min);
    void SetMax(std::optional<int> max);
    /// The bounds only hold for the arrows.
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
