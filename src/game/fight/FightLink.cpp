/*
 * Connects a running fight with the interface, crash reports, telemetry and performance
 * monitoring. OnCreate subscribes to events of the simulation sessions, and the handlers pick out
 * the fight by its id or by multiplayer mode. When the teams are ready, their description and ids
 * go to the interface. Update publishes changes of the match state, while LateUpdate runs queued
 * interface work and passes on frames. Dispose hands over null teams and clears the fight's data
 * from the store.
 */
#include "game/fight/FightLink.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Text.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "fight/visuals/VisualWorld.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/diagnostics/CrashReportKeys.h"
#include "game/diagnostics/PerfMonitor.h"
#include "game/fight/CombatLog.h"
#include "game/fight/FightControls.h"
#include "game/fight/FightStart.h"
#include "game/fight/LattixDesyncTelemetry.h"
#include "game/flow/GameStateManager.h"
#include "heroes/roster/CharactersManager.h"
#include "platform/core/Root.h"
#include "screens/hud/Hud.h"
#include "simulation/fight/fighters/GameplayTuning.h"
#include "simulation/fight/fighters/Pets.h"
#include "simulation/session/Relay.h"
#include "simulation/setup/RuntimeConfig.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/FightRecords.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/toasts/ToastrService.h"
#include "ui/modals/ModalUtils.h"

