/*
 * Drives the choice of heroes before a mission's fight. OnInit fills the screen's data: the team
 * from the FightingManager, a first choice of heroes and the node's opponents. Bind then sets up
 * texts and buttons and subscribes to health and power, so it relies on OnInit having run. Changes
 * made in the roster drawer or the consumables overlay come back through UpdateAfterFighterChange,
 * which refreshes numbers, power and the fight button. The cards in HomeFighters hold the choice
 * that the drawer edits and Fight sends, while Team is by default the list to choose from.
 */
#include "screens/fightsetup/FighterSelectFromTeamScreen.h"

#include <algorithm>

#include "heroes/roster/CharacterUtils.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/state/MissionMessages.h"
#include "modes/fighting/FightingManager.h"
#include "screens/fightsetup/FighterLists.h"
#include "screens/fightsetup/FighterSelectConsumablesScreen.h"
#include "screens/fightsetup/MissionMapUtils.h"
#include "screens/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/utils/RosterUtils.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using modes::CharactersWithHealth, modes::CharacterWithHealthPtr;

namespace {

constexpr const char *FightButton = "team-select-from-roster-screen__confirm-team",
                     *HealButtonName = "team-select-from-roster-screen__heal";

FighterListData::Characters Characters(const CharactersWithHealth& heroes) {
    return {heroes.begin(), heroes.end()};
}

}  // namespace

// Delegates, so that the header is set up here too.
FighterSelectFromTeamScreenData::FighterSelectFromTeamScreenData()
    : FighterSelectFromTeamScreenData(nullptr, nullptr, "") {}

FighterSelectFromTeamScreenData::FighterSelectFromTeamScreenData(missions::MissionPtr mission,
                                                                 missions::NodePtr node,
                                                                 std::string screenOnReturn)
    : Mission(std::move(mission)),
      MissionNode(std::move(node)),
      ScreenOnReturn(std::move(screenOnReturn)) {
    ScreenData::HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = MissionStrings::SelectLegends;
}

// Skips empty cards as well and keeps the order of the cards. If one of two chosen heroes is
// knocked out, the result has one entry, which is enough to enable the fight button.
FighterListData::Characters FighterSelectFromTeamScreenData::Fighters() const {
    FighterListData::Characters fit;
    for (const HeroCardDataPtr& card : HomeFighters->Fighters()) {
        if (card->Character() && !card->IsDead()) fit.push_back(card->Character());
    }
    return fit;
}

// Health alone isn't enough: a killswitched hero is refused even at full health, so InOrder
// doesn't suggest one.
bool FighterSelectFromTeamScreen::CanFight(const CharacterWithHealthPtr& hero) {
    return !modes::CharacterWithHealth::IsDead(hero->NormalizedHealth()) &&
           !RosterUtils::IsKillswitched(hero);
}

CharactersWithHealth FighterSelectFromTeamScreen::InOrder(
    const CharactersWithHealth& team, const std::vector<std::string>& preferred) {
    CharactersWithHealth fit;
    std::ranges::copy_if(team, std::back_inserter(fit), CanFight);
    // The sort is ascending, so pips and power are negated. A hero missing from `preferred` gets
    // its size as position and so follows those named there. Among the unnamed, heroes who don't
    // track pips get the lowest value and precede those who do. With `preferred` = {B}, and A and
    // C at 3 pips with power 900 and 1000, the keys begin with 0 for B and are (1, -3, -1000) for
    // C and (1, -3, -900) for A, giving B, C, A. Full ties keep the team's order.
    std::ranges::stable_sort(fit, {}, [&](const CharacterWithHealthPtr& hero) {
        return std::tuple(std::ranges::find(preferred, hero->ID()) - preferred.begin(),
                          hero->TracksPips() ? -hero->Pips() : std::numeric_limits<int>::min(),
                          -hero->PowerLevel());
    });
    return fit;
}

