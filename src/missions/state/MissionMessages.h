#pragma once

#include <string>

#include "economy/brokerage/ExchangeResult.h"
#include "missions/assets/missions/common/mission_map.fwd.h"
#include "missions/services/missions/game/v1/mission.fwd.h"

/// What the messages of missions do beyond their fields.
namespace missions::assets::missions::common {

/// Whether the player may zoom the map: there is some room between the limits.
bool AllowZoom(const MissionPresentable& presentable);

// As the player reads them; empty where the text is missing.
std::string Label(const EncounterPresentable& presentable);
std::string Name(const EncounterPresentable& presentable);
std::string Description(const EncounterPresentable& presentable);

}  // namespace missions::assets::missions::common

namespace missions::services::missions::game::v1 {

namespace ProgressStateUtils {

/// Started and not yet completed, whatever came of it.
bool IsActiveForState(ProgressState state);
/// Played to its end, so that only the completion is missing.
bool IsReadyToCompleteForState(ProgressState state);

}  // namespace ProgressStateUtils

// Null where the reply has none.
economy::BrokerageListPtr ImmediateRewards(const EncounterOpResponse& reply);
economy::BrokerageListPtr DeferredRewards(const EncounterOpResponse& reply);
economy::ExchangeResultPtr Exchange(const EncounterOpResponse& reply);

bool IsReadyToComplete(const MissionResolved& resolved);
bool Won(const MissionResolved& resolved);
economy::BrokerageListPtr ResolveRewards(const MissionResolved& resolved);
economy::ExchangeResultPtr Exchange(const MissionResolved& resolved);

}  // namespace missions::services::missions::game::v1
