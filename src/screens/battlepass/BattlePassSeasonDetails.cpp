/*
 * Follows the active battle pass and writes its name, level and XP into the season's header,
 * handing derived values to the nested progress bar, level badge and countdown. Binding starts the
 * subscription, and its emissions run `ShowPass`. `_end` remembers the end time last given to the
 * countdown, so that XP changes don't restart it.
 */
#include "screens/battlepass/BattlePassSeasonDetails.h"

#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

void BattlePassSeasonDetails::ApplicationBind() {
    WriteText(*this, "max-label", BattlePassStrings::MaxText);
    // Forgotten along with hiding the countdown, so that the next pass sets its end time again and
    // thereby shows it.
    _end.reset();
    Hide(Q<BattlePassDuration>());
    AddSubscription(BattlePassTrack::Follow().WhereNotNull().Subscribe(
        [this](const auto& pass) { ShowPass(*pass); }));
}

void BattlePassSeasonDetails::ShowPass(const pursuits::BattlepassWithState& pass) {
    const auto [level, xp] = pass.Progress();
    const bool isMaxLevel = BattlePassTrack::IsMaxLevel(pass);
    WriteText(*this, "bp-season__title", "<line-height=26>" + pass.Name());
    WriteText(*this, "bp-season__current-xp", std::to_string(xp));
    WriteText(*this, "bp-season__target-xp",
              StringUtils::Format("/ {0} {1}", pass.LevelXPTotal(), CommonStrings::XP));
    EnableClass("bp-season--max-level", isMaxLevel);
    if (auto* const bar = Q<BattlePassProgressBar>()) {
        // The last level has no next one to fill towards, so the bar is full whatever the XP.
        bar->SetCurrentProgress(isMaxLevel ? 1 : BattlePassTrack::ProgressBehind(pass, level));
    }
    if (auto* const badge = Q<BattlePassLevel>()) {
        badge->SetCurrentLevel(level);
        badge->SetIsPremium(pass.PremiumUnlocked());
    }
    if (auto* const duration = Q<BattlePassDuration>(); duration && pass.EndDate() != _end) {
        _end = pass.EndDate();
        duration->SetEndTime(_end);
    }
}

}  // namespace ui
