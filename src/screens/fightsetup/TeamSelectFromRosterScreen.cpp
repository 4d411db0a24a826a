/*
 * Prepares a mission's texts, rewards and team slots, and keeps the screen in step with the team
 * while the player edits it. The team lives in the data object, which the roster drawer changes in
 * place. Changes made by the drawer or by loading the saved team go through
 * `UpdateAfterFighterChange`, which updates the store, the confirm button, the power and the slot
 * marks. Confirming saves the team for the mission's category and then asks to start the fight.
 */
#include "screens/fightsetup/TeamSelectFromRosterScreen.h"

#include <algorithm>

#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/MissionMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/items/CostsRow.h"

namespace ui {

namespace {

// Shared by `Bind`, which sets the button up, and `UpdateAfterFighterChange`, which enables or
// disables it.
constexpr const char* ConfirmButton = "team-select-from-roster-screen__confirm-team";

/// Returns everything that the mission's encounters may give, in one list without duplicates.
economy::BrokerageListPtr LootOf(const missions::MissionWithState& mission) {
    std::vector<economy::BrokerageEntryPtr> entries;
    // Entries are the same if type and ID match. A repeated one is dropped whole, so the first one
    // stays unchanged and nothing is added up.
    const auto add = [&entries](const economy::BrokerageListPtr& list) {
        if (!list) return;
        for (const auto& entry : list->BrokerageEntries()) {
            const bool isKnown = std::ranges::any_of(entries, [&](const auto& known) {
                return known->Type() == entry->Type() && known->ID() == entry->ID();
            });
            if (!isKnown) entries.push_back(entry);
        }
    };
    // A mission without a map gives null, while a map without awards gives an empty list.
    if (!mission.Map()) return nullptr;
    for (const auto& node : mission.Map()->Nodes()) {
        const auto& awards = node->SuccessAwards();
        if (awards) add(awards->ImmediateAwards());
    }
    // A second pass puts the immediate awards of all nodes before the deferred ones. If the first
    // node gives A now and C later, and the second gives B now, the list is A, B, C. An entry that
    // occurs in both groups is kept from the immediate ones.
    for (const auto& node : mission.Map()->Nodes()) {
        const auto& awards = node->SuccessAwards();
        if (awards) add(awards->DeferredAwards());
    }
    return std::make_shared<economy::BrokerageList>(std::move(entries));
}

}  // namespace

TeamSelectFromRosterScreenData::TeamSelectFromRosterScreenData()
    : TeamSelectFromRosterScreenData(nullptr, nullptr, 4) {}

// `MissionCategory` reads the member `Mission`, as the parameter has been moved from by then. This
// relies on `Mission` being declared before it in the class, because members are initialized in
// the order of their declaration.
TeamSelectFromRosterScreenData::TeamSelectFromRosterScreenData(
    missions::MissionPtr mission, const missions::campaigns::MissionPtr& details, int teamSize)
    : Mission(std::move(mission)),
      MissionCategory(Mission ? MissionStartHelper::GetMissionCategory(*Mission) : ""),
      FighterListData(std::make_shared<ui::FighterListData>(teamSize, "hero-card--large")) {
    ScreenData::HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = MissionStrings::SelectLegends;
    FighterListData->Number();
    FighterListData->SetNamePrefix("team-select-from-roster-screen__");
    // The slots are set up by now, so a screen without a mission still has a team to edit. Its
    // texts, rewards and status effects keep their defaults.
    if (!Mission) return;
    // The choice is made for each text separately: details with a title but no subtitle show their
    // own title above the mission's subtitle.
    const auto first = [](const std::string& text, const std::string& otherwise) {
        return text.empty() ? otherwise : text;
    };
    SetMissionTitle(first(details ? details->Title() : "", Mission->Title()));
    SetMissionSubtitle(first(details ? details->Subtitle() : "", Mission->Subtitle()));
    SetMissionDescription(first(details ? details->Description() : "", Mission->Description()));
    SetFormattedRecommendedPower(StringUtils::FormatNumber(Mission->RecommendedPI()));
    FirstTimeRewards = std::make_shared<MissionRewardsElementData>(
        Text{"ID_SCREENS_MISSIONS_BASE_FIRST_TIME_REWARDS_HEADING"},
        Mission->GetConsolidateFirstTimeRewards());
    OtherLoot = std::make_shared<MissionRewardsElementData>(
        Text{"ID_SCREENS_MISSIONS_BASE_OTHER_LOOT_REWARDS_HEADING"}, LootOf(*Mission), false);
    StatusEffects = MissionStatusEffectElementData::ListFromMission(*Mission);
}

void TeamSelectFromRosterScreen::OnInit() {
    // The callback ignores which slot was tapped, because the drawer fills the first free slot in
    // any case.
    MustQFromInstance<FighterList>(*this, "team-select-from-roster-screen__fighter-list")
        .SetupForScreenInit(Data()->FighterListData,
                            [this](int, const auto&) { OpenRosterDrawer(); });
    MustQFromInstance<TeamPower>(*this, "team-select-from-roster-screen__team-power")
        .SetDataSource(Data()->TeamPower);
    SetVisible(Q("team-select-from-roster-screen__subtitle"), !Data()->MissionSubtitle().empty());
    // A document may leave out either rewards element, unlike the fighter list and the team power,
    // which are required. Without a mission, the rewards passed on here are null.
    const auto show = [this](const char* part, const auto& rewards) {
        auto* const element = TryQFromInstance<MissionRewardsElement>(*this, part);
        if (element) element->SetDataSource(rewards);
    };
    show("team-select-from-roster-screen__first-time-rewards", Data()->FirstTimeRewards);
    show("team-select-from-roster-screen__other-loot-rewards", Data()->OtherLoot);
}

void TeamSelectFromRosterScreen::Bind() {
    // `emplace` destroys a cache that is still there, so each binding starts with a new one.
    _cache.emplace();
    const auto confirm =
        MustQFromInstance<StandardButton>(*this, ConfirmButton)
            .SetUp(
                StandardButtonStyle::Primary, Text{"ID_SCREENS_TEAMSELECT_BASE_CONFIRM_TEAM"},
                [this] { return ConfirmTeam(); }, StandardButtonSize::Large);
    // The button is disabled while the team is empty, and this text tells the player what is
    // needed.
    confirm->SetPopperWhenDisabled(true);
    confirm->SetPopperText(Text{"ID_SCREENS_TEAMSELECT_BASE_CHOOSE_LEGEND"});
    // Without the manager, the map button is disabled just as it is without the entitlement.
    const auto* const entitlements = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    MustQFromInstance<StandardButton>(*this, "team-select-from-roster-screen__view-map")
        .SetUp(
            StandardButtonStyle::Tertiary, Text{"ID_SCREENS_MISSIONS_BASE_VIEW_MAP"},
            [this] { return ViewMap(); }, StandardButtonSize::Large)
        ->SetIsEnabled(entitlements && entitlements->IsEntitlementActive("enable_map_preview"));
    if (auto* const effects = Q<ItemFlexView>("team-select-from-roster-screen__status-effects")) {
        // Hides the parent, so that whatever surrounds the list disappears with it when there are
        // no effects.
        SetVisible(effects->Parent(), !Data()->StatusEffects.empty());
        effects->SetItemsSource(toolkit::MakeItems(Data()->StatusEffects));
    }
    ShowCosts();
    // Runs before the subscription, so that the button, power and slot marks are right for the
    // current team even if no heroes have arrived yet. It has to follow the setup of the confirm
    // button, whose data it changes.
    UpdateAfterFighterChange();
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::CharactersConnector.SelectEntities)
                 .Subscribe([this](const auto& characters) { LoadTeam(characters); }));
}

