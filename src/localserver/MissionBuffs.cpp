/*
 * Selects the buffs that are in force for an encounter and applies them to the fight or to the
 * rewards. Both public functions start from the same selection and then go by the owner: "player"
 * matches no target in a fight, so reward buffs never end up on a fighter. The selection holds
 * pointers into the mission and encounter, which must therefore outlive it.
 */
#include "localserver/MissionBuffs.h"

#include <cmath>
#include <string_view>
#include <vector>

#include "base/Text.h"
#include "localserver/BuffsService.h"
#include "localserver/FightSetups.h"
#include "localserver/MissionMessages.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "zek/assets/brokerage/common/buffs/buffs.pb.h"

namespace localserver {

using missions::assets::missions::common::MissionBuff;
using trov::services::fighting::common::v1::FightSetup;
using zek::assets::brokerage::common::BrokerageEntryAsset;
using zek::assets::brokerage::common::BrokerageListAsset;
using zek::assets::buffs::common::BuffInstancesContainer;
using namespace zek::assets::brokerage::common::buffs;

namespace {

std::vector<const MissionBuff*> BuffsInForce(const MissionBuffs::Mission& mission,
                                             const MissionBuffs::Encounter& encounter,
                                             const MissionBuffs::MissionState& state) {
    std::vector<const MissionBuff*> all;
    // Nothing is removed twice over: a buff that is granted both globally and through a link is
    // added two times.
    const auto add = [&all](const auto& buffs) {
        for (const MissionBuff& buff : buffs) all.push_back(&buff);
    };
    add(mission.mission_buffs());
    add(encounter.encounter_buffs());
    for (const auto& granting : mission.encounters()) {
        const bool isCompleted = Has(state.completed_nodes(), granting.node_i_d());
        const auto addIfInForce = [&](const auto& buffs) {
            // With the flag set, the buffs start with the completion; without it, they last until
            // then. For example, a flag that is set on an encounter that isn't completed yet adds
            // nothing.
            if (buffs.activate_on_encounter_completion() == isCompleted) add(buffs.buffs());
        };
        addIfInForce(granting.global_buffs());
        const auto& linked = granting.linked_buffs();
        // Links name encounters by their own id, while completion above goes by the node id.
        if (Has(linked.linked_encounters(), encounter.i_d())) addIfInForce(linked);
    }
    return all;
}

/// Returns null if the owner doesn't take part in the fight.
BuffInstancesContainer* TargetOf(FightSetup& fight, std::string_view owner) {
    if (owner == "fight") return fight.mutable_fight_buffs();
    const bool isLeft = owner.starts_with("fight_l");
    if (!isLeft && !owner.starts_with("fight_r")) return nullptr;
    auto& team = isLeft ? *fight.mutable_left() : *fight.mutable_right();
    // Both prefixes have the same length, so one cut serves either side: "fight_l" leaves nothing
    // and means the team, "fight_r_m" leaves "_m" and means the main fighter on the right.
    const std::string_view fighter = owner.substr(std::string_view("fight_l").size());
    if (fighter.empty()) return team.mutable_team_buffs();
    if (fighter == "_m") return team.mutable_main()->mutable_character_buffs();
    // The check keeps mutable_bench() from creating a bench fighter in a team that has none.
    if (fighter == "_b" && team.has_bench()) return team.mutable_bench()->mutable_character_buffs();
    return nullptr;
}

void Apply(const std::vector<BrokerageBuff>& buffs, int32_t missionLevel,
           BrokerageListAsset& rewards) {
    for (BrokerageEntryAsset& entry : *rewards.mutable_entries()) {
        const auto quantity = base::ParseNumber<int64_t>(entry.quantity());
        // Entries whose quantity isn't a plain number or follows a curve stay as they are.
        if (!quantity || entry.has_quantity_curve()) continue;
        double more = 0;
        for (const BrokerageBuff& buff : buffs) {
            const int64_t value = buff.has_curve_value()
                                      ? ValueAt(buff.curve_value().curve(), missionLevel)
                                      : buff.fixed_value().value();
            // Each bonus is based on the original quantity, so buffs add up without compounding.
            // Only the sum is rounded: for a quantity of 10, two bonuses of 0.4 make 0.8, which
            // gives 11.
            more += BonusOf(buff, value, entry, static_cast<double>(*quantity));
        }
        entry.set_quantity(std::to_string(*quantity + std::llround(more)));
    }
}

}  // namespace

void MissionBuffs::AddTo(FightSetup& fight, const Mission& mission, const Encounter& encounter,
                         const MissionState& state) {
    for (const MissionBuff* const buff : BuffsInForce(mission, encounter, state)) {
        BuffInstancesContainer* const target = TargetOf(fight, buff->owner());
        // Skips owners outside the fight, such as "player" or a bench fighter that the team lacks.
        if (!target) continue;
        for (const auto& part : buff->buff_templates().templates()) {
            auto& instance = *target->add_buffs();
            instance.set_template_i_d(part.template_i_d());
            *instance.mutable_buff_data() = part.buff_data();
        }
    }
}

MissionBuffs::EncounterAwards MissionBuffs::SuccessAwards(const Mission& mission,
                                                          const Encounter& encounter,
                                                          const MissionState& state) {
    std::vector<BrokerageBuff> buffs;
    for (const MissionBuff* const buff : BuffsInForce(mission, encounter, state)) {
        if (buff->owner() != "player") continue;
        for (const auto& part : buff->buff_templates().templates()) {
            auto change = UnpackAny<BrokerageBuff>(part.buff_data().type_data().data());
            // Templates with another type of data don't change rewards and are left out.
            if (change) buffs.push_back(std::move(*change));
        }
    }
    // A copy, so the mission's definition keeps its original quantities.
    EncounterAwards awards = encounter.success_awards();
    const auto level = static_cast<int32_t>(state.mission_level());
    // Asking first avoids creating empty reward lists in the answer, as the mutable accessors
    // would.
    if (awards.has_immediate()) Apply(buffs, level, *awards.mutable_immediate());
    if (awards.has_deferred()) Apply(buffs, level, *awards.mutable_deferred());
    return awards;
}

}  // namespace localserver
