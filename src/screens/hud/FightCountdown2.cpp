/*
 * Restarts a pulse when the bound label text changes, and provides a tester that feeds such texts
 * through a shared data object.
 */
#include "screens/hud/FightCountdown2.h"

#include "toolkit/core/Event.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void FightCountdown2::Bind() {
    RegisterPropertyChangeCallback("Label", [this] { PulseClass(*this, "pulse", "reset"); });
}

void FightCountdownTester::Bind() {
    _data->SetLabel("Wait for Click");
    MustQFromInstance<FightCountdown2>(*this, "fight-countdown").SetDataSource(_data);
    AddSubscription(
        MustQ(*this, "trigger").On<toolkit::ClickEvent>([this](auto&) { OnTriggerClicked(); }));
}

void FightCountdownTester::OnTriggerClicked() {
    static constexpr const char* labels[] = {"3", "2", "1", "Fight!"};
    constexpr int second = 1000;
    // Both scheduled callbacks share this index, which outlives the click handler. It starts at 0
    // for each click and stops the schedule at 4, after "Fight!".
    const auto next = std::make_shared<size_t>(0);
    Schedule([this, next](auto) { _data->SetLabel(labels[(*next)++]); })
        ->Every(second)
        ->Until([next] { return *next == std::size(labels); });
}

}  // namespace ui
