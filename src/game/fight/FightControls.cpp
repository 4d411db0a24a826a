/*
 * Connects the player's input to a running fight: UI messages, keys and focus changes become fight
 * actions, pauses or a way out. Handlers that can't act at once only set a flag, and Update acts
 * on it when the state of the screens allows. Pausing works by setting the world clock's time
 * scale to 0, and only in local sessions, so each way out of the fight has to set it back to 1.
 * Update also watches online fights and shows a blocker while no new verified frames arrive.
 */
#include "game/fight/FightControls.h"

#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "fight/core/Frames.h"
#include "fight/input/GameInput.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualTeam.h"
#include "game/fight/FightStart.h"
#include "game/flow/GameStateManager.h"
#include "game/services/InputService.h"
#include "screens/hud/FightOffers.h"
#include "screens/hud/PauseMenu.h"
#include "simulation/fight/commands/DebugCommands.h"
#include "simulation/fight/fighters/WorldStateMachine.h"
#include "simulation/session/Runners.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/UIManager.h"

namespace game {

using fight::GameInput, simulation::InputButtons, simulation::SessionMode;

namespace {

constexpr const char* KeyMap = "LocalPlayerFightDebug";

const simulation::Session* Fight() { return fight::LattixUtils::GetLattixGame(); }

template <class C>
void SendDebugCommand(const fight::VisualTeam* team) {
    const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    // Debug commands are dropped without a fight or a team, and in multiplayer, where they would
    // change the opponent's fight too.
    if (!fight || !team || fight->Mode() == SessionMode::Multiplayer) return;
    auto command = std::make_shared<C>();
    command->Team = team->EntityRef();
    fight->SendCommand(std::move(command));
}

bool IsOverUI(const fight::TouchInstance& touch) {
    const auto* const interface = ui::UIManager::Instance();
    return interface && interface->IsOverUI(touch.CurrentPosition);
}

/// Returns what the player may do now: nothing while the fight is being loaded or left.
ui::FightOffers Offered() {
    const auto* const states = GameStateManager::Instance();
    return states && !states->IsTransitioning() ? ui::FightOffers::Now() : ui::FightOffers();
}

/// Returns null if no overlay covers the fight.
ui::ScreenManager* ScreensOverFight() {
    auto* const screens = ui::ScreenManager::Instance();
    return screens && screens->TopOfOverlayStack() ? screens : nullptr;
}

void OpenPauseMenu() {
    if (!Offered().Pause) return;
    FightControls::PauseGame();
    ui::PauseMenu::ShowOverPausedFight();
}

/// Pauses the fight, or closes the pause menu.
void OnPauseKey() {
    // While an overlay covers the fight, this key can only close the pause menu, not open a second
    // one over it.
    if (auto* const screens = ScreensOverFight()) return screens->CloseOverlay<ui::PauseMenu>();
    OpenPauseMenu();
}

/// Skips a cinematic, except in a duel: it would end for the opponent, too.
void OnSkipKey() {
    if (Fight() && !Fight()->IsOnline() && !ScreensOverFight()) GameInput::SkipCinematic();
}

}  // namespace

// Leaving is checked against the current offers again here, because the fight may have moved on
// since the dialog or menu was opened. If leaving is no longer offered, the fight resumes instead
// of staying paused.
void FightControls::Handle(const ui::TrovBasicMessage& message) {
    using enum ui::TrovBasicMessage::BasicType;
    switch (message.Type) {
        case TagInCharacter:
            return GameInput::OnTagInClicked();
        case SkipIntro:
            return GameInput::SkipCinematic();
        case PauseGame:
            return FightControls::PauseGame();
        case ResumeGame:
            // Only a request: Update unpauses once no overlay covers the fight, so time doesn't
            // run behind a screen that is still closing.
            _goesOn = true;
            return;
        case QuitGame:
            if (Offered().Leave) return AskToLeave();
            _goesOn = true;  // the fight was decided just before it was paused
            return;
        case ForfeitConfirmed:
            // An online fight may have ended while the dialog was open.
            if (Offered().Leave) return Forfeit();
            _goesOn = true;
            return;
        case RestartGame:
            return GoFromGameToUI();
        case ToggleRightTeamAI:
            return FightControls::ToggleRightTeamAI();
        case KillMainFighter:
            return FightControls::KillMainFighter();
        default:
            return;
    }
}

void FightControls::OnStart() {
    using ui::GameUIManager;
    Subs.Add(GameUIManager::OnUIMessage<ui::TrovBasicMessage>().Subscribe(
        [this](const auto& message) { Handle(message); }));
    // A fight that has been decided can't be forfeited, so close a forfeit dialog that is still
    // open.
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(ui::RootSelectors::SelectGameState)
                 .Subscribe([](const auto&) {
                     auto* const screens = ScreensOverFight();
                     if (screens && !ui::FightOffers::Now().Leave) {
                         screens->CloseOverlay<ui::ForfeitScreen>();
                     }
                 }));
    Subs.Add(GameUIManager::OnUIMessage<ui::TrovIndexMessage>().Subscribe([](const auto& message) {
        if (message.Type == ui::TrovIndexMessage::IndexType::UseSpecial) {
            GameInput::OnSpecialButtonClicked(message.Index);
        }
    }));
    if (auto* const input = SceneNode().GetComponent<GameInput>()) input->IsOverUI = &IsOverUI;
    ListenToKeys();
    // Reads the focus at the start, so that a fight that begins while the player is away is paused
    // as well, as soon as pausing is offered.
    _isPlayerAway = !engine::Device::Current().HasFocus.Value();
}