void FighterSelectFromTeamScreen::OnInit() {
    FighterSelectFromTeamScreenData& data = *Data();
    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    // A team given by the caller is kept. Otherwise the manager supplies it, and an empty result
    // throws, since there would be nobody to choose.
    if (fighting && data.Mission && data.Team.empty()) {
        data.Team = fighting->GetFightEncounterTeam(data.Mission);
        if (data.Team.empty()) {
            throw base::InvalidOperationError("No team characters found for mission " +
                                              data.Mission->ID());
        }
    }
    // Reads Team, so it must come after the block above. Heroes already on the cards are left
    // alone. The tests of `fighting` and Mission also serve FillInitialFighters, which
    // dereferences both.
    if (fighting && data.Mission && data.HomeFighters->Team().empty()) FillInitialFighters();
    for (const HeroCardDataPtr& card : data.HomeFighters->Fighters()) {
        if (data.MaxPips > 0) card->SetMaxPips(data.MaxPips);
    }
    // Replaces the list before it is numbered and shown below, and before Bind subscribes to its
    // cards; after a later swap those would still follow the old list. Without a node, the
    // opponents already in the data stay.
    if (data.MissionNode) {
        data.AwayFighters = std::make_shared<FighterListData>(
            Characters(MissionMapUtils::GetNodeOpponents(*data.MissionNode)),
            "hero-card--opponent");
    }
    data.AwayFighters->Number();
    const auto show = [this](const std::string& side, const FighterListPtr& team,
                             const std::shared_ptr<TeamPowerData>& power, auto tapped) {
        const std::string prefix = "fighter-select-from-team-screen-" + side + "-team-fighters__";
        team->SetNamePrefix(prefix);
        MustQFromInstance<MatchScreenDuo>(*this,
                                          "fighter-select-from-team-screen__" + side + "-fighters")
            .SetupForScreenInit(team, tapped);
        MustQFromInstance<TeamPower>(*this, "team-power__" + side).SetDataSource(power);
    };
    using Tapped = ItemViewSingleSelectionContainer::Selected;
    show("home", data.HomeFighters, data.HomePower,
         Tapped([this](int, const auto&) { OpenRosterDrawer(); }));
    // Opponents get an empty callback, since the player can't exchange them.
    show("away", data.AwayFighters, data.AwayPower, Tapped());
}

// Heroes used before take precedence. The saved selection stands in only if there are none and the
// mission has a node.
void FighterSelectFromTeamScreen::FillInitialFighters() {
    const FighterSelectFromTeamScreenData& data = *Data();
    const auto& fighting = *GameUIManager::ManagerOfType<modes::FightingManager>();
    auto preferred = fighting.GetPreviouslyUsedCharacters(data.Mission->MissionData());
    if (preferred.empty() && data.MissionNode) {
        const auto members = MissionStartHelper::GetSavedSelectedTeamMembers(
            MissionStartHelper::GetMissionCategory(*data.Mission),
            static_cast<int>(data.Team.size()));
        for (const TeamMember& member : members) {
            // Main members go to the front, others to the back. Saved members A (not main) and B
            // (main) give {A} and then {B, A}, so B is suggested first.
            const bool begins = member.RosterPosition == RosterPosition::Main;
            preferred.insert(begins ? preferred.begin() : preferred.end(), member.CharacterId);
        }
    }
    const FighterListData& home = *data.HomeFighters;
    auto card = home.Fighters().begin();
    for (const CharacterWithHealthPtr& hero : InOrder(data.Team, preferred)) {
        // Surplus heroes are dropped here; with too few heroes, the remaining cards stay as they
        // are.
        if (card == home.Fighters().end()) break;
        // In trials the team is the whole roster, which may contain two versions of a hero.
        const bool isDuplicate =
            heroes::CharacterUtils::IsDuplicateLegendOnTeam(*hero, home.Team());
        // The card advances only when it is filled, so a skipped duplicate leaves its place to the
        // next hero.
        if (!isDuplicate) (*card++)->SetCharacter(hero);
    }
}

void FighterSelectFromTeamScreen::Bind() {
    // Lives until OnDetach resets it; each Bind begins with a new one.
    _cache.emplace();
    using missions::assets::missions::common::Description, missions::assets::missions::common::Name;
    const auto encounter = Data()->MissionNode ? Data()->MissionNode->Encounter() : nullptr;
    ShowText(*this, "encounter-name", encounter ? Name(encounter->presentable()) : "");
    ShowText(*this, "encounter-description",
             encounter ? Description(encounter->presentable()) : "");
    MustQFromInstance<StandardButton>(*this, FightButton)
        .SetUp(
            StandardButtonStyle::Primary, Text{"ID_FIGHT_HUD_BASE_FIGHT"},
            [this] { return Fight(); }, StandardButtonSize::Large)
        ->SetPopperWhenDisabled(true);
    MustQFromInstance<StandardButton>(*this, HealButtonName)
        .SetUp(
            StandardButtonStyle::Tertiary, Text{"ID_SCREENS_FIGHTERSELECT_BASE_HEAL"},
            [this] { OnHeal(); }, StandardButtonSize::Large);
    for (const HeroCardDataPtr& card : Data()->AwayFighters->Fighters()) {
        if (!card->Character()) continue;
        // A change in one opponent's power recomputes the sum for the whole side. The callback
        // holds the data rather than the screen, as it needs nothing else.
        Subs.Add(card->Character()->PowerLevelAsObservable().Subscribe(
            [data = Data()](int32_t) { data->AwayPower->SetPower(data->AwayFighters->Power()); }));
    }
    for (const HeroCardDataPtr& card : Data()->HomeFighters->Fighters()) {
        // A heal may take effect at any time.
        Subs.Add(card->OnPropertyChanged([this](auto&, std::string_view property) {
            if (property == "Health") UpdateFightButton();
        }));
    }
    for (const CharacterWithHealthPtr& hero : Data()->Team) {
        // The health of heroes who aren't chosen is only up to date while it is observed.
        Subs.Add(
            hero->NormalizedHealthAsObservable().Subscribe([this](float) { UpdateFightButton(); }));
    }
    // Sets the initial numbers, power and button state without waiting for a change.
    UpdateAfterFighterChange();
}