namespace game {

using fight::GameBehaviour, simulation::Runners, simulation::SessionMode;

namespace {

class LattixDesyncException : public base::Exception {
public:
    using Base = base::Exception;
    using Exception::Exception;
};

/// Returns the interface's name for a state of the match, or an empty string if it has none.
std::string NameOf(simulation::WorldStateType state) {
    using enum simulation::WorldStateType;
    constexpr std::pair<simulation::WorldStateType, const char*> names[] = {
        {Intro, "VisualWorldStateIntro"},
        {Intro2, "VisualWorldStateIntro"},
        {Countdown, "VisualWorldStateCountdown"},
        {Fight, "VisualWorldStateFight"},
        {UltimateCinematic, "VisualWorldStateCinematic"},
        {WallBreak, "VisualWorldStateWallBreak"},
        {Outro, "VisualWorldStateOutro"},
        {KO, "VisualWorldStateDead"},
        {PostFight, "VisualWorldStatePostFight"}};
    for (const auto& [each, name] : names) {
        if (each == state) return name;
    }
    // States without an entry, such as TimeOver, end here, and Update then publishes an empty name
    // for them.
    return {};
}

/// Returns the icon of a special attack, such as "icon-special-rising-tide" for
/// ".../Specials/RisingTide".
std::string IconOf(const simulation::SpecialAttack* special) {
    if (!special) return "";
    std::string icon = "icon-special";
    // Without a slash, rfind gives npos and adding 1 wraps to 0, so the whole path is used. Each
    // capital starts a new part: RisingTide adds -rising-tide, and KOPunch would add -k-o-punch.
    for (const char c : special->Path.substr(special->Path.rfind('/') + 1)) {
        if (std::isupper(static_cast<unsigned char>(c))) icon += '-';
        icon += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    }
    // A special whose icon doesn't exist gets the star, whereas a missing special gets no icon at
    // all.
    return ui::Utils::AddressableResourceExists(icon) ? icon : "icon-star";
}

/// Returns the portraits that scripts can show instead of the hero's usual one.
std::vector<std::string> AlternatePortraitsOf(const std::string& heroID) {
    const auto root = ui::GameUIManager::Instance().Store.State()->ZEKRoot.lock();
    if (!root) return {};
    const auto& roster = root->MustGetManagerOfType<heroes::CharactersManager>();
    const auto hero = roster.TemplateMap().Find(heroID);
    if (!hero) return {};
    const auto& portraits = hero->presentable().alternate_portraits();
    return {portraits.begin(), portraits.end()};
}

// Fills main and bench from the first two fighters among the team's entities. The main hero must
// come first, because the position also selects which of the player's setups supplies the special
// attacks. With one fighter the bench stays unset, and without a team or predicted frame both do.
void DescribeTeam(const fight::VisualTeam* team, ui::PresentableFightData::Fighter& main,
                  ui::PresentableFightData::Fighter& bench) {
    const simulation::Session* const game = fight::LattixUtils::GetLattixGame();
    const simulation::Frame* const f = game ? game->PredictedFrame() : nullptr;
    if (!team || !f) return;
    const auto* const link = f->TryGet<simulation::PlayerLink>(team->EntityRef());
    const auto* const player =
        link ? f->Context().RuntimePlayer<simulation::RuntimePlayer>(link->Player) : nullptr;
    size_t index = 0;
    for (const fight::VisualEntityBase* const entity : team->Entities()) {
        const auto* const shown = dynamic_cast<const fight::VisualFighter*>(entity);
        // The index counts only fighters, so other entities in between don't shift a hero to the
        // wrong slot. From the third fighter on, entities are ignored.
        if (!shown || index == 2) continue;
        auto& fighter = (index == 0 ? main : bench).emplace();
        fighter.Name = shown->CharacterName();
        if (const auto* const presentable = shown->Presentable()) {
            fighter.Portrait = presentable->CharacterIcon;
            fighter.AltPortrait = AlternatePortraitsOf(presentable->ServerID);
        }
        fighter.HudPortraitLeft = fighter.HudPortraitRight = fighter.Portrait;
        if (player) {
            const auto& setup = index == 0 ? player->MainCharacter : player->BenchCharacter;
            fighter.SpecialSlot1 = IconOf(f->FindAsset(setup.Special1.SpecialAttackId));
            fighter.SpecialSlot2 = IconOf(f->FindAsset(setup.Special2.SpecialAttackId));
        }
        ++index;
    }
}

/// Describes the fight by the data of its teams, for fights without a presentable description.
std::shared_ptr<const ui::PresentableFightData> DescribeFight() {
    auto data = std::make_shared<ui::PresentableFightData>();
    DescribeTeam(GameBehaviour::GetLeftTeam(), data->LeftMain, data->LeftBench);
    DescribeTeam(GameBehaviour::GetRightTeam(), data->RightMain, data->RightBench);
    const simulation::Session* const game = fight::LattixUtils::GetLattixGame();
    if (const simulation::Frame* const f = game ? game->PredictedFrame() : nullptr) {
        data->TimeLimitSeconds =
            f->Context().RuntimeConfig<simulation::RuntimeConfig>().TimeLimitSeconds;
    }
    return data;
}

/// Passes the teams on directly. Subscribers of the store are notified a frame later, when a team
/// may already be destroyed.
void HandOverTeams(fight::IVisualTeamUI* left, fight::IVisualTeamUI* right) {
    if (!ui::HudStateManager::IsInitialized()) return;
    ui::HudStateManager::Instance().LeftTeam.OnNext(left);
    ui::HudStateManager::Instance().RightTeam.OnNext(right);
}

// Makes the teams known to the interface. A description already in the store is kept, and only a
// fight without one gets the description built from its teams. A missing team is passed on as an
// empty id.
void TellOfTeams() {
    ui::GameUIManager& ui = ui::GameUIManager::Instance();
    if (!ui.Store.State()->FightPresentableData) {
        ui.Store.Dispatch(ui::SetPresentableFightData(DescribeFight()));
    }
    const auto idOf = [](const fight::VisualTeam* team) {
        return team ? std::optional(team->ID()) : std::nullopt;
    };
    ui.LeftTeam = idOf(GameBehaviour::GetLeftTeam());
    ui.RightTeam = idOf(GameBehaviour::GetRightTeam());
    HandOverTeams(GameBehaviour::GetLeftTeam(), GameBehaviour::GetRightTeam());
}

// The winner is recognised by comparing its entity with the left team's. The breadcrumb is left
// for other fights too, but the interface is only messaged about the server's fights, with the
// session and the ids of both teams.
void OnGameOver(const simulation::EventGameOver& event, const simulation::Session&) {
    const fight::VisualTeam* const left = GameBehaviour::GetLeftTeam();
    const bool isLeft = left && left->EntityRef() == event.WinningTeam;
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::FightOver,
                               {{"winner", isLeft ? "Left" : "Right"}});
    if (!left || !IsInServersFight()) return;
    ui::GameUIManager::SendUIMessage(
        ui::TrovFightOverMessage(Runners::Instance().Find(simulation::FIGHT_RUNNER), left->ID(),
                                 fight::VisualTeam::ToID(event.WinningTeam)));
}

/// Reports that the devices of an online fight have diverged. The fight continues.
void ReportDesync(const Runners::ChecksumError& error) {
    engine::Log::Error(
        base::CompositeFormat(">>>>>>> Lattix Desync detected on Tick: {0}", error.Tick));
    const simulation::Session& game = *error.Of;
    // The log line above is written for every session, but the crash report and the toast concern
    // diverging devices, so they are limited to multiplayer.
    if (game.Mode() != SessionMode::Multiplayer) return;
    std::vector<std::string> checksums;
    for (const std::uint64_t sum : error.Checksums) {
        checksums.push_back(base::CompositeFormat("{0:X}", sum));
    }
    const simulation::RelayRoom* const room =
        game.Arguments().Relay ? game.Arguments().Relay->CurrentRoom() : nullptr;
    const int actor = game.LocalPlayers().empty() ? -1 : game.ActorOf(game.LocalPlayers().front());
    auto& reporter = engine::CrashReporter::Current();
    reporter.SetCustomKey(CrashReportKeys::DesyncTick, std::to_string(error.Tick));
    reporter.SetCustomKey(CrashReportKeys::DesyncChecksums,
                          checksums.empty() ? "none" : base::Join(checksums, " "));
    reporter.SetCustomKey(CrashReportKeys::DesyncLocalActorId, std::to_string(actor));
    reporter.SetCustomKey(CrashReportKeys::DesyncRoomId, room ? room->Name : "unknown");
    constexpr int capacity = simulation::kMaxChunks * simulation::kChunkSize;
    // Writes four counts for each existing frame, under keys such as
    // DesyncEntityUsedCountVerified. Both capacity keys get the same number, the product of chunk
    // count and chunk size, and the free count is what the used entities leave of it.
    for (const auto& [frame, which] :
         {std::pair{game.VerifiedFrame(), "Verified"}, {game.PredictedFrame(), "Predicted"}}) {
        if (!frame) continue;
        const int used = frame->EntityCount();
        for (const auto& [what, count] : {std::pair{"Capacity", capacity},
                                          {"CapacityActual", capacity},
                                          {"UsedCount", used},
                                          {"FreeCount", capacity - used}}) {
            reporter.SetCustomKey(base::CompositeFormat("DesyncEntity{0}{1}", what, which),
                                  std::to_string(count));
        }
    }
    // The keys are set before this call so that they are in place when the exception is recorded.
    // It is wrapped in a pointer instead of thrown, so no stack is unwound and the fight isn't
    // interrupted.
    reporter.RecordException(std::make_exception_ptr(LattixDesyncException("Lattix PvP desync")));
    if (auto* const toasts = ui::ToastrService::Instance()) {
        toasts->AddToast(
            base::CompositeFormat("[DESYNC] Lattix PvP desync on tick {0}", error.Tick));
    }
}

}  // namespace

