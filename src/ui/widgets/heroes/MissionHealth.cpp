/*
 * Turns a stream of mission data into a stream of one hero's health. Payloads that are null or
 * hold no fight data are skipped, so they give no new value.
 */
#include "ui/widgets/heroes/MissionHealth.h"

#include "base/Operators.h"
#include "platform/assets/Fixed.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

namespace ui {

base::Observable<float> HealthInMission(
    const std::string& heroId, const base::Observable<missions::MissionPayloadPtr>& missionData) {
    using trov::assets::fighting::common::encounters::FightMissionData;
    return missionData
        .SelectNotNull([](const missions::MissionPayloadPtr& data) {
            // SelectNotNull drops the null and passes on what the pointer refers to.
            return data ? data->TryUnpack<FightMissionData>() : nullptr;
        })
        .Select([heroId](const FightMissionData& fights) {
            // The first entry for the hero decides; one without a health value counts as full.
            for (const auto& hero : fights.team_characters()) {
                if (hero.character() != heroId) continue;
                return hero.has_health() ? AsFloat(hero.health()) : 1.f;
            }
            return 1.f;
        });
}

}  // namespace ui
