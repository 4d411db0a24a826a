#pragma once

#include <optional>

#include "base/Fields.h"
#include "base/Observable.h"
#include "base/Task.h"
#include "pursuits/battlepasses/BattlepassWithState.h"
#include "ui/widgets/base/Rarity.h"

namespace ui {

enum class BattlePassCardType : int32_t { Hero, Item, Cosmetic };
ENUM_NAMES(BattlePassCardType, Hero, Item, Cosmetic)
enum class BattlePassTrackType : int32_t { Premium, Free };
ENUM_NAMES(BattlePassTrackType, Premium, Free)
enum class BattlePassCardState : int32_t { Unspecified, Locked, Ready, Claimed };
ENUM_NAMES(BattlePassCardState, Unspecified, Locked, Ready, Claimed)
enum class BattlePassColumnState : int32_t { Unspecified, Locked, Milestone, Complete };
ENUM_NAMES(BattlePassColumnState, Unspecified, Locked, Milestone, Complete)

/// A level's reward on one of the tracks.
struct BattlePassCardData {
    BattlePassCardType CardType = BattlePassCardType::Item;
    BattlePassCardState State = BattlePassCardState::Unspecified;
    ui::Rarity Rarity = Rarity::Unspecified;
    std::string HeroPoseAddress;  ///< of a hero or a cosmetic
    std::string ItemIconAddress;  ///< of any other reward
    int32_t ItemQuantity = 0;
    std::string Title, Subtitle, Description;
    std::function<void()> InfoCallback = {};
};

/// A level and its rewards, if it has any.
struct BattlePassColumnData {
    uint32_t LevelNumber = 1;
    BattlePassColumnState TrackState = BattlePassColumnState::Locked;
    std::optional<BattlePassCardData> PremiumCardData, FreeCardData;
};

/// Derives what the season's track shows from the current state of a battle pass. A `place` is the
/// index of a level in the config.
namespace BattlePassTrack {

using Pass = pursuits::BattlepassWithState;

/// Emits the active battle pass now and whenever it changes; null if there is none.
base::Observable<pursuits::BattlepassPtr> Follow();

bool IsMaxLevel(const Pass& pass);
/// True if there is no level left to reach and no reward left to claim.
bool IsComplete(const Pass& pass);
/// Returns the progress from `level` to the next level, from 0 to 1.
float ProgressBehind(const Pass& pass, uint32_t level);

BattlePassColumnState ColumnState(const Pass& pass, int place);
BattlePassCardState CardState(const Pass& pass, int place, BattlePassTrackType track);
/// Loads the level's rewards for display, as far as they can be shown. Only the first reward of
/// each track is used. The states are left at their defaults, since they change: get them from
/// `ColumnState` and `CardState`.
base::Task<BattlePassColumnData> ColumnOf(pursuits::BattlepassPtr pass, int place);

/// Returns the first place from `place` on whose major reward (`is_chase` in the config) the player
/// hasn't claimed yet, or else the last place with a major reward. Returns nullopt if the season
/// has none.
std::optional<int> ChaseFrom(const Pass& pass, int place);

}  // namespace BattlePassTrack
}  // namespace ui
