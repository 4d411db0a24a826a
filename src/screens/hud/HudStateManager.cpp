/*
 * Turns the seconds that a fight reports into a clock, countdown bursts and sounds. The manager
 * forwards each value to an element if one is registered, and the elements decide whether and how
 * to show it. The clock skips repeated values, while the countdown shows a burst for each call.
 */
#include "screens/hud/HudStateManager.h"

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/FightStrings.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/texts/ComicBurst.h"

namespace ui {

void MatchTimer::Bind() {
    Utils::IgnoreDownTheHierarchy(this, true);
    SetVisible(this, _lastSeconds >= 0);
}

void MatchTimer::SetSeconds(int totalSeconds) {
    // Negative values are reserved for "no time set yet", so they must not get into
    // `_lastSeconds`.
    totalSeconds = std::max(totalSeconds, 0);
    auto* const label = Q<toolkit::Label>("timer-label");
    auto* const outline = Q<toolkit::Label>("timer-label-outline");
    // Without both labels the time isn't remembered, so the same value can still be shown later.
    if (!label || !outline || totalSeconds == _lastSeconds) return;
    if (_lastSeconds < 0) ui::Show(this);
    _lastSeconds = totalSeconds;
    // 125 seconds become "02:05".
    const std::string text =
        base::CompositeFormat("{0:00}:{1:00}", totalSeconds / 60, totalSeconds % 60);
    label->SetText(text);
    outline->SetText(text);
    EnableClass("match-timer--urgent", totalSeconds <= 10);
}

void FightCountdown::SetLabel(const std::string& text) {
    auto& burst = AddInstance<ComicBurst>(*this);
    burst.Parent()->AddClass("fight-countdown__burst");
    // Each text gets its own burst, which has to remove itself or they would pile up.
    burst.DoRemoveOnComplete = true;
    burst.SetLabel(text);
    burst.Show();
}

void HudStateManager::UpdateMatchTime(int seconds) {
    if (FightMatchTimer) FightMatchTimer->SetSeconds(seconds);
}

void HudStateManager::UpdateCountdown(int secondsRemaining) {
    if (DebugDisable || secondsRemaining < 0 || secondsRemaining > 3) return;
    const bool isStart = secondsRemaining == 0;
    const std::string count = std::to_string(secondsRemaining);
    if (Countdown) Countdown->SetLabel(isStart ? std::string(HudStrings::FightText) : count);
    // Plays even if there is no countdown element. The name ends in "3", "2", "1" or "Fight".
    PlayAudioEvent("event:/Sfx/_UI/Fight/UI_Fight_Countdown_" + (isStart ? "Fight" : count));
}

}  // namespace ui