void TeamSelectFromRosterScreen::ShowCosts() {
    const auto costs = Data()->Mission ? Data()->Mission->CostToStart() : nullptr;
    // There is nothing to ask without a mission or without costs, and the row is then left
    // untouched.
    if (!costs) return;
    GameUIManager::SendUIMessage(
        TrovCheckBrokerageCanTake(costs, WhileAlive(*this, [this, costs](const auto& result) {
                                      MustQ<CostsRow>(*this).SetData(costs, result.Balances);
                                  })));
}

void TeamSelectFromRosterScreen::LoadTeam(const FighterListData::Characters& characters) {
    TeamSelectFromRosterScreenData& data = *Data();
    // The order of the two conditions matters. An empty list returns before the flag is set, so
    // loading waits for the first list with heroes. Later lists find the flag set and are ignored,
    // or else each change of the player's heroes would overwrite the choices made since. The flag
    // is in the data, so binding again with the same data doesn't reload the team either.
    if (characters.empty() || std::exchange(data.IsSavedRosterLoaded, true)) return;
    const int places = static_cast<int>(data.FighterListData->Fighters().size());
    data.FighterListData->RestoreInOrder(
        MissionStartHelper::GetSavedSelectedTeamMembers(data.MissionCategory, places), characters);
    UpdateAfterFighterChange();
}

