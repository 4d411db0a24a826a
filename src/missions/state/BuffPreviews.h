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

/// The buffs that hold in a mission, or in one of its encounters, by where they come from.
struct EncounterBuffsPreview {
    /// All but the active ones.
    std::vector<MissionBuffInstance> AllMissionBuffInstancesForEncounter() const;

    platform::ActiveBuffs::Buffs ActiveMissionBuffs;
    std::vector<MissionBuffInstance> MissionBuffs;
    std::vector<MissionBuffInstance> LocalNodeBuffs;
    std::vector<MissionBuffInstance> GlobalNodeBuffs;
    std::vector<MissionBuffInstance> LinkedNodeBuffs;
};

/// Which of the active buffs on a mission are for the whole of it and which for one encounter.
namespace MissionsBuffTargetExtras {

using Buff = platform::ActiveBuffs::Buff;
inline constexpr const char* EncounterID = "eid";

/// Empty for a buff on all of a mission, and on anything else.
std::string GetEncounterID(const Buff& buff);
bool IsEncounterScopedActivatedMissionBuff(const Buff& buff);
bool IsMissionWideActivatedMissionBuff(const Buff& buff);
/// The buff may name the encounter or its node.
bool ActivatedMissionBuffAppliesToEncounter(const Buff& buff, const std::string& encounterID,
                                            const std::string& encounterNodeID);

}  // namespace MissionsBuffTargetExtras

/// Lets the values of buff templates depend on a mission's level: of the one that the buffs are
/// resolved for, or of one whose id is the key. Any thread.
class MissionsTemplateSourceProvider : public platform::ITemplateSourceProvider {
public:
    static constexpr const char* PROVIDER_TYPE = "buffs:source:missions";
    static constexpr const char* MISSION_STATE_EXTRA_DATA_KEY = "buffs:ctx:missions:mission_state";
    static constexpr const char* MISSION_LEVEL_KEY = "mission_level";
    using LastStates = base::ConcurrentMap<std::string, MissionStatePtr>;

    /// `states` are the missions' last ones, by their ids.
    explicit MissionsTemplateSourceProvider(std::shared_ptr<const LastStates> states)
        : _states(std::move(states)) {}

    /// Makes it the mission that the buffs are resolved for.
    static void ApplyMissionStateToContext(platform::BuffTemplateResolutionContext& context,
                                           const MissionState& state);

    std::exception_ptr FillSources(platform::BuffTemplateResolutionContext& context,
                                   const std::vector<std::string>& sourceKeys) const override;

private:
    const std::shared_ptr<const LastStates> _states;
};

}  // namespace missions