// Does nothing if the key map or the fight's input is unavailable. A single action that the map
// lacks is skipped, and the others still work.
void FightControls::ListenToKeys() {
    auto* const service = engine::ServiceLocator::Resolve<InputService>();
    const auto* const keys = service ? service->EnableInputActionMap(KeyMap) : nullptr;
    auto* const input = SceneNode().GetComponent<GameInput>();
    if (!keys || !input) return;
    const std::pair<const char*, void (*)()> actions[] = {
        {"TagIn", [] { GameInput::OnTagInClicked(); }},
        {"EnhancedTagIn", [] { GameInput::OnTagInClicked(true); }},
        {"Special1", [] { GameInput::OnSpecialButtonClicked(0); }},
        {"Special2", [] { GameInput::OnSpecialButtonClicked(1); }},
        {"Special3", [] { GameInput::OnSpecialButtonClicked(2); }},
        {"SkipCinematic", &OnSkipKey},
        {"Pause", &OnPauseKey}};
    for (const auto& [name, act] : actions) {
        if (const auto* const key = keys->Find(name)) {
            // The function pointer is captured by copy, since the array is gone by the time a key
            // is pressed.
            Subs.Add(key->Performed().Subscribe([act] { act(); }));
        }
    }
    if (const auto* const leave = keys->Find("ExitToSelector")) {
        // With an overlay open, the same key closes the overlay instead.
        Subs.Add(leave->Performed().Subscribe(
            [this] { _wantsToLeave = !ScreensOverFight() && Offered().Leave; }));
    }
    // A button with IsHeld counts in each frame in which its key is down, the others only in the
    // frame that triggers them.
    struct Button {
        const engine::InputAction* Key;
        InputButtons Presses;
        bool IsHeld;
    };
    std::vector<Button> buttons = {
        {keys->Find("LightAttack"), InputButtons::LightAttack, false},
        {keys->Find("MediumAttack"), InputButtons::MediumAttack, false},
        {keys->Find("Launcher"), InputButtons::Launcher | InputButtons::Throw, false},
        {keys->Find("Dodge"), InputButtons::Dodge, false},
        {keys->Find("ChargeAction"), InputButtons::ChargeUpAction, true},
        {keys->Find("Block"), InputButtons::Block, true}};
    // The function below dereferences the keys without a check, so missing ones have to go first.
    std::erase_if(buttons, [](const Button& button) { return !button.Key; });
    // Combines the keys into one set of flags per call. If LightAttack is triggered while Block is
    // held, the result is LightAttack | Block, and in the next frame just Block. The function
    // outlives this method and keeps pointers to the map's actions, so Dispose removes it.
    input->ProcessPlayerDebugInput = [buttons = std::move(buttons)] {
        InputButtons pressed = InputButtons::None;
        for (const auto& [key, presses, isHeld] : buttons) {
            if (key->WasTriggeredThisFrame() || (isHeld && key->IsPressed())) {
                pressed = pressed | presses;
            }
        }
        return pressed;
    };
}

// Just notes the change. If the focus returns before Update could pause, the pause is dropped.
void FightControls::OnFocus(bool focused) { _isPlayerAway = !focused; }

// Detects a silent opponent by the number of the last verified frame: while it stays the same
// during an online fight, the waiting time adds up, and past the limit a blocker appears. A new
// frame, or the end of the fighting, resets the time and closes the blocker.
void FightControls::CheckOpponent() {
    constexpr float patience = 2;  // in seconds
    const simulation::Session* const fight = Fight();
    const auto* const states = GameStateManager::Instance();
    const bool isOnline = fight && fight->IsOnline() && fight->IsStarted();
    const simulation::Frame* const frame =
        isOnline && states && !states->IsTransitioning() ? fight->VerifiedFrame() : nullptr;
    // The fight also waits for the opponent after the last knockout, until its result is final.
    const bool isFighting = frame && simulation::WorldStateMachine::GetWorldState(*frame) !=
                                         simulation::WorldStateType::PostFight;
    // -1 stands for no fight to watch; isStill is then false and _lastTick keeps its value.
    const int tick = isFighting ? frame->Number() : -1;
    const bool isStill = isFighting && tick == std::exchange(_lastTick, tick);
    // With updates 0.5 s apart and the number stuck at 120, the first update stores 120 and yields
    // 0, the next four reach 2, which is not yet over the limit, and the one after reaches 2.5 and
    // opens the blocker.
    _stillFor = isStill ? _stillFor + engine::Time().delta : 0;
    if (!isStill) {
        // Swapping in an empty handle means that a blocker is closed once, though this line runs
        // on each update in which the fight isn't still.
        std::exchange(_waiting, {}).Close();
    } else if (_stillFor > patience && !ScreensOverFight()) {
        using namespace ui::DuelsStrings;
        // If another overlay held this back, the time went on counting, so the blocker follows as
        // soon as that overlay closes.
        _waiting = ui::ModalUtils::Blocker(StatusWaiting, NoResponse);
    }
}

