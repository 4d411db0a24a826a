#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"
#include "missions/services/missions/common/v1/missions.fwd.h"
#include "missions/services/missions/game/v1/mission.fwd.h"

namespace modes {

enum class FightType : int32_t {
    Encounter = 0,   ///< on a mission's node
    Duel = 1,        ///< against another player
    Standalone = 2,  ///< in a tutorial
    Debug = 3,       ///< configured by a developer
    Trial = 4,       ///< on a trial's ladder
};

/// Identifies the fight that the player is in.
struct FightIdentifier {
    modes::FightType FightType{};
    std::string FightID;
    /// The mission, the tutorial stage or the trial that the fight belongs to.
    std::string MissionID;
    /// The mission's node, or the encounter of a standalone fight.
    std::string NodeID;
    uint32_t Attempt = 0;  ///< of a standalone fight
};

using FightIdentifierPtr = std::shared_ptr<const FightIdentifier>;

enum class FightResultState : int32_t { Win, Loss, Abandon };

/// The server's reply to the report of a fight.
struct FightEnd {
    using EncounterOpResponse = missions::services::missions::game::v1::EncounterOpResponse;

    std::string FightID;
    /// Null unless the fight belongs to a mission or a trial.
    std::shared_ptr<const EncounterOpResponse> EncounterResult;
    // The data that the server wants to be uploaded.
    bool UploadReplay = false;
    bool UploadCombatLog = false;
    std::string FightType;  ///< "encounter", "trial", "standalone", "duel" or "debug"
    missions::services::missions::common::v1::ResolveState ResolveState{};
    economy::ExchangeResultPtr Transaction;  ///< null if there are no rewards
    /// The name of the part of the rewards that is shown separately. May be empty.
    std::string PostMatchExtractName;
    std::vector<std::string> AddressableKeysToLoad;  ///< assets that the next screens need
};

using FightEndPtr = std::shared_ptr<const FightEnd>;

}  // namespace modes
