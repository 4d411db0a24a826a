/*
 * Names the texts of the fight HUD, of the banners after a fight and of the events screen. The
 * constants hold just ids, without literals or conversions, and some of those ids belong to the
 * groups of other screens.
 */
#pragma once

#include "ui/core/strings/Text.h"

namespace ui {

/// The HUD of a fight.
namespace HudStrings {
// Quitting has two pairs of title and description, this one and one for PVP. Take both parts from
// the same pair.
inline constexpr Text FightQuitTitleText{"ID_FIGHT_HUD_BASE_QUIT_TITLE"};
inline constexpr Text FightQuitDescText{"ID_FIGHT_HUD_BASE_QUIT_DESCRIPTION"};
inline constexpr Text PVPFightQuitTitleText{"ID_FIGHT_HUD_BASE_PVP_QUIT_TITLE"};
inline constexpr Text PVPFightQuitDescText{"ID_FIGHT_HUD_BASE_PVP_QUIT_DESCRIPTION"};
inline constexpr Text UnreportedText{"ID_FIGHT_HUD_BASE_UNREPORTED"};
inline constexpr Text FightText{"ID_FIGHT_HUD_BASE_FIGHT"};
inline constexpr Text PauseSettingsTab{"ID_FIGHT_HUD_BASE_PAUSE_SETTINGS"};
inline constexpr Text PauseControlsTab{"ID_FIGHT_HUD_BASE_PAUSE_CONTROLS"};
// Has its own id, apart from CommonStrings::HitsText.
inline constexpr Text HitsText{"ID_FIGHT_HUD_BASE_HITS"};
// The four ratings of a combo, from lowest to highest. They carry no thresholds, so the code that
// shows them has to choose.
inline constexpr Text WeakComboText{"ID_FIGHT_CALLOUTS_BASE_COMBO_WEAK"};
inline constexpr Text DecentComboText{"ID_FIGHT_CALLOUTS_BASE_COMBO_DECENT"};
inline constexpr Text GoodComboText{"ID_FIGHT_CALLOUTS_BASE_COMBO_GOOD"};
inline constexpr Text GreatComboText{"ID_FIGHT_CALLOUTS_BASE_COMBO_GREAT"};
}  // namespace HudStrings

/// The banners after a fight.
namespace BannerStrings {
// Title and description of one banner.
inline constexpr Text SelectRewards{"ID_SCREENS_BANNERS_BASE_SELECT_REWARDS"};
inline constexpr Text SelectRewardsDescription{"ID_SCREENS_BANNERS_BASE_SELECT_REWARDS_DESC"};
inline constexpr Text Victory{"ID_SCREENS_BANNERS_BASE_VICTORY"};
inline constexpr Text Defeat{"ID_SCREENS_BANNERS_BASE_DEFEAT"};
// Given and received damage are easily swapped, since the compiler sees the same type.
inline constexpr Text DamageGiven{"ID_SCREENS_BANNERS_BASE_DAMAGE_GIVEN"};
inline constexpr Text DamageReceived{"ID_SCREENS_BANNERS_BASE_DAMAGE_RECEIVED"};
// The longest streak and the total of hits are separate figures with separate labels.
inline constexpr Text MaxStreak{"ID_SCREENS_BANNERS_BASE_MAX_STREAK"};
inline constexpr Text TotalHits{"ID_SCREENS_BANNERS_BASE_TOTAL_HITS"};
inline constexpr Text MatchTime{"ID_SCREENS_BANNERS_BASE_MATCH_TIME"};
inline constexpr Text LevelSubtitle{"ID_SCREENS_BANNERS_BASE_LEVEL_SUBTITLE"};
inline constexpr Text BattleStats{"ID_SCREENS_BANNERS_BASE_BATTLE_STATS"};
inline constexpr Text RewardsUnlocked{"ID_SCREENS_BANNERS_BASE_REWARDS_UNLOCKED"};
inline constexpr Text RankNum{"ID_SCREENS_BANNERS_BASE_RANK_NUM"};
inline constexpr Text MaxLevelDesc{"ID_SCREENS_BANNERS_BASE_MAX_LEVEL_DESC"};
}  // namespace BannerStrings

/// The screen of events.
namespace EventsStrings {
inline constexpr Text Events{"ID_SCREENS_EVENTS_BASE_EVENTS"};
// The id belongs to the missions screen, so its wording is shared with that screen, not owned by
// events.
inline constexpr Text RecommendedPower{"ID_SCREENS_MISSIONS_BASE_RECOMMENDED_POWER"};
// A common id, so a change to its text isn't limited to events.
inline constexpr Text ComingSoon{"ID_COMMON_SCREENS_BASE_COMING_SOON"};
inline constexpr Text SuccessionBookLock{"ID_SCREENS_EVENTS_BASE_SUCCESSION_LOCK"};
}  // namespace EventsStrings

}  // namespace ui