void FightLink::OnCreate() {
    Runners& runners = Runners::Instance();
    Subs.Add(runners.GameStarted().Subscribe([](const simulation::Session* game) {
        // A logout during the fight restarts the simulation of the menus.
        if (game->Id() != simulation::FIGHT_RUNNER) return;
        CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::FightStarted,
                                   {{"mode", base::TextOf(game->Mode())}});
        ui::GameUIManager::Instance().Store.Dispatch(
            ui::SetIsNetworkGame(game->Mode() == SessionMode::Multiplayer));
    }));
    // The error is queued for the interface before the checks, so a failure during loading is
    // queued as well. In one of the server's fights that has finished loading, the crash then
    // counts as a forfeit, and the player is informed through the callback.
    Subs.Add(runners.GameFailed().Subscribe([this](const Runners::Failed& failure) {
        if (failure.Of->Id() != simulation::FIGHT_RUNNER) return;
        _simToUI.AddForUI(SimToUI::SimulationCrashToastr(failure.Error));
        // Errors during loading are handled by the code that started the fight.
        if (!IsInServersFight() || GameStateManager::Instance()->IsTransitioning()) return;
        FightControls::Forfeit(ui::ModalUtils::InformOfUnexpected);
    }));
    Subs.Add(runners.ChecksumErrors().Subscribe(&ReportDesync));
    Subs.Add(runners.FrameDumps().Subscribe([](const Runners::FrameDump& dump) {
        if (dump.Of->Mode() != SessionMode::Multiplayer) return;
        LattixDesyncTelemetry::SendEvent(dump.Tick, dump.Text, dump.Actor);
    }));
    // Only frames of an online fight are counted. The flag keeps predicted frames apart from
    // verified ones, since a tick can first be predicted and later be simulated again.
    Subs.Add(runners.Simulated().Subscribe([](const Runners::SimulateFinished& frame) {
        if (frame.Of->Id() != simulation::FIGHT_RUNNER || !frame.Of->IsOnline()) return;
        PerfMonitor::Fight().OnFrameSimulated(frame.Tick, frame.IsPredicted);
    }));
    Subs.Add(runners.OnEvent<simulation::EventGameOver>(&OnGameOver, simulation::FIGHT_RUNNER));
    CombatLog::Begin();
    Subs.Add(CombatLog::Follow(CombatLog::OfFight()));
    // Both components are looked up on this node and may be absent. Without GameBehaviour nothing
    // triggers OnReadyingUp, and without the entity manager _presToUI stays null, which its users
    // check for.
    if (const auto* const fight = SceneNode().GetComponent<GameBehaviour>()) {
        Subs.Add(fight->ReadyingUp().Subscribe([this] { OnReadyingUp(); }));
    }
    if (auto* const entities = SceneNode().GetComponent<fight::VisualEntityManager>()) {
        _presToUI = std::make_unique<PresToUI>(*entities);
    }
}

