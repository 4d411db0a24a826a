/*
 * Makes the map's fight nodes and leads from a selected one to the choice of a team. The first
 * function describes the opponents and picks a document to suit them; the second opens either the
 * team selection or a drawer with details. The provider at the end joins the two for the map.
 */
#include "missions/assets/missions/common/mission_map.pb.h"
#include "modes/fighting/FightingManager.h"
#include "screens/fightsetup/FighterSelectFromTeamScreen.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/missions/map/FightEncounterNode.h"
#include "screens/missions/map/GridMapDataManager.h"
#include "screens/missions/map/GridMapSideDrawers.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {
namespace {

using missions::NodePtr;

std::shared_ptr<GridNodeData> MakeFight(const missions::MissionWithState&, const NodePtr& node) {
    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    // A missing manager is treated like a node without a fight. Past the next check, `fighting` is
    // therefore never null.
    const auto encounter = fighting ? fighting->GetFightEncounter(*node) : std::nullopt;
    if (!encounter) return nullptr;
    // The opponents' condition after an earlier attempt.
    const auto known = fighting->GetFightMissionFromData(node->MissionData());
    // The stored condition may belong to another encounter of the mission, so it is used only if
    // the IDs match. `left` points into `known`, which has to live until the last call of `hero`.
    const auto* const left = known && known->opponent_encounter_i_d() == node->Encounter()->i_d()
                                 ? &known->opponent_characters()
                                 : nullptr;
    const auto hero = [fighting, left](const auto& character) {
        const auto card = std::make_shared<FightNodeHeroCardData>();
        card->SetCharacter(fighting->GetFightEncounterOpponent(character, left));
        return card;
    };
    const auto fight = std::make_shared<FightEncounterNodeData>();
    fight->SetMainHero(hero(encounter->main_character()));
    // Stays null for a single opponent, which is also how the document is chosen below.
    if (encounter->has_bench_character()) fight->SetBenchHero(hero(encounter->bench_character()));
    fight->SetIsBoss(encounter->node_type() == "boss");
    // One buff template is enough for the badge.
    const bool isBuffed =
        !MissionMapUtils::TemplatesOf(node->Encounter()->encounter_buffs()).empty();
    fight->SetBuffState(isBuffed ? FightEncounterBuffState::OnlyPositive
                                 : FightEncounterBuffState::None);
    auto shown = std::make_shared<GridNodeData>();
    shown->SetTemplateData(fight);
    // A boss with a bench hero gets "DuoBossFightNode"; an ordinary opponent alone gets
    // "SingleOpponentFightNode".
    shown->SetTemplateKey(
        FightEncounterNodeData::TemplateKeyFor(fight->BenchHero() != nullptr, fight->IsBoss()));
    return shown;
}

/// Opens the team selection for the fight, or only describes the fight if the player can't go
/// there. A snapshot lets the player return to the current screens after the fight.
base::Task<> ChooseFighters(const missions::MissionPtr& mission, const MissionMapNodeInfo& selected,
                            bool canGo) {
    auto* const screens = ScreenManager::Instance();
    if (!canGo) {
        GridMapSideDrawerOverlay::Open(
            "GridMapSideDrawerEncounter",
            std::make_shared<GridMapSideDrawerEncounterData>(*mission, selected));
    }
    // If the team selection is already showing, selecting again does nothing. Otherwise it would
    // take another snapshot and open the screen anew.
    if (!canGo || !screens || screens->IsShowing<FighterSelectFromTeamScreen>()) {
        return base::Task<>::FromResult();
    }
    // The snapshot and the team selection must use the same name, or the way back isn't found.
    static constexpr const char* back = "ReturnAfterFight";
    // Leaves the team selection out of the snapshot, so that the player returns to the screens
    // beneath it.
    const auto isOther = [](int, const ScreenStackEntry& entry) {
        return entry.Id != ScreenManager::IdOf<FighterSelectFromTeamScreen>();
    };
    // Has to come before the new screen is shown, while the stack is still the one to return to.
    screens->TakeSnapshot(back, isOther, isOther);
    screens->ShowScreen<FighterSelectFromTeamScreen>(
        std::make_shared<FighterSelectFromTeamScreenData>(mission, selected.Node, back));
    return base::Task<>::FromResult();
}

}  // namespace

const GridNodeDataProvider FightNodeDataProvider{MakeFight, ChooseFighters};

}  // namespace ui
