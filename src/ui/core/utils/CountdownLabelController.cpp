/*
 * Writes the time left until a target into a label, twice per second. `Start` resets the label,
 * subscribes to an interval and ticks once at once; `OnTick` compares the target with the server's
 * time, composes the text and reports completion. `Stop` ends the ticks but leaves the completion
 * flag alone, so a restarted controller doesn't call `Completed` again.
 */
#include "ui/core/utils/CountdownLabelController.h"

#include "base/CompositeFormat.h"
#include "base/Operators.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/utils/AvailabilityWindow.h"

namespace ui {
namespace {

using namespace std::chrono_literals;

using namespace CommonStrings;

std::string WithUnit(int64_t count, const Text& unit) {
    return base::CompositeFormat(std::string(unit), count);
}

// Leaves out a second unit of zero, so 14 days are shown as two weeks without "0" days.
std::string TwoUnits(int64_t count, const Text& unit, int64_t rest, const Text& restUnit) {
    return WithUnit(count, unit) + (rest == 0 ? "" : " " + WithUnit(rest, restUnit));
}

}  // namespace

std::string CountdownLabelController::FormatTimeRemaining(base::Ticks remaining,
                                                          FormatSpecificity specificity) {
    using std::chrono::ceil, std::chrono::floor;
    if (specificity == FormatSpecificity::Basic) {
        const int64_t days = ceil<std::chrono::days>(remaining).count();
        // Days are rounded up first: 16 days and 2 hours become 17, shown as 2 weeks and 3 days.
        // The limits lie one unit below the larger unit so that rounding up never shows 7 days, 24
        // hours or 60 minutes; 6 days and 1 hour become 1 week.
        if (remaining > 6 * 24h) return TwoUnits(days / 7, Weeks, days % 7, Days);
        if (remaining > 23h) return WithUnit(days, Days);
        if (remaining > 59min) return WithUnit(ceil<std::chrono::hours>(remaining).count(), Hours);
        return WithUnit(ceil<std::chrono::minutes>(remaining).count(), Minutes);
    }
    const int64_t seconds = floor<std::chrono::seconds>(remaining).count();
    const int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    if (specificity == FormatSpecificity::Detailed) {
        if (days >= 7) return TwoUnits(days / 7, Weeks, days % 7, Days);
        // For 29 hours and 40 minutes, `days` is 1 and `hours % 24` is 5; the minutes are dropped.
        if (days > 0) return TwoUnits(days, Days, hours % 24, Hours);
        if (hours > 0) return TwoUnits(hours, Hours, minutes % 60, Minutes);
        // At least 1, so the last minute doesn't read as zero while time remains.
        return WithUnit(std::max<int64_t>(minutes, 1), Minutes);
    }
    return (days > 0 ? std::to_string(days) + ":" : "") +
           (hours % 24 > 0 ? std::to_string(hours % 24) + ":" : "") +
           base::CompositeFormat("{0}:{1:00}", minutes % 60, seconds % 60);
}

void CountdownLabelController::Start(base::UtcTime target) {
    Stop();
    _target = target;
    _ticks = base::Interval(500ms).Subscribe([this] { OnTick(); });
    // Shows the text without waiting for the first interval. It must come last, since the
    // completion callback may destroy this object.
    OnTick();
}

void CountdownLabelController::Stop() {
    _ticks.End();
    _label.SetText("");
}

void CountdownLabelController::OnTick() {
    const base::Ticks remaining = _target - AvailabilityWindow::ServerNow();
    const bool isOver = remaining <= base::Ticks::zero();
    std::string text =
        isOver ? _options.CompletedText : FormatTimeRemaining(remaining, _options.Format);
    if (!isOver && !_options.Prefix.empty()) text = _options.Prefix + " " + text;
    if (!isOver && !_options.Suffix.empty()) text += " " + _options.Suffix;
    // Most ticks give the same text, so the label is only touched when it changes.
    if (text != _label.Text()) _label.SetText(text);
    // The flag is set only once time is up, because `||` skips the exchange before that. Later
    // ticks find it set and return.
    if (!isOver || std::exchange(_hasCompleted, true)) return;
    const auto completed = _options.Completed;  // copied, since it may destroy this object
    if (completed) completed();
}

}  // namespace ui
