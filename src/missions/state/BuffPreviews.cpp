/*
 * Collects the buffs that a mission or one of its encounters shows, and supplies the mission
 * levels that their templates refer to. A preview first puts the mission's last state into a
 * context, then resolves the templates group by group with that context, and finally adds the
 * active buffs, filtered by target. While templates are resolved, the source provider reads the
 * level back from the context, or from the shared map of last states for other missions. Errors
 * are returned as exception pointers, and a failed preview comes back empty.
 */
#include "missions/state/BuffPreviews.h"

#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"

namespace missions {

using zek::assets::proto2any::common::Pack;

std::vector<MissionBuffInstance> EncounterBuffsPreview::AllMissionBuffInstancesForEncounter()
    const {
    // Copies the groups in a fixed order: mission, local, global, linked.
    std::vector<MissionBuffInstance> all;
    for (const auto* buffs : {&MissionBuffs, &LocalNodeBuffs, &GlobalNodeBuffs, &LinkedNodeBuffs}) {
        all.insert(all.end(), buffs->begin(), buffs->end());
    }
    return all;
}

namespace MissionsBuffTargetExtras {

namespace {

bool IsOnMission(const Buff& buff) { return buff.target_type() == "mission"; }

}  // namespace

// An encounter id that is present but empty gives the same result as none, so such a buff counts
// as mission-wide.
std::string GetEncounterID(const Buff& buff) {
    const auto id = buff.target_extras().find(EncounterID);
    return IsOnMission(buff) && id != buff.target_extras().end() ? id->second : "";
}

bool IsEncounterScopedActivatedMissionBuff(const Buff& buff) {
    return !GetEncounterID(buff).empty();
}

bool IsMissionWideActivatedMissionBuff(const Buff& buff) {
    return IsOnMission(buff) && GetEncounterID(buff).empty();
}

// The target type must be checked here too: `GetEncounterID` also returns an empty id for a buff
// on something else, which would otherwise pass as mission-wide. A limited buff has an id that
// isn't empty, so it never matches an encounter or node passed as "".
bool ActivatedMissionBuffAppliesToEncounter(const Buff& buff, const std::string& encounterID,
                                            const std::string& encounterNodeID) {
    const std::string id = GetEncounterID(buff);
    return IsOnMission(buff) && (id.empty() || id == encounterID || id == encounterNodeID);
}

}  // namespace MissionsBuffTargetExtras

// `FillSources` reads the state back under the same key, so this must come before templates are
// resolved.
void MissionsTemplateSourceProvider::ApplyMissionStateToContext(
    platform::BuffTemplateResolutionContext& context, const MissionState& state) {
    context.AddContextData(MISSION_STATE_EXTRA_DATA_KEY, Pack(state));
}

// Stops at the first error. Sources added for earlier keys then remain in the context.
std::exception_ptr MissionsTemplateSourceProvider::FillSources(
    platform::BuffTemplateResolutionContext& context,
    const std::vector<std::string>& sourceKeys) const {
    for (const std::string& key : sourceKeys) {
        MissionState state;
        // This key means the mission in the context, not a mission with that id. Without a state
        // there is no level to fall back on, so it is an error.
        if (key == MISSION_LEVEL_KEY) {
            const auto given =
                context.TryGetContextData<MissionState>(MISSION_STATE_EXTRA_DATA_KEY);
            if (!given) {
                return std::make_exception_ptr(
                    base::ArgumentError("Mission state extra data of type MissionState not found "
                                        "in template resolution "
                                        "context"));
            }
            state = *given;
        } else if (const auto last = _states->Find(key)) {
            state = **last;
        } else {
            // A mission without a known state counts as level 1 instead of failing, unlike the
            // mission in the context.
            state.set_mission_i_d(key);
            state.set_mission_level(1);
        }
        // The level is passed on twice: inside the packed state and as a fixed-point number.
        context.AddSourceValue(
            PROVIDER_TYPE, key,
            {Pack(state), base::FP(static_cast<int32_t>(state.mission_level()))});
    }
    return nullptr;
}

platform::BuffTemplateResolutionContext MissionManager::GetBuffTemplateResolutionContextForMission(
    const MissionWithState& mission) const {
    platform::BuffTemplateResolutionContext context;
    // Without a last state the context stays empty. Templates that ask for `mission_level` then
    // fail, while those that name another mission can still be resolved.
    if (const auto& state = mission.LastState()) {
        MissionsTemplateSourceProvider::ApplyMissionStateToContext(context, *state);
    }
    return context;
}

// Appends to `instances` and stops at the first error, leaving what was added before. Callers
// therefore discard the whole preview on an error. An entry without templates adds no instance.
std::exception_ptr MissionManager::Resolve(platform::BuffTemplateResolutionContext& context,
                                           const MissionBuffs& buffs,
                                           std::vector<MissionBuffInstance>& instances) const {
    auto& resolver = Root().MustGetManagerOfType<platform::BuffsManager>();
    for (const auto& buff : buffs) {
        if (!buff.has_buff_templates()) continue;
        auto [resolved, error] = resolver.ResolveBuffTemplateContainerToBuffInstanceContainer(
            context, buff.buff_templates());
        if (error) return error;
        MissionBuffInstance& instance = instances.emplace_back();
        instance.set_owner(buff.owner());
        *instance.mutable_buff_instances() = std::move(resolved);
    }
    return nullptr;
}

MissionManager::BuffsPreview MissionManager::GetBuffPreviewForMission(
    const MissionWithState& mission) const {
    EncounterBuffsPreview preview;
    auto context = GetBuffTemplateResolutionContextForMission(mission);
    if (const auto error = Resolve(context, mission.MissionBuffs(), preview.MissionBuffs)) {
        return {{}, error};
    }
    preview.ActiveMissionBuffs = ActiveBuffsOn(mission);
    // Drops buffs that are limited to an encounter, and those whose target isn't a mission.
    std::erase_if(preview.ActiveMissionBuffs, [](const auto& buff) {
        return !MissionsBuffTargetExtras::IsMissionWideActivatedMissionBuff(*buff);
    });
    return {std::move(preview), nullptr};
}

// `encounterNode` may be null. The preview then has no local buffs, and of the active ones only
// those on the whole mission.
MissionManager::BuffsPreview MissionManager::GetBuffPreviewForEncounter(
    const MissionWithState& mission, const NodePtr& encounterNode) const {
    const EncounterPtr encounter = encounterNode ? encounterNode->Encounter() : nullptr;
    EncounterBuffsPreview preview;
    auto context = GetBuffTemplateResolutionContextForMission(mission);
    std::exception_ptr error = Resolve(context, mission.MissionBuffs(), preview.MissionBuffs);
    if (!error && encounter) {
        error = Resolve(context, encounter->encounter_buffs(), preview.LocalNodeBuffs);
    }

    // Some buffs apply until the encounter that grants them is completed, others from then on.
    const auto addIfInForce = [&](const Encounter& granting, const auto& buffs, auto& instances) {
        // A node that the map doesn't have counts as not completed, so its encounter grants the
        // buffs that apply until completion.
        const NodePtr node = mission.Map() ? mission.Map()->GetNode(granting.node_i_d()) : nullptr;
        const bool isCompleted = node && node->Complete() == MapElementComplete::Completed;
        // Buffs are in force when both flags agree: not completed and not activated by completion,
        // or both. Checking `error` first keeps a later group from overwriting an earlier failure.
        if (error || isCompleted != buffs.activate_on_encounter_completion()) return;
        error = Resolve(context, buffs.buffs(), instances);
    };
    // Goes through all encounters of the mission, because global and linked buffs reach beyond the
    // encounter that grants them.
    if (const auto& asset = mission.Asset()) {
        for (const Encounter& granting : asset->encounters()) {
            addIfInForce(granting, granting.global_buffs(), preview.GlobalNodeBuffs);
            addIfInForce(granting, granting.linked_buffs(), preview.LinkedNodeBuffs);
        }
    }
    if (error) return {{}, error};

    preview.ActiveMissionBuffs = ActiveBuffsOn(mission);
    std::erase_if(preview.ActiveMissionBuffs, [&](const auto& buff) {
        return !MissionsBuffTargetExtras::ActivatedMissionBuffAppliesToEncounter(
            *buff, encounter ? encounter->i_d() : "", encounterNode ? encounterNode->ID() : "");
    });
    return {std::move(preview), nullptr};
}

// The lookup gets the mission's id but not the target type, so both callers filter the result.
// Time is the server's, not the device's.
platform::ActiveBuffs::Buffs MissionManager::ActiveBuffsOn(const MissionWithState& mission) const {
    const auto active = Root().MustGetManagerOfType<platform::BuffsManager>().ActiveBuffs();
    if (!active) return {};
    return active->GetBuffsForTarget(
        mission.ID(), Root().MustGetManagerOfType<platform::ClockManager>().ServerNow(), false);
}

}  // namespace missions
