#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/ConcurrentMap.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/StateLists.h"
#include "platform/buffs/ActiveBuffs.h"
#include "platform/buffs/IBuffProvider.h"

namespace missions {

using MissionBuffInstance = assets::missions::common::MissionBuffInstance;

/// The buffs that apply to a mission or to one of its encounters, grouped by their source.
struct EncounterBuffsPreview {
    /// Returns all buffs except the active ones.
    std::vector<MissionBuffInstance> AllMissionBuffInstancesForEncounter() const;

    platform::ActiveBuffs::Buffs ActiveMissionBuffs;
    std::vector<MissionBuffInstance> MissionBuffs;
    std::vector<MissionBuffInstance> LocalNodeBuffs;
    std::vector<MissionBuffInstance> GlobalNodeBuffs;
    std::vector<MissionBuffInstance> LinkedNodeBuffs;
};

/// Tells whether an active buff applies to a whole mission or to a single encounter.
namespace MissionsBuffTargetExtras {

using Buff = platform::ActiveBuffs::Buff;
inline constexpr const char* EncounterID = "eid";

/// Returns the encounter that the buff is limited to. Empty for buffs on a whole mission or on
/// anything else.
std::string GetEncounterID(const Buff& buff);
bool IsEncounterScopedActivatedMissionBuff(const Buff& buff);
bool IsMissionWideActivatedMissionBuff(const Buff& buff);
/// The buff can refer to the encounter by its own id or by that of its node.
bool ActivatedMissionBuffAppliesToEncounter(const Buff& buff, const std::string& encounterID,
                                            const std::string& encounterNodeID);

}  // namespace MissionsBuffTargetExtras

/// Provides mission levels for values in buff templates: the level of the mission that the buffs
/// are resolved for, or that of another mission, whose id is the key. Any thread.
class MissionsTemplateSourceProvider : public platform::ITemplateSourceProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "buffs:source:missions";
    static constexpr const char* MISSION_STATE_EXTRA_DATA_KEY = "buffs:ctx:missions:mission_state";
    static constexpr const char* MISSION_LEVEL_KEY = "mission_level";
    using LastStates = base::ConcurrentMap<std::string, MissionStatePtr>;

    /// `states` holds the latest state of each mission, by mission id.
    explicit MissionsTemplateSourceProvider(std::shared_ptr<const LastStates> states)
        : _states(std::move(states)) {}

    /// Sets the mission that the buffs are resolved for.
    static void ApplyMissionStateToContext(platform::BuffTemplateResolutionContext& context,
                                           const MissionState& state);

    std::exception_ptr FillSources(platform::BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override;

private:
    const std::shared_ptr<const LastStates> _states;
};

}  // namespace missions