// Shared by the first binding, the drawer and the consumables overlay. OnTeamChanged comes last,
// so that an override finds the power and the fight button already up to date.
void FighterSelectFromTeamScreen::UpdateAfterFighterChange() {
    const FighterSelectFromTeamScreenData& data = *Data();
    data.HomeFighters->Number();
    data.HomePower->SetPower(data.HomeFighters->Power());
    UpdateFightButton();
    OnTeamChanged();
}

// The button depends on the chosen heroes, but its popper on the whole team. If both chosen heroes
// are knocked out and a third is fit, the button is disabled and the text asks for another choice;
// if nobody is fit, it asks for a revive.
void FighterSelectFromTeamScreen::UpdateFightButton() {
    const bool canAnyoneFight = std::ranges::any_of(Data()->Team, CanFight);
    const auto button = MustQFromInstance<StandardButton>(*this, FightButton).GetOrCreateData();
    button->SetIsEnabled(!Data()->Fighters().empty());
    button->SetPopperText(Text{canAnyoneFight ? "ID_SCREENS_TEAMSELECT_BASE_CHOOSE_LEGEND"
                                              : "ID_SCREENS_FIGHTERSELECT_BASE_REVIVE_LEGEND"});
}

StandardButtonData& FighterSelectFromTeamScreen::HealButton() {
    return *MustQFromInstance<StandardButton>(*this, HealButtonName).GetOrCreateData();
}

void FighterSelectFromTeamScreen::OpenRosterDrawer() {
    if (Roster().empty()) return OnHeal();  // everyone is knocked out
    const auto changed = WhileAlive(*this, [this] { UpdateAfterFighterChange(); });
    // The drawer gets the same HomeFighters object, so a choice made there lands directly in this
    // screen's data. The roster is a fixed list taken on opening and doesn't follow later changes.
    const auto data = std::make_shared<SideDrawerHeroRosterSelectionData>(
        Data()->HomeFighters, base::Constant(Characters(Roster())), changed,
        "MissionFighterSelectionContent");
    data->MaxPips = Data()->MaxPips;
    data->HideCallback = WhileAlive(*this, [this] {
        // Cleared before the update, so that OnTeamChanged already sees IsChoosing() as false.
        _isChoosing = false;
        UpdateAfterFighterChange();
    });
    // Set before the overlay is shown, so that anything ShowOverlay triggers already sees it.
    _isChoosing = true;
    ScreenManager::Instance()->ShowOverlay<SideDrawerHeroRosterSelectionOverlay>(data);
}

void FighterSelectFromTeamScreen::OnHeal() {
    if (!Data()->Mission) return;
    const auto data = std::make_shared<FighterSelectConsumablesScreenData>(Data()->Mission);
    data->TeamFighters = ToHeal();
    // Items can make a chosen hero fit again, so the screen is refreshed on closing.
    data->HideCallback = WhileAlive(*this, [this] { UpdateAfterFighterChange(); });
    ScreenManager::Instance()->ShowOverlay<FighterSelectConsumablesScreen>(data);
}

// Does nothing without a node. Fighters() is read at the press, so a hero knocked out since being
// chosen isn't sent.
base::Task<> FighterSelectFromTeamScreen::Fight() {
    const FighterSelectFromTeamScreenData& data = *Data();
    const missions::NodePtr& node = data.MissionNode;
    if (!node) return {};
    // Copies the ID, so that the callback needs neither the node nor the screen when it runs.
    const auto told = [id = node->ID()] {
        GameUIManager::SendUIMessage(
            TrovFteEventMessage(FteEventType::StartFightEncounterComplete, id));
    };
    return LeadingAway(
        *this, GameUIManager::Ask(TrovStartFightEncounter(node->MissionID(), node->ID(),
                                                          data.Fighters(), data.ScreenOnReturn),
                                  told));
}

}  // namespace ui
