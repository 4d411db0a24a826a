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
    std::string HeroPoseAddress;  ///< of a hero or a look
    std::string ItemIconAddress;  ///< of anything else
    int32_t ItemQuantity = 0;
    std::string Title, Subtitle, Description;
    std::function<void()> InfoCallback = {};
};

/// A level, with its rewards where there are any.
struct BattlePassColumnData {
    uint32_t LevelNumber = 1;
    BattlePassColumnState TrackState = BattlePassColumnState::Locked;
    std::optional<BattlePassCardData> PremiumCardData, FreeCardData;
};

/// What the season's track shows of a battle pass as that is at present. Levels are known by their
/// places in the config.
namespace BattlePassTrack {

using Pass = pursuits::BattlepassWithState;

/// The active one, now and whenever anything of it changes; null for none.
base::Observable<pursuits::BattlepassPtr> Follow();

bool IsMaxLevel(const Pass& pass);
/// Nothing is left to reach or to claim.
bool IsComplete(const Pass& pass);
/// How far the player is on the way from the level to the next one, from 0 to 1.
float ProgressBehind(const Pass& pass, uint32_t level);

BattlePassColumnState ColumnState(const Pass& pass, int place);
BattlePassCardState CardState(const Pass& pass, int place, BattlePassTrackType track);
/// The level with what it gives, as far as that can be shown. Only the first reward of each track
/// counts. States change, and are for `ColumnState` and `CardState` to tell.
base::Task<BattlePassColumnData> ColumnOf(pursuits::BattlepassPtr pass, int place);

/// The next great reward from that place on which the player hasn't got yet, else the last one;
/// none where there is no great reward.
std::optional<int> ChaseFrom(const Pass& pass, int place);

}  // namespace BattlePassTrack
}  // namespace ui
