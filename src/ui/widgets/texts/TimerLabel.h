#pragma once

#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A countdown in its part "label". The style sheet shows its state, by the classes "active",
/// "urgent", "locked" and "expired".
class TimerLabel : public VisualElementWithSubscriptions {
public:
    void SetTimerData(TimerLabelData data);
    /// Without a value, the state stays the same.
    void SetTimerState(std::optional<TimerLabelState> state);
    TimerLabelState CurState() const { return _curState; }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnAttach() override { Count(); }
    void Dispose() override;
    void UpdateTimerState();

private:
    void Count();

    TimerLabelState _curState = TimerLabelState::ACTIVE;
    TimerLabelData _data;
    std::optional<CountdownLabelController> _countdown;
};

/// A countdown on a ribbon, which shows its state from the start.
class TimerLabelRibbon final : public TimerLabel {
protected:
    void Awake() override { UpdateTimerState(); }
};

/// A fixed duration, in its part "text-value".
class TimerText final : public TrovVisualElement {
public:
    void SetTimeDuration(base::Ticks duration);

protected:
    void UpdateElement() override;

private:
    base::Ticks _duration{};
};

}  // namespace ui
