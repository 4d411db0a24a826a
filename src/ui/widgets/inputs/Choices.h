#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class Label;
}

namespace ui {

/// How a mark comes and goes, and the ground behind it.
void AnimateCheck(Animation& anim, toolkit::Element& ground, toolkit::Element& mark, bool on);

/// What a check box and a radio button have in common: they are on or off, with an icon and a
/// label. `kind` begins the names of their parts, "<kind>__icon" and "<kind>__label", and of their
/// classes, "<kind>--has-icon" and "<kind>--has-label".
class ChoiceControl : public VisualElementWithSubscriptions {
public:
    std::function<void()> SelectedCallback;

    bool IsActive() const { return _isActive; }
    void SetValue(bool value, bool skipAnim = false);
    void SetLabel(const std::string& text);
    /// A style class with the picture.
    void SetIconClass(const std::string& iconClass);

protected:
    /// `mark` is the part that shows while it is on, over "foreground-on-bg".
    ChoiceControl(std::string kind, const char* mark) : _kind(std::move(kind)), _mark(mark) {}

    void Bind() override;
    void OnAttach() override;
    virtual void Clicked() = 0;
    virtual void PlaySound() const = 0;
    void Follow(std::optional<base::Observable<bool>> value);

private:
    const std::string _kind;
    const char* const _mark;
    bool _isActive = true;
    std::string _iconClass;
    std::optional<base::Observable<bool>> _value;
    base::Subscription _following;
    Animation _anim{*this};
};

/// A box that each tap ticks or clears.
class Checkbox final : public ChoiceControl {
public:
    Checkbox() : ChoiceControl("checkbox", "foreground-on-check") {}

    /// In the place of all that was there. It follows `subject`, where there is one.
    void SetData(bool value, const std::string& label, const std::string& iconClass = {},
                 std::function<void()> callback = {},
                 std::optional<base::Observable<bool>> subject = {});

protected:
    void Clicked() override;
    void PlaySound() const override;
};

/// One choice among others, in a `RadioGroup`; alone, each tap changes it.
class Radio final : public ChoiceControl {
public:
    std::function<void(Radio& radio)> GroupCallback;

    Radio() : ChoiceControl("radio", "foreground-on-dot") {}

    void SetData(bool value, const std::string& label, const std::string& iconClass = {},
                 std::optional<base::Observable<bool>> subject = {});

protected:
    void Clicked() override;
    void PlaySound() const override;
};

/// Choices of which one holds: the label "group-label", and "radios" with the choices, each in the
/// document "Radio".
class RadioGroup final : public VisualElementWithSubscriptions {
public:
    void SetTitle(const std::string& title);
    /// In the place of earlier ones. Without a valid index none holds.
    void SetData(const std::string& title, const std::vector<std::string>& labels, int selected);
    Radio* AddRadio(bool value, const std::string& label, const std::string& iconClass = {},
                    std::function<void()> selected = {},
                    std::optional<base::Observable<bool>> subject = {});
    /// "grid" or "column".
    void SetRadiolayout(const std::string& layout);
    void SetSelected(Radio& radio);

private:
    std::vector<Radio*> _radios;
};

}  // namespace ui
