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
    Standalone = 2,  ///< of a tutorial
    Debug = 3,       ///< put together by a developer
    Trial = 4,       ///< on a trial's ladder
};

/// The fight that the player is in.
struct FightIdentifier {
    modes::FightType FightType{};
    std::string FightID;
    /// What the fight belongs to: the mission, the tutorial's stage or the trial.
    std::string MissionID;
    /// The node, or the standalone fight's encounter.
    std::string NodeID;
    uint32_t Attempt = 0;  ///< of a standalone fight
};

using FightIdentifierPtr = std::shared_ptr<const FightIdentifier>;

enum class FightResultState : int32_t { Win, Loss, Abandon };

/// What the server answered to a fight's report.
struct FightEnd {
    using EncounterOpResponse = missions::services::missions::game::v1::EncounterOpResponse;

    std::string FightID;
    std::shared_ptr<const EncounterOpResponse> EncounterResult;  ///< null for other fights
    // What the server wants to have.
    bool UploadReplay = false;
    bool UploadCombatLog = false;
    std::string FightType;  ///< "encounter", "trial", "standalone", "duel" or "debug"
    missions::services::missions::common::v1::ResolveState ResolveState{};
    economy::ExchangeResultPtr Transaction;  ///< null for no rewards
    /// The part of the rewards that is shown by itself; may be empty.
    std::string PostMatchExtractName;
    std::vector<std::string> AddressableKeysToLoad;  ///< what is shown next needs them
};

using FightEndPtr = std::shared_ptr<const FightEnd>;

}  // namespace modes
