/*
 * Handles what the player can do in a trial: fight, cash out and recover. A press on fight either
 * restarts a locked fight with its stored heroes or opens the team selection, which receives the
 * heroes' condition and the opponents. Both routes first take a snapshot of the screens, under the
 * name that the fight message later carries. Cashing out goes through two checks for an unfinished
 * fight and a confirmation, and its reply is shown on up to two screens in turn.
 */
#include "economy/brokerage/ExchangeResult.h"
#include "engine/device/Log.h"
#include "heroes/roster/CharactersManager.h"
#include "modes/fighting/FightingManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/trials/TrialsDialogs.h"
#include "screens/trials/TrialsFightLock.h"
#include "screens/trials/TrialsScreen.h"
#include "screens/trials/TrialsTeamSelectScreen.h"
#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/strings/TrialsFormat.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"

/// The player's actions in a trial: fighting, cashing out and recovering.
namespace ui {

using modes::CharactersWithHealth, modes::CharacterWithHealth, modes::CharacterWithHealthPtr;
using modes::FightingManager;
using trov::services::trials::game::v1::CashoutResponse;

namespace {

constexpr const char* ReturnAfterFight = "ReturnAfterFight";

// Saves the screen stack without the team selection, so that returning from the fight doesn't
// bring back a choice that has already been made. The snapshot's name must be the one given as
// ScreenOnReturn.
void RememberScreens() {
    const auto isOther = [](int, const ScreenStackEntry& entry) {
        return entry.Id != ScreenManager::IdOf<TrialsTeamSelectScreen>();
    };
    ScreenManager::Instance()->TakeSnapshot(ReturnAfterFight, isOther, isOther);
}

/// Returns all of the player's heroes. Those who have fought in this run are in the condition in
/// which they left their last fight.
CharactersWithHealth HeroesFor(const missions::MissionPtr& mission, int32_t maxPips) {
    // Needs a FightingManager; OnFightPressed returns early if there is none. A missing roster
    // merely gives an empty list.
    const auto& fighting = *GameUIManager::ManagerOfType<FightingManager>();
    const auto* const roster = GameUIManager::ManagerOfType<heroes::CharactersManager>();
    CharactersWithHealth heroes;
    if (!roster) return heroes;
    const auto run = fighting.GetFightEncounterTeam(mission);
    for (const auto& hero : roster->Characters()) {
        // The result keeps the order of the roster. With heroes A, B and C and a run that contains
        // B, it is a new A, the run's own B and a new C.
        const auto fought = std::ranges::find(run, hero->ID(), &CharacterWithHealth::ID);
        if (fought != run.end()) {
            heroes.push_back(*fought);
        } else if (maxPips > 0) {
            // A hero who hasn't fought starts with a health of 1 and with as many pips as the
            // maximum, such as 3 of 3. If maxPips is 0, no pips are passed at all.
            heroes.push_back(std::make_shared<const CharacterWithHealth>(
                hero, 1, base::Constant(1.f), maxPips, base::Constant(maxPips)));
        } else {
            heroes.push_back(std::make_shared<const CharacterWithHealth>(hero, 1));
        }
    }
    return heroes;
}

/// Shows the points that were cashed out, then the milestones that they have reached.
void ReportCashoutResult(const CashoutResponse& reply) {
    if (!reply.has_exchange_result()) return;
    // Shared by the callbacks below, which can run after this function has returned and the reply
    // is gone.
    const auto all = std::make_shared<const economy::ExchangeResult>(reply.exchange_result());
    const auto isScore = [](const auto& entry) { return entry.Type() == "score"; };
    const auto showMilestones = [all, isScore] {
        const auto milestones = std::make_shared<BrokerageData>(all);
        milestones->Title = TrialsStrings::MilestoneCompleteTitle;
        milestones->SubTitle = TrialsStrings::MilestoneCompleteSubTitle;
        // The exact opposite of the filter for the points, so each entry belongs to one of the two
        // screens and none is lost.
        milestones->EntryFilter = std::not_fn(isScore);
        BrokerageScreen::ShowIfPresentable(milestones);
    };
    const auto points = std::make_shared<BrokerageData>(all);
    points->EntryFilter = isScore;
    points->HideCallback = showMilestones;
    // The milestones follow in each case: when the points are closed, when showing them fails and
    // when they weren't presentable. If they were shown, HideCallback does it, so nothing is done
    // here; otherwise the milestones would appear twice.
    base::FireAndForget<bool>(
        BrokerageScreen::ShowIfPresentableAsync(points),
        [showMilestones](const std::exception_ptr&) { showMilestones(); },
        [showMilestones](bool isShown) {
            if (!isShown) showMilestones();
        });
}

}  // namespace

void TrialsScreen::OnFightPressed() {
    const missions::MissionPtr mission = Mission();
    const auto* const fighting = GameUIManager::ManagerOfType<FightingManager>();
    if (!fighting || !Trial().State() || Trial().State()->loss_pending()) return;
    if (!mission) {
        const std::string id = Trial().Trial() ? Trial().Trial()->mission_id() : "";
        return engine::Log::Warning("TrialsScreen: mission '" + id +
                                    "' not found; cannot build the team.");
    }
    // The previous request is still running. A second press must not ask for another fight.
    if (_fight && !_fight.IsDone()) return;
    // The heroes of a locked fight are already fixed, so the team selection is skipped.
    if (fighting->GetLockedFight(mission)) return StartLockedFight(mission);

    const auto data = std::make_shared<TrialsTeamSelectScreenData>(Trial().TrialId, mission);
    data->ScreenOnReturn = ReturnAfterFight;
    data->MaxPips = Trial().Trial()->max_pips();
    data->Team = HeroesFor(mission, data->MaxPips);
    data->SetPointsIconAddressable(Trial().PointsIcon());
    for (const auto& fight : fighting->GetTrialTierOpponents(*Trial().State())) {
        // Opponents come from the current fight, the main one first. An absent fighter is left
        // out, so a fight without a bench gives a list of one.
        if (!fight.Current) continue;
        FighterListData::Characters opponents;
        for (const auto& opponent : {fight.Main, fight.Bench}) {
            if (opponent) opponents.push_back(opponent);
        }
        data->AwayFighters = std::make_shared<FighterListData>(opponents, "hero-card--opponent");
    }
    RememberScreens();
    ScreenManager::Instance()->ShowScreen<TrialsTeamSelectScreen>(data);
}

// Keeps the request in _fight, which OnFightPressed tests to ignore presses until it is done.
void TrialsScreen::StartLockedFight(const missions::MissionPtr& mission) {
    RememberScreens();
    TrialsStartFightMessage message;
    message.TrialId = Trial().TrialId;
    message.TeamHeroes =
        GameUIManager::ManagerOfType<FightingManager>()->GetLockedFightCharacters(mission);
    message.ScreenOnReturn = ReturnAfterFight;
    _fight = GameUIManager::Ask(std::move(message));
}

// A fight in progress ends the attempt with a notice. A locked fight leads to a prompt that can
// abandon it, and this press then goes no further. Only without either is the player asked to
// confirm.
void TrialsScreen::OnCashOutPressed() {
    const missions::MissionPtr mission = Mission();
    if (TrialsFightLock::InformIfFightInProgress(mission)) return;
    // Holds the trial and the mission by value, so it doesn't depend on this screen when the
    // prompt calls it.
    const auto abandon = [trial = Trial().TrialId, mission] {
        TrialsAbandonLockedFightMessage message;
        message.TrialId = trial;
        message.MissionId = mission->ID();
        GameUIManager::SendUIMessage(std::move(message));
    };
    if (TrialsFightLock::PromptIfLocked(mission, abandon)) return;
    ModalUtils::Confirm(TrialsStrings::ConfirmCashoutTitle, BuildCashoutConfirmBody(),
                        WhileAlive(*this, [this] { CashOut(); }), {}, TrialsStrings::CashOut);
}

std::string TrialsScreen::BuildCashoutConfirmBody() const {
    const auto& state = *Trial().State();
    std::string body;
    // Equal points count too: with 500 at risk and 500 banked, the paragraph about the best run is
    // included.
    if (Trial().IsBestRunScoring() && state.at_risk() <= state.banked_points()) {
        body += StringUtils::Format(TrialsStrings::ConfirmCashoutBestRunFormat,
                                    TrialsFormat::Points(state.at_risk()),
                                    TrialsFormat::Points(state.banked_points())) +
                "\n\n";
    }
    if (Trial().HasRunLimit()) {
        // Counts the runs that remain after this one. If RunsLeft gives 3, the text says 2; if it
        // gives 1, the result is 0 and the text for the last run is used.
        const int32_t left =
            TrialsFormat::RunsLeft(Trial().Trial()->max_runs(), state.runs_used()) - 1;
        body +=
            (left < 1 ? std::string(TrialsStrings::ConfirmCashoutLastRun)
                      : StringUtils::Format(TrialsStrings::ConfirmCashoutRunsLeftFormat, left)) +
            "\n\n";
    }
    return body + std::string(TrialsStrings::ConfirmCashoutBody);
}

void TrialsScreen::CashOut() {
    TrialsCashOutMessage message;
    message.TrialId = Trial().TrialId;
    message.OnCashedOut = ReportCashoutResult;
    // Blocks further requests until this one has ended.
    _cashOut->SetIsResting(true);
    // Captures the button instead of the screen and accepts any arguments, so that the same
    // function fits both callbacks of the message. Whichever is called makes the button usable
    // again.
    const auto rested = [button = _cashOut](const auto&...) { button->SetIsResting(false); };
    GameUIManager::SendUIMessage(std::move(message), rested, rested);
}

// Sends no request itself; it only opens the modal. The cost, penalty and streak are written into
// the text now and don't follow later changes of the state.
void TrialsScreen::OnRecoverPressed() {
    const auto& state = *Trial().State();
    const std::string text = StringUtils::Format(
        TrialsStrings::RecoverModalTextFormat, std::to_string(state.recover_cost()),
        TrialsFormat::Points(state.loss_penalty()), state.best_streak());
    ScreenManager::Instance()->ShowOverlay<TrialsRecoveryModal>(
        std::make_shared<TrialsRecoveryModalData>(Trial().TrialId, text,
                                                  _recover->RequirementCardData()));
}

}  // namespace ui
