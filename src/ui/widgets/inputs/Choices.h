#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/tween/Animation.h"

namespace toolkit {
class Label;
}

namespace ui {

/// Animates a mark and the background behind it, in or out.
void AnimateCheck(Animation& anim, toolkit::Element& ground, toolkit::Element& mark, bool on);

/// Base class of check boxes and radio buttons, which are on or off and have an icon and a label.
/// `kind` is the prefix of their parts, "<kind>__icon" and "<kind>__label", and of their classes,
/// "<kind>--has-icon" and "<kind>--has-label".
class ChoiceControl : public VisualElementWithSubscriptions {
public:
    std::function<void()> SelectedCallback;

    bool IsActive() const { return _isActive; }
    void SetValue(bool value, bool skipAnim = false);
    void SetLabel(const std::string& text);
    /// Takes the style class that sets the image.
    void SetIconClass(const std::string& iconClass);

protected:
    /// `mark` is the part that is visible while the control is on, on top of "foreground-on-bg".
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

/// A check box that is toggled by taps.
class Checkbox final : public ChoiceControl {
public:
    Checkbox() : ChoiceControl("checkbox", "foreground-on-check") {}

    /// Replaces all previous data. If there is a `subject`, the check box follows its value.
    void SetData(bool value, const std::string& label, const std::string& iconClass = {},
                 std::function<void()> callback = {},
                 std::optional<base::Observable<bool>> subject = {});

protected:
    void Clicked() override;
    void PlaySound() const override;
};

/// A radio button in a `RadioGroup`. Outside of a group, it is toggled by taps.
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

/// Radio buttons of which one is selected: the label "group-label", and "radios" with an instance
/// of the document "Radio" for each.
class RadioGroup final : public VisualElementWithSubscriptions {
public:
    void SetTitle(const std::string& title);
    /// Replaces the previous choices. If the index is invalid, none is selected.
    void SetData(const std::string& title, const std::vector<std::string>& labels, int selected);
    Radio* AddRadio(bool value, const std::string& label, const std::string& iconClass = {},
                    std::function<void()> selected = {},
                    std::optional<base::Observable<bool>> subject = {});
    /// Takes "grid" or "column".
    void SetRadiolayout(const std::string& layout);
    void SetSelected(Radio& radio);

private:
    std::vector<Radio*> _radios;
};

}  // namespace ui
