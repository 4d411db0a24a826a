/*
 * Reads the fight data that missions and their nodes carry as packed payloads. DataOf unpacks a
 * mission's current payload, and ObserveData does the same for the payloads the mission emits over
 * time. The other mission queries pick a part out of that result, with LockedFightIn and TeamIn
 * shared between the one-time and the observing versions so that both give the same answer.
 * Missing data yields null, false or an empty list.
 */
#include <algorithm>

#include "heroes/roster/CharactersManager.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightPayloads.h"
#include "modes/fighting/FightingManager.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"

namespace modes {

using namespace trov::assets::fighting::common::encounters;

namespace {

FightingManager::LockedFightPtr LockedFightIn(const FightingManager::FightMissionDataPtr& data) {
    if (!data || !data->has_locked_fight()) return nullptr;
    // The pointer leads to the inner message but shares ownership of the whole data, so nothing is
    // copied and the locked fight can't outlive the message it is part of.
    return {data, &data->locked_fight()};
}

FightingManager::Ids TeamIn(const FightingManager::FightMissionDataPtr& data) {
    FightingManager::Ids ids;
    if (!data) return ids;
    for (const auto& hero : data->team_characters()) ids.push_back(hero.character());
    return ids;
}

}  // namespace

base::Task<FightingManager::FightMissionDataPtr> FightingManager::GetFightMission(
    std::string missionID) {
    const auto hold = Hold();
    co_return DataOf(co_await Missions().RefreshMission(std::move(missionID)));
}

FightingManager::FightMissionDataPtr FightingManager::GetFightMissionFromData(
    const missions::MissionPayloadPtr& data) const {
    return FightPayloads::TryUnpack<FightMissionData>(data, Logger());
}

FightingManager::FightMissionDataPtr FightingManager::DataOf(
    const missions::MissionPtr& mission) const {
    // Accepts a null mission, and so do the queries built on it. ObserveData doesn't.
    return mission ? GetFightMissionFromData(mission->MissionData()) : nullptr;
}

base::Observable<FightingManager::FightMissionDataPtr> FightingManager::ObserveData(
    const missions::MissionPtr& mission) const {
    // The mission must not be null. The selector holds a shared pointer to the manager, so the
    // manager stays alive for as long as the observable can still call it.
    return mission->MissionDataAsObservable().Select(
        [self = std::static_pointer_cast<const FightingManager>(shared_from_this())](
            const missions::MissionPayloadPtr& data) {
            return self->GetFightMissionFromData(data);
        });
}

FightingManager::LockedFightPtr FightingManager::GetLockedFight(
    const missions::MissionPtr& mission) const {
    return LockedFightIn(DataOf(mission));
}

base::Observable<FightingManager::LockedFightPtr> FightingManager::ObserveLockedFight(
    const missions::MissionPtr& mission) const {
    return ObserveData(mission).Select(LockedFightIn);
}

FightingManager::CharacterList FightingManager::GetLockedFightCharacters(
    const missions::MissionPtr& mission) const {
    CharacterList heroes;
    const auto fight = GetLockedFight(mission);
    if (!fight) return heroes;
    const auto& roster = Root().MustGetManagerOfType<heroes::CharactersManager>();
    for (const std::string& id : fight->character_i_ds()) {
        // Heroes whom the roster doesn't know are left out, so the list can be shorter than the
        // list of locked IDs.
        if (auto hero = roster.TryGetCharacter(id)) heroes.push_back(std::move(hero));
    }
    return heroes;
}

bool FightingManager::IsCharacterLockedIn(const missions::MissionPtr& mission,
                                          const std::string& heroID) const {
    // Compares the locked IDs directly, so a hero counts as locked even if the roster doesn't know
    // them.
    const auto fight = GetLockedFight(mission);
    return fight &&
           std::ranges::find(fight->character_i_ds(), heroID) != fight->character_i_ds().end();
}

bool FightingManager::HasFightOutstanding(const missions::MissionPtr& mission) const {
    const auto data = DataOf(mission);
    // A fight is outstanding whether it is already active or only locked in.
    return data && (data->has_active_fight() || data->has_locked_fight());
}

FightingManager::Ids FightingManager::GetPreviouslyUsedCharacters(
    const missions::MissionPayloadPtr& data) const {
    // Starts from a payload instead of a mission, so it also works for data that isn't the
    // mission's current state.
    const auto fights = GetFightMissionFromData(data);
    if (!fights) return {};
    return {fights->previous_fight_characters().begin(), fights->previous_fight_characters().end()};
}

FightingManager::Ids FightingManager::GetMissionCharacterIDs(
    const missions::MissionPtr& mission) const {
    return TeamIn(DataOf(mission));
}

base::Observable<FightingManager::Ids> FightingManager::ObserveTeamCharacters(
    const missions::MissionPtr& mission) const {
    return ObserveData(mission).Select(TeamIn);
}

std::optional<FightEncounter> FightingManager::GetFightEncounter(
    const missions::NodeWithState& node) const {
    if (!node.Encounter()) return std::nullopt;
    return FightPayloads::TryUnpack<FightEncounter>(node.Encounter()->encounter_data().data(),
                                                    Logger());
}

bool FightingManager::IsFightEncounter(const missions::NodeWithState& node) const {
    // A node counts as a fight if its encounter data unpacks as a FightEncounter. This does the
    // full unpacking, so call GetFightEncounter directly if the encounter is needed as well.
    return GetFightEncounter(node).has_value();
}

}  // namespace modes
