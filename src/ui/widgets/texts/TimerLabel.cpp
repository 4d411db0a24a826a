/*
 * Shows times as text: a countdown to an expiry, and a fixed duration. The countdown is rebuilt
 * from the stored data when the label is attached or gets new data, so it can go on after a
 * detachment. The state is set by the caller and changes the style classes; it isn't derived from
 * the expiry.
 */
#include "ui/widgets/texts/TimerLabel.h"

#include "base/CompositeFormat.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void TimerLabel::SetTimerData(TimerLabelData data) {
    _data = std::move(data);
    SetTimerState(_data.State);
    // Before binding, the data is just stored, and OnAttach starts the countdown.
    if (IsBound()) Count();
}

void TimerLabel::Count() {
    // The old countdown has to end first, as the new one is for the same label.
    if (_countdown) _countdown->Stop();
    _countdown.reset();
    auto* const label = Q<toolkit::Label>("label");
    if (!label || !_data.Expiry) return;
    using Controller = CountdownLabelController;
    _countdown.emplace(*label,
                       Controller::Options{.Prefix = _data.Prefix,
                                           .Suffix = _data.Suffix,
                                           .CompletedText = _data.CompletedText,
                                           .Format = Controller::FormatSpecificity::Detailed});
    _countdown->Start(*_data.Expiry);
}

void TimerLabel::Dispose() {
    // Ends the countdown before the base class disposes of the element.
    _countdown.reset();
    VisualElementWithSubscriptions::Dispose();
}

void TimerLabel::SetTimerState(std::optional<TimerLabelState> state) {
    // A new label starts as ACTIVE, so setting ACTIVE first changes no class.
    if (!state || *state == _curState) return;
    _curState = *state;
    UpdateTimerState();
}

void TimerLabel::UpdateTimerState() {
    static const std::map<TimerLabelState, std::string> classes = {
        {TimerLabelState::ACTIVE, "active"},
        {TimerLabelState::URGENT, "urgent"},
        {TimerLabelState::LOCKED, "locked"},
        {TimerLabelState::EXPIRED, "expired"}};
    SwapInClassList(*this, _curState, classes);
}

void TimerLabel::DeclareAttributes(toolkit::Attributes& attributes) const {
    VisualElementWithSubscriptions::DeclareAttributes(attributes);
    attributes.Add<TimerLabelState>("cur-state", [](Element& element, TimerLabelState state) {
        static_cast<TimerLabel&>(element).SetTimerState(state);
    });
}

void TimerText::SetTimeDuration(base::Ticks duration) {
    _duration = duration;
    UpdateElement();
}

void TimerText::UpdateElement() {
    auto* const label = Q<toolkit::Label>("text-value");
    if (!label) return;
    // A duration of 2 h 5 min is 125 minutes, shown as 2H 5M.
    const auto minutes = std::chrono::floor<std::chrono::minutes>(_duration).count();
    label->SetText(base::CompositeFormat("{0}H {1}M", minutes / 60 % 24, minutes % 60));
}

}  // namespace ui
