/*
 * Enables an arrow only if the selector isn't disabled, the side isn't locked and `MayStep` allows
 * the direction; changes to these conditions go through `UpdateButtons`. A press only plays a
 * sound and passes the step to the owner, who must then set the new label or amount, as nothing
 * here changes it. Lock sources can be set at any time but are followed only while the selector is
 * bound.
 */
#include "ui/widgets/inputs/Selector.h"

#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/ShapeButtons.h"

namespace ui {

void Selector::Bind() {
    LeftButton = &MustQFromInstance<SelectorButton>(*this, "selector-left-button");
    RightButton = &MustQFromInstance<SelectorButton>(*this, "selector-right-button");
    LeftButton->SetIconClassName("icon-arrow-left");
    RightButton->SetIconClassName("icon-arrow-right");
    LeftButton->ButtonCallback = [this] { OnLeftPressed(); };
    RightButton->ButtonCallback = [this] { OnRightPressed(); };
    // Picks up sources that were set before binding, when the setters could only store them.
    Follow(_left);
    Follow(_right);
    TrovVisualElement::Bind();
}

void Selector::Dispose() {
    // Observers of the locks see them open once the subscriptions have ended. `Source` is kept, so
    // binding again resumes following it.
    for (Side* const side : {&_left, &_right}) {
        side->Following.End();
        side->IsLocked.OnNext(false);
    }
    LeftButton = RightButton = nullptr;
    TrovVisualElement::Dispose();
}

void Selector::Follow(Side& side) {
    side.Following.End();
    // Clears the lock left by the previous source, which would otherwise stay if there is no new
    // source or it hasn't emitted yet.
    side.IsLocked.OnNext(false);
    if (side.Source) {
        side.Following = side.Source->Subscribe([this, &side](bool locked) {
            // Must come before `UpdateButtons`, which reads the lock back from this subject.
            side.IsLocked.OnNext(locked);
            UpdateButtons();
        });
    }
    UpdateButtons();
}

void Selector::SetLeftLockedSource(std::optional<Locks> source) {
    _left.Source = std::move(source);
    if (IsBound()) Follow(_left);
}

void Selector::SetRightLockedSource(std::optional<Locks> source) {
    _right.Source = std::move(source);
    if (IsBound()) Follow(_right);
}

void Selector::UpdateButtons() {
    // The pointers are null before binding and after disposal, so setters may be called then; the
    // state is applied on the next update.
    if (LeftButton) LeftButton->SetIsEnabled(!_isDisabled && !LeftLocked() && MayStep(-1));
    if (RightButton) RightButton->SetIsEnabled(!_isDisabled && !RightLocked() && MayStep(1));
}

void Selector::Step(int step) {
    PlayAudioEvent(AudioEvents::ToggleOn);
    if (const auto callback = SelectorButtonCallback) callback(step);  // it may remove the selector
}

void Selector::SetLabel(const std::string& text) { WriteText(*this, "selector__label", text); }

void Selector::SetDisabled(bool isDisabled, bool removeCallback) {
    SetIsDisabled(isDisabled);
    // Enabling the selector later doesn't bring the callback back; pass false for `removeCallback`
    // if it is to be used again.
    if (isDisabled && removeCallback) SelectorButtonCallback = {};
}

void Selector::SetIsDisabled(bool disabled) {
    _isDisabled = disabled;
    UpdateButtons();
}

void Selector::SetBackgroundStyle(SelectorBackgroundStyle style) {
    static const std::map<SelectorBackgroundStyle, std::string> classes = {
        {SelectorBackgroundStyle::LIGHT, "selector--bg-light"},
        {SelectorBackgroundStyle::DARK, "selector--bg-dark"}};
    _backgroundStyle = style;
    SwapInClassList(*this, style, classes);
}

void Selector::SetSize(SelectorSize size) {
    static const std::map<SelectorSize, std::string> classes = {
        {SelectorSize::SMALL, "selector--small"}, {SelectorSize::MEDIUM, "selector--medium"}};
    _size = size;
    SwapInClassList(*this, size, classes);
}

void Selector::UpdateElement() {
    // Reapplies the stored values, so the defaults get their classes even if no setter was called.
    SetBackgroundStyle(_backgroundStyle);
    SetSize(_size);
    UpdateButtons();
}

void Selector::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("background-style", &Selector::SetBackgroundStyle);
    attributes.Add("size", &Selector::SetSize);
    attributes.Add("is-disabled", &Selector::SetIsDisabled);
}

void MinMaxSelector::Bind() {
    // Must run first, because it finds the two arrows used below.
    Selector::Bind();
    LeftButton->HoldCallback = [this] { OnLeftPressed(); };
    RightButton->HoldCallback = [this] { OnRightPressed(); };
    auto* const max = TryQFromInstance<SelectorButton>(*this, "selector__max-button");
    if (!max) return;
    max->SetLabel(CommonStrings::Max);
    max->ButtonCallback = [this] {
        if (const auto callback = MaxButtonCallback) callback();
    };
}

void MinMaxSelector::UpdateElement() {
    SetLabel(std::to_string(_amount));
    Selector::UpdateElement();
}

bool MinMaxSelector::MayStep(int step) const {
    // The comparisons are strict: with bounds 0 and 5, the left arrow is off at 0 and the right
    // one at 5. An amount of 7 turns off only the right arrow, so the player can still step back
    // into the range.
    return step < 0 ? !_min || *_min < _amount : !_max || _amount < *_max;
}

void MinMaxSelector::SetMin(std::optional<int> min) {
    _min = min;
    UpdateButtons();
}

void MinMaxSelector::SetMax(std::optional<int> max) {
    // Doesn't adjust the amount, even if it now lies outside; only the arrows react.
    _max = max;
    UpdateButtons();
}

void MinMaxSelector::SetAmount(int amount) {
    _amount = amount;
    SetLabel(std::to_string(amount));
    UpdateButtons();
}

void MinMaxSelector::DeclareAttributes(toolkit::Attributes& attributes) const {
    Selector::DeclareAttributes(attributes);
    // The lambda turns the plain number of the attribute into the optional that the setter takes,
    // so an attribute can set a bound but not remove it.
    attributes.Add<int>("min", [](Element& element, int min) {
        static_cast<MinMaxSelector&>(element).SetMin(min);
    });
    attributes.Add("amount", &MinMaxSelector::SetAmount);
    attributes.Add<int>("max", [](Element& element, int max) {
        static_cast<MinMaxSelector&>(element).SetMax(max);
    });
    attributes.Add("show-max-button", &MinMaxSelector::SetShowMaxButton);
}

}  // namespace ui