// TellOfTeams goes first so that the description, the ids and the teams are already passed on when
// OnMatchStart runs.
void FightLink::OnReadyingUp() {
    TellOfTeams();
    if (_presToUI) _presToUI->OnMatchStart();
}

// Queued work runs even if there is no session, so the message about a crashed simulation doesn't
// depend on one. Frames are passed on only once there is a predicted one.
void FightLink::LateUpdate() {
    _simToUI.ExecuteInUI();
    const simulation::Session* const game = fight::LattixUtils::GetLattixGame();
    if (_presToUI && game && game->PredictedFrame()) _presToUI->OnFrame(fight::Frames::Of(*game));
}

void FightLink::Update() {
    PerfMonitor::Fight().Update();
    const GameBehaviour* const fight = GameBehaviour::Instance();
    const auto* const world =
        fight ? fight->EntityManager()->GetSingletonVisualEntity<fight::VisualWorld>() : nullptr;
    // The exchange stores the new state and returns the previous one, so the rest runs only in the
    // frame of a change. From Countdown to Fight the two differ once and the name is published; in
    // the next frame both are Fight and the method returns.
    if (!world || std::exchange(_worldState, world->GetSimState()) == world->GetSimState()) return;
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetGameState(NameOf(_worldState)));
    // The signal that starts a fight also tells that its time is over.
    if (_worldState == simulation::WorldStateType::TimeOver) {
        ui::PlayAudioEvent("event:/Sfx/_UI/Fight/UI_Fight_Countdown_Fight");
    }
    // Hide the HUD during the winner's outro.
    if (_worldState == simulation::WorldStateType::Outro) ui::Hud::SetVisibility(false);
}

void FightLink::Dispose() {
    // Runs first, so the base class can let go of the subscriptions before the objects that their
    // handlers use are torn down.
    SceneBehaviourWithSubscriptions::Dispose();
    _presToUI = nullptr;
    HandOverTeams(nullptr, nullptr);
    auto& store = ui::GameUIManager::Instance().Store;
    // TellOfTeams builds a description only if the store has none, so leaving this one would
    // describe the next fight with the old teams.
    store.Dispatch(ui::SetPresentableFightData(nullptr));
    store.Dispatch(ui::SetGameState(""));
    store.Dispatch(ui::ClearDataFromSim());
}

}  // namespace game
