/*
 * Carries input from frames to ticks. `Sample` merges gestures and keys into `_sampledInputs` once
 * a frame, and the game's `PollInput` callback takes them from there through
 * `ConsumeSampledInput`. Held buttons follow the latest frame, while single presses wait for a
 * tick, though not for long. Tag-ins, specials and skipping bypass this and go to the game as
 * commands.
 */
#include "fight/input/GameInput.h"

#include "engine/core/World.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/Runners.h"

namespace fight {

using simulation::InputButtons;

namespace {

/// These buttons act for as long as they are held, all others once for each press.
constexpr InputButtons Held = InputButtons::Block | InputButtons::ChargeUpAction;

// For example, a block together with a light attack leaves only the light attack.
constexpr InputButtons EdgesOf(InputButtons buttons) {
    return static_cast<InputButtons>(static_cast<int>(buttons) & ~static_cast<int>(Held));
}

template <class T>
void Send(T command) {
    auto* const game = LattixUtils::GetLattixGame();
    // During a pause, the command would wait for the end of the pause.
    if (!game || engine::World::Current().Clock.timeScale == 0) return;
    game->SendCommand(std::make_shared<T>(std::move(command)));
}

engine::Ref<GameInput> instance;

}  // namespace

GameInput* GameInput::Instance() { return instance.Get(); }

void GameInput::OnCreate() {
    instance = this;
    // `Sample` uses the gestures without checking for them, so they have to be created here first.
    _gestures.emplace(engine::World::Current().Input);
    // Looks up the member on each call, so it can be assigned later. While it is empty, no touch
    // belongs to the UI.
    _gestures->Touches.IsOverUI = [this](const TouchInstance& touch) {
        return IsOverUI && IsOverUI(touch);
    };
    Subs.Add(simulation::Runners::Instance().GameStarted().Subscribe([this](auto* game) {
        if (game->Id() != simulation::FIGHT_RUNNER) return;
        // The game keeps this callback, so it holds a reference that can be tested instead of a
        // plain `this`.
        game->PollInput = [game,
                           input = engine::Ref<GameInput>(this)](simulation::PlayerRef player) {
            // In a local fight, the computer controls the second player.
            const bool isPlayer = game->Mode() != simulation::SessionMode::Local || player == 0;
            // Reading the input also uses up its single presses. If the second player of a local
            // fight read it too, it could take a press away from the first.
            return input && isPlayer ? input->ConsumeSampledInput() : InputButtons::None;
        };
    }));
}

void GameInput::Sample() {
    const float delta = engine::Time().delta;
    const bool isRunning = delta > 0 && LattixUtils::GetLattixGame();
    const auto* const fighter = isRunning ? GameBehaviour::GetLeftTeamMainFighter() : nullptr;
    if (fighter && TouchControlsEnabled) return ProcessInput(*fighter, delta);
    // Drops everything that was collected, so that a press from before a pause doesn't act after
    // it.
    _gestures->Cancel();
    _sampledInputs = InputButtons::None;
    _pendingEdgeAge = 0;
}

void GameInput::ProcessInput(const VisualFighter& fighter, float delta) {
    constexpr float maxEdgeAge = 0.1f;
    const FightGestures::Output fingers = _gestures->Update(
        {.Delta = delta,
         .Now = engine::Time().unscaledTime,
         .CanCharge = fighter.IsChargingAttack() || fighter.CanUseChargeAction()});
    if (fingers.TagIn > 0) OnTagInClicked(fingers.TagIn > 1);
    const InputButtons keys =
        ProcessPlayerDebugInput ? ProcessPlayerDebugInput() : InputButtons::None;
    const InputButtons now = fingers.Buttons | keys;
    _debugSnapshot.Poll(fingers, keys,
                        engine::World::Current().Input.Fingers().size() >
                            _gestures->Touches.ActiveTouches().size());

    // Adds the presses that no tick has taken yet to those of this frame.
    InputButtons edges = EdgesOf(now | _sampledInputs);
    // The age restarts with each frame that has a press. With frames of 0.04 seconds, an untaken
    // press reaches 0.04, 0.08 and then 0.12, where it is dropped, so it can't act noticeably
    // late.
    _pendingEdgeAge = EdgesOf(now) == InputButtons::None ? _pendingEdgeAge + delta : 0;
    if (_pendingEdgeAge > maxEdgeAge) edges = InputButtons::None;
    // Held buttons come from this frame alone, so a block ends as soon as the finger lifts.
    _sampledInputs = (now & Held) | edges;
}

InputButtons GameInput::ConsumeSampledInput() {
    const InputButtons input = _sampledInputs;
    // If two ticks fall into one frame, both receive a block, but only the first receives a tap.
    _sampledInputs = input & Held;
    return input;
}

void GameInput::OnTagInClicked(bool isEnhanced) {
    simulation::CommandTagIn command;
    command.IsEnhanced = isEnhanced;
    Send(command);
}

void GameInput::OnSpecialButtonClicked(int index) {
    simulation::CommandSpecial command;
    command.SpecialIndex = index;
    Send(command);
}

void GameInput::SkipCinematic() { Send(simulation::CommandSkipCinematic()); }

}  // namespace fight
