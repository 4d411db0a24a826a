/*
 * Plays one side of a fight by drawing states at random and acting on them tick by tick. `Tick`
 * performs the current state, counts it down and lets `PickNextState` draw another when it runs
 * out. `Apply` turns one beat of a combo into buttons, or sends a command and presses nothing. All
 * draws share one generator, so an added or moved call to `Random` changes the behaviour that
 * follows for a given seed.
 */
#include "fight/input/BotInputDriver.h"

#include "simulation/fight/commands/FightCommands.h"
#include "simulation/session/Session.h"

namespace fight {

using simulation::InputButtons;

namespace {

constexpr int kBeatLength = 18;  // ticks; a button is pressed in the first of them
// Must match the indexes that `Combo` handles: 0 and 1 are strings of five beats, 2 to 5 the
// single beats.
constexpr int kCombos = 6;
constexpr int kSpecialCount = 3;

}  // namespace

// The arrays are static because the returned span only points to them and is kept across ticks.
// Index 4, for example, selects position 2 of `singles`, which is `TagIn`.
std::span<const BotInputDriver::Beat> BotInputDriver::Combo(int index) {
    using enum Beat;
    static constexpr Beat mediumLast[] = {M, L, L, L, M}, lightLast[] = {M, L, L, L, L};
    static constexpr Beat singles[] = {Throw, Special, TagIn, EnhancedTagIn};
    if (index == 0) return mediumLast;
    if (index == 1) return lightLast;
    return std::span(singles).subspan(index - 2, 1);
}

void BotInputDriver::EnterIdle() {
    _state = BotState::Idle;
    _stateFramesRemaining = Random(30, 120);
}

void BotInputDriver::PickNextState() {
    _frameInState = 0;
    const int chance = Random(0, 99);
    if (chance < 50) {
        _state = BotState::Attack;
        _currentCombo = Combo(Random(0, kCombos - 1));
        // Five beats last 90 ticks, so `Tick` divides at most 89 by 18 and stays within beat 4.
        _stateFramesRemaining = static_cast<int>(_currentCombo.size()) * kBeatLength;
    } else if (chance < 80) {
        _state = BotState::Defense;
        const bool blocks = Random(0, 99) < 70;
        _defenseAction = blocks ? InputButtons::Block : InputButtons::Dodge;
        _stateFramesRemaining = blocks ? Random(30, 90) : 21;
    } else {
        EnterIdle();
    }
}

InputButtons BotInputDriver::Tick(simulation::Session& game, simulation::PlayerRef player) {
    InputButtons pressed = InputButtons::None;
    if (_state == BotState::Attack && _frameInState % kBeatLength == 0) {
        pressed = Apply(_currentCombo[_frameInState / kBeatLength], game, player);
    } else if (_state == BotState::Defense &&
               (_defenseAction == InputButtons::Block || _frameInState == 0)) {
        // A block is repeated in each tick of its state, a dodge is pressed only in the first of
        // its 21 ticks.
        pressed = _defenseAction;
    }
    ++_frameInState;
    // Comes after the increment, since `PickNextState` sets the counter back to 0 for the first
    // tick of the new state.
    if (--_stateFramesRemaining <= 0) PickNextState();
    return pressed;
}

InputButtons BotInputDriver::Apply(Beat beat, simulation::Session& game,
                                   simulation::PlayerRef player) {
    switch (beat) {
        case Beat::L:
            return InputButtons::LightAttack;
        case Beat::M:
            return InputButtons::MediumAttack;
        case Beat::Throw:
            return InputButtons::Launcher | InputButtons::Throw;
        case Beat::Special: {
            const auto command = std::make_shared<simulation::CommandSpecial>();
            command->SpecialIndex = Random(0, kSpecialCount - 1);
            game.SendCommand(player, command);
            break;
        }
        case Beat::TagIn:
        case Beat::EnhancedTagIn: {
            const auto command = std::make_shared<simulation::CommandTagIn>();
            command->IsEnhanced = beat == Beat::EnhancedTagIn;
            game.SendCommand(player, command);
            break;
        }
    }
    return InputButtons::None;
}

}  // namespace fight
