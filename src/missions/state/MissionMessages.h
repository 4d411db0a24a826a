#pragma once

#include <string>

#include "economy/brokerage/ExchangeResult.h"
#include "missions/assets/missions/common/mission_map.fwd.h"
#include "missions/services/missions/game/v1/mission.fwd.h"

/// Extensions of the messages about missions.
namespace missions::assets::missions::common {

/// True if the zoom limits differ enough for the player to zoom the map.
bool AllowZoom(const MissionPresentable& presentable);

// Localized texts; empty if the text is missing.
std::string Label(const EncounterPresentable& presentable);
std::string Name(const EncounterPresentable& presentable);
std::string Description(const EncounterPresentable& presentable);

}  // namespace missions::assets::missions::common

namespace missions::services::missions::game::v1 {

namespace ProgressStateUtils {

/// True if the mission was started and isn't completed yet, even if it is already won or lost.
bool IsActiveForState(ProgressState state);
/// True if the mission is won or lost, and only has to be completed.
bool IsReadyToCompleteForState(ProgressState state);

}  // namespace ProgressStateUtils

// Null if the reply contains none.
economy::BrokerageListPtr ImmediateRewards(const EncounterOpResponse& reply);
economy::BrokerageListPtr DeferredRewards(const EncounterOpResponse& reply);
economy::ExchangeResultPtr Exchange(const EncounterOpResponse& reply);

bool IsReadyToComplete(const MissionResolved& resolved);
bool Won(const MissionResolved& resolved);
economy::BrokerageListPtr ResolveRewards(const MissionResolved& resolved);
economy::ExchangeResultPtr Exchange(const MissionResolved& resolved);

}  // namespace missions::services::missions::game::v1
