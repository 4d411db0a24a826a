#include "game/handlers/MissionRoad.h"

#include <algorithm>

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "game/platform/ZEK.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/fightsetup/FighterSelectFromTeamScreen.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

/// Where the player stands, or one step from there; null for none.
missions::NodePtr NextFight(const missions::MapWithState& map) {
    const missions::NodePtr& here = map.HereNode();
    if (!here) return nullptr;
    missions::MapWithState::NodeList near = map.GetNextNodes(here->ID());
    std::erase_if(near, [](const missions::NodePtr& node) { return node->IsLocked(); });
    near.insert(near.begin(), here);
    const auto& fighting = ManagerOf<modes::FightingManager>();
    const auto fight = std::ranges::find_if(near, [&](const missions::NodePtr& node) {
        return node->Complete() != missions::MapElementComplete::Completed &&
               fighting.GetFightEncounter(*node).has_value();
    });
    return fight == near.end() ? nullptr : *fight;
}

}  // namespace

base::Task<> GoToMission(std::string missionId) {
    const auto root = ZEK::CurrentRoot();  // for all that follows
    const missions::MissionPtr mission =
        co_await ManagerOf<missions::MissionManager>().RefreshMission(missionId);
    if (!mission) {
        engine::Log::Error("Home - could not find mission " + missionId);
        co_return;
    }
    co_await base::FirstAsync(mission->AssetObservable().Where(
        [](const missions::MissionAssetPtr& asset) { return asset != nullptr; }));
    if (mission->IsReadyToComplete()) {
        co_return ui::GameUIManager::SendUIMessage(ui::TrovCompleteMissionMessage(missionId, true));
    }
    auto* const screens = ui::ScreenManager::Instance();
    const missions::NodePtr node = NextFight(*mission->Map());
    if (!node || !screens || screens->IsShowing<ui::FighterSelectFromTeamScreen>()) co_return;
    screens->ClearToScreenWith(
        "HomeMenuScreen", screens->IdOf<ui::FighterSelectFromTeamScreen>(),
        std::make_shared<ui::FighterSelectFromTeamScreenData>(mission, node, ""));
}

}  // namespace game