void TeamSelectFromRosterScreen::UpdateAfterFighterChange() {
    const ui::FighterListData& team = *Data()->FighterListData;
    std::vector<std::string> ids;
    for (const TeamMember& member : team.Members()) ids.push_back(member.CharacterId);
    GameUIManager::Instance().Store.Dispatch(
        SetSelectedCharacterIds(Data()->MissionCategory, std::move(ids)));
    MustQFromInstance<StandardButton>(*this, ConfirmButton)
        .GetOrCreateData()
        ->SetIsEnabled(!team.Team().empty());
    Data()->TeamPower->SetPower(team.Power());
    const int free = team.Find("");
    // A full team has no free slot, and `_nextSlot` then keeps its value. With slots 0 and 1 of 3
    // filled, it is 2. Filling slot 2 leaves it at 2, so that slot stays selected, and emptying
    // slot 0 moves it to 0.
    if (free >= 0) _nextSlot = free;
    for (int i = 0; i < static_cast<int>(team.Fighters().size()); ++i) {
        team.Fighters()[i]->SetIsItemSelected(i == _nextSlot);
        // Compares with `free` instead of `_nextSlot`, so that no slot is shown as next once the
        // team is full.
        team.Fighters()[i]->SetIsNext(i == free);
    }
}

void TeamSelectFromRosterScreen::OpenRosterDrawer() {
    // The drawer holds this callback and could call it after the screen is gone, hence
    // `WhileAlive`.
    const auto changed = WhileAlive(*this, [this] { UpdateAfterFighterChange(); });
    ScreenManager::Instance()->ShowOverlay<SideDrawerHeroRosterSelectionOverlay>(
        std::make_shared<SideDrawerHeroRosterSelectionData>(Data()->FighterListData, std::nullopt,
                                                            changed));
}

base::Task<> TeamSelectFromRosterScreen::ViewMap() {
    if (!Data()->Mission) return {};
    return GameUIManager::Ask(TrovGoToMissionMessage(Data()->Mission->ID(), true));
}

base::Task<> TeamSelectFromRosterScreen::ConfirmTeam() {
    const TeamSelectFromRosterScreenData& data = *Data();
    if (!data.Mission) return {};
    // Saved before the request is sent, so the team is remembered even if the fight doesn't start.
    MissionStartHelper::SaveSelectedTeamMembers(data.MissionCategory,
                                                data.FighterListData->Members());
    return LeadingAway(
        *this, GameUIManager::Ask(TrovStartFightMissionMessage(
                   data.Mission->ID(), data.FighterListData->Team(),
                   MissionStartHelper::GetMissionStackClearLocation(data.MissionCategory))));
}

}  // namespace ui
