/*
 * Implements checkboxes, radios and groups of radios on a shared base. A click reaches the base,
 * which leaves its meaning to Clicked: a checkbox toggles and calls back, while a radio in a group
 * asks the group, which switches the others off. SetValue is the common way to change state, with
 * its animation and sound, but it never runs a selection callback. A choice can also follow an
 * observable, which is subscribed to only while the choice is in a panel.
 */
#include "ui/widgets/inputs/Choices.h"

#include "toolkit/controls/Button.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/FEButton.h"

namespace ui {

using engine::Ease;

namespace {
/// The width of a choice. Choices with long labels get twice as much.
constexpr float ChoiceWidth = 120;
}  // namespace

void AnimateCheck(Animation& anim, toolkit::Element& ground, toolkit::Element& mark, bool on) {
    const auto sequence = anim.Begin();
    if (on) {
        // Switching off fades the ground to 0, so it must be made visible again before it grows.
        ground.InlineStyle().SetOpacity(1);
        sequence->Insert(0, MarbolenTween::ScaleFromTo(ground, 0.15f, 0.5f, 1));
        sequence->Insert(0, MarbolenTween::ScaleFromTo(mark, 0.2f, 0, 1.75f));
        // Starts when the first tween ends: the mark grows to 1.75 times its size in 0.2 seconds
        // and then settles back to 1.
        sequence->Insert(0.2f, MarbolenTween::Scale(mark, 1, 0.25f, Ease::OutBack));
    } else {
        sequence->Insert(0, MarbolenTween::Fade(ground, 0, 0.15f, Ease::InCirc));
        sequence->Insert(0, MarbolenTween::Scale(mark, 0, 0.25f, Ease::InBack));
    }
}

void ChoiceControl::Bind() {
    if (auto* const button = Q<toolkit::Button>()) {
        Subs.Add(button->OnClicked([this] {
            if (auto* const notifier = Q<ButtonInteractionNotifier>()) notifier->Show();
            Clicked();
        }));
    }
}

// Subscribes again to the observable that was stored earlier, perhaps before there was a panel.
void ChoiceControl::OnAttach() { Follow(std::move(_value)); }

void ChoiceControl::Follow(std::optional<base::Observable<bool>> value) {
    // Ends the former subscription first, so that two observables can't both set the value.
    _following.End();
    _value = std::move(value);
    // Without a panel the observable is only kept; OnAttach comes back here with it.
    if (!_value || !GetPanel()) return;
    _following = _value->Subscribe([this](bool now) {
        // Equal values are ignored, otherwise they would replay the animation and the sound.
        if (now != _isActive) SetValue(now);
    });
    Subs.Add(base::Subscription([this] { _following.End(); }));
}

void ChoiceControl::SetValue(bool value, bool skipAnim) {
    // Set before PlaySound, which chooses the sound by the new state.
    _isActive = value;
    Element* const ground = Q("foreground-on-bg");
    Element* const mark = Q(_mark);
    if (ground && mark) AnimateCheck(_anim, *ground, *mark, value);
    // Skipping the animation doesn't skip the sound.
    if (skipAnim) _anim.End(true);
    PlaySound();
}

void ChoiceControl::SetLabel(const std::string& text) {
    WriteText(*this, _kind + "__label", text);
    EnableClass(_kind + "--has-label", !text.empty());
}

void ChoiceControl::SetIconClass(const std::string& iconClass) {
    ReplaceClass(Q(_kind + "__icon"), _iconClass, iconClass);
    EnableClass(_kind + "--has-icon", !iconClass.empty());
}

void Checkbox::SetData(bool value, const std::string& label, const std::string& iconClass,
                       std::function<void()> callback,
                       std::optional<base::Observable<bool>> subject) {
    SetLabel(label);
    SetIconClass(iconClass);
    SelectedCallback = std::move(callback);
    SetValue(value, true);
    // Followed last, so a value that arrives from the observable replaces the given one.
    Follow(std::move(subject));
}

void Checkbox::Clicked() {
    SetValue(!IsActive());
    // Calls a copy, so the callback may replace SelectedCallback, for example through SetData,
    // while it runs.
    if (const auto callback = SelectedCallback) callback();
}

void Checkbox::PlaySound() const {
    PlayAudioEvent(IsActive() ? AudioEvents::ToggleOn : AudioEvents::ToggleOff);
}

void Radio::SetData(bool value, const std::string& label, const std::string& iconClass,
                    std::optional<base::Observable<bool>> subject) {
    SetLabel(label);
    SetIconClass(iconClass);
    // A radio that already has the value stays as it is, without a sound.
    if (value != IsActive()) SetValue(value, true);
    Follow(std::move(subject));
}

void Radio::Clicked() {
    // In a group the radio doesn't change itself, so a click on the chosen one can't switch it
    // off.
    if (const auto callback = GroupCallback) return callback(*this);
    SetValue(!IsActive());
}

void Radio::PlaySound() const {
    // Only switching on is heard, so a change within a group gives one sound and not two.
    if (IsActive()) PlayAudioEvent(AudioEvents::ToggleOn);
}

void RadioGroup::SetTitle(const std::string& title) { WriteText(*this, "group-label", title); }

void RadioGroup::SetData(const std::string& title, const std::vector<std::string>& labels,
                         int selected) {
    if (Element* const holder = Q("radios")) holder->Clear();
    // The list holds plain pointers to the radios just removed from the holder, so it must be
    // emptied with it.
    _radios.clear();
    SetTitle(title);
    for (const std::string& label : labels) {
        // The size of the list is the index of the radio about to be added: with `selected` 1 the
        // second one is active, with -1 none is.
        const bool holds = std::ssize(_radios) == selected;
        AddRadio(holds, label);
    }
}

Radio* RadioGroup::AddRadio(bool value, const std::string& label, const std::string& iconClass,
                            std::function<void()> selected,
                            std::optional<base::Observable<bool>> subject) {
    Element* const holder = Q("radios");
    if (!holder) return nullptr;
    auto* const radio = &AddInstance<Radio>(*holder);
    radio->SetData(value, label, iconClass, std::move(subject));
    radio->SelectedCallback = std::move(selected);
    radio->GroupCallback = [this](Radio& chosen) { SetSelected(chosen); };
    // Keeps the choices aligned in columns, whatever the length of their labels.
    radio
        ->On<toolkit::GeometryEvent>([radio](auto&) {
            // A choice 150 wide is set to 240. The event that this causes sets the same width
            // again, so it settles.
            if (radio->Layout().width > ChoiceWidth) {
                radio->InlineStyle().SetWidth(toolkit::Length(2 * ChoiceWidth));
            }
        })
        .Keep();
    _radios.push_back(radio);
    return radio;
}

void RadioGroup::SetRadiolayout(const std::string& layout) {
    Element* const holder = Q("radios");
    if (!holder) return;
    // Other names leave the direction unchanged.
    if (layout == "grid") holder->InlineStyle().SetFlexDirection(toolkit::FlexDirection::Row);
    if (layout == "column") holder->InlineStyle().SetFlexDirection(toolkit::FlexDirection::Column);
}

void RadioGroup::SetSelected(Radio& chosen) {
    for (Radio* const radio : _radios) {
        // Touches only radios whose state is wrong, so choosing the active one again animates
        // nothing, though its callback still runs.
        if (radio->IsActive() != (radio == &chosen)) radio->SetValue(radio == &chosen);
    }
    // Called after the radios have changed, so the callback sees the final selection.
    if (const auto callback = chosen.SelectedCallback) callback();
}

}  // namespace ui
