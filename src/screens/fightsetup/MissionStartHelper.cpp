/*
 * Answers three questions about missions: which category one belongs to, which campaign mission or
 * rift is running, and which team was last chosen for a category. Categories come from two
 * sources, the mission's type in its campaign and the category text in its asset, and the
 * functions here rank these two differently. The running missions are derived as observables from
 * the managers' lists, so that subscribers follow changes without asking again. Teams are kept as
 * JSON text in the preferences, and saving and loading go through the same key function.
 */
#include "screens/fightsetup/MissionStartHelper.h"

#include <algorithm>

#include "base/Exception.h"
#include "base/Json.h"
#include "base/Operators.h"
#include "base/Text.h"
#include "engine/device/Preferences.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "modes/rifts/RiftsManager.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootReducers.h"

namespace ui {

using missions::campaigns::CampaignManager, missions::campaigns::MissionType;

namespace {

/// Returns the mission's type in its campaign, or `Character` if it isn't in any campaign.
MissionType TypeOf(const std::string& missionId) {
    // A missing campaign manager, an unknown mission and a mission without a type all end up as
    // `Character`.
    const auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    const auto details = campaigns ? campaigns->TryGetMissionDetails(missionId) : nullptr;
    return details ? details->MissionType().value_or(MissionType::Character)
                   : MissionType::Character;
}

// Types other than `Grindable` and `Event` become "prg", and that includes `Character`. A mission
// outside the campaigns therefore counts as "prg" here, while GetMissionCategory turns to its
// asset instead.
std::string ActivityCategoryOf(MissionType type) {
    return type == MissionType::Grindable ? "rifts" : type == MissionType::Event ? "event" : "prg";
}

}  // namespace

// The category passes through the free function `ui::GetMissionCategory` first, so categories that
// it maps to the same text share one saved team. Changing the prefix or the mapping would orphan
// the teams that are already saved.
static std::string KeyOf(const std::string& missionCategory) {
    return "UI.Missions.LastUsedMissionCharactersByCategory." + GetMissionCategory(missionCategory);
}

// The campaign type wins over the asset: a `Grindable` mission gives "rifts" even if its asset
// says "event".
std::string MissionStartHelper::GetMissionCategory(const missions::MissionWithState& mission) {
    switch (TypeOf(mission.ID())) {
        case MissionType::Campaign:
            return "prg";
        case MissionType::Grindable:
            return "rifts";
        case MissionType::Event:
            return "event";
        default:
            // The `ui::` is needed: inside MissionStartHelper the plain name finds the overload
            // that takes a mission and hides the one that takes text. A mission without an asset
            // passes an empty text.
            return ui::GetMissionCategory(mission.Asset() ? mission.Asset()->category() : "");
    }
}

// Here the asset wins and the campaign type is only the fallback, the reverse of
// GetMissionCategory. A `Grindable` mission whose asset says "event" gives "event" here. A
// category of nothing but spaces counts as missing, but any other text is returned untrimmed.
std::string MissionStartHelper::GetActivityCategory(const missions::MissionWithState& mission) {
    const std::string own = mission.Asset() ? mission.Asset()->category() : "";
    return base::Trim(own).empty() ? ActivityCategoryOf(TypeOf(mission.ID())) : own;
}

std::string MissionStartHelper::GetActivityCategory(
    const missions::campaigns::MissionWithState& mission) {
    // The mission already belongs to a campaign, so a missing type is read as `Campaign` and gives
    // "prg".
    return ActivityCategoryOf(mission.MissionType().value_or(MissionType::Campaign));
}

base::Observable<MissionInCampaign> MissionStartHelper::GetCurrentActiveMissionObservable() {
    const auto* const activities = GameUIManager::ManagerOfType<pursuits::ActivitiesManager>();
    const auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    // Without both managers there is nothing to watch, so subscribers get a constant empty result.
    if (!activities || !campaigns) return base::Constant(MissionInCampaign());
    // Recomputes when the running activities or either of the two maps change. The function holds
    // a plain pointer to the campaign manager, which must therefore outlive the subscriptions.
    return base::CombineLatest(
        [campaigns](const pursuits::ActivitiesManager::List& running, const auto& volumes,
                    const auto& books) {
            // The first running activity of the category decides; later ones are ignored.
            const auto mission =
                std::ranges::find(running, "prg", &pursuits::ActivityWithState::Category);
            if (mission == running.end()) return MissionInCampaign();
            // Volume and book are looked up independently, so a mission that is in only one of the
            // maps still gets that one, and null for the other.
            const auto placeIn = [&](const auto& places) {
                const auto place = places.find(mission->ID);
                return place == places.end() ? nullptr : place->second;
            };
            return MissionInCampaign{placeIn(volumes), placeIn(books),
                                     campaigns->TryGetMissionDetails(mission->ID)};
        },
        activities->ActivitiesAsObservable(), campaigns->MissionIDToVolumeMapAsObservable(),
        campaigns->MissionIDToBookMapAsObservable());
}

// Works in two stages: the first gathers the missions that could be running, and the second
// watches whether each has started and emits the first that has. When the list changes,
// SelectSwitch moves on to the flags of the new list, so the old ones no longer count.
base::Observable<missions::MissionPtr> MissionStartHelper::GetCurrentActiveRiftObservable() {
    const auto* const rifts = GameUIManager::ManagerOfType<modes::RiftsManager>();
    const auto* const missions = GameUIManager::ManagerOfType<missions::MissionManager>();
    const auto* const activities = GameUIManager::ManagerOfType<pursuits::ActivitiesManager>();
    if (!rifts || !missions || !activities) return base::Constant(missions::MissionPtr());
    return base::CombineLatest(
               [missions](modes::RiftsManager::Ids ids,
                          const pursuits::ActivitiesManager::List& running) {
                   // Include rifts that have closed but are still running, so that the player can
                   // collect the rewards.
                   for (const pursuits::ActivityWithState& activity : running) {
                       // `ids` is the function's own copy, so it can grow here. A rift that is
                       // both open and running is added a second time, which doesn't matter
                       // because the search below stops at the first started one.
                       if (activity.Category == "rifts") ids.push_back(activity.ID);
                   }
                   return missions->GetMissions(ids);
               },
               rifts->ActiveRiftMissionIDsAsObservable(), activities->ActivitiesAsObservable())
        .SelectSwitch([](const missions::MissionManager::MissionList& all) {
            if (all.empty()) return base::Constant(missions::MissionPtr());
            std::vector<base::Observable<bool>> started;
            for (const auto& mission : all) started.push_back(mission->IsStartedAsObservable());
            // `all` is captured by value so that its order keeps matching the flags. With flags
            // false, true, true the index is 1 and `all[1]` is emitted; with false, false the
            // index is 2, the size of the list, and the result is null.
            return base::CombineLatest(started).Select([all](const std::vector<bool>& isStarted) {
                const auto rift = std::ranges::find(isStarted, true) - isStarted.begin();
                return rift == std::ssize(all) ? nullptr : all[rift];
            });
        });
}

// The text is compared as it is, without the mapping that KeyOf applies. Anything but "rifts",
// "event" included, leads to the mission screen.
std::string MissionStartHelper::GetMissionStackClearLocation(const std::string& missionCategory) {
    return missionCategory == "rifts" ? "RiftSelectScreen" : "MissionSelectScreen";
}

// Replaces the category's saved team. A team of nothing but free slots is stored as an empty
// array, so the earlier team is not kept.
void MissionStartHelper::SaveSelectedTeamMembers(const std::string& missionCategory,
                                                 const TeamMembers& members) {
    base::Json team = base::Json::array();
    for (const TeamMember& member : members) {
        if (base::Trim(member.CharacterId).empty()) continue;
        // Skipping free slots shifts the indexes: of A, free, C only A and C are stored, and the
        // position alone tells where C stood. It is stored as a number, so renumbering
        // `RosterPosition` would change the meaning of saved teams.
        team.push_back({{"CharacterId", member.CharacterId},
                        {"RosterPosition", static_cast<int>(member.RosterPosition)}});
    }
    engine::Preferences::SetString(KeyOf(missionCategory),
                                   base::WriteJson({{"TeamMembers", team}}));
    engine::Preferences::Save();
}

TeamMembers MissionStartHelper::GetSavedSelectedTeamMembers(const std::string& missionCategory,
                                                            int maxTeamSize) {
    const std::string text = engine::Preferences::GetString(KeyOf(missionCategory));
    if (text.empty()) return {};
    TeamMembers members;
    // An exception at any member discards the whole team, including the members already read, so
    // callers never get part of a damaged one.
    try {
        const base::Json saved = base::ParseJson(text);
        for (const base::Json& member : saved.at("TeamMembers")) {
            members.push_back(
                {member.at("CharacterId").get<std::string>(),
                 static_cast<RosterPosition>(member.at("RosterPosition").get<int>())});
        }
    } catch (const std::exception&) {
        return {};
    }
    // A limit of 2 cuts three saved members to the first two. The size check keeps resize from
    // padding: one member and a limit of 3 would otherwise give two empty members. A negative
    // limit cuts nothing, like 0, and never reaches the cast.
    if (maxTeamSize > 0 && members.size() > static_cast<size_t>(maxTeamSize)) {
        members.resize(maxTeamSize);
    }
    return members;
}

}  // namespace ui