void FightControls::Update() {
    CheckOpponent();
    // The flag is cleared before asking, so one key press asks once, even if leaving is refused.
    if (std::exchange(_wantsToLeave, false)) AskToLeave();
    // The player may also leave during a cinematic, which can't be paused.
    if (_isPlayerAway && Offered().Pause && !ScreensOverFight()) {
        // Cleared so that the menu doesn't reopen by itself when the player closes it while the
        // game still has no focus.
        _isPlayerAway = false;
        OpenPauseMenu();
    }
    // The request to go on is kept while an overlay is open and is met in the first update without
    // one.
    if (!_goesOn || ScreensOverFight()) return;
    _goesOn = false;
    UnpauseGame();
}

void FightControls::AskToLeave() {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens || !Fight() || !Offered().Leave) return;
    // Comes after the checks above, because a pause without a dialog would leave the player
    // nothing to resume from. In sessions that aren't local it has no effect, and the fight runs
    // on behind the dialog.
    PauseGame();
    const auto data =
        std::make_shared<ui::ForfeitScreenData>(Fight()->Mode() == SessionMode::Multiplayer);
    data->priority = ui::ScreenTransition::PriorityType::Queue;
    screens->ShowOverlay<ui::ForfeitScreen>(data);
}

void FightControls::Dispose() {
    SceneBehaviourWithSubscriptions::Dispose();
    if (auto* const input = SceneNode().GetComponent<GameInput>()) {
        input->ProcessPlayerDebugInput = nullptr;
    }
    if (auto* const service = engine::ServiceLocator::Resolve<InputService>()) {
        service->DisableInputActionMap(KeyMap);
    }
    // The clock belongs to the world and outlasts this object, so a fight closed while paused
    // would leave it at 0. It is set directly because UnpauseGame skips sessions that aren't
    // local.
    engine::World::Current().Clock.timeScale = 1;
}

void FightControls::PauseGame() {
    const bool mayPause = !ui::GameUIManager::Instance().Store.State()->PausingDisabled;
    if (!mayPause || !Fight() || Fight()->Mode() != SessionMode::Local) return;
    engine::Log::Information("Pausing");
    engine::World::Current().Clock.timeScale = 0;
}

void FightControls::UnpauseGame() {
    // Unlike PauseGame, this also works without a fight, so the clock can be restored after the
    // session is gone.
    if (Fight() && Fight()->Mode() != SessionMode::Local) return;
    engine::World::Current().Clock.timeScale = 1;
}

void FightControls::KillMainFighter() {
    SendDebugCommand<simulation::CommandDebugKillMainCharacter>(
        fight::GameBehaviour::GetLeftTeam());
}

void FightControls::ToggleRightTeamAI() {
    SendDebugCommand<simulation::CommandDebugToggleAI>(fight::GameBehaviour::GetRightTeam());
}

// Leaves at once if there is no server to tell. Otherwise the leaving is handed over with the
// message, and the player stays in the fight until the callback is run.
void FightControls::Forfeit(std::function<void()> then) {
    const auto fight = simulation::Runners::Instance().Find(simulation::FIGHT_RUNNER);
    // Captures by value, because the callback may run after this method has returned.
    const auto leave = [fight, then = std::move(then)] {
        if (fight && fight->Mode() == SessionMode::Multiplayer) {
            fight->Shutdown(simulation::ShutdownCause::Ok);
        }
        GoFromGameToUI();
        if (then) then();
    };
    // Disable all fight actions until the server has received the forfeit.
    ui::GameUIManager::Instance().Store.Dispatch(ui::SetGameState(""));
    const fight::VisualTeam* const left = fight::GameBehaviour::GetLeftTeam();
    if (!fight || !left || !IsInServersFight()) return leave();
    ui::GameUIManager::SendUIMessage(ui::TrovFightForfeitedMessage(fight, left->ID(), leave));
}

void FightControls::GoFromGameToUI() {
    // Has to come first: the UI would otherwise inherit a stopped clock from a paused fight.
    UnpauseGame();
    ReturnFromFight();
}

}  // namespace game
