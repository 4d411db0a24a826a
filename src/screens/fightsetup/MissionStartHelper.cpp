#include "screens/fightsetup/MissionStartHelper.h"

#include "base/Exception.h"
#include "base/Json.h"
#include "base/Text.h"
#include "engine/device/Preferences.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionWithState.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootReducers.h"

namespace ui {

static std::string KeyOf(const std::string& missionCategory) {
    return "UI.Missions.LastUsedMissionCharactersByCategory." + GetMissionCategory(missionCategory);
}

std::string MissionStartHelper::GetMissionCategory(const missions::MissionWithState& mission) {
    using missions::campaigns::CampaignManager, missions::campaigns::MissionType;
    const auto* const campaigns = GameUIManager::ManagerOfType<CampaignManager>();
    const auto details = campaigns ? campaigns->TryGetMissionDetails(mission.ID()) : nullptr;
    switch (details ? details->MissionType().value_or(MissionType::Character)
                    : MissionType::Character) {
        case MissionType::Campaign:
            return "prg";
        case MissionType::Grindable:
            return "rifts";
        case MissionType::Event:
            return "event";
        default:
            return ui::GetMissionCategory(mission.Asset() ? mission.Asset()->category() : "");
    }
}

std::string MissionStartHelper::GetMissionStackClearLocation(const std::string& missionCategory) {
    return missionCategory == "rifts" ? "RiftSelectScreen" : "MissionSelectScreen";
}

void MissionStartHelper::SaveSelectedTeamMembers(const std::string& missionCategory,
                                                 const TeamMembers& members) {
    base::Json team = base::Json::array();
    for (const TeamMember& member : members) {
        if (base::Trim(member.CharacterId).empty()) continue;
        team.push_back({{"CharacterId", member.CharacterId},
                        {"RosterPosition", static_cast<int>(member.RosterPosition)}});
    }
    engine::Preferences::SetString(KeyOf(missionCategory),
                                   base::WriteJson({{"TeamMembers", team}}));
}

TeamMembers MissionStartHelper::GetSavedSelectedTeamMembers(const std::string& missionCategory,
                                                            int maxTeamSize) {
    const std::string text = engine::Preferences::GetString(KeyOf(missionCategory));
    if (text.empty()) return {};
    TeamMembers members;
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
    if (maxTeamSize > 0 && members.size() > static_cast<size_t>(maxTeamSize)) {
        members.resize(maxTeamSize);
    }
    return members;
}

}  // namespace ui
